import type { CategoryPointRule } from '../types'

/** The discount that a category's points rule sets in place of the client's own, if it does. */
export function ruleDiscount({ pointRule, clientItemPoints }: CategoryPointRule, score: number) {
  if (pointRule?.discountState) {
    const level = clientItemPoints?.find(({ minPoint }) => minPoint <= score)
    return { name: '积分折扣', matchDiscount: level?.discount ?? 100 }
  }
  if (pointRule?.defaultDiscountState && pointRule.uniformDiscountState) {
    return { name: '统一默认折扣', matchDiscount: pointRule.defaultDiscount }
  }
  return undefined
}
