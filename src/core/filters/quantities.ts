import { ServerConfig } from '../serverConfig'
import { Big, cut, type Numeric, parseBig, quotient, sum, toBig, toNumber } from '../tools/exact'

export interface UnitRate {
  unitName?: string
  /** Main units in one of this unit. */
  rate?: number | string
  /** 1 for the main unit, 0 for the others. */
  main?: number | string
}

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

  let rest = exact.abs().round(places || 2, Big.roundDown)
  let text = ''
  for (const unit of largestFirst(units)) {
    const count = cut(quotient(rest, unit.rate), 0)
    if (count === 0) continue
    text += `${count}${unit.unitName ?? ''}`
    rest = rest.minus(toBig(unit.rate).times(count))
  }
  const remainder = cut(rest, places || 2)
  if (remainder) text += `${remainder}${units.find(isMain)?.unitName || mainUnitName || ''}`
  if (!text) return zero
  return exact.lt(0) ? `-${text}` : text
}

function isMain(unit: UnitRate): boolean {
  return Number(unit.main) === 1
}

function largestFirst(units: readonly UnitRate[]): UnitRate[] {
  return units.filter((unit) => !isMain(unit)).sort((a, b) => toNumber(b.rate) - toNumber(a.rate))
}

/** "个" for one unit, "个、箱(1:12)" for several. */
export function unitInfoGoodsFilter(units: readonly UnitRate[] | null | undefined): string {
  if (!units) return ''
  const names = units.map((unit) => unit.unitName).join('、')
  return units.length > 1 ? `${names}(${units.map((unit) => unit.rate).join(':')})` : names
}
