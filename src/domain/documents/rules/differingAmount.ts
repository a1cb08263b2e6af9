import type { ReturnMoney } from './returnMoney'

type Compared = Pick<ReturnMoney, 'due' | 'paidOut'>

/**
 * The amount of a return that is wrong by its sale or purchase as that is now, if there is one. The user may
 * pay back more than is due, let something off, or leave open what an exchange costs.
 */
export function differingAmount(
  { due, paidOut }: Compared,
  now: Compared,
  /** Whoever has set an amount may have left a credit on purpose. */
  mayPayLess = false,
) {
  if (due < 0) {
    return now.due < due ? { name: '应收金额', is: -due, shouldBe: -now.due } : undefined
  }
  const isTooMuch = Math.min(paidOut, due) > now.paidOut
  const isTooLittle = !mayPayLess && paidOut < now.paidOut
  if (now.due >= 0 && (isTooMuch || isTooLittle)) {
    return { name: '实退', is: paidOut, shouldBe: now.paidOut }
  }
  return now.due < due ? { name: '应退金额', is: due, shouldBe: now.due } : undefined
}
