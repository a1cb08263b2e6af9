/*
 * Checks what a return of goods worth 100 comes to once exchanged goods, the discount of the
 * original sale, its unpaid part, points and rounding are counted. A row names only what differs
 * from a plain return, and the test body builds the lines and the source sale from it.
 */
import { expect, it } from 'vitest'
import { SAMPLE_POLICY, sampleLine } from '@/domain/lines/rules/sampleGoods'
import { GOODS_TRADE_TYPE, type OrderLine } from '@/domain/lines/rules/types'
import { returnMoney } from './returnMoney'
import type { SourceMoney } from './sourceMoney'
import type { WipeZero } from './wipeZero'

const { WHOLESALE, REJECT } = GOODS_TRADE_TYPE
/**
 * Returned goods count for the client and goods handed out against her, so 100 returned and 130 in
 * exchange make -30.
 */
const signOf = ({ type }: OrderLine) => (type === REJECT ? 1 : -1)
/**
 * The rounding is 0.3 whatever the amount, so a wipeZero of 0.3 shows that the company's rule was
 * applied.
 */
const rounding = { isOn: true, of: () => 0.3 }

interface Case {
  wipeZero?: WipeZero
  pointCash?: number
  /** What goes in exchange for goods of 100. */
  exchange?: number
  /** What of the same goods does. */
  swapped?: number
  /** What the sale of these goods had let off them, and what was never paid of the rest. */
  sold?: { letOff?: number; neverPaid?: number }
}

// The discount follows the share of goods that stays returned: 100 less 40 swapped is 60, and at
// 80 paid per 100 that makes 48 due and 12 let off.
it.each<[string, Case, Partial<ReturnType<typeof returnMoney>>]>([
  ['is rounded as the company does', {}, { due: 99.7, wipeZero: 0.3, paidOut: 99.7 }],
  ['is not where a part was let off', { sold: { letOff: 20 } }, { due: 80, wipeZero: 20 }],
  [
    'keeps what was typed instead',
    { sold: { letOff: 20 }, wipeZero: { amount: 5, by: 'user' } },
    { due: 95, wipeZero: 5, givenAway: 0 },
  ],
  [
    'is due to the shop, with what was let off',
    { exchange: 130, sold: { letOff: 20, neverPaid: 40 } },
    { due: -50, wipeZero: -20, staysOpen: 0, paidOut: 0 },
  ],
  [
    'comes to less than was let off',
    { exchange: 90, sold: { letOff: 20 } },
    { due: 0, wipeZero: 10, givenAway: 10 },
  ],
  [
    'lowers a debt first',
    { exchange: 50, sold: { letOff: 20, neverPaid: 10 } },
    { due: 30, staysOpen: 10, paidOut: 20 },
  ],
  ['is not where its sale let nothing off', { sold: {} }, { due: 100, wipeZero: 0 }],
  [
    'pays out no more than came in, whatever is typed',
    { sold: { neverPaid: 40 }, wipeZero: { amount: -5, by: 'user' } },
    { due: 105, paidOut: 60, staysOpen: 45 },
  ],
  [
    'takes the same goods in exchange',
    { swapped: 40, sold: { letOff: 20 } },
    { due: 48, wipeZero: 12 },
  ],
  [
    'has goods in exchange that points pay for',
    { exchange: 130, pointCash: 31, sold: { letOff: 0.5 } },
    { due: 0.5, wipeZero: 0.5 },
  ],
])('a return %s', (_, { exchange = 0, swapped = 0, sold, wipeZero, pointCash }, money) => {
  const lines = [
    sampleLine({ truePrice: 100, type: REJECT }),
    sampleLine({ truePrice: swapped, type: WHOLESALE }),
    sampleLine({ truePrice: exchange, type: WHOLESALE, goodsSn: 'B' }),
  ]
  // An empty sold still yields a source, one that let nothing off, while a missing sold passes
  // none. That separates the row with wipeZero 0 from the rounded one.
  const { letOff = 0, neverPaid = 0 } = sold ?? {}
  const source: SourceMoney = { goods: { A: 100 }, due: { A: 100 - letOff }, neverPaid }
  const terms = {
    policy: { ...SAMPLE_POLICY, signOf },
    source: sold && source,
    header: { otherCost: 0, wipeZero },
    pointCash,
    rounding,
  }
  // Only the fields a row lists are compared; the others may hold anything.
  expect(returnMoney({ lines, ...terms })).toMatchObject(money)
})
