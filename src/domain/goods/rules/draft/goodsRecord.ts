/*
 * Builds the record that a save sends from the edited draft, without changing the draft. The SKUs
 * come from `skusOf`, and each becomes an item with its goods model, unit entries, client prices
 * and media. Prices and weight come from the shared `single` unless the draft gives each SKU its
 * own, while barcodes are each SKU's own. A SKU or goods item without an id is new; for a stored
 * SKU, an undefined price means that it is not known.
 */
import type {
  ClientItemPrice,
  Figure,
  Flag,
  GoodModel,
  GoodsSpuInfo,
  MediaItem,
  SavedMedia,
  SkuItem,
} from '../../types'
import type { UnitEntry } from '../../types/units'
import { type GoodsDraft, type SkuDraft, skusOf } from './goodsDraft'
import { isVideo } from './mediaList'
import { isMain, MAIN_UNIT, toUnitRelations, type UnitRow } from '../unitChain'
import { isSet, type UnitValues, valuesOf } from '../unitPrices'

const UNSET_PRICE = '0.00'

const flag = (on: boolean): Flag => (on ? 1 : 0)

/** A media list as it is saved. Only its first item can be a video. */
export function handleImgAndVieos(media: MediaItem[]): SavedMedia {
  const video = media.slice(0, 1).find(isVideo)
  // Items without an `imgId` are dropped, since a picture is saved by that id.
  const imgs = media.flatMap((item) =>
    item === video || item.imgId === undefined
      ? []
      : { id: item.id, imgId: item.imgId, imgUrl: item.url },
  )
  // Type 1 marks the cover. Without one, `previewImg` is an empty object.
  const cover = media.find((item) => item.type === 1)
  return {
    imgs,
    videos: video ? [{ videoId: video.sourceId ?? video.videoId ?? 0, mediaId: video.id }] : [],
    previewImg: cover ? { imgId: cover.imgId, imgUrl: cover.url } : {},
  }
}

function savedValues(draft: GoodsDraft, sku: SkuDraft, row: UnitRow): UnitValues {
  const own = valuesOf(sku.units, row.key)
  // With shared prices, a SKU that still holds 12 is saved at the 10 of `single`, yet keeps its
  // own barcode. Without specs the SKU is `single` itself, so both branches agree.
  const prices = draft.isOpenSingle ? own : valuesOf(draft.single.units, row.key)
  return { ...prices, barCode: own.barCode.trim() }
}

/** A stored price that is not known is left out, and so stays as it is. */
function savedPrice(isStored: boolean, price?: Figure, unset = UNSET_PRICE): Figure | undefined {
  // This must come before the fallback, or an unknown stored price would be overwritten with
  // `0.00`. For a new SKU an undefined price does become the fallback.
  if (isStored && price === undefined) return undefined
  return price !== undefined && isSet(price) ? price : unset
}

function toUnitEntry(
  row: UnitRow,
  values: UnitValues,
  { id, goodsSn }: Pick<GoodModel, 'id' | 'goodsSn'>,
): UnitEntry {
  const isStored = id !== undefined
  // Each client price becomes a field of its own, named by its category: category 7 gives
  // `7-salePrice`. The same keys go into `hasEdit` with no separator, as in
  // `factoryPricesalePrice7-salePrice`.
  const clientPrices = Object.entries(values.clientPrices).map(
    ([clientItemId, price]) => [`${clientItemId}-salePrice`, price] as const,
  )
  return {
    unitId: row.unitId,
    unitName: row.unitName,
    main: flag(isMain(row)),
    rate: row.rate,
    goodsSn,
    barCode: values.barCode || null,
    salePrice: savedPrice(isStored, values.salePrice),
    factoryPrice: savedPrice(isStored, values.factoryPrice),
    lowestTradePrice: savedPrice(isStored, values.lowestTradePrice, ''),
    ...Object.fromEntries(clientPrices),
    hasEdit: ['factoryPricesalePrice', ...clientPrices.map(([key]) => key)].join(''),
    operate: null,
  }
}

/** Prices of categories whose price use is switched off travel too, so they are not lost. */
function toClientPrices(row: UnitRow, values: UnitValues, goodsSn: string, offered: number[]) {
  // The keys are made numbers so that the set can merge them with the offered ids: offered 1 and 2
  // with held 2 and 5 give 1, 2 and 5. An offered category without a price gets an empty one.
  const clientItemIds = new Set([...offered, ...Object.keys(values.clientPrices).map(Number)])
  return [...clientItemIds].map((clientItemId): ClientItemPrice => ({
    clientItemId,
    price: values.clientPrices[clientItemId] ?? '',
    goodsSn,
    barCode: values.barCode || null,
    unitId: row.unitId,
  }))
}

function toGoodModel(draft: GoodsDraft, sku: SkuDraft): GoodModel {
  const { good, storedLimits, multSpecIsOpen } = draft
  // Both limits count together. If the goods showed 3 and a SKU has its own 5, an untouched draft
  // saves 5; once either limit is changed, every SKU gets both limits of the goods.
  const limitsAreUntouched =
    good.warnNumberLow === storedLimits?.warnNumberLow &&
    good.warnNumberTop === storedLimits?.warnNumberTop
  // The SKU's stored limits must follow `good` to win over it. A null brand is sent as an empty
  // string, to say there is none, while an undefined brand or category list stays undefined, as
  // not known. Line breaks in the name become single spaces.
  return {
    ...good,
    ...(limitsAreUntouched && sku.storedLimits),
    id: sku.id,
    spuId: draft.spuId,
    optimisticLockVersion: sku.optimisticLockVersion,
    name: good.name.trim().replace(/\s*\n\s*/g, ' '),
    goodsSn: sku.goodsSn.trim(),
    barCode: valuesOf(sku.units, MAIN_UNIT).barCode.trim(),
    spuBarCode: multSpecIsOpen ? draft.spuBarCode.trim() : '',
    blandId: draft.bland === null ? '' : draft.bland?.id,
    categoryId: draft.categoryList && (draft.categoryList[0]?.id ?? ''),
    categoryId2: '1',
    categoryId3: '1',
    isOnSale: sku.isOnSale,
    skuEnable: flag(multSpecIsOpen),
    skuPriceEnable: flag(multSpecIsOpen && draft.isOpenSingle),
    skuSysAttrEnable: flag(multSpecIsOpen && draft.skuSysAttrEnable),
    skuProperty: multSpecIsOpen ? JSON.stringify(sku.specValues) : undefined,
    unit: draft.unitList[0]?.unitName ?? '',
    weight: draft.skuSysAttrEnable ? sku.weight : draft.single.weight,
    storageLocationList: sku.storageLocationList,
    storageLocationNames: sku.storageLocationList
      .flatMap((entry) => entry.storageLocationNames)
      .join(','),
  }
}

function toSkuItem(draft: GoodsDraft, sku: SkuDraft, clientItemIds: number[]): SkuItem {
  const goodModel = toGoodModel(draft, sku)
  // The number is read back from the model, where it is already trimmed, so that all parts of the
  // item carry the same one.
  const { goodsSn, batchEnable } = goodModel
  const { wechatShopOnsaleStatus, goodsStoredList, storageLocationList, serialNoList } = sku
  // Worked out once per unit, so the unit entries and the client prices rest on the same values.
  const units = draft.unitList.map((row) => ({ row, values: savedValues(draft, sku, row) }))
  return {
    goodModel,
    goodsExtra: {
      ...draft.goodsExtra,
      id: sku.goodsExtraId ?? null,
      goodsSn,
      batchEnable,
      wechatShopOnsaleStatus,
    },
    unitList: units.map(({ row, values }) => toUnitEntry(row, values, goodModel)),
    goodsUnitRelatedList: toUnitRelations(draft.unitList, goodsSn),
    clientItemPriceList: units.flatMap(({ row, values }) =>
      toClientPrices(row, values, goodsSn, clientItemIds),
    ),
    goodsStoredList,
    storageLocationList,
    serialNoList,
    clientPointGoods: sku.id === undefined ? {} : undefined,
    ...handleImgAndVieos(sku.imgList),
  }
}

/** The record that is saved. `clientItemIds` are the client categories that have prices. */
export function toGoodsSpuInfo(draft: GoodsDraft, clientItemIds: number[]): GoodsSpuInfo {
  // A draft may still hold chosen specs after specs are switched off; they are then not saved.
  const specs = draft.multSpecIsOpen ? draft.defaultSpecList : []
  const skus = skusOf(draft)
  // The spec links name their SKU by its number, trimmed as in `toGoodModel`, so the two match.
  // Empty attributes are sent as undefined, and goods pictures only with specs, since otherwise
  // the one SKU carries them.
  return {
    id: draft.spuId,
    skuEnable: flag(draft.multSpecIsOpen),
    barCode: draft.multSpecIsOpen ? draft.spuBarCode.trim() : '',
    categoryIds: draft.categoryList?.map((category) => category.id),
    attributes: Object.keys(draft.attributes).length > 0 ? draft.attributes : undefined,
    spuPropertyVOList: specs.map(({ propertyId }) => ({ propertyId })),
    spuPropertyValueVOList: specs.flatMap(({ propertyId, values }) =>
      values.map((value) => ({ propertyId, propertyValueId: value.id })),
    ),
    spuSkuPropertyVOList: skus.flatMap((sku) =>
      sku.specValues.map(({ pid, vid }) => ({
        propertyId: pid,
        propertyValueId: vid,
        goodsSn: sku.goodsSn.trim(),
      })),
    ),
    goodsSkuInsertDTOList: skus.map((sku) => toSkuItem(draft, sku, clientItemIds)),
    ...handleImgAndVieos(draft.multSpecIsOpen ? draft.imgSpList : []),
  }
}
