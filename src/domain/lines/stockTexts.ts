/*
 * Turns stock figures into text for goods and for single lines. Both note functions hand
 * `stockNote` a formatter built on `stockText`, which chooses the units and leaves the wording to
 * `inUnits`.
 */
import { setting } from '@/domain/company/settings'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { stockNote, inUnits } from '@/domain/goods/rules/stock/stockInUnits'
import type { LinePolicy } from './rules/policy'
import type { GoodsEntry, OrderLine } from './rules/types'

/** Where the cloud knows no stock. */
export const NO_FIGURE = '无'

export interface WithUnits {
  mainUnitName: string
  unitList: readonly { unitName: string; rate: number }[]
}

/** A figure in main units as the company shows it; for a line, from that line's unit down. */
export function stockText(number: number | undefined, entry: WithUnits, line?: OrderLine): string {
  if (number === undefined) return NO_FIGURE
  const { quantityPrecision } = ServerConfig
  // With conversion on, a line in bottles (rate 1) leaves out boxes of 12, while a line in boxes
  // keeps both.
  const units = setting('unitConversionEnabled')
    ? entry.unitList.filter((unit) => !line || unit.rate <= line.rate)
    : [line ?? { unitName: entry.mainUnitName, rate: 1 }]
  return inUnits(number, units, quantityPrecision)
}

export const goodsStockNote = (entry: GoodsEntry): string =>
  stockNote(entry, (number) => stockText(number, entry))

export function lineStockNote(entry: GoodsEntry, line: OrderLine, policy: LinePolicy): string {
  // With the line as its only unit, the filter in `stockText` finds no smaller one to add.
  const units = policy.showsStockInOwnUnit ? { ...entry, unitList: [line] } : entry
  return stockNote(entry, (number) => stockText(number, units, line))
}
