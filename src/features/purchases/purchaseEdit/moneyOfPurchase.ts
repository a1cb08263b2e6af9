import {
  type EarlierReturn,
  goodsAmounts,
  leftOfSource,
  partsOf,
  type SourceMoney,
  without,
} from '@/domain/documents/rules/sourceMoney'
import { getTotalAmount } from '@/domain/documents/rules/savedDocuments'
import { getLedger, ledgerQuery } from '@/domain/ledger/api'
import { getSupplierBalance } from '@/features/suppliers/api'
import { SUPPLIER } from '@/features/suppliers/partyKind'
import { unlessFailed } from '@/foundation/core/http'
import { allPages } from '@/foundation/core/http/allPages'
import { add } from '@/foundation/core/numbers/exact'
import { toastShow } from '@/foundation/platform'
import { getPurchase } from '../api'
import { PURCHASE } from '../kinds'
import { getReturnsSince } from '../returnsSince'
import { settledSince } from '../rules/settledSince'
import type { PurchaseDetail, PurchaseLine, PurchaseOrder } from '../types'

const UNCHECKED = '没有查到该采购单的全部付款情况，请核对退款金额'

export interface PurchaseMoney extends SourceMoney {
  /** By then it was paid in full with the purchase itself, or nothing tells what was paid. */
  wasPaidBy(time: number): boolean
  /** No payment has let anything off it since then. */
  stoodAsNowAt(time: number): boolean
}

/** What was not paid with the order itself. One that does not tell counts as paid. */
function openOf({ alreadyPaid, ...order }: Partial<PurchaseOrder>): number {
  const { trueTotalAmount, otherCost, wipeZero } = order
  const total = getTotalAmount({ trueTotalAmount, otherCost, wipeZero })
  return add(total, -(alreadyPaid ?? total))
}

/** The latest first. */
function getLedgerSince({ supplierId = 0, businessTime = 0 }: Partial<PurchaseOrder>) {
  const period = { begin: businessTime, end: Date.now() }
  const query = ledgerQuery(SUPPLIER, supplierId, { period, businessSn: '' })
  return allPages((page) => getLedger(SUPPLIER, page, query))
}

/**
 * Who may not see his ledger knows only what he is owed today: that is still owed for the purchase, unless he
 * holds so much in advance that it must have covered it.
 */
const guessedBy = (balance: number, open: number) =>
  balance < 0 && -balance >= open ? open : Math.min(open, Math.max(balance, 0))

const amountsOf = (lines: readonly PurchaseLine[]) => goodsAmounts(lines, (line) => line.trueAmount)

const toEarlierReturn = ({ order, orderGood }: PurchaseDetail): EarlierReturn => ({
  goesBack: amountsOf(orderGood),
  letOff: order.wipeZero,
  notPaidOut: openOf(order),
})

/** The money of a purchase whose goods go back. Where not all is known of it, the user is told to check. */
export async function moneyOfPurchase(
  { order, orderGood }: { order: Partial<PurchaseOrder>; orderGood: readonly PurchaseLine[] },
  since?: readonly PurchaseDetail[],
): Promise<PurchaseMoney> {
  const { purchaseSn = '', supplierId: partyId, alreadyPaid, updateTime = Infinity } = order
  const open = openOf(order)
  const [returns, balance, ledger] = await Promise.all([
    since ?? unlessFailed(getReturnsSince(order)),
    open ? unlessFailed(getSupplierBalance(partyId)) : 0,
    open ? unlessFailed(getLedgerSince(order)) : [],
  ])
  const named = returns?.filter((one) => one.order.sourceSn) ?? []
  const numbers = named.map((one) => one.order.purchaseSn)
  const settled =
    balance !== undefined &&
    ledger &&
    settledSince(purchaseSn, { ledger, balance, returns: numbers })
  const { neverPaid, letOff } = settled || {
    neverPaid: guessedBy(balance ?? open, open),
    letOff: 0,
  }

  // A return that names no purchase may be of this one.
  const isSure = named.length === returns?.length && (settled || (balance ?? -1) > 0)
  if (open && balance !== 0 && !isSure) toastShow(UNCHECKED)

  const goods = amountsOf(orderGood)
  const cost = without(goods, partsOf(add(order.wipeZero, letOff), goods))
  return {
    ...leftOfSource({ goods, cost, neverPaid }, named.map(toEarlierReturn)),
    partyId,
    wasPaidBy: (time) => alreadyPaid === undefined || (open === 0 && updateTime <= time),
    stoodAsNowAt: (time) => letOff === 0 && updateTime <= time,
  }
}

/** Nothing where there is none, or no answer. */
export async function getMoneyOfPurchase(purchaseSn?: string) {
  const found = purchaseSn ? await unlessFailed(getPurchase(PURCHASE, purchaseSn)) : undefined
  return found && moneyOfPurchase(found)
}
