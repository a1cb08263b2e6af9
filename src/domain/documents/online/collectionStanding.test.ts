/*
 * Plays short histories of an order's online payments and checks where they end. A history is a
 * list of steps, each turning one standing into the next, so their order matters. The first table
 * checks what the next tap does, the second which payments count as collected.
 */
import { expect, test } from 'vitest'
import { type CombinedPay, newPayment, type PayWay } from '../rules/payments'
import {
  charging,
  type CollectionStanding,
  heard,
  leftToItself,
  nextTap,
  openedAgain,
  started,
} from './collectionStanding'
import type { TradeStatus } from './types'

/**
 * Steps return a new standing or the one they were given, so the constants below can be shared
 * between cases.
 */
type Step = (standing: CollectionStanding) => CollectionStanding

const payment = (type: PayWay, amount: number): CombinedPay => ({
  ...newPayment(undefined),
  type,
  amount,
})
const SCAN = payment('barpay', 10)
const CARD = payment('pos', 15.4)
/** As a back end may give back a draft's payment that nobody has collected. */
const SAVED_SCAN: CombinedPay = { ...SCAN, payType: 'cash', tradeStatus: 'success' }

/**
 * Charges first, because `started` changes nothing on an order without a charge. Only a scan is
 * awaited; a card's trade is in doubt from the start.
 */
const start =
  (payType: PayWay): Step =>
  (standing) =>
    started(charging(standing), { tradeSn: 'T1', payType }, payType === 'barpay')
/**
 * Without a status it stands for news that says nothing certain. Every `payType` but "pos" is
 * matched to the scan.
 */
const hear =
  (tradeStatus?: TradeStatus, payType = 'wxpayScanPay'): Step =>
  (standing) =>
    heard(standing, { payType, tradeStatus })
/**
 * Changes what the order is to be paid with and leaves the charge alone, which still holds the
 * payments it was made for.
 */
const pays =
  (...payments: CombinedPay[]): Step =>
  ({ charge }) => ({ payments, charge })

const play = (payments: CombinedPay[], steps: Step[]) =>
  steps.reduce<CollectionStanding>((before, step) => step(before), { payments })

const scan = start('barpay')
/**
 * The scan's 10 and the card's 15.4 together.
 */
const inCash = pays(payment('cash', 25.4))

/** What the next tap does with the same order, and with one that was changed since the last charge. */
test.each<[string, Step[], same: string, changed?: string]>([
  ['was never charged', [], 'charge'],
  ['is paid in cash', [inCash], 'sell'],
  ['was opened again', [openedAgain], 'charge'],
  ['was opened again, to be paid in cash', [openedAgain, inCash], 'ask'],
  ['was charged, but the answer was lost', [charging], 'charge'],
  ['was charged without an answer, and is paid in cash now', [charging, inCash], 'ask'],
  ['has a client who types her password', [scan, hear('wait')], 'awaitTrade', 'ask'],
  ['has a client who types, and is paid in cash now', [scan, inCash], 'ask'],
  ['has a trade of which nothing is known', [scan, hear()], 'awaitTrade', 'ask'],
  ['has a trade that timed out', [scan, hear('wait'), leftToItself], 'charge'],
  ['has a trade that timed out, and is paid in cash', [scan, leftToItself, inCash], 'ask'],
  ['has a closed trade', [scan, hear('close'), leftToItself], 'charge'],
  ['has a closed trade, and is paid in cash now', [scan, hear('close'), inCash], 'sell'],
  ['has a trade that was wrongly taken for closed', [scan, hear('close'), hear(), inCash], 'ask'],
  ['is paid by its trade', [scan, hear('success')], 'sell'],
  ['was saved as if paid in cash', [pays(SAVED_SCAN)], 'charge'],
  ['was saved so, and is paid by its trade', [pays(SAVED_SCAN), scan, hear('success')], 'sell'],
])('an order that %s', (_name, steps, same, changed = same) => {
  // The second answer is for an order changed since its charge. After `scan` and "wait" the charge
  // is still awaited and 10 is due, so the same order gives "awaitTrade" and a changed one "ask".
  // After "close" and cash the charge is over and nothing is due, so both give "sell".
  const standing = play([SCAN], steps)
  expect([nextTap(standing, true), nextTap(standing, false)]).toEqual([same, changed])
})

// A success is booked on the payments as they were charged. Where cash has replaced them since, it
// brings back both the scan and the card, the scan as paid. It also drops the charge, so the same
// news told again finds none and changes nothing.
test.each<[string, Step[], collected: CombinedPay[], open: CombinedPay[]]>([
  ['a scan beside a card', [scan, hear('success')], [SCAN], [CARD]],
  [
    'both, and then the news of the first again',
    [scan, hear('success'), start('pos'), hear('success', 'pos'), hear('success')],
    [SCAN, CARD],
    [],
  ],
  [
    'the first only, whose trade does not answer for the card',
    [scan, hear('success'), charging, hear('success')],
    [SCAN],
    [CARD],
  ],
  [
    'late what has become cash since',
    [scan, leftToItself, inCash, hear('success')],
    [SCAN],
    [CARD],
  ],
  ['late after it was given up', [scan, hear('close'), hear('success')], [SCAN], [CARD]],
])('a client pays %s', (_name, steps, collected, open) => {
  const { payments } = play([SCAN, CARD], steps)
  // A collected payment also carries `payType: undefined`, which `toEqual` treats like a missing
  // field.
  expect(payments).toEqual([
    ...collected.map((one) => ({ ...one, tradeStatus: 'success' })),
    ...open,
  ])
})
