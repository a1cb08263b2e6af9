import { isSet } from '@/domain/goods/rules/unitPrices'
import { getObject } from '@/foundation/core/collections/collections'
import { toNumber } from '@/foundation/core/numbers/exact'
import type {
  ImportItem,
  ImportRow,
  ImportSku,
  SkuIdentity,
  SkuPrices,
  SpecCombination,
  UnitEntry,
} from '../types'

/** One unit of one SKU: rows and SKUs with the same key stand for the same thing. */
export const skuKeyOf = ({ propertyKey = '', unitId }: SkuIdentity) =>
  `${propertyKey}-${unitId || ''}`

export const isSameSku = (a: SkuIdentity, b: SkuIdentity) => skuKeyOf(a) === skuKeyOf(b)

export const PRICE_NAMES = {
  factoryPrice: '采购价',
  tradePrice: '销售价',
  lowestTradePrice: '最低销售价',
} as const satisfies Record<keyof SkuPrices, string>

export const PRICE_KEYS = Object.keys(PRICE_NAMES) as (keyof SkuPrices)[]

export const NO_PRICES: SkuPrices = { factoryPrice: '', tradePrice: '', lowestTradePrice: '' }

const toUnitEntry = (unit: Partial<UnitEntry>): UnitEntry => {
  const isMain = Number(unit.main) === 1
  return {
    unitId: unit.unitId || undefined,
    unitName: unit.unitName ?? '',
    main: isMain ? 1 : 0,
    rate: isMain ? 1 : (unit.rate ?? ''),
    isNew: unit.isNew ?? false,
  }
}

/** The units after a new one came in, perhaps in place of one that nothing uses any more. */
export function setUnitInfoList(
  units: readonly UnitEntry[],
  unit: Partial<UnitEntry> | undefined,
  oldUnit?: Pick<UnitEntry, 'unitId'>,
  linkedRows: readonly SkuIdentity[] = [],
): UnitEntry[] {
  if (!unit) return [...units]
  const entry = toUnitEntry(unit)
  const twin = units.findIndex(
    ({ unitId, main }) => unitId === entry.unitId || (main === 1 && entry.main === 1),
  )
  const former = oldUnit?.unitId
    ? units.findIndex(({ unitId, isNew }) => isNew && unitId === oldUnit.unitId)
    : -1
  const isFree =
    linkedRows.length > 0 && !linkedRows.some(({ unitId }) => unitId === oldUnit?.unitId)
  const place = twin >= 0 ? twin : isFree && !units[former]?.main ? former : -1
  return place >= 0
    ? units.map((other, index) => (index === place ? entry : other))
    : [...units, entry]
}

function newSku(combination?: SpecCombination, unit?: UnitEntry): ImportSku {
  const identity = { propertyKey: combination?.key ?? '', unitId: unit?.unitId }
  return {
    ...identity,
    ...NO_PRICES,
    tempStr: `new_${skuKeyOf(identity)}`,
    isNew: true,
    related: false,
    skuEnable: combination ? 1 : 0,
    skuProperty: combination?.skuProperty ?? '',
    propertyName: combination?.skuPropertyName ?? '',
    unitName: unit?.unitName ?? '',
    main: unit ? unit.main : 1,
    rate: unit?.rate ?? 1,
    isOnSale: 1,
    goodsSn: '',
    barCode: '',
  }
}

/** All units of a SKU bear its number. */
const numberOf = (skus: readonly ImportSku[], propertyKey = '') =>
  skus.find((sku) => (sku.propertyKey ?? '') === propertyKey && sku.goodsSn)?.goodsSn ?? ''

/** A price that some SKU of the unit has, for those that have none. */
export const sharedPrices = (skus: readonly ImportSku[], unitId?: number): SkuPrices => {
  const ofUnit = skus.filter((sku) => sku.unitId === unitId)
  const first = (key: keyof SkuPrices) => ofUnit.find((sku) => isSet(sku[key]))?.[key] ?? ''
  return {
    factoryPrice: first('factoryPrice'),
    tradePrice: first('tradePrice'),
    lowestTradePrice: first('lowestTradePrice'),
  }
}

/** What a row costs in the list: the price that it has, else that of its SKU's record. */
export const costOf = ({ price, factoryPrice }: Pick<ImportRow, 'price' | 'factoryPrice'>) =>
  isSet(price) ? price : factoryPrice

/** What is known of a row's price without its SKU. A link may have put the paper's aside. */
export const paidFor = ({ price, originItem }: ImportRow) =>
  isSet(price) ? price : originItem.price

type SkuSource = Pick<
  ImportItem,
  | 'skuEnable'
  | 'propertyKeyArr'
  | 'unitInfoList'
  | 'skuList'
  | 'relationGoodsList'
  | 'skuPriceEnable'
>

/**
 * Every spec combination in every unit, the combinations outer. What was entered for a SKU, or is
 * stored of it, stays. A new one starts at the price of the `row` that it is made for.
 */
export function setSkuList(item: SkuSource, row?: ImportRow): ImportSku[] {
  const { skuEnable, propertyKeyArr, unitInfoList, skuList, relationGoodsList } = item
  // Goods with specs have no SKU without them: the first row that names its values brings one.
  if (propertyKeyArr.length === 0 && (skuEnable || unitInfoList.length === 0)) return []
  const combinations = propertyKeyArr.length > 0 ? propertyKeyArr : [undefined]
  const units = unitInfoList.length > 0 ? unitInfoList : [undefined]
  const known = [...skuList, ...relationGoodsList]

  const skus = combinations.flatMap((combination) =>
    units.map((unit): ImportSku => {
      const fresh = newSku(combination, unit)
      const former = known.find((sku) => isSameSku(sku, fresh))
      const { main, rate, unitName, propertyKey, propertyName, skuProperty, skuEnable } = fresh
      const goodsSn = numberOf(known, propertyKey)
      if (former) {
        // One that was in another unit before would share its name with that unit's own.
        const tempStr = former.isNew ? fresh.tempStr : former.tempStr
        const specs = { propertyName, skuProperty, skuEnable }
        return { ...former, ...specs, tempStr, main, rate, unitName, goodsSn }
      }
      return { ...fresh, goodsSn, factoryPrice: row && isSameSku(row, fresh) ? paidFor(row) : '' }
    }),
  )
  if (item.skuPriceEnable) return skus
  return skus.map((sku) => ({ ...sku, ...sharedPrices(skus, sku.unitId) }))
}

/** What new SKUs still lack: a number for each spec combination, a barcode for each unit of each. */
export function getNeedGoodsSnInfo({
  skuList,
  skuEnable,
}: Pick<ImportItem, 'skuList' | 'skuEnable'>) {
  const bare = skuList.filter(({ goodsSn }) => !goodsSn)
  return {
    needGoodsSnKeys: skuEnable ? [...new Set(bare.map(({ propertyKey = '' }) => propertyKey))] : [],
    needBarCodeKeys: skuList.filter(({ barCode }) => !barCode).map(skuKeyOf),
  }
}

/** The lowest purchase, sale and lowest sale price of the item's SKUs, such as "5.00/9.00/-". */
export const getPriceInfo = (
  { skuList }: Pick<ImportItem, 'skuList'>,
  show: (price: number) => string = String,
) =>
  PRICE_KEYS.map((key) => {
    const prices = skuList.map((sku) => sku[key]).filter(isSet)
    return prices.length > 0 ? show(Math.min(...prices.map(toNumber))) : '-'
  }).join('/')

export const unitIdOf = (units: readonly { id: number; name: string }[], unitName: string) =>
  unitName ? getObject(units, 'name', unitName)?.id : undefined
