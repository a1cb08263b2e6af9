import { isOn } from '@/foundation/core/numbers/flags'
import type { PointDiscountTerms, PointLevel } from '../types'

/** The discount of the first level that her points reach. */
export const levelDiscount = (levels: readonly PointLevel[] = [], score = 0) =>
  levels.find(({ minPoint }) => minPoint <= score)?.discount ?? 100

/** The discount that a points rule sets in place of the client's own, if it does. */
export function ruleDiscount(rule: PointDiscountTerms | undefined, discountByPoints: number) {
  if (isOn(rule?.discountState)) return { name: '积分折扣', matchDiscount: discountByPoints }
  if (isOn(rule?.defaultDiscountState) && isOn(rule?.uniformDiscountState)) {
    return { name: '统一默认折扣', matchDiscount: rule?.defaultDiscount }
  }
  return undefined
}
