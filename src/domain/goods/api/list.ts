/*
 * Serves the goods list and what is done from it: the filtered page, the stock of one SKU by
 * warehouse, the specs of one goods item, and changes to many goods at once. The reading functions
 * turn replies into complete rows, with defaults where a value is lacking. The batch functions
 * hand back the envelope unjudged, so their callers must look at its status themselves.
 */
import { getStockStorehouses } from '@/domain/company/api'
import type { ListedGoods } from '../types/wire'
import { figure, toListRow } from './records'
import {
  diraServices,
  type Envelope,
  listOf,
  pageOf,
  type RowsPage,
  type SaveTicket,
  unlessRefused,
} from '@/foundation/core/http'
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
}

export async function getGoodsList(
  goodsInfo: GoodsInfo,
  options: GoodsListOptions,
): Promise<GoodsListPage> {
  // The categories are needed only to translate a category filter, so without one the list is not
  // asked for.
  const categories = goodsInfo.category ? await getCategoryList() : []
  // The options are spread last, so they win over a condition of the same name.
  const queryCondition = { ...toQueryCondition(goodsInfo, categories), ...options }
  const path = '/admin/inner/goods/goodsListJSON.ac'
  const reply = await diraServices.postEncode<RowsPage<ListedGoods>>(path, queryCondition)
  const found = pageOf(unlessRefused(reply), toListRow)
  // Where the reply tells no count of records, the rows of this page stand in: 20 rows give 20,
  // however many pages there are.
  return { ...found, records: found.records ?? found.rows.length }
}

const ALL_STOREHOUSES = -1

/** One row for each warehouse whose stock the user may see. */
export async function getStockRows(goodsSn: string): Promise<StockRow[]> {
  const path = '/admin/inner/storehouse/getGoodsStoredCountInfo.ac'
  // Neither request needs the other's answer, so they run side by side. If either fails, the whole
  // call does.
  const [storehouses, reply] = await Promise.all([
    getStockStorehouses(),
    diraServices.postEncode<StockRow[]>(path, { goodsSn, storehouseId: ALL_STOREHOUSES }),
  ])
  const stored = listOf(reply)
  // The user's warehouses lead, not the reply. With warehouses 1 and 2 and stock sent for 2 and 3,
  // the rows are 1 and 2: warehouse 3 is left out, and 1 has empty text for its figures, which is
  // not the same as a stock of 0.
  return storehouses.map(({ id, name, status }) => {
    const held = stored.find(({ storehouseId }) => storehouseId === id) ?? {}
    return {
      storehouseId: id,
      storehouseName: name,
      status,
      number: figure(held.number) ?? '',
      availableNumber: figure(held.availableNumber) ?? '',
      woutNumber: figure(held.woutNumber) ?? '',
      winNumber: figure(held.winNumber) ?? '',
    }
  })
}

export interface SpecEntry {
  /** The id of the SKU. */
  code: number
  goodsSn: string
  propertyStr: string
}

/** One entry for each SKU of a goods item. */
export async function getSpecEntries(spuId: number): Promise<SpecEntry[]> {
  type Reply = Envelope<{ skuSelectVOList: { optionList: SkuOption[] } }>
  const params = { spuId, clientId: 0, storehouseId: -1 }
  const reply = await diraServices.get<Reply>('/admin/inner/goods/getSpuDetail.ac', { params })
  // A reply without options gives an empty list rather than an error. Options not marked `main`
  // are dropped before the rest become entries.
  return (reply.object?.skuSelectVOList?.optionList ?? [])
    .filter((option) => option.main)
    .map(({ goodId, goodsSn, skuProperty }) => ({
      code: goodId ?? 0,
      goodsSn: goodsSn ?? '',
      propertyStr: specText(parseSkuProperty(skuProperty)),
    }))
}

const BATCH_ACTIONS = {
  goodsStop: '/admin/inner/goods/batchDisableGoods.ac',
  goodsEnable: '/admin/inner/goods/batchEableGoods.ac',
  goodsDelete: '/admin/inner/goods/batchDeleteGoods.ac',
}

/**
 * Taken from the keys above, so a new action needs only its path there.
 */
export type BatchAction = keyof typeof BATCH_ACTIONS

export function batchOperation(action: BatchAction, goods: BatchGoods[], ticket: SaveTicket) {
  // Only the id and number of each goods item are sent, whatever else the objects carry.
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
  // Both ways of pricing take the same request, and the path alone tells them apart, so a wrong
  // isAdjustment would not show in the data sent.
  const path = isAdjustment
    ? '/admin/inner/goods/batchEditGoodsAdjustPriceAndClientItem.ac'
    : '/admin/inner/goods/batchEditGoodsFixPriceAndClientItem.ac'
  return diraServices.post<Envelope>(path, request, { ticket })
}
