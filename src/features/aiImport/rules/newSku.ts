import { product, toNumber } from '@/foundation/core/numbers/exact'
import type { Figure, ImportItem, ImportUnitRelation, SkuSpecValue, UnitEntry } from '../types'

// A SKU that a goods item does not have yet: its unit, and how that converts.

/** What the user has set. A member that is missing stays as the goods item has it. */
export interface AddedSku {
  skuPropertyList?: SkuSpecValue[]
  unitInfo?: UnitEntry
  /** The unit that was proposed. */
  oldUnitInfo?: Pick<UnitEntry, 'unitId' | 'unitName'>
  /** Missing for the main unit. */
  goodsUnitRelated?: ImportUnitRelation
}

type Units = Pick<ImportItem, 'unitInfoList' | 'goodsUnitRelatedList'>

/** One of the unit holds `switchRate` of the item's unit `switchUnitId`. */
export interface NewSkuUnit extends Pick<UnitEntry, 'unitId' | 'unitName' | 'isNew'> {
  isMain: boolean
  switchUnitId?: number
  switchRate: Figure
  /** The company's goods item has the unit already, so it converts as it does there. */
  noEditSwitchRate: boolean
}

/** How the item converts the unit, or else how it may be entered: by the main unit at first. */
export function setSwitchRate(
  { unitInfoList, goodsUnitRelatedList }: Units,
  unit: Pick<UnitEntry, 'unitId' | 'unitName'>,
  formerSwitchUnitId?: number,
): NewSkuUnit {
  const { unitId, unitName } = unit
  const mainUnit = unitInfoList.find(({ main }) => main === 1)
  const own = unitInfoList.find((entry) => unitId !== undefined && entry.unitId === unitId)
  const named = { unitId, unitName, isNew: own?.isNew ?? true, isMain: own?.main === 1 }
  if (!own || own.main === 1) {
    const switchUnitId = (own ? undefined : formerSwitchUnitId) ?? mainUnit?.unitId
    return { ...named, switchUnitId, switchRate: own ? 1 : '', noEditSwitchRate: false }
  }
  const relation = goodsUnitRelatedList.find(
    ({ unitFrom, unitTo }) =>
      unitFrom === unitId && unitInfoList.some((entry) => entry.unitId === unitTo),
  )
  return {
    ...named,
    switchUnitId: relation?.unitTo ?? mainUnit?.unitId,
    switchRate: relation?.rate ?? own.rate,
    noEditSwitchRate: !own.isNew,
  }
}

const leadsTo = (relations: readonly ImportUnitRelation[], from: number, to: number): boolean => {
  const next = relations.find(({ unitFrom }) => unitFrom === from)
  if (from === to || !next) return from === to
  const others = relations.filter((relation) => relation !== next)
  return leadsTo(others, next.unitTo, to)
}

/** The units that `unitId` can be counted in: not those that are counted in it. */
export const switchUnitsOf = (
  { unitInfoList, goodsUnitRelatedList }: Units,
  { unitId = 0 }: Pick<UnitEntry, 'unitId'>,
) =>
  unitInfoList.filter(
    (entry) => entry.unitId && entry.rate && !leadsTo(goodsUnitRelatedList, entry.unitId, unitId),
  )

/** Main units in one of the unit, never rounded. */
export function getUnitInfoRate({ unitInfoList }: Units, unit: NewSkuUnit): Figure {
  const own = unitInfoList.find(({ unitId }) => unitId === unit.unitId)
  if (unit.noEditSwitchRate && own) return own.rate
  const target = unitInfoList.find(({ unitId }) => unitId === unit.switchUnitId)
  return toNumber(product(unit.switchRate, target?.main ? 1 : target?.rate))
}

/** The company's units in which the goods item has this SKU already. */
export const refusedUnitIds = ({ skuList }: Pick<ImportItem, 'skuList'>, ownKey: string) =>
  skuList.flatMap(({ propertyKey = '', unitId }) =>
    propertyKey === ownKey && unitId ? unitId : [],
  )
