import { add, leftOrZero, product, quotient, roundHalfUp } from '@/foundation/core/numbers/exact'
import { amountPlaces, lineAmount, totalAmountOf } from '@/domain/lines/rules/lines'
import type { LinePolicy } from '@/domain/lines/rules/policy'
import type { OrderLine } from '@/domain/lines/rules/types'
import {
  type GoodsAmounts,
  goodsAmounts,
  inAll,
  partFor,
  type SourceMoney,
  without,
} from './sourceMoney'
import { orderTotals } from './totals'
import { type Rounding, type WipeZero, wipeZeroOf } from './wipeZero'

export interface Return {
  lines: readonly OrderLine[]
  policy: LinePolicy
  /** Missing where the goods are of no known sale or purchase. */
  source?: SourceMoney
  /** The return is not for the client of its source, who alone has a debt or a balance for it. */
  isForAnother?: boolean
  /** Points that pay for goods in exchange. */
  pointCash?: number
  header: { otherCost: number; wipeZero?: WipeZero }
  rounding: Rounding
}

/** What a return comes to. */
export interface ReturnMoney {
  /** Below 0 the goods in exchange cost more than those that go back, and it is due to the shop. */
  due: number
  wipeZero: number
  /** The company's rounding decides the wipe-zero, as nothing tells what was let off the goods. */
  isRounded: boolean
  /** What was let off beyond the amount due. This return cannot collect it. */
  givenAway: number
  /** What of the amount due is not paid out: it lowers her debt or stands to her credit. */
  staysOpen: number
  paidOut: number
}

/**
 * What goes back is taken first from what never came in as money, as it is owed or a balance has paid it, and
 * from what has gone back online. What is not of the source was paid elsewhere, and is paid out beside it.
 */
function shareOfSource(
  { goods, due, refunded = {}, neverPaid, paidByDraft }: SourceMoney,
  { lines, policy, header, isForAnother }: Omit<Return, 'rounding'>,
) {
  const places = amountPlaces(policy)
  const rounded = (amount: Parameters<typeof roundHalfUp>[0]) => roundHalfUp(amount, places)
  const amountsOf = (sign: number) =>
    goodsAmounts(lines, (line) => (policy.signOf(line) === sign ? lineAmount(line, policy) : 0))
  const partOf = (amounts: GoodsAmounts, some: GoodsAmounts) => inAll(partFor(amounts, some, goods))
  /** Rounded by what is left, so that several returns add up to the whole. */
  const shareOf = (amounts: GoodsAmounts, some: GoodsAmounts) =>
    add(rounded(inAll(amounts)), -rounded(add(inAll(amounts), -partOf(amounts, some))))
  const goesBack = amountsOf(1)
  // What is swapped for the same goods stays sold, but a refund was for those that go back.
  const notSwapped = without(goesBack, amountsOf(-1))
  const ownDue = shareOf(due, notSwapped)
  const letOff = add(partOf(goods, notSwapped), -ownDue)
  const online = shareOf(refunded, goesBack)
  const open = rounded(neverPaid)
  const byPart = rounded(quotient(product(open, ownDue), inAll(due)))
  const kept = Math.min(isForAnother ? byPart : open, leftOrZero(ownDue, online))
  const notPaidOut = add(online, kept)
  // Nothing can stay open between her and another, so what was not paid is not due.
  if (isForAnother) return { letOff: add(letOff, notPaidOut), notPaidOut: 0, most: Infinity }
  const beside = add(inAll(goesBack), -partOf(goods, goesBack), header.otherCost)
  const inTill = rounded(leftOrZero(add(inAll(due), -inAll(refunded)), neverPaid))
  return { letOff, notPaidOut, most: paidByDraft ?? add(inTill, beside) }
}

/**
 * Only the difference between what goes back and what goes in exchange is due, to either side. Unless the
 * user has typed a wipe-zero, it is the goods' part of what was let off them: that comes off what is paid
 * back, and is added where the other side pays.
 */
export function returnMoney({ rounding, ...terms }: Return): ReturnMoney {
  const { lines, policy, source, header, pointCash } = terms
  const goesBack = add(totalAmountOf(lines, policy), pointCash)
  const isDueToShop = goesBack < 0
  const totals = orderTotals(Math.abs(goesBack), { otherCost: header.otherCost })
  const { beforeWipeZero } = totals
  const ofSource = source && shareOfSource(source, terms)
  const { letOff, notPaidOut, most } = ofSource ?? { letOff: 0, notPaidOut: 0, most: Infinity }
  const isTyped = header.wipeZero?.by === 'user'
  const isRounded = !source || (source.paidByDraft !== undefined && letOff === 0)
  const share = isDueToShop ? -letOff : Math.min(letOff, beforeWipeZero)
  const wipeZero = isTyped || isRounded ? wipeZeroOf(header.wipeZero, rounding, totals) : share
  const due = leftOrZero(beforeWipeZero, wipeZero)
  const givenAway = isTyped ? 0 : leftOrZero(letOff, Math.abs(share))
  const decided = { wipeZero, isRounded, givenAway }
  if (isDueToShop) return { ...decided, due: -due, staysOpen: 0, paidOut: 0 }
  const paidOut = Math.min(leftOrZero(due, notPaidOut), most)
  return { ...decided, due, staysOpen: leftOrZero(due, paidOut), paidOut }
}

/**
 * A return was stored with its goods' part of what was let off their sale or purchase, and goes on following that.
 * Another wipe-zero was typed.
 */
export function typedWipeZero(stored: number, { header, ...terms }: Return): WipeZero | undefined {
  const { wipeZero } = returnMoney({ ...terms, header: { otherCost: header.otherCost } })
  const amount = roundHalfUp(stored, amountPlaces(terms.policy))
  return amount === wipeZero ? undefined : { amount, by: 'user' }
}
