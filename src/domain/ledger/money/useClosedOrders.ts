import { unlessFailed } from '@/foundation/core/http'
import { allPages } from '@/foundation/core/http/allPages'
import type { PartyKind } from '../partyKind'
import type { MoneyEntry } from '../rules/moneyEntry'
import { reopened, settledBy } from '../rules/shares'
import type { OpenOrder } from '../types'

/** Whose money it is, and what is known of that. */
export interface PartyMoney {
  partyId: () => number
  /** In a correction: what the stored record settles of this party's orders. */
  bookedOrders?: () => readonly OpenOrder[]
  /** The balance that the entry would leave, where that is known. */
  balanceAfter?: () => number | undefined
}

interface ClosedOrdersOptions extends PartyMoney {
  entry: MoneyEntry
  /** Absent where this money closes no orders. */
  openOrders: PartyKind['openOrders']
}

/** Finds the orders that a money entry closes. Those that are not named with it would still ask for money. */
export function useClosedOrders({
  entry,
  openOrders,
  partyId,
  bookedOrders,
  balanceAfter,
}: ClosedOrdersOptions) {
  /** All that could be named, with what the stored record has closed open again. */
  async function listOpenOrders() {
    if (!openOrders?.canBeSettled()) return []
    const listed = await allPages((page) =>
      openOrders.list(page, { partyId: partyId(), ordersSn: '' }),
    )
    return reopened(listed, bookedOrders?.() ?? [], true)
  }

  /** Also what the user has not named, where the money settles it. */
  async function findClosed(balance: number): Promise<OpenOrder[]> {
    const { payOrCharge, receiptOrders } = entry
    const left = balanceAfter?.()
    // Where no money moves, the user alone says what it settles.
    if (left === undefined || left === balance || (left > 0 && !payOrCharge)) return receiptOrders
    return settledBy(receiptOrders, (await unlessFailed(listOpenOrders())) ?? [], left)
  }

  const figures = () => {
    const { payOrCharge, receiptAmount, discountAmount, receiptOrders } = entry
    return JSON.stringify([partyId(), payOrCharge, receiptAmount, discountAmount, receiptOrders])
  }
  let lastAttempt: { figures: string; closed: OpenOrder[] } | undefined

  /** An attempt without an answer may have closed its orders already. The same entry names them again. */
  async function closedOrders(balance: number, { isRepeat = false }): Promise<OpenOrder[]> {
    const entered = figures()
    if (isRepeat && lastAttempt?.figures === entered) return lastAttempt.closed
    const closed = await findClosed(balance)
    lastAttempt = { figures: entered, closed }
    return closed
  }

  return { listOpenOrders, closedOrders }
}
