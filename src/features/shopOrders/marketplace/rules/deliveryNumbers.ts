/** Adds to a number of any length as one does on paper, and keeps its leading zeros. */
function raised(digits: string, by: number): string {
  let carry = by
  let sum = ''
  for (const digit of [...digits].reverse()) {
    const value = Number(digit) + carry
    sum = (value % 10) + sum
    carry = Math.floor(value / 10)
  }
  return (carry || '') + sum
}

/** The digits that are counted on: a carrier's letters before them stay. */
const countedPart = (start: string) => /\d+$/.exec(start)?.[0]

export const canCount = (start: string) => countedPart(start) !== undefined

/** So many numbers, from `start` in steps. */
export function deliveryNumbers(start: string, step: number, count: number): string[] {
  const digits = countedPart(start) ?? ''
  const letters = start.slice(0, start.length - digits.length)
  return Array.from({ length: count }, (_, place) => letters + raised(digits, step * place))
}

const LONGEST_NUMBER = 16

/** Short ones go as JSON numbers, unless that would change a digit. */
export function asSent(deliverySn: string, start: string): string | number {
  const isKept = start.length <= LONGEST_NUMBER && String(Number(deliverySn)) === deliverySn
  return isKept ? Number(deliverySn) : deliverySn
}
