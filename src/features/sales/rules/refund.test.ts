/*
 * Takes a sale and the worth of its returned goods through the refund rules and then the paying
 * rules, to check what a new return starts with. Each case becomes an order with one line of goods
 * and one balance payment, which settledSaleOf reduces to what was let off, what is not in the
 * till and what is open. From that, letOffShare gives the amount due, neverPaidOf the part to hold
 * back, and openPaying with followCharge the first payment. A smaller table checks
 * neverPaidInDraft on plain numbers.
 */
import { expect, it } from 'vitest'
import { followCharge, openPaying } from '@/domain/documents/rules/paying'
import { type CombinedPay, newPayment } from '@/domain/documents/rules/payments'
import { BALANCE_ACCOUNT } from '@/domain/documents/rules/payWays'
import { sum, toNumber } from '@/foundation/core/numbers/exact'
import { letOffShare, neverPaidInDraft, neverPaidOf, settledSaleOf } from './refund'

interface Case {
  name: string
  sale: {
    /**
     * Becomes the amount of the sale's only line, before coupon, points and small change are taken
     * off.
     */
    totalAmount: number
    coupon?: number
    points?: number
    wipeZero?: number
    /** Still open on it. */
    open?: number
    fromBalance?: number
    /** Let off by a receipt. */
    discount?: number
    /** Given back online since. */
    refunded?: number
  }
  /** What she owes in all, where that is not what is open. */
  owed?: number
  /**
   * Worth of the returned goods before any let-off. It may exceed totalAmount, as 100 against 40
   * in the last case.
   */
  comesBack: number
  /** Bought at another time. */
  othersComeBack?: number
  /** 应退, 实退 and 本单未退. */
  starts: [due: number, paidOut: number, leftOpen: number]
}

const fromBalance = (amount: number): CombinedPay => ({
  ...newPayment(undefined),
  accountName: BALANCE_ACCOUNT,
  amount,
})

it.each<Case>([
  {
    name: 'the small change that was let off does not come back',
    sale: { totalAmount: 25.4, wipeZero: 0.4 },
    comesBack: 25.4,
    starts: [25, 25, 0],
  },
  {
    name: 'nor does what points paid',
    sale: { totalAmount: 81.7, points: 31 },
    comesBack: 81.7,
    starts: [50.7, 50.7, 0],
  },
  {
    name: 'half of the goods have half of the coupon',
    sale: { totalAmount: 81.7, coupon: 10 },
    comesBack: 40.85,
    starts: [35.85, 35.85, 0],
  },
  {
    name: 'freight was paid, and is not for the goods',
    sale: { totalAmount: 105.17, coupon: 10, wipeZero: 5.67 },
    comesBack: 105.17,
    starts: [89.5, 89.5, 0],
  },
  {
    name: 'what she still owes is not paid out',
    sale: { totalAmount: 100, open: 40 },
    comesBack: 100,
    starts: [100, 60, 40],
  },
  {
    name: 'less comes back than she owes',
    sale: { totalAmount: 100, open: 40 },
    comesBack: 30,
    starts: [30, 0, 30],
  },
  {
    name: 'nothing was paid',
    sale: { totalAmount: 240, open: 240 },
    comesBack: 240,
    starts: [240, 0, 240],
  },
  {
    name: 'what she paid beyond the sale stays in her hand',
    sale: { totalAmount: 58, open: -442 },
    comesBack: 58,
    starts: [58, 58, 0],
  },
  {
    name: 'her balance gets back what it paid',
    sale: { totalAmount: 26, fromBalance: 26 },
    comesBack: 26,
    starts: [26, 0, 26],
  },
  {
    name: 'she has been refunded online since',
    sale: { totalAmount: 53.5, refunded: 53.5 },
    comesBack: 20,
    starts: [20, 0, 20],
  },
  {
    name: 'of two shop orders in one sale, one was refunded online',
    sale: { totalAmount: 153.5, refunded: 53.5 },
    comesBack: 153.5,
    starts: [153.5, 100, 53.5],
  },
  {
    name: 'an earlier return has set off what is open',
    sale: { totalAmount: 50.8, open: 6.5 },
    owed: 0,
    comesBack: 25.4,
    starts: [25.4, 25.4, 0],
  },
  {
    name: 'a receipt that named no order has paid a part of it',
    sale: { totalAmount: 89, open: 89 },
    owed: 30,
    comesBack: 89,
    starts: [89, 59, 30],
  },
  {
    name: 'her balance has paid one half, and gets half of each return',
    sale: { totalAmount: 37.8, fromBalance: 18.9 },
    comesBack: 18.9,
    starts: [18.9, 9.45, 9.45],
  },
  {
    name: 'of what she has paid, her balance has paid a quarter',
    sale: { totalAmount: 100, open: 20, fromBalance: 20 },
    comesBack: 100,
    starts: [100, 60, 40],
  },
  {
    name: 'a receipt has let off a part',
    sale: { totalAmount: 89, discount: 20 },
    comesBack: 89,
    starts: [69, 69, 0],
  },
  {
    name: 'other goods have no part in what was let off',
    sale: { totalAmount: 143, coupon: 50 },
    comesBack: 35.92,
    othersComeBack: 98.88,
    starts: [122.24, 122.24, 0],
  },
  {
    name: 'more of the same goods than this sale had',
    sale: { totalAmount: 40, coupon: 10 },
    comesBack: 100,
    starts: [90, 90, 0],
  },
])('$name', ({ sale, owed, comesBack, othersComeBack = 0, starts }) => {
  // The discount stays undefined where a case has none, since settledSaleOf puts 0 in its place.
  const { totalAmount, coupon = 0, points = 0, wipeZero = 0, open = 0, discount, refunded } = sale
  // Small change is handed over in wipeZero alone: 105.17 with a coupon of 10 and 5.67 wiped has a
  // trueTotalAmount of 95.17, not 89.5.
  const order = {
    trueTotalAmount: toNumber(sum([totalAmount, -coupon, -points])),
    otherCost: 0,
    couponPromotionAmount: coupon,
    promotionAmount: points,
    wipeZero,
    receiptRemain: open,
  }
  const orderGood = [{ goodsSn: 'A', trueAmount: totalAmount }]
  // Without money from her balance this payment is 0, which takes nothing out of the till.
  const saleCombinedPays = [fromBalance(sale.fromBalance ?? 0)]
  // An open amount below 0, such as -442, counts as 0 here, so what she overpaid does not raise
  // the refund.
  const settled = settledSaleOf({ order, orderGood, saleCombinedPays }, { discount, refunded })

  // B is not among the sale's goods, so it must take no share of the coupon: 35.92 of 143 bears
  // 12.56 of the 50, and 35.92 + 98.88 - 12.56 leaves 122.24.
  const returned = new Map([
    ['A', comesBack],
    ['B', othersComeBack],
  ])
  const due = toNumber(sum([comesBack, othersComeBack, -letOffShare(settled, returned, 2)]))
  // With 40 open and only 30 coming back, 30 stays open and nothing is paid out. A given owed can
  // lower this: 89 open but 30 owed holds back 30.
  const staysOpen = neverPaidOf(settled, { due, owed }, 2)
  const charge = { toPay: due, party: { id: 5, name: 'Anna' }, zeroPaid: false, staysOpen }
  const plan = { follows: 'usual', keepsSecond: true } as const
  const opened = openPaying([newPayment(undefined)], charge, plan, { isNew: true })
  // NaN equals none of the expected amounts, so a missing payment fails the case instead of
  // passing for a payout of 0.
  const paidOut = followCharge(opened, charge, plan).payments[0]?.amount ?? NaN

  expect([due, paidOut, toNumber(sum([due, -paidOut]))]).toEqual(starts)
})

// Money counts only when it went the way it was due: 60 paid out of 100 leaves 40, but 60 received
// on a refund leaves the full 100.
it.each([
  ['a refund that paid out a part', false, false, 60, 40],
  ['a refund with money received instead', false, true, 60, 100],
  ['an exchange that she paid for', true, true, 100, 0],
])('%s was stored with that much never paid', (_draft, isDueToShop, isPaidToShop, paid, open) => {
  expect(neverPaidInDraft({ isDueToShop, isPaidToShop }, 100, paid)).toBe(open)
})
