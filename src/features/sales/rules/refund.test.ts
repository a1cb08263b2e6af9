import { expect, it } from 'vitest'
import { followCharge, openPaying } from '@/domain/documents/rules/paying'
import { type CombinedPay, newPayment } from '@/domain/documents/rules/payments'
import { BALANCE_ACCOUNT } from '@/domain/documents/rules/payWays'
import { sum, toNumber } from '@/foundation/core/numbers/exact'
import { letOffShare, neverPaidInDraft, settledSaleOf } from './refund'

interface Case {
  name: string
  sale: {
    totalAmount: number
    coupon?: number
    points?: number
    wipeZero?: number
    /** Still owed. */
    open?: number
    fromBalance?: number
  }
  isRefunded?: boolean
  comesBack: number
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
    sale: { totalAmount: 53.5 },
    isRefunded: true,
    comesBack: 53.5,
    starts: [53.5, 0, 53.5],
  },
])('$name', ({ sale, isRefunded, comesBack, starts }) => {
  const { totalAmount, coupon = 0, points = 0, wipeZero = 0, open } = sale
  const order = { totalAmount, couponPromotionAmount: coupon, promotionAmount: points, wipeZero }
  const settled = settledSaleOf(order, [fromBalance(sale.fromBalance ?? 0)], open)

  const due = toNumber(sum([comesBack, -letOffShare(settled, comesBack, 2)]))
  const staysOpen = isRefunded ? Infinity : settled.neverPaid
  const charge = { toPay: due, party: { id: 5, name: 'Anna' }, zeroPaid: false, staysOpen }
  const plan = { follows: 'usual', keepsSecond: true } as const
  const opened = openPaying([newPayment(undefined)], charge, plan, { isNew: true })
  const paidOut = followCharge(opened, charge, plan).payments[0]?.amount ?? NaN

  expect([due, paidOut, toNumber(sum([due, -paidOut]))]).toEqual(starts)
})

it.each([
  ['a refund that paid out a part', false, false, 60, 40],
  ['a refund with money received instead', false, true, 60, 100],
  ['an exchange that she paid for', true, true, 100, 0],
])('%s was stored with that much never paid', (_draft, isDueToShop, isPaidToShop, paid, open) => {
  expect(neverPaidInDraft({ isDueToShop, isPaidToShop }, 100, paid)).toBe(open)
})
