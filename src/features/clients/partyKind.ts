/*
 * Binds clients to the shared ledger code, which is written against PartyKind and finds the
 * wording, paths, rights and functions for its party in one object. Picking or reading a client
 * turns the feature's own records into the id, name and opening debt that the ledger works with,
 * and the debts list hands these on to the detail screen as route params. The two money kinds hold
 * the texts of the money window, which the client pickers open with CLIENT and one of them.
 * `satisfies` checks the object against PartyKind but keeps its own narrower type.
 */
import { ACCOUNT_ITEM_ID } from '@/domain/accounts/types'
import { setting } from '@/domain/company/settings'
import { pickClientItem } from '@/domain/goods/pickers/clientItems'
import type { MoneyKind, PartyKind } from '@/domain/ledger/partyKind'
import { OrderType } from '@/foundation/core/constants/orderType'
import { go } from '@/foundation/platform'
import { withSideFigures } from '@/foundation/widgets'
import { getClient } from './api'
import {
  findOpenOrder,
  getClientDebts,
  getClientSituation,
  getReceiptWithOrders,
  getUnReceiptOrders,
} from './ledger/api'
import { RECORD_KIND } from './ledger/types'
import { pickClient } from './pickers/clients'
import { balanceFigure } from './rules/balance'

/**
 * One kind serves both receipts and refunds: `refund` replaces four of the texts, and the others
 * are given once. The account item comes by way of a config key, where a deposit has a fixed one.
 */
const RECEIPT: MoneyKind = {
  name: '收款',
  amountLabel: '本次收款',
  nothingEntered: '本次收款金额和优惠金额不能同时为空或零',
  booked: '收款成功！',
  discountLabel: '优惠金额',
  typeTitle: '收款单',
  isTold: true,
  refund: {
    name: '退款',
    amountLabel: '本次退款',
    nothingEntered: '本次退款金额和优惠金额不能同时为空或零',
    booked: '退款成功！',
  },
  itemConfigKey: 'clientDebt.accountItem',
}

/**
 * Has no `refund` texts, and its second amount is labelled as a gift instead of a discount.
 */
const DEPOSIT: MoneyKind = {
  name: '充值',
  amountLabel: '充值金额',
  nothingEntered: '充值金额和赠送金额不能同时为空或零',
  booked: '充值成功！',
  discountLabel: '赠送金额',
  typeTitle: '充值明细',
  fixedItemId: ACCOUNT_ITEM_ID.deposit,
}

/** The client as the ledger's screens and windows know her. */
export const CLIENT = {
  idField: 'clientId',
  paths: {
    balance: '/admin/inner/finance/banlance/banlanceClientGet.ac',
    openingDebt: '/admin/inner/finance/banlance/record/updateClientDebt.ac',
    ledger: '/admin/inner/finance/banlance/record/clientRecordPageList.ac',
    initialDebt: '/admin/inner/finance/banlance/record/getInitialDebt.ac',
    book: '/admin/inner/finance/banlance/record/receipt.ac',
    correct: '/admin/inner/finance/banlance/record/updateReceipt.ac',
    record: '/admin/inner/finance/banlance/record/getClientRecord.ac',
    pictures: '/admin/inner/finance/banlance/record/images/accountRecordClientImageGet.ac',
  },
  rights: { pay: 'clientFinanceManReceipt', correct: 'clientFinanceManEdit' },
  texts: {
    noun: '客户',
    due: '应收',
    paid: '实收',
    debtsTitle: '客户对账',
    prepaid: '客户预存',
    openingDebtRefused: '无客户收款权限，不能修改期初欠款',
    otherStoreRefused: '不允许修改或更新其他门店结算账户的收款单',
  },
  // An undefined pick is passed on as it is, so a closed window stays distinct from a chosen
  // client.
  async pick(selectedId) {
    const picked = await pickClient({ selectedId })
    return picked && { id: picked.val, name: picked.text }
  },
  // The whole client record goes out as `openingDebt`, so the opening debt's fields are read
  // straight from what getClient answers.
  async read(id) {
    const client = await getClient(id)
    return { name: client.clientName, openingDebt: client }
  },
  describeBalance: balanceFigure,
  debts: {
    // A function, so that withSideFigures is called anew for whoever asks for a load, not once
    // when the module is imported.
    createLoad: () => withSideFigures(getClientDebts, getClientSituation),
    // Undefined means that the count is not known, and gives the plain label. A count of 0 is a
    // known one and reads "0 位客户欠款".
    owedLabel: (count) => (count === undefined ? '客户欠款' : `${count} 位客户欠款`),
    staleWith: 'clients',
    category: { label: '客户分类', pick: (selectedId) => pickClientItem({ selectedId }) },
    // The params keep the spelling `clientBanlance`; a rename here has to go together with the
    // screen that reads it.
    openLedger: ({ id, name, balance }) =>
      go('eventmenu.clientDebtDetail', {
        oppositeSideId: id,
        clientName: name,
        clientBanlance: balance,
      }),
  },
  recordKinds: [
    { value: RECORD_KIND.sale, text: '销售单' },
    { value: RECORD_KIND.saleReturn, text: '销售退货' },
    { value: RECORD_KIND.receipt, text: '收款' },
    { value: RECORD_KIND.refund, text: '退款' },
    { value: RECORD_KIND.deposit, text: '充值' },
  ],
  money: { payment: RECEIPT, deposit: DEPOSIT },
  openOrders: {
    // Read at the time of the call, so a setting that changes after import still counts.
    canBeSettled: () => setting('receiptWholesaleAvailable'),
    list: getUnReceiptOrders,
    find: findOpenOrder,
    settledBy: getReceiptWithOrders,
  },
  paper: { orderType: OrderType.receiptOrder, right: 'clientFinanceManPrint' },
} satisfies PartyKind
