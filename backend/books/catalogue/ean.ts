/** Twelve digits with their EAN-13 check digit. */
export function toEan13(digits: string): string {
  const weighted = [...digits].map((digit, index) => Number(digit) * (index % 2 === 0 ? 1 : 3))
  const total = weighted.reduce((sum, value) => sum + value, 0)
  return `${digits}${(10 - (total % 10)) % 10}`
}
