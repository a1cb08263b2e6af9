/*
 * Describes suppliers to the ledger, whose screens and windows are shared between kinds of party:
 * paths, rights, texts and the few functions that differ. SUPPLIER is checked against PartyKind
 * but keeps its own narrower type. Through it the ledger picks a supplier, reads his opening debt,
 * words his balance and opens his records.
 */
import type { MoneyKind, Party, PartyKind } from '@/domain/ledger/partyKind'
import { go } from '@/foundation/platform'
import { getSupplier } from './api'
import { getSupplierDebts } from './debtsApi'
import { pickSupplier } from './pickers/suppliers'
import type { Supplier } from './types'

export const partyOf = ({ id, supplierName, balance }: Supplier): Party => ({
  id,
  name: supplierName,
  balance,
})

/**
 * Spread into both the payment and the refund nested in it, since the inner object takes nothing
 * over from the outer one.
 */
const BOTH_WAYS = {
  nothingEntered: '本次付款金额和优惠金额不能同时为空或零',
  booked: '付款成功！',
}

const PAYMENT: MoneyKind = {
  ...BOTH_WAYS,
  name: '付款',
  amountLabel: '本次付款',
  discountLabel: '优惠金额',
  typeTitle: '付款单',
  itemConfigKey: 'supplierDebt.accountItem',
  refund: { ...BOTH_WAYS, name: '退款', amountLabel: '供应商退款' },
}

/** The supplier as the ledger's screens and windows know him. */
export const SUPPLIER = {
  idField: 'supplierId',
  paths: {
    balance: '/admin/inner/finance/banlance/banlanceSupplierGet.ac',
    openingDebt: '/admin/inner/finance/banlance/record/updateSupplierDebt.ac',
    ledger: '/admin/inner/finance/banlance/record/supplierRecordPageList.ac',
    book: '/admin/inner/finance/banlance/record/pay.ac',
    correct: '/admin/inner/finance/banlance/record/updatePay.ac',
    record: '/admin/inner/finance/banlance/record/getSupplierRecord.ac',
    pictures: '/admin/inner/finance/banlance/record/images/accountRecordSupplierImageGet.ac',
  },
  rights: { pay: 'supplierFinanceManPay', correct: 'supplierFinanceManEdit' },
  texts: {
    noun: '供应商',
    due: '应付',
    paid: '实付',
    debtsTitle: '供应商对账',
    prepaid: '预付余额',
    openingDebtRefused: '无供应商付款权限，不能修改期初欠款',
    otherStoreRefused: '不允许修改或更新其他门店结算账户的付款单',
  },
  // The picker calls the name text, the ledger calls it name. When the window is closed without a
  // choice, the empty answer is passed on.
  async pick(selectedId) {
    const picked = await pickSupplier({ selectedId })
    return picked && { id: picked.id, name: picked.text }
  },
  // The whole supplier serves as the opening debt, as his record carries the amount, time and
  // remark.
  async read(id) {
    const supplier = await getSupplier(id)
    return { name: supplier.supplierName, openingDebt: supplier }
  },
  // The sign picks the label and the amount is shown without it: -50 gives 预付余额 with 50, while 50
  // gives 欠供应商款 with 50 and counts as owed. At 0 the second label stays but nothing is owed, and
  // an unknown balance leaves the amount undefined.
  describeBalance: (balance) => ({
    label: balance && balance < 0 ? '预付余额' : '欠供应商款',
    amount: balance && Math.abs(balance),
    owed: !!balance && balance > 0,
  }),
  debts: {
    createLoad: () => getSupplierDebts,
    // The general label stands in until the number of suppliers is known; a count of 0 is shown as
    // a number.
    owedLabel: (count) => (count === undefined ? '欠供应商款' : `欠 ${count} 家供应商`),
    staleWith: 'suppliers',
    openLedger: ({ id, name, balance }) =>
      go('eventmenu.supplierDebtDetail', { oppositeSideId: id, supplierName: name, balance }),
  },
  money: { payment: PAYMENT },
} satisfies PartyKind
