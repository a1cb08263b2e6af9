/*
 * Puts a points rule into words (whom it covers, what is earned, deducted and discounted) and
 * prepares the levels typed into its form. `toLevels` drops incomplete levels and sorts the rest,
 * and `levelsProblem` builds on it, finding gaps by comparing the counts before and after.
 */
import { isOn } from '@/foundation/core/numbers/flags'
import { lbCurrency } from '@/foundation/core/numbers/money'
import type { ClientPointRule, PointLevel } from '../types'
import type { ClientItem } from '@/domain/goods/types'

export const covers = (rule: ClientPointRule, { id }: Pick<ClientItem, 'id'>) =>
  rule.clientItemPointRules.some(({ clientItem }) => clientItem === id)

/**
 * True for an empty list as well, so `coverageText` then gives 全部客户.
 */
export const coversAll = (rule: ClientPointRule, items: readonly ClientItem[]) =>
  items.every((item) => covers(rule, item))

export function coverageText(rule: ClientPointRule, items?: readonly ClientItem[]): string {
  // Without the categories there are no names to show for the ids in the rule.
  if (!items) return '—'
  if (coversAll(rule, items)) return '全部客户'
  const names = items.filter((item) => covers(rule, item)).map(({ name }) => name)
  return names.join('、') || '未指定客户分类'
}

export const earningText = ({ consumeAmount, pointIncome }: ClientPointRule) =>
  consumeAmount ? `每消费 ${lbCurrency(consumeAmount)} 得 ${pointIncome ?? '—'} 积分` : ''

export const deductionText = ({ cashState, point, amount }: ClientPointRule) =>
  isOn(cashState) ? `每 ${point ?? '—'} 积分抵 ${lbCurrency(amount) || '—'}` : ''

export function discountText(rule: ClientPointRule): string {
  if (isOn(rule.discountState)) {
    // Copied first, because `reverse` works in place and would turn round the rule's own levels.
    // Levels held highest first are thus read out from the lowest.
    const levels = [...(rule.clientItemPoints ?? [])].reverse()
    return levels.map(({ minPoint, discount }) => `满 ${minPoint} 分 ${discount}%`).join('，')
  }
  const isUniform = isOn(rule.defaultDiscountState) && isOn(rule.uniformDiscountState)
  return isUniform ? `统一默认折扣 ${rule.defaultDiscount ?? '—'}%` : ''
}

/** The complete levels, highest first: a client gets the first that her points reach. */
export const toLevels = (typed: readonly Partial<PointLevel>[]): PointLevel[] =>
  typed
    .flatMap(({ minPoint, discount, clientItem }) =>
      minPoint != null && discount ? { minPoint, discount, clientItem } : [],
    )
    .sort((a, b) => b.minPoint - a.minPoint)

export function levelsProblem(typed: readonly Partial<PointLevel>[]): string | undefined {
  const levels = toLevels(typed)
  if (typed.length === 0) return '请至少添加一个积分等级'
  // A level is dropped for a missing `minPoint` or a missing or zero `discount`; a `minPoint` of 0
  // is complete.
  if (levels.length < typed.length) return '请填写每个等级的积分和折扣'
  if (levels.some(({ discount }) => discount > 100)) return '折扣不能大于100'
  // Equal points collapse in the set: 500, 500 and 1000 leave 2 of 3.
  const isRepeated = new Set(levels.map(({ minPoint }) => minPoint)).size < levels.length
  return isRepeated ? '积分等级不能重复' : undefined
}
