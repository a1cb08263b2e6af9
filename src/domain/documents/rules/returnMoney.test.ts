import { expect, it } from 'vitest'
import { SAMPLE_POLICY, sampleLine } from '@/domain/lines/rules/sampleGoods'
import { GOODS_TRADE_TYPE, type OrderLine } from '@/domain/lines/rules/types'
import { returnMoney, type SourceMoney } from './returnMoney'
import type { WipeZero } from './wipeZero'

const { WHOLESALE, REJECT } = GOODS_TRADE_TYPE
const signOf = ({ type }: OrderLine) => (type === REJECT ? 1 : -1)
const rounding = { isOn: true, of: () => 0.3 }

interface Case {
  wipeZero?: WipeZero
  pointCash?: number
  /** What goes in exchange for goods of 100. */
  exchange?: number
  /** Beside them, of what these goods were sold for. */
  source?: Partial<SourceMoney>
}

it.each<[string, Case, Partial<ReturnType<typeof returnMoney>>]>([
  ['is rounded as the company does', {}, { due: 99.7, wipeZero: 0.3, paidOut: 99.7 }],
  ['is not where a part was let off', { source: { letOff: 20 } }, { due: 80, wipeZero: 20 }],
  [
    'keeps what was typed instead',
    { source: { letOff: 20 }, wipeZero: { amount: 5, by: 'user' } },
    { due: 95, wipeZero: 5, givenAway: 0 },
  ],
  [
    'is due to the shop, with what was let off',
    { exchange: 130, source: { letOff: 20, open: 40 } },
    { due: -50, wipeZero: -20, staysOpen: 0, paidOut: 0 },
  ],
  [
    'comes to less than was let off',
    { exchange: 90, source: { letOff: 20 } },
    { due: 0, wipeZero: 10, givenAway: 10 },
  ],
  [
    'lowers a debt first',
    { exchange: 50, source: { letOff: 20, open: 10 } },
    { due: 30, staysOpen: 10, paidOut: 20 },
  ],
  [
    'has goods in exchange that points pay for',
    { exchange: 130, pointCash: 31, source: { letOff: 0.5 } },
    { due: 0.5, wipeZero: 0.5 },
  ],
])('a return %s', (_, { exchange = 0, source, wipeZero, pointCash }, money) => {
  const lines = [
    sampleLine({ truePrice: 100, type: REJECT }),
    sampleLine({ truePrice: exchange, type: WHOLESALE }),
  ]
  const goods = { A: 100 }
  const terms = {
    policy: { ...SAMPLE_POLICY, signOf },
    source: { goods, ...source },
    header: { otherCost: 0, wipeZero },
    pointCash,
    rounding,
  }
  expect(returnMoney({ lines, ...terms })).toMatchObject(money)
})
