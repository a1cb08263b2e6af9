import {
  getGoodsListStoredCount,
  getUnitsOf,
  type GoodsContext,
  stockByGoodsSn,
  type StockRecord,
  stockRequestList,
} from '@/domain/lines/goodsDetails'
import type { LinePolicy } from '@/domain/lines/rules/policy'
import { diraServices, type SaveTicket, unlessFailed, unlessRefused } from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import { getDecimalPlaces, quotient, roundHalfUp } from '@/foundation/core/numbers/exact'
import { getOrder, type SaveOrderReply } from '../api'
import { SALE } from '../orderKinds'
import { type OrderReply, toOrderGood } from '../orderWire'
import { countedIn } from '../rules/orderLines'
import type { CopyOrder, OrderGood, SaveReturnRequest } from '../types'

export const saveReturn = (request: SaveReturnRequest, ticket: SaveTicket) =>
  diraServices.post<SaveOrderReply>('/admin/inner/sale/rejectWholesaleOrdersSave.ac', request, {
    ticket,
  })

interface StoreOutReply {
  order: { orderSn: string; oppositeId: number; clientName: string; storehouseId: number }
  /** Here `id` is the goods'. */
  orderGoods: OrderReply['orderGood']
}

/** A part of a unit that left for want of stock comes back in main units, where the unit cannot say it. */
async function inUnitsThatSayIt(
  goods: OrderGood[],
  policy: LinePolicy,
  context: GoodsContext,
): Promise<OrderGood[]> {
  const isSaid = ({ unitQuantity, rate }: OrderGood) =>
    rate === 1 || getDecimalPlaces(unitQuantity) <= policy.quantityPrecision
  const others = goods.filter((good) => !isSaid(good))
  if (others.length === 0) return goods
  const units = await getUnitsOf(others, { ...context, source: policy.source })
  return goods.map((good) => {
    const mainUnit = units.find(({ goodsSn, main }) => main && goodsSn === good.goodsSn)
    return mainUnit && !isSaid(good) ? countedIn(mainUnit, good, policy) : good
  })
}

/** What a store-out has handed over, as an order to copy. Its number is the sale's. */
export async function getStoreOutForReturn(
  ordersSn: string,
  policy: LinePolicy,
): Promise<CopyOrder> {
  const reply = await diraServices.post<StoreOutReply>(
    '/admin/inner/storehouse/wout/storeOutOrdersGetForReject.ac',
    undefined,
    { params: { ordersSn } },
  )
  const { order, orderGoods } = unlessRefused(reply)
  const header = filled<Partial<StoreOutReply['order']>>({}, order)
  const { orderSn, oppositeId: clientId, clientName, storehouseId: depotId } = header
  // The reply does not say who sold the goods, and the return counts against her.
  const sale =
    orderSn && (await unlessFailed(getOrder(orderSn, SALE.itemType, { isOnlyShown: true })))
  const { salerId, salerName } = sale ? sale.order : {}
  const goods = (orderGoods ?? []).map((line, place) => ({
    ...toOrderGood({ ...line, id: place, goodId: line.id }, depotId),
    unitQuantity: line.unitQuantity || 1,
    discount:
      line.discount || roundHalfUp(quotient(line.truePrice, line.price).times(100), 2) || 100,
  }))
  const context = { partyId: clientId ?? 0, storehouseId: depotId }
  return {
    order: { ordersSn: orderSn, clientId, clientName, depotId, salerId, salerName },
    goodsGroup: await inUnitsThatSayIt(goods, policy, context),
  }
}

interface CountsReply {
  goodsStoredList: StockRecord[]
  /** Here `serialNo` is the goods number alone. */
  goodsSaleReturnList: { serialNo: string; returnNum: number }[]
}

/** By goods number: the warehouse's stock, and the main units that the client may still return. */
export async function getGoodsListStoredCountAndReturnCount(
  storehouseId: number,
  goodsSns: string[],
  clientId: number,
) {
  const goodsList = stockRequestList(storehouseId, goodsSns)
  const reply = await diraServices.postEncode<CountsReply>(
    '/admin/inner/sale/getGoodsStoreAndReturnCount.ac',
    { goodsList, clientId: JSON.stringify(clientId), goodsReturnList: goodsList },
  )
  const { goodsStoredList, goodsSaleReturnList } = unlessRefused(reply)
  const told = new Map(goodsSaleReturnList?.map((row) => [row.serialNo, Number(row.returnNum)]))
  return {
    stock: goodsStoredList
      ? stockByGoodsSn(storehouseId, goodsSns, goodsStoredList)
      : await getGoodsListStoredCount(storehouseId, goodsSns),
    returnable: new Map(goodsSns.map((goodsSn) => [goodsSn, told.get(goodsSn) || 0])),
  }
}
