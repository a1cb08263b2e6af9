import { groupBy } from '@/foundation/core/collections/collections'
import type { Sent } from '@/foundation/core/http/sent'
import { cut, product, toBig } from '@/foundation/core/numbers/exact'
import type {
  CategoryPrice,
  SentShare,
  SharedGoods,
  SkuEntry,
  UnitEntry,
} from '../batchShare/types'

/** Just under 100 million. */
const HIGHEST_PRICE = 99999999.99
const UNIT_NAME = '件'

/** The company's cut of a price: what is beyond the places is dropped, and so is a sign. */
const priceOf = (entry: string | number | null | undefined, places: number) =>
  cut(toBig(entry).abs(), places)

export const isTooHigh = (entry: string) => priceOf(entry, 2) > HIGHEST_PRICE

/** As it arrives: the specs are a JSON text, and units may have neither id nor name. */
export type SentSku = Omit<SkuEntry, 'propertyValuesStr'> & { skuProperty: string }
export type SentGoods = Omit<SharedGoods, 'unitSkuList' | 'propertyFieldsStr'> & {
  commoditySkuList: SentSku[]
  spuImgUrl: string
  /** Of goods without unit entries, where it is told. It goes before `tradePrice`. */
  price: number
}

interface SpecValue {
  pname?: string
  vname?: string
}

function specsOf(skuProperty: string | null | undefined): SpecValue[] {
  try {
    const specs: unknown = JSON.parse(skuProperty || '[]')
    return Array.isArray(specs) ? specs : []
  } catch {
    return []
  }
}

const unitOf = ({ unitId, unitName }: Sent<Pick<UnitEntry, 'unitId' | 'unitName'>>) =>
  unitId ? { unitId, unitName: unitName ?? '' } : { unitId: null, unitName: unitName || UNIT_NAME }

/** In ascending order of units; SKUs without one come last. */
const byUnitId = ([first]: SkuEntry[], [second]: SkuEntry[]) =>
  (first?.unitId ?? Infinity) - (second?.unitId ?? Infinity) || 0

const isMain = ([first]: SkuEntry[]) => Number(first?.unitMain ?? false)

export function handleSelectedGoods(sent: Sent<SentGoods>): SharedGoods {
  const skus = sent.skuEnable ? (sent.commoditySkuList ?? []) : []
  const entries = skus.map((sku) => ({
    skuId: sku.skuId ?? 0,
    goodsSn: sku.goodsSn ?? '',
    ...unitOf(sku),
    unitMain: !!sku.unitMain,
    price: sku.price ?? undefined,
    propertyValuesStr: specsOf(sku.skuProperty)
      .map(({ vname }) => vname ?? '')
      .join('/'),
  }))
  const groups = [...groupBy(entries, ({ unitId }) => unitId).values()]
  return {
    spuId: sent.spuId ?? 0,
    categoryId: sent.categoryId ?? 0,
    categoryIds: sent.categoryIds ?? [],
    goodsSn: sent.goodsSn ?? '',
    goodsName: sent.goodsName ?? '',
    imgUrl: (sent.skuEnable ? sent.spuImgUrl : sent.imgUrl) || sent.imgUrl || '',
    skuEnable: sent.skuEnable ?? 0,
    isOnSale: sent.isOnSale ?? undefined,
    tradePrice: sent.price || (sent.tradePrice ?? undefined),
    goodUnitList: (sent.goodUnitList ?? []).map((unit) => ({
      id: unit.id ?? 0,
      goodsSn: unit.goodsSn ?? '',
      ...unitOf(unit),
      main: !!unit.main,
      rate: unit.rate ?? undefined,
      price: unit.price ?? undefined,
    })),
    unitSkuList: groups.sort((one, other) => isMain(other) - isMain(one) || byUnitId(one, other)),
    propertyFieldsStr: specsOf(skus.find((sku) => sku.skuProperty)?.skuProperty)
      .map(({ pname }) => pname ?? '')
      .join('/'),
  }
}

const typed = <Entry extends UnitEntry | SkuEntry>(entry: Entry, price: number): Entry => ({
  ...entry,
  price,
  own: undefined,
})

/**
 * The goods with a new price for one of their units. That of the main unit makes the prices of all
 * units, each cut only after it was multiplied. SKUs keep their own prices.
 */
export function withUnitPrice(
  goods: SharedGoods,
  { id, main }: Pick<UnitEntry, 'id' | 'main'>,
  entry: string,
  places: number,
): SharedGoods {
  const priced = (unit: UnitEntry) => {
    if (unit.id === id) return typed(unit, priceOf(entry, places))
    if (!main || !unit.rate) return unit
    return typed(unit, priceOf(product(entry, unit.rate).toFixed(), places))
  }
  return { ...goods, goodUnitList: goods.goodUnitList.map(priced) }
}

/** For goods without unit entries. */
export const withTradePrice = (goods: SharedGoods, entry: string, places: number) => ({
  ...goods,
  tradePrice: priceOf(entry, places),
})

const withSkus = (goods: SharedGoods, change: (sku: SkuEntry) => SkuEntry): SharedGoods => ({
  ...goods,
  unitSkuList: goods.unitSkuList.map((group) => group.map(change)),
})

export const withSkuPrice = (
  goods: SharedGoods,
  { skuId }: Pick<SkuEntry, 'skuId'>,
  entry: string,
  places: number,
) => withSkus(goods, (sku) => (sku.skuId === skuId ? typed(sku, priceOf(entry, places)) : sku))

/** The numbers under which the back end keeps the prices of client categories. */
export const goodsSnsOf = (goods: readonly SharedGoods[]) =>
  goods.flatMap(({ skuEnable, goodsSn }) => (skuEnable ? goodsSn.split(',') : goodsSn))

/** All goods at the prices of a client category. What it has no price for costs what it did without any. */
export function withCategoryPrices(
  list: readonly SharedGoods[],
  prices: readonly CategoryPrice[],
  places: number,
): SharedGoods[] {
  const keyOf = (goodsSn: string, id: number) => `${goodsSn} ${id}`
  const found = new Map(prices.map((each) => [keyOf(each.goodsSn, each.skuId), each]))
  const priced = <Entry extends UnitEntry | SkuEntry>(entry: Entry, id: number): Entry => {
    const price = found.get(keyOf(entry.goodsSn, id))?.price
    const own = entry.own ?? { price: entry.price }
    return price === undefined
      ? { ...entry, ...own, own: undefined }
      : { ...entry, price: priceOf(price, places), own }
  }
  return list.map((goods) =>
    goods.unitSkuList.length > 0
      ? withSkus(goods, (sku) => priced(sku, sku.skuId))
      : { ...goods, goodUnitList: goods.goodUnitList.map((unit) => priced(unit, unit.id)) },
  )
}

/** One piece of everything that has a price of its own. */
export function quotedGoods(list: readonly SharedGoods[]) {
  return list
    .flatMap((goods): (UnitEntry | SkuEntry)[] =>
      goods.skuEnable ? [...goods.unitSkuList].sort(byUnitId).flat() : goods.goodUnitList,
    )
    .map(({ goodsSn, price, unitId }) => ({
      goodsSn,
      quantity: 1,
      price: price ?? 0,
      unitId: unitId ?? ('' as const),
    }))
}

export const toSentShare = (list: readonly SharedGoods[], type: SentShare['type']): SentShare => ({
  type,
  goodsList: list.map(({ spuId, tradePrice, goodUnitList, unitSkuList }) => ({
    spuId,
    ...(goodUnitList.length === 0 && { tradePrice }),
    goodUnitList: goodUnitList.map(({ id, price }) => ({ id, price })),
    commoditySkuList: unitSkuList.flat().map(({ skuId, price }) => ({ skuId, price })),
  })),
})

/** What a customer pays for these goods, from the lowest to the highest. */
export function soldPrices(goods: SharedGoods): number[] {
  const entries = goods.skuEnable ? goods.unitSkuList.flat() : goods.goodUnitList
  const prices = entries.length > 0 ? entries.map(({ price }) => price) : [goods.tradePrice]
  return prices.flatMap((price) => price ?? [])
}
