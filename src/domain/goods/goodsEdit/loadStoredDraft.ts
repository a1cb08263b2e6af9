/*
 * Loads stored goods and assembles them into a draft. The detail comes first because its first SKU
 * supplies the id and number for the units, unit relations, pictures and storage places, which are
 * then fetched together. Names are looked up last, and only where the reply left them empty.
 */
import { RequestError, unlessFailed } from '@/foundation/core/http'
import { getAllBlandList, getCategoryList } from '../api/dictionaries'
import { getGoodsUnits, getSpuDetail, getUnitRelations } from '../api/goods'
import { getGoodsStorages, getSkuStorages } from '../api/locations'
import { getGoodsMedia, getSpuMedia } from '../api/media'
import { draftOfStored } from '../rules/draft/draftOfStored'
import { type GoodsDraft, skusOf } from '../rules/draft/goodsDraft'
import { toUnitRows } from '../rules/unitChain'
import type { GoodEditParams } from '../additions'
import type { GoodsVO } from '../types'

const loadMedia = ({ id, spuId, skuEnable }: GoodsVO) =>
  skuEnable ? getSpuMedia(spuId) : getGoodsMedia(id)

async function loadLocations(first: GoodsVO, skus: GoodsVO[]): ReturnType<typeof getSkuStorages> {
  if (first.skuEnable) return getSkuStorages(skus.map((sku) => sku.goodsSn))
  const locations = await getGoodsStorages(first.goodsSn)
  // Goods without SKUs have one set of places, so the function ignores the number it is called
  // with.
  return () => locations
}

/** The dictionaries have the names of what the reply only numbers. */
async function nameChoices(draft: GoodsDraft): Promise<void> {
  const { bland, categoryList } = draft
  if (bland?.name === '') {
    const brands = await unlessFailed(getAllBlandList())
    // A brand that the dictionary lacks, or a dictionary that did not load, leaves the brand with
    // its id and an empty name.
    draft.bland = brands?.find(({ id }) => id === bland.id) ?? bland
  }
  // One nameless category is enough to fetch the list, and all chosen ones are then replaced by
  // their entries in it.
  if (categoryList?.some(({ name }) => !name)) {
    const categories = await unlessFailed(getCategoryList())
    draft.categoryList = categoryList.map(
      (chosen) => categories?.find(({ id }) => id === chosen.id) ?? chosen,
    )
  }
}

/** All of it or nothing: a save would erase whatever had failed to load. */
export async function loadStoredDraft(
  goods: Pick<GoodEditParams, 'id' | 'spuId'>,
): Promise<GoodsDraft> {
  const detail = await getSpuDetail({ spuId: goods.spuId, goodsId: goods.id })
  const skus = detail.goodsSkuList.map((sku) => sku.goodsVO)
  const [first] = skus
  if (!first) throw new RequestError('refused', { message: '商品不存在' })
  // Only the units may be missing here, as the detail has a list to fall back on. Any other
  // failure rejects the whole load.
  const [units, chain, media, locationsOf] = await Promise.all([
    unlessFailed(getGoodsUnits(first.id)),
    getUnitRelations(first.goodsSn),
    loadMedia(first),
    loadLocations(first, skus),
  ])
  // An empty reply counts like a failed one: both take the units from the detail.
  const unitList = units?.length ? units : detail.spuQueryVO.unitList
  // A SKU's prices and barcodes stand in its own units.
  const isIncomplete = detail.goodsSkuList.some((sku) => sku.goodsUnitList.length === 0)
  if (unitList.length === 0 || isIncomplete)
    throw new RequestError('badReply', { message: '商品单位加载失败' })
  const draft = draftOfStored(detail, toUnitRows(unitList, chain))
  // `loadMedia` chose its source by the same flag, so the pictures must go to the matching place.
  if (first.skuEnable) draft.imgSpList = media
  else draft.single.imgList = media
  for (const sku of skusOf(draft)) sku.storageLocationList = locationsOf(sku.goodsSn)
  await nameChoices(draft)
  return draft
}
