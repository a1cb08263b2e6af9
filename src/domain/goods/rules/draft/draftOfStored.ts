/*
 * Turns a loaded goods record into a draft for editing, and a draft into the start of a new goods
 * item. Loading takes the goods-wide fields from the first SKU, builds each SKU's values under the
 * keys of the unit rows, and compares the SKUs to decide whether they keep their own prices and
 * weights. Copying works on a draft, not on the stored record, and drops the ids by which a save
 * would recognise stored data.
 */
import { filled } from '@/foundation/core/http/sent'
import { toNumber } from '@/foundation/core/numbers/exact'
import type { MediaItem, SkuDetail, SpuDetail } from '../../types'
import { type GoodsDraft, newGoodsDraft, newSku, type SkuDraft } from './goodsDraft'
import { UNRELATED } from './mediaList'
import { orderSpecs, sortSkus } from './skuMatrix'
import { parseSkuProperty } from '../skuName'
import { isMain, type UnitRow } from '../unitChain'
import { type UnitValues, valuesOf, type ValuesByUnit } from '../unitPrices'

function valuesOfUnit(stored: SkuDetail, row: UnitRow): UnitValues {
  // The main row is found by its mark, whatever its `unitId`; the other rows are found by
  // `unitId`.
  const unit = stored.goodsUnitList.find((candidate) =>
    isMain(row) ? candidate.main : candidate.unitId === row.unitId,
  )
  // A price that names no unit counts for every row. When no unit was found, only such prices are
  // left.
  const prices = stored.goodsClientItemList.filter(
    (price) => price.unitId === undefined || price.unitId === unit?.unitId,
  )
  // A found unit may have an undefined price, and the ternary lets it through where `??` would
  // make it empty: `savedPrice` leaves an undefined price out when a stored SKU is saved.
  return {
    salePrice: unit ? unit.salePrice : '',
    factoryPrice: unit ? unit.factoryPrice : '',
    lowestTradePrice: unit && unit.lowestTradePrice !== null ? unit.lowestTradePrice : '',
    barCode: unit?.barCode ?? '',
    clientPrices: Object.fromEntries(prices.map((entry) => [entry.clientItemId, entry.price])),
  }
}

/** Storage locations are loaded on their own. */
function skuOfStored(stored: SpuDetail['goodsSkuList'][number], unitList: UnitRow[]): SkuDraft {
  const { id, optimisticLockVersion, goodsSn, isOnSale, weight } = stored.goodsVO
  const { warnNumberLow, warnNumberTop, skuProperty } = stored.goodsVO
  // The defaults come first, so stored fields replace them even when undefined: an unknown
  // `isOnSale` does not turn into 1.
  return {
    ...newSku(parseSkuProperty(skuProperty)),
    id,
    optimisticLockVersion,
    goodsExtraId: stored.goodsExtraVO.id,
    goodsSn,
    isOnSale,
    weight,
    imgList: stored.imgList,
    wechatShopOnsaleStatus: stored.goodsExtraVO.wechatShopOnsaleStatus,
    units: Object.fromEntries(unitList.map((row) => [row.key, valuesOfUnit(stored, row)])),
    storedLimits: { warnNumberLow, warnNumberTop },
  }
}

function withoutBarCodes(units: ValuesByUnit): ValuesByUnit {
  // `Object.keys` gives strings, while the unit keys are numbers.
  const unitKeys = Object.keys(units).map(Number)
  return Object.fromEntries(unitKeys.map((key) => [key, { ...valuesOf(units, key), barCode: '' }]))
}

function differ(skus: SkuDraft[], describe: (sku: SkuDraft) => unknown): boolean {
  // Compares the descriptions as JSON text, so with no SKU or just one the answer is false.
  return new Set(skus.map((sku) => JSON.stringify(describe(sku)))).size > 1
}

export function draftOfStored(detail: SpuDetail, unitList: UnitRow[]): GoodsDraft {
  const { spuQueryVO: spu, goodsSkuList } = detail
  const [first] = goodsSkuList
  // The goods-wide fields are read from the first SKU, so a record without SKUs cannot become a
  // draft.
  if (!first) throw new Error('商品不存在')
  const { originalName, specs, remark, description, showOrder, ...vo } = first.goodsVO
  // These four are taken out because `toSkuItem` sets them anew for each SKU; the rest is shared.
  const { id, goodsSn, batchEnable, wechatShopOnsaleStatus, ...goodsExtra } = first.goodsExtraVO
  const limits = { warnNumberLow: vo.warnNumberLow, warnNumberTop: vo.warnNumberTop }
  const tracking = { serialnoEnable: vo.serialnoEnable, batchEnable: vo.batchEnable }
  const defaultSpecList = orderSpecs(spu.specList)
  const firstSku = skuOfStored(first, unitList)
  const skus = spu.skuEnable ? goodsSkuList.map((sku) => skuOfStored(sku, unitList)) : []
  // With specs, the first SKU's prices and weight stand for all. Its id, number and barcodes stay
  // out, as they belong to that SKU alone.
  const shared = { ...newSku(), units: withoutBarCodes(firstSku.units), weight: firstSku.weight }
  return {
    spuId: spu.id,
    good: { name: originalName, specs, remark, description, showOrder, ...limits, ...tracking },
    goodsExtra,
    storedLimits: limits,
    bland: spu.bland,
    categoryList: spu.categoryList,
    attributes: spu.attributes,
    unitList,
    single: spu.skuEnable ? shared : firstSku,
    multSpecIsOpen: spu.skuEnable === 1,
    defaultSpecList,
    selectedSpecList: sortSkus(skus, defaultSpecList),
    spuBarCode: spu.barCode,
    imgSpList: [],
    // Other screens change single SKUs, and a shared value would overwrite what they did.
    isOpenSingle: vo.skuPriceEnable === 1 || differ(skus, (sku) => withoutBarCodes(sku.units)),
    skuSysAttrEnable: vo.skuSysAttrEnable === 1 || differ(skus, (sku) => toNumber(sku.weight)),
  }
}

/** The same pictures for another goods item or SKU, which has no relation to them yet. */
export const unrelatedMedia = (media: MediaItem[]) =>
  media.map((item) => (item.imgId === undefined ? { ...item } : { ...item, id: UNRELATED }))

function copyOfSku(sku: SkuDraft): SkuDraft {
  // Starting from `newSku` leaves out the id, version, number and opening stock; only what is
  // named here is carried over.
  return {
    ...newSku(sku.specValues),
    weight: sku.weight,
    units: withoutBarCodes(sku.units),
    imgList: unrelatedMedia(sku.imgList),
    storageLocationList: sku.storageLocationList,
  }
}

/** A new goods item like this one, without its numbers, barcodes, stock and stopped spec values. */
export function copyOfDraft(draft: GoodsDraft): GoodsDraft {
  const defaultSpecList = draft.defaultSpecList.map((spec) => ({
    ...spec,
    values: spec.values.filter((value) => value.status !== 0),
  }))
  // A SKU is kept only if all its values are still offered. With red active and blue at status 0,
  // the red SKU stays and the blue one goes.
  const offered = new Set(defaultSpecList.flatMap((spec) => spec.values.map((value) => value.id)))
  const skus = draft.selectedSpecList.filter((sku) =>
    sku.specValues.every((value) => offered.has(value.vid)),
  )
  const blank = newGoodsDraft()
  // The spread comes first, so the fields after it replace the draft's. Unit rows lose their ids
  // and become editable, as nothing is stored for the new item yet.
  return {
    ...draft,
    spuId: undefined,
    storedLimits: undefined,
    good: filled(blank.good, draft.good),
    goodsExtra: { ...filled(blank.goodsExtra, draft.goodsExtra), postStatus: 0, postContent: '' },
    unitList: draft.unitList.map((row) => ({ ...row, id: undefined, canBeEdit: true })),
    single: copyOfSku(draft.single),
    defaultSpecList,
    selectedSpecList: skus.map(copyOfSku),
    spuBarCode: '',
    imgSpList: unrelatedMedia(draft.imgSpList),
  }
}
