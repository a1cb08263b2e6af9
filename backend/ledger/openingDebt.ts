/*
 * Checks an opening debt that comes along with another request, and returns undefined when none
 * was sent.
 */
import type { Right } from '@/foundation/core/constants/rights'
import { type Call, requireRight } from '../frame/area'
import { isSameDay, readTime } from '../frame/days'
import { refuse } from '../frame/replies'

const MAX_AMOUNT = 99_999_999.99

/** The opening debt that a request brings, if it brings one. */
export function sentOpeningDebt({ input, user }: Call, right: Right) {
  const amount = input.number('initDebtAmount')
  // Only a missing amount ends here; a sent 0 needs the right like any other.
  if (amount === undefined) return undefined
  requireRight(user, right)
  // The sign is ignored, so -100,000,000 is refused as well.
  if (Math.abs(amount) > MAX_AMOUNT) refuse('输入金额超出范围')
  const businessTime = readTime(input, 'initDebtTime') ?? Date.now()
  // A missing time becomes the present and needs no further right.
  if (!isSameDay(businessTime, Date.now())) requireRight(user, 'changeBusinessTime')
  return { amount, businessTime, remark: input.text('initDebtRemark') }
}
