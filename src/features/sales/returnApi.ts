/*
 * Saves a sales return, and looks up for given goods numbers the stock and what a client may still
 * return. One request asks for both.
 */
import {
  getGoodsListStoredCount,
  stockByGoodsSn,
  type StockRecord,
  stockRequestList,
} from '@/domain/lines/goodsDetails'
import { diraServices, type SaveTicket, unlessRefused } from '@/foundation/core/http'
import type { SaveOrderReply } from './api'
import type { SaveReturnRequest } from './types'

export const saveReturn = (request: SaveReturnRequest, ticket: SaveTicket) =>
  diraServices.post<SaveOrderReply>('/admin/inner/sale/rejectWholesaleOrdersSave.ac', request, {
    ticket,
  })

interface CountsReply {
  goodsStoredList?: StockRecord[] | null
  /** Here `serialNo` is the goods number alone. */
  goodsSaleReturnList?: { serialNo: string; returnNum?: number | null }[] | null
}

/** By goods number: the warehouse's stock, and the main units that the client may still return. */
export async function getGoodsListStoredCountAndReturnCount(
  storehouseId: number,
  goodsSns: string[],
  clientId: number,
) {
  // The same list serves as the goods to count and the goods to return.
  const goodsList = stockRequestList(storehouseId, goodsSns)
  const reply = await diraServices.postEncode<CountsReply | null>(
    '/admin/inner/sale/getGoodsStoreAndReturnCount.ac',
    { goodsList, clientId: JSON.stringify(clientId), goodsReturnList: goodsList },
  )
  // A null reply is read as an empty object, in which both lists are missing.
  const { goodsStoredList, goodsSaleReturnList } = unlessRefused(reply ?? {})
  // A missing list makes an empty map, and a missing count becomes NaN, which `|| 0` below turns
  // into 0. Asked for A and B but told only of 3 for A, the result is A 3 and B 0.
  const told = new Map(goodsSaleReturnList?.map((row) => [row.serialNo, Number(row.returnNum)]))
  return {
    stock: goodsStoredList
      ? stockByGoodsSn(storehouseId, goodsStoredList)
      : await getGoodsListStoredCount(storehouseId, goodsSns),
    returnable: new Map(goodsSns.map((goodsSn) => [goodsSn, told.get(goodsSn) || 0])),
  }
}
