/*
 * Connects suppliers to the ledger that is written for any party, and answers for their balances,
 * payments and opening debts. SUPPLIER describes what is particular to them, and nearly every
 * ledger call here passes it on. The summary is the exception: it finds the suppliers, narrows
 * them by their debts and reckons the figures for each row. A positive balance is what the shop
 * owes, a negative one what it has prepaid.
 */
import type { SupplierSituation, SupplierSummaryRow } from '@/features/suppliers/types'
import { ACCOUNT_ITEM, findSupplierOpeningDebt, supplierMoneyDocument } from '../books/money'
import { readSupplier, type SupplierRow } from '../books/suppliers'
import { type Call, endpoint } from '../frame/area'
import type { Database } from '../frame/database'
import { ok, paging, refuse, sliceOf } from '../frame/replies'
import { debtsWithinBounds, sumsOfDebts } from '../ledger/debts'
import type { LedgerParty } from '../ledger/party'
import {
  IS_ORDER,
  readLedgerPage,
  readMoneyPictures,
  readMoneyRecord,
  recordsOf,
} from '../ledger/records'
import { bookMoney, correctMoney } from '../ledger/saveMoney'
import { answerBalance, storeOpeningDebt } from './records'
import { findSuppliers } from './search'
import { shareStatement } from '../ledger/shareStatement'

export const SUPPLIER: LedgerParty = {
  party: 'supplier',
  orderTypes: { purchase: 21, purchaseReturn: 22 },
  orderItemId: ACCOUNT_ITEM.purchases,
  moneyKinds: ['payment', 'supplierRefund'],
  // The ledger speaks of a party and a refund; here they become a supplier and one of the two
  // kinds in `moneyKinds`.
  moneyDocument: ({ partyId, isRefund, ...money }) =>
    supplierMoneyDocument({
      ...money,
      supplierId: partyId,
      kind: isRefund ? 'supplierRefund' : 'payment',
    }),
  read: readSupplier,
}

/** The period is all of his dealings. What was due includes the orders' other costs. */
function toSummaryRow(db: Database, supplier: SupplierRow): SupplierSummaryRow {
  const { id, supplierName, handler, cellphone, balance } = supplier
  // Amounts are stored from the shop's side, so the sign is turned: a purchase with needAmount
  // -100 shows 100, and with a debtChange of 70 it shows 30 as paid. Other costs follow the
  // order's direction: 5 counts as 5 on that purchase and as -5 where needAmount is positive.
  // Adding 0 turns a negative zero into a plain one.
  const sql = `
    SELECT round(total(iif(${IS_ORDER}, -needAmount, 0)), 6) + 0 AS currentNeedAmount,
      round(total(-needAmount - debtChange), 6) + 0 AS currentRealAmount,
      round(total(iif(${IS_ORDER}, 0, discountAmount)), 6) AS currentPromotionAmount,
      round(total(abs(otherCost) * -sign(needAmount)), 6) + 0 AS orderAboutOtherAmount
    ${recordsOf(SUPPLIER)}`
  // A supplier without an opening debt begins at 0. The ending balance is simply the present one,
  // as no period cuts it off.
  return {
    id,
    supplierName,
    handler,
    cellphone,
    balance,
    ...db.get<object>(sql, { partyId: id }),
    beginningBalance: findSupplierOpeningDebt(db, id)?.debtChange ?? 0,
    endingBalance: balance,
  }
}

function situationOf(suppliers: SupplierRow[]): SupplierSituation {
  // Suppliers with a balance of 0 count in supplierNumber but not among the prepaid, which must be
  // below zero.
  const { total, debtors, owed, prepaid } = sumsOfDebts(suppliers)
  return {
    totalBalance: total,
    supplierNumber: suppliers.length,
    payableSupplierNumber: debtors,
    payableBalance: owed,
    receivableSupplierNumber: suppliers.filter(({ balance }) => balance < 0).length,
    receivableBalance: prepaid,
  }
}

function readSummary(call: Call) {
  const { db, input } = call
  // With showDebtSupplier set, only suppliers to whom something is owed remain; settled and
  // prepaid ones drop out.
  const found = debtsWithinBounds(input, findSuppliers(call)).filter(
    ({ balance }) => balance > 0 || !input.flag('showDebtSupplier'),
  )
  const page = paging(input.number('page'), input.number('pageSize'))
  // The count and the summary cover all that were found, the rows only the page asked for. So the
  // query for each supplier runs no more often than the page is long.
  return {
    records: found.length,
    summary: input.flag('ignoreSummaryFlag') ? undefined : situationOf(found),
    rows: sliceOf(found, page).map((supplier) => toSummaryRow(db, supplier)),
  }
}

/** A payment has no lock version: the later correction holds. */
function readPayment(call: Call) {
  const { id, businessSn, businessItem, oppositeSideId, createTime, ...record } = readMoneyRecord(
    call,
    SUPPLIER,
  )
  // Fields are picked by name, so whatever else the record carries stays out of the reply.
  const { accountId, realAmount, discountAmount, remark, handlerId } = record
  const money = { accountId, realAmount, discountAmount, remark, handlerId }
  return ok({ id, businessSn, businessItem, oppositeSideId, createTime, ...money })
}

const RECORD = '/admin/inner/finance/banlance/record'
const VIEW = 'supplierFinanceManView'
const PAY = 'supplierFinanceManPay'

export const ledgerEndpoints = [
  endpoint('/admin/inner/supplier/querySupplierSummaryList.ac', VIEW, readSummary),
  endpoint('/admin/inner/finance/banlance/banlanceSupplierGet.ac', answerBalance),
  endpoint(`${RECORD}/supplierRecordPageList.ac`, VIEW, (call) => readLedgerPage(call, SUPPLIER)),
  endpoint(`${RECORD}/getSupplierRecord.ac`, VIEW, readPayment),
  endpoint(`${RECORD}/images/accountRecordSupplierImageGet.ac`, VIEW, (call) =>
    readMoneyPictures(call, SUPPLIER),
  ),
  endpoint('/admin/share/getDocumentationSupplierAccountBillUrl.ac', VIEW, (call) => {
    // Read here because the shared statement is told the name and does not know where a supplier's
    // is kept.
    const { supplierName } = readSupplier(call.db, call.input.requiredNumber('oppositeSideId'))
    return shareStatement(call, SUPPLIER, supplierName)
  }),

  endpoint(`${RECORD}/pay.ac`, PAY, (call) => bookMoney(call, SUPPLIER)),
  endpoint(`${RECORD}/updatePay.ac`, 'supplierFinanceManEdit', (call) =>
    correctMoney(call, SUPPLIER),
  ),
  endpoint(`${RECORD}/updateSupplierDebt.ac`, PAY, (call) => {
    // Tests the text, not the number: an empty field is refused, while '0' passes and can clear
    // the opening debt.
    if (!call.input.text('initDebtAmount')) refuse('请输入正确的期初欠款金额')
    storeOpeningDebt(call, readSupplier(call.db, call.input.requiredNumber('supplierId')).id)
    return ok()
  }),
]
