import { Big, type Numeric, toBig, toNumber } from '@/foundation/core/numbers/exact'
import { type OrderTotals, orderTotals } from './totals'

/** What is taken off a document's total. Below 0 it raises it. */
export interface WipeZero {
  amount: number
  /** What the user has set outlasts a change of the total. All else was for the total that it had. */
  by: 'user' | 'rule'
}

/** The wipe-zero that comes by itself. */
export interface Rounding {
  isOn: boolean
  of(totals: OrderTotals): number
  /** It takes over again from a typed one whenever the total changes. */
  overrulesTyped?: boolean
}

export const wipeZeroOf = (
  set: WipeZero | undefined,
  { isOn, of }: Rounding,
  totals: OrderTotals,
) => set?.amount ?? (isOn ? of(totals) : 0)

/** A company's automatic wipe-zero, for sales or for purchases. */
export interface WipeZeroSetting {
  accuracy?: string
  rule?: string
}

const WIPE_ZERO_LIMIT = 100_000_000
const PLACES: Partial<Record<string, number>> = { yuan: 0, jiao: 1 }

// The library rounds away from and towards zero; these rules go up and down the number line.
const floor = (value: Big) => value.round(0, value.lt(0) ? Big.roundUp : Big.roundDown)
const ROUNDINGS: Partial<Record<string, (value: Big) => Big>> = {
  downWipeZero: floor,
  upWipeZero: (value) => floor(value.neg()).neg(),
  rounding: (value) => floor(value.plus(0.5)),
}

/** What to take off the total to make it round. Below 0 it raises the total. */
export function getOrderWipeZero(total: number, { accuracy, rule }: WipeZeroSetting): number {
  const round = ROUNDINGS[rule ?? '']
  if (!round) return 0
  const scale = 10 ** (PLACES[accuracy ?? ''] ?? 2)
  return toNumber(toBig(total).minus(round(toBig(total).times(scale)).div(scale)))
}

/**
 * A stored document does not tell who has set it. It was the company's where that rounds by itself, or
 * would have come to the same before that was switched off.
 */
export function storedWipeZero(
  {
    trueTotalAmount = 0,
    otherCost,
    wipeZero,
  }: Record<'otherCost' | 'wipeZero', number> & { trueTotalAmount?: number },
  { isOn, of }: Rounding,
): WipeZero {
  const byRule = of(orderTotals(Math.abs(trueTotalAmount), { otherCost }))
  const isRules = isOn || [0, byRule].includes(wipeZero)
  return { amount: wipeZero, by: isRules ? 'rule' : 'user' }
}

/** Why a typed wipe-zero cannot be taken, if so. */
export function checkWipeZeroValid(typed: Numeric, beforeWipeZero: number): string | undefined {
  const wipeZero = toNumber(typed)
  if (wipeZero < -WIPE_ZERO_LIMIT) return `抹零金额不可小于${-WIPE_ZERO_LIMIT}`
  const ceiling = Math.min(WIPE_ZERO_LIMIT, beforeWipeZero)
  return wipeZero > ceiling ? `抹零金额不可大于${ceiling}` : undefined
}
