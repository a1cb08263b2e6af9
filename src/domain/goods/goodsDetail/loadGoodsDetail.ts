/*
 * Gathers everything the detail page shows of one SKU into a single object. The SKU is read first,
 * because its goodsSn, spuId and ids feed the other requests, which then run side by side. A
 * failure among those is caught one by one, so it costs its own part and not the page.
 * reloadGoodsDetail comes before this path when the SKU itself may be gone, and picks the code to
 * load.
 */
import { getAllBlandList, getCategoryList } from '../api/dictionaries'
import { getClientItems } from '../api/clientItems'
import { RequestError, unlessFailed } from '@/foundation/core/http'
import { toastShow } from '@/foundation/platform'
import { getSkuDetail } from '../api/goods'
import { getSpecEntries, getStockRows, type SpecEntry } from '../api/list'
import { getGoodsStorages } from '../api/locations'
import { getGoodsMedia, getSpuMedia } from '../api/media'
import type { GoodsVO, MediaItem } from '../types'

/** A SKU without pictures of its own shows those of its goods item. */
async function loadMedia({ id, spuId, skuEnable }: GoodsVO): Promise<MediaItem[]> {
  const own = await getGoodsMedia(id)
  return own.length === 0 && skuEnable ? getSpuMedia(spuId) : own
}

/**
 * Stands in when the media could not be read. An empty list that did arrive stays empty.
 */
const coverOnly = ({ id, imgUrl }: GoodsVO): MediaItem[] => (imgUrl ? [{ id, url: imgUrl }] : [])

const LOCATIONS_FAILED = '获取仓库数据失败'

async function loadStorageLocations(goodsSn: string): Promise<string> {
  try {
    const storages = await getGoodsStorages(goodsSn, LOCATIONS_FAILED)
    // Names from all warehouses run together: A1 and A2 in one and B1 in another give "A1/A2/B1".
    return storages.flatMap((storage) => storage.storageLocationNames).join('/')
  } catch (error) {
    // A refusal by the server brings its own message; for other errors the fixed text is shown.
    // Neither is thrown on, since it would reject the whole Promise.all.
    const isRefused = error instanceof RequestError && error.kind === 'refused'
    toastShow(isRefused ? error.message : LOCATIONS_FAILED)
    return ''
  }
}

async function loadNames({ blandId, categoryIds = [] }: GoodsVO) {
  const [brands, categories] = await Promise.all([
    unlessFailed(getAllBlandList()),
    unlessFailed(getCategoryList()),
  ])
  // An id that is missing from the dictionaries, or a dictionary that failed to load, leaves the
  // name out instead of failing.
  return {
    brand: brands?.find(({ id }) => id === blandId)?.name,
    categories: categoryIds.flatMap(
      (wanted) => categories?.find(({ id }) => id === wanted)?.name ?? [],
    ),
  }
}

/** All that the page shows of one SKU. Only the SKU itself must arrive; the rest may be missing. */
export async function loadGoodsDetail(code: number, knownSpecs?: SpecEntry[]) {
  const sku = await getSkuDetail(code, 1)
  const goods = sku.goodsVO
  // The defaults apply to undefined only, which is what a failed part leaves. stockRows has none,
  // so a failure remains distinguishable from an empty stock list.
  const [
    stockRows,
    specs = [],
    clientItems = [],
    media = coverOnly(goods),
    storageLocations,
    names,
  ] = await Promise.all([
    unlessFailed(getStockRows(goods.goodsSn)),
    knownSpecs ?? (goods.skuProperty ? unlessFailed(getSpecEntries(goods.spuId)) : undefined),
    unlessFailed(getClientItems({ priceEnable: true, fresh: true })),
    unlessFailed(loadMedia(goods)),
    loadStorageLocations(goods.goodsSn),
    loadNames(goods),
  ])
  // The shown SKU moves to the front and the others keep their order: 7, 8, 9 with code 8 becomes
  // 8, 7, 9.
  const isShown = (entry: SpecEntry) => entry.code === code
  const shownFirst = [...specs.filter(isShown), ...specs.filter((entry) => !isShown(entry))]
  return { sku, goods, stockRows, specs: shownFirst, clientItems, media, storageLocations, names }
}

export type GoodsDetail = Awaited<ReturnType<typeof loadGoodsDetail>>

/** The SKU that was shown may have been removed in the editor. Then another takes its place. */
export async function reloadGoodsDetail({ goods }: GoodsDetail): Promise<GoodsDetail> {
  if (!goods.skuProperty) return loadGoodsDetail(goods.id)
  const specs = await unlessFailed(getSpecEntries(goods.spuId))
  // With id 8 shown and only 7 and 9 left, 7 is taken. If the specs failed to load or are empty,
  // the old id is tried again.
  const { code = goods.id } = specs?.find((entry) => entry.code === goods.id) ?? specs?.[0] ?? {}
  // Undefined after a failed read, which makes loadGoodsDetail ask for the specs itself.
  const withSpecValues = specs?.filter((entry) => entry.propertyStr)
  return loadGoodsDetail(code, withSpecValues)
}
