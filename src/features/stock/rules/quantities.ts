import { GOODS_MAX_NUMBER } from '@/domain/lines/rules/policy'
import type { Refusal } from '@/domain/lines/rules/types'
import {
  type Numeric,
  product,
  roundHalfUp,
  sum,
  sumBy,
  toNumber,
} from '@/foundation/core/numbers/exact'

const { NINTH, AMOUNT } = GOODS_MAX_NUMBER

/** A count may go below 0, and its 0 is not "nothing". Goods that move do neither. */
export type QuantityRules = { kind: 'count' } | { kind: 'move'; documentName: string }

interface Unit {
  rate: number
  quantity: number | undefined
  price?: number
}

const toast = (message: string): Refusal => ({ message, isToast: true })

/** What becomes of a quantity that is wanted for one of a SKU's units. */
export function judgeQuantity(
  wanted: number,
  unit: Unit,
  units: readonly Unit[],
  rules: QuantityRules,
): { quantity: number; notice?: string } | Refusal {
  if (rules.kind === 'move') {
    if (wanted < 0) {
      const what = units.length > 1 ? '单位' : '商品'
      const notice = `${rules.documentName}商品数量不能小于0，已将该${what}数量设为0`
      return { quantity: 0, notice }
    }
    // What came over the limits with a copy can still be lowered.
    if (wanted <= (unit.quantity ?? 0)) return { quantity: wanted }
    if (wanted > NINTH) return toast(`数量不可大于${NINTH}`)
    if (product(unit.price, wanted).gt(AMOUNT)) return toast(`金额不可大于${AMOUNT}`)
  }
  const total = sum(units.map((other) => (other === unit ? wanted : other.quantity)))
  return total.abs().gt(NINTH) ? toast('数量超出限制') : { quantity: wanted }
}

/**
 * To the finest places that a company can count in, whatever it counts in now: 0.583333 boxes of 12
 * are 7 pieces, where the exact product falls just short.
 */
export const withoutNoise = (quantity: Numeric): number => roundHalfUp(quantity, 4)

/** Two boxes of 12 and one piece are 25. */
export const inMainUnits = (units: readonly Unit[]): number =>
  toNumber(sumBy(units, ({ quantity, rate }) => product(quantity, rate)))
