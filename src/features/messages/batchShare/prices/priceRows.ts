import type { SharedGoods, SkuEntry, UnitEntry } from '../types'

/** A line of the price screen: a goods item's head, one of its units, or one of its SKUs. */
export type PriceRow = { key: string; goods: SharedGoods } & (
  | { kind: 'goods' }
  /** Without a unit, the price of goods that have none. */
  | { kind: 'unit'; unit?: UnitEntry; skus?: SkuEntry[] }
  | { kind: 'sku'; sku: SkuEntry }
)

function rowsOf(goods: SharedGoods): PriceRow[] {
  const { spuId, goodUnitList, unitSkuList } = goods
  const skusIn = (unitId: number | null) =>
    unitSkuList.find(([first]) => first?.unitId === unitId) ?? []
  const unitRow = (unit?: UnitEntry): PriceRow => ({
    key: `${spuId} unit ${unit?.id}`,
    kind: 'unit',
    goods,
    unit,
    skus: unit && skusIn(unit.unitId),
  })
  const skuRow = (sku: SkuEntry): PriceRow => ({
    key: `${spuId} sku ${sku.skuId}`,
    kind: 'sku',
    goods,
    sku,
  })
  return [
    { key: String(spuId), kind: 'goods', goods },
    ...(goodUnitList.length > 0
      ? goodUnitList.flatMap((unit) => [unitRow(unit), ...skusIn(unit.unitId).map(skuRow)])
      : [unitRow(), ...unitSkuList.flat().map(skuRow)]),
  ]
}

/** Goods are never changed in place, so those that stayed the same keep their rows. */
const rowsOfGoods = new WeakMap<SharedGoods, PriceRow[]>()

export function priceRows(list: readonly SharedGoods[]): PriceRow[] {
  return list.flatMap((goods) => {
    const rows = rowsOfGoods.get(goods) ?? rowsOf(goods)
    rowsOfGoods.set(goods, rows)
    return rows
  })
}
