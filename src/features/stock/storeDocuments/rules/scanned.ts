import type { StoreLine } from '../types'

export const isSameItem = (a: StoreLine, b: StoreLine) =>
  a.barCode === b.barCode && a.goodsSn === b.goodsSn && a.unitId === b.unitId

/** One line for each barcode, goods and unit that the code names. A cash register reads barcodes only. */
export function matchCode(lines: readonly StoreLine[], code: string, isCashRegister = false) {
  if (isCashRegister) return lines.filter(({ barCode }) => barCode === code).slice(0, 1)
  const named = lines.filter(({ barCode, goodsSn }) => barCode === code || goodsSn === code)
  return named.filter((line) => named.find((other) => isSameItem(line, other)) === line)
}
