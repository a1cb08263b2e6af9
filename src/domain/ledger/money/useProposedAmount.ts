import { unlessFailed } from '@/foundation/core/http'
import { sumBy } from '@/foundation/core/numbers/exact'
import { withSpinner } from '@/foundation/platform'
import { balanceAfter } from '../rules/moneyEntry'
import {
  type Amounts,
  calcReceiptTotalAmount,
  settledBy,
  surplusOf,
  withSettledAmounts,
} from '../rules/shares'
import type { OpenOrder } from '../types'
import { type useAmountAndShares, without } from './useAmountAndShares'

interface ProposedAmountOptions {
  entry: Amounts
  places: number
  amounts: ReturnType<typeof useAmountAndShares>
  listOpenOrders: () => Promise<OpenOrder[]>
}

/** Proposes an amount from what is owed and open, and does so anew when a colleague has changed that. */
export function useProposedAmount({
  entry,
  places,
  amounts,
  listOpenOrders,
}: ProposedAmountOptions) {
  const listUnlessFailed = async () => (await unlessFailed(listOpenOrders())) ?? []

  function proposeDebt(balance: number, open: OpenOrder[], asked?: readonly OpenOrder[]) {
    const settled = settledBy(withSettledAmounts(asked ?? []), open, Math.min(balance, 0))
    amounts.propose(settled, asked, Math.max(entry.payOrCharge ? -balance : balance, 0))
  }

  async function settleAll(balance: number) {
    proposeDebt(balance, entry.payOrCharge ? [] : await withSpinner(listOpenOrders()))
  }

  /** They ask for no more than is owed in all. */
  async function settleOrders(orders: readonly OpenOrder[], balance?: number) {
    amounts.propose(orders, orders)
    const total = calcReceiptTotalAmount(entry.receiptOrders)
    if (balance === undefined || total <= Math.max(balance, 0)) return
    proposeDebt(balance, await listUnlessFailed(), orders)
  }

  /** The same way as before, without what she has taken off. */
  async function proposeAgain(
    balance: number,
    findOrders: (orders: readonly OpenOrder[]) => Promise<OpenOrder[]>,
  ) {
    const { asked, takenOff } = amounts.wishes()
    if (asked) await settleOrders(await findOrders(asked), balance)
    else proposeDebt(balance, entry.payOrCharge ? [] : await listUnlessFailed())
    amounts.setOrders(without(entry.receiptOrders, takenOff))
  }

  /**
   * An amount that she has not typed may count on money that was paid before. Where a colleague has used
   * that for something else, the amount pays what it can, as if she had typed it.
   */
  async function keepToCredit(balance: number) {
    const lacking = -surplusOf(entry, places)
    const isAllPaid = balanceAfter(balance, entry) <= 0
    if (amounts.isAmountGiven.value || lacking <= 0 || isAllPaid) return
    const credit = sumBy(await listUnlessFailed(), (order) => order.receiptRemain).minus(balance)
    if (credit.lt(lacking)) amounts.typeAmount('receiptAmount', entry.receiptAmount)
  }

  return { settleAll, settleOrders, proposeAgain, keepToCredit }
}
