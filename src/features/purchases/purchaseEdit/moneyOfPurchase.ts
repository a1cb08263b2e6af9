import {
  type EarlierReturn,
  goodsAmounts,
  leftOfSource,
  spreadOver,
  type SourceMoney,
  without,
} from '@/domain/documents/rules/sourceMoney'
import { getTotalAmount } from '@/domain/documents/rules/savedDocuments'
import { getLedgerSince } from '@/domain/ledger/api'
import { getSupplierBalance } from '@/features/suppliers/api'
import { SUPPLIER } from '@/features/suppliers/partyKind'
import { unlessFailed } from '@/foundation/core/http'
import { add } from '@/foundation/core/numbers/exact'
import { toastShow } from '@/foundation/platform'
import { getPurchase } from '../api'
import { PURCHASE } from '../kinds'
import { getReturnsSince, wayBackOf } from '../returnsSince'
import { neverPaidFor } from '../rules/neverPaid'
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

/** What of a purchase was never paid in money, and what payments have let off it. */
async function getSettled(order: Partial<PurchaseOrder>, returns: readonly PurchaseDetail[]) {
  const { supplierId = 0, businessTime = 0 } = order
  const open = openOf(order)
  if (open === 0) return { neverPaid: 0, letOff: 0, isSure: true }
  const [balance, ledger] = await Promise.all([
    unlessFailed(getSupplierBalance(supplierId)),
    unlessFailed(getLedgerSince(SUPPLIER, supplierId, businessTime)),
  ])
  if (balance === undefined) return { neverPaid: open, letOff: 0, isSure: false }
  const numbers = returns.map((one) => one.order.purchaseSn)
  const settled =
    ledger && neverPaidFor(order.purchaseSn ?? '', { ledger, balance, returns: numbers })
  if (settled) return { ...settled, isSure: true }
  // Who may not see his ledger knows only what he is owed today, or whether he holds enough to have covered it.
  const owed = add(balance, ...returns.map((one) => openOf(one.order)))
  const isCovered = owed < 0 && -owed >= open
  const neverPaid = isCovered ? open : Math.min(open, Math.max(owed, 0))
  return { neverPaid, letOff: 0, isSure: balance >= 0 }
}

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
  const returns = since ?? (await unlessFailed(getReturnsSince(order)))
  const own = returns?.filter((one) => one.order.sourceSn) ?? []
  const unnamed = returns?.filter((one) => !one.order.sourceSn)
  const { neverPaid, letOff, isSure } = await getSettled(order, own)
  const mayHaveMore = !unnamed || wayBackOf(orderGood, unnamed).some(({ wentBack }) => wentBack > 0)
  if (!isSure || (openOf(order) !== 0 && mayHaveMore)) toastShow(UNCHECKED)

  const goods = amountsOf(orderGood)
  const cost = without(goods, spreadOver(add(order.wipeZero, letOff), goods))
  const { supplierId: partyId, alreadyPaid, updateTime = Infinity } = order
  return {
    ...leftOfSource({ goods, due: cost, neverPaid }, own.map(toEarlierReturn)),
    partyId,
    wasPaidBy: (time) => alreadyPaid === undefined || (openOf(order) === 0 && updateTime <= time),
    stoodAsNowAt: (time) => letOff === 0 && updateTime <= time,
  }
}

/** Nothing where there is none, or no answer. */
export async function getMoneyOfPurchase(purchaseSn?: string) {
  const found = purchaseSn ? await unlessFailed(getPurchase(PURCHASE, purchaseSn)) : undefined
  return found && moneyOfPurchase(found)
}
