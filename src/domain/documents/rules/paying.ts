import { add, leftOrZero, sum } from '@/foundation/core/numbers/exact'
import type { SettlementAccount } from '@/domain/accounts/types'
import {
  accountFields,
  type CombinedPay,
  isCollected,
  payDifference,
  payByFirst,
  totalPaid,
} from './payments'
import { isFromBalance, withBalanceInDue } from './payWays'
import { checkOrderEditAlreadyPaidLimit, defaultAlreadyPaid } from './totals'

/** The other side of a document. */
export interface Party {
  /** 0 for an anonymous one, and for one who is not on file yet. */
  id: number
  /** Empty for an anonymous one. */
  name: string
  /** Below 0 money is held for her, which then pays first. Left out where it does not. */
  banlance?: number
}

/** What the payments of a document are held against. */
export interface Charge {
  /** What is due, less what receipts have settled since. */
  toPay: number
  party: Party
  /** The user's setting that named parties start with nothing paid. */
  zeroPaid: boolean
  /**
   * Of a refund, what was never paid for the goods, or is not there any more. It lowers her debt or
   * stands to her credit.
   */
  staysOpen?: number
  /** Takes the place of a balance that is not this party's. */
  moneyAccount?: SettlementAccount
}

/** What becomes of the payments when the document comes to something else. */
export interface PayPlan {
  /**
   * - usual: nothing has come in yet, so the usual payment is worked out anew;
   * - chosen: an amount that was set stays, and "全款" follows;
   * - sold: the money is in. Less due lowers it, and more due stays open.
   */
  follows: 'usual' | 'chosen' | 'sold'
  /** What a new amount due adds or takes off goes to the first payment, beside the second. */
  keepsSecond?: boolean
}

/** Where the money of a document stands. */
export interface Paying {
  readonly payments: readonly CombinedPay[]
  /** The same as they were entered, whatever the amount due has made of them since. */
  readonly entered: readonly CombinedPay[]
  /** Whose payments they were then. Only her own balance can pay. */
  readonly payer: Party
  /** What the user has chosen to pay: all that is due, an amount, or one that it was stored with. */
  readonly chosen?: 'all' | 'amount' | 'stored'
  /** What was due then, less what receipts have settled since. */
  readonly due: number
  /** When it was sold, more came in than was due. The rest is hers, whatever the document comes to. */
  readonly isBeyondDue: boolean
}

/**
 * A draft comes to something else once the company has lowered its decimal places. What paid for all of it
 * still does, and nothing pays for more than it comes to now.
 */
function payAnew(
  payments: readonly CombinedPay[],
  dueBefore: number,
  { toPay, staysOpen = 0 }: Charge,
) {
  const paid = totalPaid(payments)
  if (dueBefore === toPay || paid === 0 || paid > dueBefore) return payments
  const most = leftOrZero(toPay, staysOpen)
  return payDifference(payments, paid === dueBefore ? most : Math.min(paid, most))
}

/** What a document is opened with. `hasCome` tells that it is money which the user never entered. */
export function openPaying(
  stored: readonly CombinedPay[],
  charge: Charge,
  { follows }: PayPlan,
  { hasCome = false, isNew = false, dueBefore = charge.toPay } = {},
): Paying {
  const { toPay, party } = charge
  const isIn = hasCome || follows === 'sold'
  const payments = isIn ? stored : payAnew(stored, dueBefore, charge)
  const paid = totalPaid(payments)
  const storedChoice = !hasCome && paid === toPay ? 'all' : 'stored'
  return {
    payments,
    entered: payments,
    payer: party,
    chosen: isNew && !hasCome ? undefined : storedChoice,
    due: toPay,
    isBeyondDue: follows === 'sold' && paid > toPay,
  }
}

interface Sold {
  partyId: number
  leftOpen: number
  paidFromBalance: number
  receiptFinished: number
}

/** What a sold document has left open on this party's account, and taken out of what she had in hand. */
export function bookedBefore(booked: Sold | undefined, partyId: number) {
  if (booked?.partyId !== partyId) return { open: 0, fromBalance: 0 }
  const open = add(booked.leftOpen, -booked.receiptFinished)
  return { open, fromBalance: booked.paidFromBalance }
}

interface OnAccount {
  /** Below 0 money is held for her: as the order was shown to the user, and now. */
  shown: number
  balance: number
  /** What stays open. */
  unpaid: number
  /** That, and what her balance is to pay itself. */
  onAccount: number
  before: ReturnType<typeof bookedBefore>
  /**
   * - sold: what it had left open is no news, only what it has grown by must be in hand;
   * - draft: it does not tell what her money in hand was to cover.
   */
  was?: 'sold' | 'draft'
}

/**
 * What is to be paid from her money in hand, unless that suffices. Another sale may have used it up since the
 * order was shown as covered, or was put aside as a draft.
 */
export function notInHand({ shown, balance, unpaid, onAccount, before, was }: OnAccount): number {
  const fromBalance = add(onAccount, -unpaid, -before.fromBalance)
  const added = add(fromBalance, unpaid, -before.open)
  const wasShownCovered = added <= -shown && (was !== 'sold' || added > 0)
  const wasCovered = wasShownCovered || (was === 'draft' && shown < 0)
  const amount = wasCovered ? added : fromBalance
  const owed = wasCovered ? balance : add(balance, -before.open)
  return amount > 0 && sum([owed, amount]).gt(0) ? amount : 0
}

/** The money that came in with a sold document, and that neither its payments nor the amount due account for. */
export function takenBack(
  booked: { paid: number; paidFromBalance: number },
  payments: readonly CombinedPay[],
  due: number,
): number {
  const stays = Math.max(totalPaid(payments.filter((one) => !isFromBalance(one))), due)
  return Math.max(add(booked.paid, -booked.paidFromBalance, -stays), 0)
}

/** A new party gets her id from a draft's save, and stays the same one. */
export const isSameParty = (one: Party, other: Party) =>
  one.name === other.name && (one.id === other.id || one.id === 0 || other.id === 0)

/** What one party's balance was to pay, nobody has paid for the next. */
function withoutOthersBalance({ entered, payer }: Paying, { party, moneyAccount }: Charge) {
  if (party.name && isSameParty(payer, party)) return entered
  return entered.map((payment) =>
    isFromBalance(payment) && !isCollected(payment)
      ? { ...payment, ...accountFields(moneyAccount), amount: 0, mayBePrepaid: false }
      : payment,
  )
}

/** All that is due, less what is in hand or stays open. */
export function usuallyPaid({ toPay, party, zeroPaid, staysOpen = 0 }: Charge): number {
  const { id: clientId, banlance: clientBanlance = 0 } = party
  const wanted = defaultAlreadyPaid(toPay, { clientId, clientBanlance, zeroPaid })
  return wanted > staysOpen ? add(wanted, -staysOpen) : 0
}

function follow(paying: Paying, charge: Charge, plan: PayPlan): Paying {
  const entered = withoutOthersBalance(paying, charge)
  const { toPay, party } = charge
  if (plan.follows === 'sold') {
    // Correcting a document must not book money that nobody has handed over, nor lose any that was.
    // Only the anonymous pay whatever is due.
    const staysIn = party.name && (paying.isBeyondDue || totalPaid(entered) <= toPay)
    // What her balance has paid goes back by itself, and money only by hand.
    const lowered = () => payDifference(withBalanceInDue(entered, toPay), toPay)
    return { ...paying, payments: staysIn ? entered : lowered() }
  }
  if (plan.follows === 'chosen' && paying.chosen) {
    return { ...paying, payments: paying.chosen === 'all' ? payByFirst(entered, toPay) : entered }
  }
  const pay = plan.keepsSecond ? payDifference : payByFirst
  const payments = pay(entered, usuallyPaid(charge))
  return { ...paying, payments, entered: payments, payer: party, chosen: undefined }
}

/** The payments once the amount due or the party has changed. */
export function followCharge(paying: Paying, charge: Charge, plan: PayPlan): Paying {
  const followed = follow(paying, charge, plan)
  const { toPay: due } = charge
  return { ...followed, payments: withBalanceInDue(followed.payments, due), due }
}

/** The payments as the user wants them from now on. */
export const enterPaying = (
  paying: Paying,
  given: Required<Pick<Paying, 'chosen' | 'entered' | 'payer'>>,
): Paying => ({ ...paying, ...given, payments: given.entered, isBeyondDue: false })

/**
 * The payments with another account, way or number. What was entered for them comes back with the
 * amount due.
 */
export function withPayments(
  paying: Paying,
  payments: readonly CombinedPay[],
  payer: Party,
): Paying {
  const { payments: shown, entered } = paying
  const isAsShown =
    payments.length === shown.length &&
    payments.every(({ amount }, place) => amount === shown[place]?.amount)
  if (!isAsShown) return { ...paying, payments, entered: payments, payer, isBeyondDue: false }
  const amountAt = (place: number) => {
    const [was, now] = [entered[place], shown[place]]
    return (was?.accountId === now?.accountId ? was : now)?.amount ?? 0
  }
  return {
    ...paying,
    payments,
    entered: payments.map((payment, place) => ({ ...payment, amount: amountAt(place) })),
    payer,
  }
}

/** All that is due, or for the second payment all that is left. */
export function fullAmountOf(payments: readonly CombinedPay[], payment: CombinedPay, due: number) {
  const others = payments.filter((other) => other !== payment)
  return payment === payments[0] ? due : leftOrZero(due, totalPaid(others))
}

/** The first payment in full leaves nothing for the second. */
export function payInFull(payments: readonly CombinedPay[], payment: CombinedPay, due: number) {
  if (payment === payments[0]) return payByFirst(payments, due)
  const amount = fullAmountOf(payments, payment, due)
  return payments.map((other) => (other === payment ? { ...other, amount } : other))
}

/** What was paid in full stays so. Of a part payment, the first keeps what was entered for it. */
export function withoutSecond([first, second]: readonly CombinedPay[], due: number) {
  if (!first) return []
  const isInFull = second && second.amount > 0 && totalPaid([first, second]) === due
  return isInFull ? payByFirst([first], due) : [first]
}

/**
 * Why a sold document cannot be saved with what is paid, if so. What was stored with it has come in,
 * also where that is more than it comes to now.
 */
export const checkPaidWhenSold = (
  paid: number,
  stored: number,
  order: Parameters<typeof checkOrderEditAlreadyPaidLimit>[2],
): string | undefined =>
  paid <= stored ? undefined : checkOrderEditAlreadyPaidLimit(paid, 0, order)
