/*
 * Turns sparsely filled replies into the records that the rest of the goods code works with.
 * `toSpuDetail` runs each SKU through `toSkuDetail`, then fills gaps in the goods item from the
 * first SKU. Within a SKU the units come first, because its price and unit name are taken from the
 * main unit. Ids and names mostly get blank defaults, whereas prices and stocks go through
 * `figure` and stay undefined when untold, so that a later save or display does not take them for
 * 0.
 */
import { filled, type Sent } from '@/foundation/core/http/sent'
import { getGoodCategoryIds } from '@/foundation/core/collections/categories'
import { toNumber } from '@/foundation/core/numbers/exact'
import { parseSkuProperty } from '../rules/skuName'
import { isSet } from '../rules/unitPrices'
import type {
  ChosenSpec,
  Category,
  ClientItemPrice,
  Figure,
  Flag,
  GoodsExtra,
  GoodsVO,
  MediaItem,
  SkuDetail,
  SpecValue,
  SpuDetail,
} from '../types'
import type { StorageLocations } from '../types/stock'
import type { GoodsUnit, SkuUnit } from '../types/units'
import type { GoodsListRow } from '../types/list'
import type { ListedGoods, MediaLists, SkuReply, SpuReply } from '../types/wire'

/**
 * Only what converts to 1 counts as on: '1' gives 1, while 2, null and undefined give 0. Where
 * untold must differ from off, test for null first, as `toGoodsVO` does with `isOnSale`.
 */
const flag = (sent: unknown): Flag => (Number(sent) === 1 ? 1 : 0)

/** A price or a stock that is not there is not 0. */
export const figure = (sent?: Figure | null) => (isSet(sent) ? toNumber(sent) : undefined)

export const toLocations = (sent: Sent<StorageLocations>): StorageLocations =>
  filled<StorageLocations>({ storehouseId: 0, storageLocationNames: [] }, sent)

export function toCategory(sent: Sent<Category>): Category {
  const category = filled<Category>({ id: 0, name: '', pid: 0 }, sent)
  // A parent id sent as text becomes a number here, '12' to 12.
  return Object.assign(category, { pid: Number(category.pid) })
}

export const toSpecValue = (sent: Sent<SpecValue>) =>
  filled<SpecValue>({ id: 0, propertyId: 0, groupId: 0, name: '' }, sent)

type SentUnit = Sent<GoodsUnit & { name: string }>

/**
 * A `unitId` of 0 counts as none, and an empty `name` gives way to `unitName`. A rate that is not
 * told becomes 1.
 */
function toSkuUnit(sent: SentUnit): SkuUnit {
  // This price has three states: undefined when the reply lacks the field, null when the field
  // came without a value, otherwise the number. Reading it through `figure` alone would merge the
  // first two.
  const { lowestTradePrice: lowest } = sent
  return {
    goodsSn: sent.goodsSn ?? '',
    unitId: sent.unitId || undefined,
    unitName: sent.name || (sent.unitName ?? ''),
    main: flag(sent.main),
    rate: figure(sent.rate) ?? 1,
    barCode: sent.barCode ?? null,
    salePrice: figure(sent.salePrice),
    factoryPrice: figure(sent.factoryPrice),
    lowestTradePrice: lowest === undefined ? undefined : (figure(lowest) ?? null),
    lastFactoryPrice: figure(sent.lastFactoryPrice),
  }
}

export const toGoodsUnit = (sent: SentUnit): GoodsUnit => ({ ...toSkuUnit(sent), id: sent.id ?? 0 })

/**
 * The price stays as it was sent and is not made a number here. A `unitId` of null or 0 becomes
 * undefined, which the price rules read as the main unit.
 */
function toClientPrice(sent: Sent<ClientItemPrice>): ClientItemPrice {
  const blank = { clientItemId: 0, price: '', goodsSn: '', barCode: null }
  return { ...filled<ClientItemPrice>(blank, sent), unitId: sent.unitId || undefined }
}

function toGoodsVO(sent: Sent<GoodsVO>, main?: SkuUnit): GoodsVO {
  const goods = filled<GoodsVO>(
    {
      id: 0,
      spuId: 0,
      goodsSn: '',
      barCode: '',
      spuBarCode: '',
      imgUrl: '',
      skuEnable: 0,
      skuPriceEnable: 0,
      skuSysAttrEnable: 0,
      storageLocationList: [],
      storageLocationNames: '',
      name: '',
      originalName: sent.name ?? '',
      unit: main?.unitName ?? '',
    },
    sent,
  )
  // With neither field told, `categoryIds` stays undefined instead of becoming an empty list,
  // which would say that the goods are in no category.
  const isInCategories = (sent.categoryIds ?? sent.categoryId) != null
  // The main unit's sale price goes before the SKU's own `tradePrice`, which remains only where no
  // main unit has a price.
  return Object.assign(goods, {
    // A stopped one may also come as 2.
    isOnSale: sent.isOnSale == null ? undefined : flag(sent.isOnSale),
    tradePrice: main?.salePrice ?? goods.tradePrice,
    categoryIds: isInCategories ? getGoodCategoryIds(goods) : undefined,
  })
}

/** What the main unit's row leaves out stands in the SKU itself. */
function withOwnValues(unit: SkuUnit, goods: Sent<GoodsVO>): SkuUnit {
  // `??` fills only gaps, so a unit price of 0 stays. An empty bar code of the SKU becomes null.
  return {
    ...unit,
    salePrice: unit.salePrice ?? figure(goods.tradePrice),
    factoryPrice: unit.factoryPrice ?? figure(goods.factoryPrice),
    barCode: unit.barCode ?? (goods.barCode || null),
  }
}

/** Nothing when the reply names no SKU. */
export function toSkuDetail(sent: Sent<SkuReply>): SkuDetail | undefined {
  const goods = sent.goodsVO
  if (!goods) return undefined
  // Only the main unit may borrow from the SKU, whose price is for that unit: with `tradePrice` 2,
  // a unit of rate 24 would otherwise sell at 2 as well.
  const goodsUnitList = (sent.goodsUnitList ?? [])
    .map(toSkuUnit)
    .map((unit) => (unit.main ? withOwnValues(unit, goods) : unit))
  // This needs the finished units, since `toGoodsVO` reads the main one after its gaps are filled.
  // Without a main unit it gets undefined and falls back to the SKU's values.
  const goodsVO = toGoodsVO(
    goods,
    goodsUnitList.find((unit) => unit.main),
  )
  return {
    goodsVO,
    goodsExtraVO: filled<GoodsExtra>({ id: null, goodsSn: goodsVO.goodsSn }, sent.goodsExtraVO),
    goodsUnitList,
    goodsClientItemList: (sent.goodsClientItemList ?? []).map(toClientPrice),
  }
}

/**
 * The address passed in replaces the one in `sent`, even when it is absent and leaves an empty
 * text.
 */
const toMediaItem = (sent: Sent<MediaItem>, url?: string | null): MediaItem => ({
  ...filled<MediaItem>({ id: 0, url: '' }, sent),
  url: url ?? '',
})

/** The video, if there is one, and then the pictures. */
export function toMediaList({ goodsAlbumList, goodsVideoList }: Sent<MediaLists>): MediaItem[] {
  // At most one video is kept, with its title image as `url`. It stays even without that image,
  // because the filter below applies to pictures alone.
  const video = (goodsVideoList ?? []).slice(0, 1).map((one) => toMediaItem(one, one.titleImgUrl))
  const pictures = (goodsAlbumList ?? []).map((one) => toMediaItem(one, one.url || one.imgUrl))
  return [...video, ...pictures.filter((picture) => picture.url)]
}

const toChosenSpec = (sent: Sent<ChosenSpec>): ChosenSpec => ({
  propertyId: sent.propertyId ?? 0,
  propertyName: sent.propertyName ?? '',
  values: (sent.values ?? []).map(toSpecValue),
})

/** The specs that these SKUs have, with the values that they come in. */
function specsOf(skus: SkuDetail[]): ChosenSpec[] {
  // A Map keeps the order of insertion, so specs and values come out in the order in which the
  // SKUs first show them. Values 3, 4, 3 under one pid give 3, 4.
  const specs = new Map<number, ChosenSpec>()
  for (const { pid, pname, vid, vname } of skus.flatMap(({ goodsVO }) =>
    parseSkuProperty(goodsVO.skuProperty),
  )) {
    const spec = specs.get(pid) ?? { propertyId: pid, propertyName: pname, values: [] }
    specs.set(pid, spec)
    // The group is set to 0, as only the ids and names of spec and value are read from a SKU.
    const value = { id: vid, propertyId: pid, groupId: 0, name: vname }
    if (!spec.values.some(({ id }) => id === vid)) spec.values.push(value)
  }
  return [...specs.values()]
}

/** A list of SKUs may tell no more than the brand's id. */
function toBrandOf(
  spu: Sent<SpuDetail['spuQueryVO']>,
  first?: GoodsVO,
): SpuDetail['spuQueryVO']['bland'] {
  if (spu.bland?.id) return { id: spu.bland.id, name: spu.bland.name ?? '' }
  // Undefined means that the brand was not told, null that the goods have none: a `blandId` of 0
  // gives null.
  if (first?.blandId === undefined) return undefined
  return first.blandId ? { id: first.blandId, name: '' } : null
}

export function toSpuDetail({ spuQueryVO, goodsSkuList }: Sent<SpuReply>): SpuDetail {
  const spu = spuQueryVO ?? {}
  // A SKU without `goodsVO` is dropped, so `first` below is the first usable one. The media lists
  // stand beside `goodsVO` in the same entry.
  const skus = (goodsSkuList ?? []).flatMap((sent) => {
    const sku = toSkuDetail(sent)
    return sku ? { ...sku, imgList: toMediaList(sent) } : []
  })
  // The first SKU stands in only for null or absent fields: an empty `categoryList` or `specList`
  // that was told stays empty. With no SKUs either, the id is 0.
  const first = skus[0]?.goodsVO
  return {
    spuQueryVO: {
      id: spu.id ?? first?.spuId ?? 0,
      skuEnable: flag(spu.skuEnable ?? first?.skuEnable),
      barCode: spu.barCode ?? first?.spuBarCode ?? '',
      bland: toBrandOf(spu, first),
      categoryList:
        spu.categoryList?.map(toCategory) ??
        first?.categoryIds?.map((categoryId) => toCategory({ id: categoryId })),
      attributes: filled<Record<string, string>>({}, spu.attributes),
      specList: spu.specList?.map(toChosenSpec) ?? specsOf(skus),
      unitList: (spu.unitList ?? []).map(toGoodsUnit),
    },
    goodsSkuList: skus,
  }
}

export function toListRow(sent: Sent<ListedGoods>): GoodsListRow {
  // `id` and `goodId` stand in for each other, so `{ goodId: 7 }` gives 7 for both. In these rows
  // stopped is 2, not 0, and an untold state reads as 1.
  const id = sent.id ?? sent.goodId ?? 0
  return {
    id,
    goodId: sent.goodId ?? id,
    goodsSn: sent.goodsSn ?? '',
    name: sent.name ?? '',
    specs: sent.specs ?? '',
    picture: sent.spuImgUrl || (sent.imagine ?? ''),
    skuEnable: flag(sent.skuEnable),
    isOnSale: Number(sent.isOnSale) === 2 ? 2 : 1,
    wechatShopOnsaleStatus: flag(sent.wechatShopOnsaleStatus),
    unitInfoList: (sent.unitInfoList ?? []).map(({ unitName, rate }) => ({
      unitName: unitName ?? '',
      rate: figure(rate) ?? 1,
    })),
    tradePrice: figure(sent.tradePrice),
    skuMinTradePrice: figure(sent.skuMinTradePrice),
    skuMaxTradePrice: figure(sent.skuMaxTradePrice),
    factoryPrice: figure(sent.factoryPrice),
    skuMinFactoryPrice: figure(sent.skuMinFactoryPrice),
    skuMaxFactoryPrice: figure(sent.skuMaxFactoryPrice),
    number: figure(sent.number),
    availableNumber: figure(sent.availableNumber),
  }
}
