import { getValidNum } from '@/foundation/core/numbers/decimal'
import { sum, toNumber } from '@/foundation/core/numbers/exact'

/** The most that one term of a quick receipt may be. */
export const MAX_AMOUNT = 100_000

const figureOf = (term: string) => toNumber(getValidNum(term, 0, 2))

export const calcTotalAmount = (expression: string) =>
  toNumber(sum(expression.split('+').map(figureOf)))

/**
 * The expression after a digit, "." or "+", or nothing when that is too much. Only the term and the
 * total before the key are tested, so a sum can end above the maximum.
 */
export function pressKey(expression: string, key: string): string | undefined {
  const term = expression.slice(expression.lastIndexOf('+') + 1)
  const isDigit = key !== '.' && key !== '+'
  if (key === '.' ? term.includes('.') : isDigit && /\.\d\d$/.test(term)) return expression
  if (calcTotalAmount(expression) > MAX_AMOUNT) return undefined
  if (isDigit) return figureOf(term + key) > MAX_AMOUNT ? undefined : expression + key
  if (key === '.') return expression + (term ? '.' : '0.')
  if (!term) return expression
  return expression + (term.endsWith('.') ? '0+' : '+')
}
