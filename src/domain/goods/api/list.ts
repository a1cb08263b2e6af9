import { accepted, diraServices, type Envelope, type SaveTicket } from '@/foundation/core/http'
import { getCategoryList } from './dictionaries'
import type {
  BatchGoods,
  BatchPriceRequest,
  CategoryChange,
  GoodsListPage,
  SkuOption,
  StockRow,
} from '../types/list'
import { type GoodsInfo, type GoodsSort, toQueryCondition } from '../rules/goodsQuery'
import { parseSkuProperty, specText } from '../rules/skuName'
import type { Flag } from '../types'

export interface GoodsListOptions extends Partial<GoodsSort> {
  page: number
  pageSize: number
  skuEnable?: Flag
  /** Asks for this goods item alone. */
  spuId?: number
}

export async function getGoodsList(goodsInfo: GoodsInfo, options: GoodsListOptions) {
  const categories = goodsInfo.category ? await getCategoryList() : []
  const queryCondition = { ...toQueryCondition(goodsInfo, categories), ...options }
  return diraServices.postEncode<GoodsListPage>(
    '/admin/inner/goods/goodsListJSON.ac',
    queryCondition,
  )
}

export async function getStockRows(goodsSn: string): Promise<StockRow[]> {
  const path = '/admin/inner/storehouse/goodsStoredByStorehouse.ac'
  return (await diraServices.postEncode<{ rows: StockRow[] }>(path, { goodsSn })).rows
}

export interface SpecEntry {
  /** The id of the SKU. */
  code: number
  goodsSn: string
  propertyStr: string
}

/** One entry for each SKU of a goods item with specs. */
export async function getSpecEntries(spuId: number): Promise<SpecEntry[]> {
  type Reply = Envelope<{ skuSelectVOList?: { optionList?: SkuOption[] } }>
  const params = { spuId, clientId: 0, storehouseId: -1 }
  const reply = await diraServices.get<Reply>('/admin/inner/goods/getSpuDetail.ac', { params })
  return (accepted(reply).skuSelectVOList?.optionList ?? [])
    .filter((option) => option.main)
    .map(({ goodId, goodsSn, skuProperty }) => ({
      code: goodId,
      goodsSn,
      propertyStr: specText(parseSkuProperty(skuProperty)),
    }))
}

const BATCH_ACTIONS = {
  goodsStop: '/admin/inner/goods/batchDisableGoods.ac',
  goodsEnable: '/admin/inner/goods/batchEableGoods.ac',
  goodsDelete: '/admin/inner/goods/batchDeleteGoods.ac',
}

export type BatchAction = keyof typeof BATCH_ACTIONS

export function batchOperation(action: BatchAction, goods: BatchGoods[], ticket: SaveTicket) {
  const goodsList = JSON.stringify(goods.map(({ id, goodsSn }) => ({ id, goodsSn })))
  const path = BATCH_ACTIONS[action]
  return diraServices.postEncode<Envelope>(path, { goodsList }, { ticket })
}

export const batchUpdateGoodsCategory = (changes: CategoryChange[]) =>
  diraServices.post<Envelope>('/admin/inner/goods/batchEditGoodsCategories.ac', changes)

export function batchAllGoodsPrice(
  request: BatchPriceRequest,
  isAdjustment: boolean,
  ticket: SaveTicket,
) {
  const path = isAdjustment
    ? '/admin/inner/goods/batchEditGoodsAdjustPriceAndClientItem.ac'
    : '/admin/inner/goods/batchEditGoodsFixPriceAndClientItem.ac'
  return diraServices.post<Envelope>(path, request, { ticket })
}
