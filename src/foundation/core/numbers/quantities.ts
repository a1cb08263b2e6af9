import { ServerConfig } from '../serverConfig'
import { Big, cut, type Numeric, parseBig, sum } from './exact'
import { splitIntoUnits, type UnitRate } from './units'

export type { UnitRate }

/** CUT to the places (by default the quantity precision) and written with exactly that many. */
export function lbNumberPrecision(
  value: Numeric,
  places?: number | null,
  defaultText = '',
): string {
  const exact = parseBig(value)
  const shown = places ?? ServerConfig.quantityPrecision
  return exact ? exact.round(shown, Big.roundDown).toFixed(shown) : defaultText
}

/** The exact sum, CUT to the quantity precision. */
export function floatingPointSum(quantities: readonly Numeric[] | null | undefined): number {
  return cut(sum(quantities ?? []), ServerConfig.quantityPrecision)
}

/** A quantity of main units spelled out from the largest unit down: 30 is "2箱6个". */
export function toMultiUnit(
  quantity: Numeric,
  mainUnitName: string | null | undefined,
  units: readonly UnitRate[] | null | undefined,
  places?: number,
): string {
  const exact = parseBig(quantity)
  if (!exact) return '无'
  const zero = `0${mainUnitName ?? ''}`
  if (exact.eq(0)) return zero
  if (!units) return exact.toFixed()

  const text = splitIntoUnits(cut(exact.abs(), places || 2), mainUnitName ?? '', units)
    .map(({ count, unitName }) => ({ count: cut(count, places || 2), unitName }))
    .map(({ count, unitName }) => (count ? `${count}${unitName}` : ''))
    .join('')
  if (!text) return zero
  return exact.lt(0) ? `-${text}` : text
}

/** "个" for one unit, "个、箱(1:12)" for several. */
export function unitInfoGoodsFilter(units: readonly UnitRate[] | null | undefined): string {
  if (!units) return ''
  const names = units.map((unit) => unit.unitName).join('、')
  return units.length > 1 ? `${names}(${units.map((unit) => unit.rate).join(':')})` : names
}
