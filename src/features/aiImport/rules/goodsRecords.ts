/*
 * Turns an import item into the request that creates its goods or the one that extends goods the
 * company has, and picks the items that need either. Both requests group the SKU rows by
 * `propertyKey`, so one record carries a spec combination in all its units, and both build units,
 * unit relations and spec lists with the same helpers. What differs between roads comes in as
 * `RecordExtras`, spread after the defaults so that it wins over them. Nothing here changes the
 * item it is given. The link to stored goods must be settled first, since `goodsRelationType` and
 * `relationGoodsList` decide what counts as new.
 */
import type { BarCodeSummary } from '@/domain/goods/rules/draft/goodsCodes'
import { parseSkuProperty } from '@/domain/goods/rules/skuName'
import { isSet } from '@/domain/goods/rules/unitPrices'
import { groupBy, uniqueArray } from '@/foundation/core/collections/collections'
import { ShelfLifeTypeList } from '@/foundation/core/time/shelfLife'
import type {
  GoodModelRecord,
  GoodsExtraRecord,
  GoodsUpdateRequest,
  NewGoodsRequest,
  SkuInsertItem,
  SkuUpdateItem,
  SpuRecord,
  UnitRecord,
} from '../recordTypes'
import type { Figure, ImportItem, ImportSku } from '../types'
import { isSameSku, PRICE_KEYS } from './skus'

const DAYS = 2
const MONTHS = 3

/** What one road says of goods beyond what every import knows. */
export interface RecordExtras {
  unitBarCode(sku: ImportSku): string
  /**
   * `main` is undefined when no SKU of the group has `main` 1, so an implementation has to do
   * without it.
   */
  goodModel(item: ImportItem, main?: ImportSku): Partial<GoodModelRecord>
  goodsExtra(item: ImportItem): Partial<GoodsExtraRecord>
  /** Of a stored goods item with specs. */
  spu(item: ImportItem): Pick<SpuRecord, 'spuBarCode'>
  hasSpecs(sku: ImportSku): boolean
}

/** In hours, as it is stored. The empty text when it has no number or no unit. */
export function goodsShelfLifeChange(shelfLife: Figure | undefined, type?: number): number | '' {
  // No value becomes NaN, which is falsy below just as 0 is, so a span of zero is also stored as
  // the empty text. Fractions are cut: "18.5" counts as 18, and in a unit of 24 hours gives 432.
  const whole = parseInt(String(shelfLife ?? ''), 10)
  const unit = ShelfLifeTypeList.find(({ shelfLifeType }) => shelfLifeType === type)
  return whole && unit ? whole * unit.hours : ''
}

export const CLASSIC_RECORDS: RecordExtras = {
  unitBarCode: () => '',
  // Spreading an empty string or undefined adds nothing, so `skuProperty` is absent, not empty,
  // when the main SKU has no specs.
  goodModel: (_item, main) => ({
    skuEnable: 0,
    ...(main?.skuProperty && { skuProperty: main.skuProperty }),
  }),
  goodsExtra: () => ({}),
  spu: () => ({}),
  hasSpecs: ({ skuProperty }) => skuProperty !== '',
}

/** Match rules also find brand, category, barcodes and more. */
export const FULL_RECORDS: RecordExtras = {
  unitBarCode: ({ barCode }) => barCode,
  goodModel: (item, main) => ({
    barCode: main?.barCode ?? '',
    blandId: item.blandId ?? '',
    categoryId: item.categoryId ?? '',
    spuBarCode: item.spuBarCode,
    specs: item.specs,
    remark: item.remark,
    ...(main?.skuProperty && main.skuEnable && { skuProperty: main.skuProperty }),
  }),
  // The span goes out in hours, while the type beside it still names the unit it was given in.
  // Without a type the span is empty and the type falls back to months.
  goodsExtra: ({ shelfLife, shelfLifeType, originAddress }) => ({
    shelfLife: goodsShelfLifeChange(shelfLife, shelfLifeType),
    shelfLifeType: shelfLifeType ?? MONTHS,
    originAddress,
  }),
  // The import does not know the barcode that the goods have, and an empty one would wipe it.
  spu: ({ skuEnable, spuBarCode }) => (skuEnable && spuBarCode ? { spuBarCode } : {}),
  hasSpecs: ({ skuProperty, skuEnable }) => skuProperty !== '' && skuEnable === 1,
}

const getUnitItem = (goodSn: string, sku: ImportSku, extras: RecordExtras): UnitRecord => {
  const { main, unitName, unitId, factoryPrice, tradePrice, lowestTradePrice } = sku
  // A new or main unit without a rate counts as 1. A stored secondary unit whose rate is unknown
  // keeps undefined, so that no invented rate of 1 is sent for it.
  const rate = sku.rate || (sku.isNew || main ? 1 : undefined)
  return {
    main,
    name: unitName,
    unitName,
    enable: 1,
    showOrder: null,
    unitId,
    barCode: extras.unitBarCode(sku),
    rate,
    switchRate: rate,
    clientItemPriceNum: 0,
    factoryPrice,
    salePrice: tradePrice,
    lowestTradePrice,
    goodSn,
  }
}

/**
 * Copies field by field, because the relations of an edited item also carry `isNew`, which does
 * not belong in the record.
 */
const relationsOf = ({ goodsUnitRelatedList }: ImportItem, goodsSn: string) =>
  goodsUnitRelatedList.map(({ unitFrom, unitTo, rate }) => ({ unitFrom, unitTo, rate, goodsSn }))

function picturesOf({ imgList }: ImportItem): Pick<SkuInsertItem, 'imgs' | 'previewImg'> {
  // `reverse` works in place, hence the copy. Of several pictures with type 1 the last one becomes
  // the preview; without one the preview is an empty object.
  const main = [...imgList].reverse().find(({ type }) => type === 1)
  return {
    imgs: imgList.map(({ imgId, url, type }) => ({ imgId, imgUrl: url, type: type ?? 0 })),
    previewImg: main ? { ...main, imgUrl: main.url } : {},
  }
}

/**
 * Pictures go out in one place: on the SPU when the goods have specs, on the SKU record when they
 * do not. The other place gets this constant, whose array and object are shared by the requests
 * and must not be changed.
 */
const NO_PICTURES = { imgs: [], previewImg: {} }

/** One SKU with all its units, which follow the item's order. */
function getGoodsSkuInsertDtoItem(
  item: ImportItem,
  skus: readonly ImportSku[],
  extras: RecordExtras,
): SkuInsertItem {
  // An empty number on the SKU also falls back to that of the item, which `??` would not do.
  const goodsSn = skus[0]?.goodsSn || item.goodsSn
  const main = skus.find((sku) => sku.main === 1)
  return {
    ...(item.skuEnable ? NO_PICTURES : picturesOf(item)),
    videos: [],
    clientItemPriceList: [],
    clientPointGoods: {},
    goodsStoredList: [],
    goodsUnitRelatedList: relationsOf(item, goodsSn),
    storageLocationList: [],
    goodsExtra: {
      batchEnable: 0,
      endAge: null,
      expiredWarning: null,
      expiredWarningType: DAYS,
      goodsSn,
      id: null,
      originAddress: null,
      shelfLife: null,
      shelfLifeType: MONTHS,
      startingAge: null,
      ...extras.goodsExtra(item),
    },
    goodModel: {
      barCode: '',
      blandId: '',
      categoryId2: '1',
      categoryId3: '1',
      description: '',
      goodsSn,
      isOnSale: 1,
      name: item.goodsName,
      serialnoEnable: 0,
      showOrder: 100,
      skuPriceEnable: item.skuEnable && item.skuPriceEnable ? 1 : 0,
      skuSysAttrEnable: 0,
      spuBarCode: '',
      storageLocationList: [],
      storageLocationNames: '',
      unit: main?.unitName ?? '',
      warnNumberLow: '',
      warnNumberTop: '',
      weight: '',
      ...extras.goodModel(item, main),
    },
    unitList: skus.map((sku) => getUnitItem(goodsSn, sku, extras)),
  }
}

/** Goods without specs have three empty lists, whatever their SKUs say. */
function specListsOf(item: ImportItem, extras: RecordExtras) {
  const values = item.skuEnable ? item.skuPropertyValue : []
  // A SKU row counts by the road's own test: with match rules its `skuEnable` must be 1 as well.
  const skus = item.skuEnable ? item.skuList.filter(extras.hasSpecs) : []
  return {
    spuPropertyVOList: uniqueArray(
      values.map(({ pid }) => ({ propertyId: pid })),
      'propertyId',
    ),
    spuPropertyValueVOList: uniqueArray(
      values.map(({ pid, id }) => ({ propertyId: pid, propertyValueId: id })),
      (value) => value,
    ),
    spuSkuPropertyVOList: uniqueArray(
      skus.flatMap(({ skuProperty, goodsSn }) =>
        parseSkuProperty(skuProperty).map(({ pid, vid }) => ({
          propertyId: pid,
          propertyValueId: vid,
          goodsSn,
        })),
      ),
      (value) => value,
    ),
  }
}

/** All units of a SKU are one record. */
const skusOf = ({ skuList }: ImportItem) => [
  ...groupBy(skuList, ({ propertyKey = '' }) => propertyKey).values(),
]

/**
 * Two spec combinations in two units are four rows in `skuList`, and become two records with two
 * units each. Goods without specs share the empty key and become one record.
 */
export function toNewGoods(item: ImportItem, extras: RecordExtras): NewGoodsRequest {
  const { skuEnable } = item
  return {
    goodsSkuInsertDTOList: skusOf(item).map((skus) => getGoodsSkuInsertDtoItem(item, skus, extras)),
    goodsSpu: {
      skuEnable,
      ...specListsOf(item, extras),
      ...(skuEnable ? picturesOf(item) : NO_PICTURES),
    },
  }
}

export function toGoodsUpdate(item: ImportItem, extras: RecordExtras): GoodsUpdateRequest {
  const goodsSkuList = skusOf(item).map((skus): SkuUpdateItem => {
    // There is no fallback to the item's number here, unlike for new goods.
    const goodsSn = skus[0]?.goodsSn ?? ''
    // Any unit of the group that is already stored supplies `goodId`. It stays undefined for a
    // combination that the goods do not have yet.
    return {
      goodId: skus.find(({ goodId }) => goodId)?.goodId,
      goodsSn,
      goodsUnitRelatedList: relationsOf(item, goodsSn),
      // A stored unit keeps the barcode that it has.
      unitList: skus.map((sku) => ({
        ...getUnitItem(goodsSn, sku, extras),
        ...(!sku.isNew && { barCode: sku.barCode }),
      })),
    }
  })
  const { relationGoodsSpuId: id, skuEnable } = item
  const goodsSpu = { id, skuEnable, ...specListsOf(item, extras), ...extras.spu(item) }
  return { goodsSpu, goodsSkuList }
}

/** Whether the import has brought SKUs, units, rates or prices that the company's goods item lacks. */
export const isExtended = ({ skuList, relationGoodsList }: ImportItem) =>
  skuList.some((sku) => {
    // Right after linking, `skuList` and `relationGoodsList` are the same array, so nothing
    // differs. Edits must replace the SKUs and not change them in place, or the stored side would
    // change along and no difference would show.
    const stored = relationGoodsList.find((one) => isSameSku(one, sku))
    const hasNewPrice = (key: (typeof PRICE_KEYS)[number]) =>
      isSet(sku[key]) && String(sku[key]) !== String(stored?.[key] ?? '')
    // Compared as text, so 12 and "12" are equal. Unlike a price, which counts only when it is
    // set, an emptied barcode or rate is a change too.
    const hasChanged = (key: 'barCode' | 'rate') => String(sku[key]) !== String(stored?.[key])
    return !stored || PRICE_KEYS.some(hasNewPrice) || hasChanged('barCode') || hasChanged('rate')
  })

/** The barcodes that the import brings, for the test of those that the company has. */
export function toBarCodeSummary(
  items: readonly ImportItem[],
  { unitBarCode }: RecordExtras,
): BarCodeSummary {
  const brought = items.flatMap(({ skuList, relationGoodsList }) =>
    skuList.flatMap((sku) => {
      // Follows what the requests send: a new unit has the barcode that the road gives it, a
      // stored one its own. Where the road gives none, new units drop out here.
      const barCode = sku.isNew ? unitBarCode(sku) : sku.barCode
      const stored = relationGoodsList.find((one) => isSameSku(one, sku))
      return barCode && barCode !== stored?.barCode ? { goodsSn: sku.goodsSn, barCode } : []
    }),
  )
  const bySku = groupBy(brought, ({ goodsSn }) => goodsSn)
  return {
    skuBarCodeList: [...bySku].map(([goodsSn, codes]) => ({
      goodsSn,
      barCode: codes.map(({ barCode }) => barCode),
    })),
    spuBarCode: '',
    spuId: null,
  }
}

/**
 * Linking fills `goodsRelationType`, and so does `asStored` after saving, so goods stored once are
 * not created again.
 */
export const isNewGoods = ({ goodsRelationType }: ImportItem) => !goodsRelationType

/** Those that go into the order and whose goods the company lacks, wholly or in part. */
export const itemsToStore = (items: readonly ImportItem[]) =>
  items.filter(
    (item) =>
      item.checked &&
      item.goodsList.some(({ checked }) => checked) &&
      (isNewGoods(item) || isExtended(item)),
  )
