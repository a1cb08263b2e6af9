/*
 * Turns figures of the record into field values and typed text into figures within a limit. Each
 * `typed` function compares first, to tell the user, and then has the text fitted to the limit and
 * the number of decimal places.
 */
import { toNumber } from '@/foundation/core/numbers/exact'
import { toastShow } from '@/foundation/platform'
import { fixedInputMaxNumber } from '../rules/draft/goodsChecks'
import { isSet } from '../rules/unitPrices'
import type { Figure } from '../types'

const MAX_AGE = 120
const MAX_WEIGHT = 99999
export const WEIGHT_PLACES = 3

/** A figure of the record as a number field holds it. */
export const fieldValue = (figure?: Figure | null) => (isSet(figure) ? toNumber(figure) : null)

export function typedWeight(typed?: Figure | null): Figure {
  // Exactly 99999 passes without a message.
  if (toNumber(typed) > MAX_WEIGHT) toastShow(`输入值必须小于${MAX_WEIGHT}`)
  return fixedInputMaxNumber(typed ?? '', MAX_WEIGHT, WEIGHT_PLACES)
}

export function typedAge(typed?: Figure | null): Figure {
  if (toNumber(typed) > MAX_AGE) toastShow('年龄不能超过120')
  return fixedInputMaxNumber(typed ?? '', MAX_AGE, 0)
}
