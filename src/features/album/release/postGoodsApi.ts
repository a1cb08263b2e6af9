/*
 * Fetches one page of goods for a post, fills gaps in each row from `NO_GOODS`, and puts the
 * offered name and sale price in place of the sent ones.
 */
import type { GoodsQuery } from '@/domain/goods/pickers/goodsSearch'
import { offeredName, salePriceOf } from '@/domain/goods/rules/offeredGoods'
import { diraServices, type OptionListPage, pageOf, unlessRefused } from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'

export interface PickedGoods {
  id?: number
  goodId?: number
  goodsSn: string
  name: string
  imagine: string
  tradePrice?: number
  main: number
  optimisticLockVersion?: number
}

const NO_GOODS: PickedGoods = { goodsSn: '', name: '', imagine: '', main: 1 }

/** Goods to begin a post with, each page with its main units first. */
export async function findPostGoods(page: number, query: GoodsQuery) {
  const { keyword: searchKey, brandIds, categoryIdsStr, sidx, sord } = query
  // Brands travel as one comma-joined string: [3, 8] goes as "3,8".
  const reply = await diraServices.postEncode<OptionListPage<PickedGoods>>(
    '/admin/inner/goods/goodsSelectForOrder.ac',
    { page, searchKey, blandIdsStr: brandIds.join(), categoryIdsStr, sidx, sord },
  )
  const { rows, total } = pageOf(unlessRefused(reply), (sent) => ({
    ...filled(NO_GOODS, sent),
    name: offeredName(sent),
    tradePrice: salePriceOf(sent),
  }))
  // The sort covers this page alone. It is stable, so rows with the same `main` keep the server's
  // order.
  return { rows: rows.sort((a, b) => b.main - a.main), total }
}
