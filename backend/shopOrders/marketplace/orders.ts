/*
 * Serves the marketplace orders: listing, reading, editing, numbering, sending, converting and
 * deleting them, linking their goods, and the tree of areas for addresses. Reads go through a view
 * that adds shop names, totals and the converted flag, while writes go to the table beneath. Most
 * changes therefore read the order first, check its flags and then update. Two flags limit what
 * may still change: an order that was sent keeps its consignee and number, and one that became a
 * sale can't be saved or deleted.
 */
import { areaList } from '@vant/area-data'
import {
  type EshopArea,
  type EshopConsignee,
  type EshopOrder,
  EshopDelivery,
  type EshopShipment,
  type GoodsMap,
  type NumberedDelivery,
  TRADE_STATUS,
} from '@/features/shopOrders/marketplace/types'
import { findCompany } from '../../delivery/shipping/companies'
import { type Call, endpoint } from '../../frame/area'
import { type Database, IN_LIST } from '../../frame/database'
import { readPage } from '../../frame/pages'
import { ok, refuse } from '../../frame/replies'
import { toSale } from './convert'
import { readEshopOrder, readLines, type StoredOrder } from './read'
import { checkPlain, readShop } from './shops'

const PATH = '/admin/ecommerce/order'

const askedOrder = ({ db, input }: Call) => readEshopOrder(db, input.requiredNumber('id'))

/**
 * Shapes an order for the list, where the address fields carry a consignee prefix. The ids of
 * shop, storehouse, account and document are taken out by name so that they don't reach the row.
 */
function toRow(db: Database, order: StoredOrder, withLines: boolean) {
  const { cellphone, province, city, district, address, ...rest } = order
  const { eshopId: _shop, storehouseId: _house, accountId: _account, documentId, ...row } = rest
  return {
    ...row,
    consigneeCellphone: cellphone,
    consigneeProvince: province,
    consigneeCity: city,
    consigneeDistrict: district,
    consigneeAddress: address,
    eshopOrderDtList: withLines ? readLines(db, order) : [],
  }
}

/**
 * Shapes an order for the detail page in its separate parts. A missing storehouse or account goes
 * out as empty text instead of null.
 */
function toOrder(db: Database, order: StoredOrder): EshopOrder {
  const { id, orderSn, thirdOrderSn, eshopId, eshopName, status, payTime, totalAmount } = order
  const { consignee, cellphone, province, city, district, address } = order
  const { isSend, isTransToWholesaleOrder, storehouseId, accountId, remark } = order
  const { deliveryType, deliveryId, deliverySn } = order
  return {
    eshopOrderVO: {
      id,
      orderSn,
      thirdOrderSn,
      eshopId,
      eshopName,
      status,
      payTime,
      totalAmount,
      isSend,
      isTransToWholesaleOrder,
      remark,
      storehouseId: storehouseId ?? '',
      accountId: accountId ?? '',
    },
    eshopOrderDeliveryVO: { deliveryType, deliveryId, deliverySn },
    eshopOrderConsigneeVO: {
      orderId: id,
      consignee,
      cellphone,
      province,
      city,
      district,
      address,
    },
    eshopOrderDtVOList: readLines(db, order),
  }
}

function listOrders(call: Call) {
  const { db, input } = call
  // Read as a number so that 0 can filter too. In the query, coalesce falls back to the column
  // itself when the parameter is null, which makes that condition true.
  const flag = (name: string) => input.number(name)
  // Reads the text as time at UTC+8: '2024-05-01T08:00:00' is midnight UTC of that day. Empty or
  // unreadable text falls back below to an open end of the range.
  const day = (name: string) => input.text(name) && Date.parse(`${input.text(name)}+08:00`)
  const page = readPage<StoredOrder>(
    call,
    `SELECT * FROM eshopOrderRows
     WHERE instr(consignee, :consignee) AND instr(orderSn, :orderSn)
       AND instr(thirdOrderSn, :thirdOrderSn)
       AND :status IN ('', status) AND :shopType IN ('', shopType)
       AND eshopId = coalesce(:eshopId, eshopId)
       AND isSend = coalesce(:isSend, isSend)
       AND isPrintExpress = coalesce(:isPrintExpress, isPrintExpress)
       AND isTransToWholesaleOrder = coalesce(:isTrans, isTransToWholesaleOrder)
       AND (thirdOrderRefundCount > 0) = coalesce(:isRefund, thirdOrderRefundCount > 0)
       AND payTime >= :begin AND payTime < :end
     ORDER BY payTime DESC, id DESC`,
    {
      consignee: input.text('consignee'),
      orderSn: input.text('orderSn'),
      thirdOrderSn: input.text('thirdOrderSn'),
      status: input.text('status'),
      shopType: input.text('shopType'),
      eshopId: input.number('eshopId'),
      isSend: flag('isSend'),
      isPrintExpress: flag('isPrintExpress'),
      isTrans: flag('isTransToWholesaleOrder'),
      isRefund: flag('isRefund'),
      begin: day('payTimeBegin') || 0,
      end: day('payTimeEnd') || Number.MAX_SAFE_INTEGER,
    },
  )
  // Lines take one more query for each order, so they are read just when the request asks for
  // them.
  return { ...page, rows: page.rows.map((row) => toRow(db, row, input.flag('includeDt'))) }
}

/**
 * The type must be one of the known values. A deliveryId of 0 or null means no company and passes.
 */
function checkDelivery(db: Database, { deliveryType, deliveryId }: Omit<EshopShipment, 'orderId'>) {
  if (!Object.values<number>(EshopDelivery).includes(deliveryType)) refuse('发货方式不正确')
  if (deliveryId && !findCompany(db, deliveryId)) refuse('物流公司不存在或已被删除')
}

/**
 * Turns a deliveryId of 0 into null, because the column refers to a delivery company and 0 is
 * none.
 */
const stored = ({ deliveryType, deliveryId, deliverySn }: Omit<EshopShipment, 'orderId'>) => ({
  deliveryType,
  deliveryId: deliveryId || null,
  deliverySn: deliverySn.trim(),
})

/** Tells the marketplace that the parcel has left. */
function send(db: Database, order: StoredOrder): void {
  const { id, isSend, status, deliveryType, deliverySn } = order
  // Comes before the check of the status, since sending also changes the status. The other way
  // round, a second attempt would be told that the order isn't waiting to be sent.
  if (isSend) refuse('订单已发货')
  if (status !== TRADE_STATUS.toSend) refuse('订单不是待发货状态')
  // A number is demanded just for delivery by a company. Other types may go without one.
  if (deliveryType === EshopDelivery.byCompany && !deliverySn) refuse('物流单号不能为空')
  db.update('eshopOrders', id, { isSend: 1, status: TRADE_STATUS.sent })
  // Starts the parcel's trail under its number. Without a number there is nothing to file it
  // under.
  if (deliverySn) db.insert('parcelSteps', { deliverySn, time: Date.now() })
}

/**
 * All orders are read and checked before anything is deleted, so one unknown id or converted order
 * stops the whole batch.
 */
function deleteOrders(db: Database, ids: number[]): void {
  const orders = ids.map((id) => readEshopOrder(db, id))
  if (orders.some((order) => order.isTransToWholesaleOrder)) refuse('已转销售单的订单不能删除')
  // The ids travel as one JSON value, however many there are. The lines of the orders go along
  // through their cascading reference.
  db.run(`DELETE FROM eshopOrders WHERE id ${IN_LIST}`, JSON.stringify(ids.map(Number)))
}

/**
 * The number is accepted here as text or as a JSON number. Callers that want text alone override
 * this field.
 */
const DELIVERY_SHAPE = {
  deliveryType: 'number',
  deliveryId: 'number',
  deliverySn: 'value',
} as const

/**
 * Saves the delivery and sends the order in one request.
 */
function shipWithNumber({ db, input }: Call) {
  const shape = { orderId: 'number', ...DELIVERY_SHAPE, deliverySn: 'text' } as const
  const shipment = input.jsonWith<EshopShipment>(shape, 'orderId', 'deliveryType')
  const delivery = { ...shipment, deliverySn: shipment.deliverySn ?? '' }
  checkDelivery(db, delivery)
  const { id } = readEshopOrder(db, shipment.orderId)
  db.update('eshopOrders', id, stored(delivery))
  // The order is read again because send checks the delivery on the object it is given, and the
  // one read before still has the old number.
  send(db, readEshopOrder(db, id))
  return ok()
}

function giveNumbers({ db, input }: Call) {
  const shape = { orderId: 'number', ...DELIVERY_SHAPE, logisticsCompanyCode: 'text' } as const
  for (const { orderId, ...sent } of input.jsonList<NumberedDelivery>(shape)) {
    // Clients may send the number as 12345, while the column and the trim in stored need text.
    const delivery = { ...sent, deliverySn: String(sent.deliverySn ?? '') }
    checkDelivery(db, delivery)
    const order = readEshopOrder(db, orderId)
    // A sent order's number is already in the parcel's trail, so it may not be replaced, not even
    // by the same one.
    if (order.isSend) refuse(`订单${order.orderSn}已发货，不能修改物流单号`)
    db.update('eshopOrders', order.id, stored(delivery))
  }
  return ok()
}

/** Tells the app that the order can no longer be changed. */
const UNCHANGEABLE = 2

function saveOrder({ db, input }: Call) {
  const { eshopOrderVO, eshopOrderDeliveryVO } = input.jsonWith<Partial<EshopOrder>>(
    {
      eshopOrderVO: {
        id: 'number',
        storehouseId: 'number',
        accountId: 'number',
        remark: 'text',
      },
      eshopOrderDeliveryVO: { ...DELIVERY_SHAPE, deliverySn: 'text' },
    },
    'eshopOrderVO',
  )
  // A missing id becomes 0, which matches no order and so ends in the refusal of an unknown order.
  const order = readEshopOrder(db, eshopOrderVO?.id ?? 0)
  const remark = eshopOrderVO?.remark ?? ''
  checkPlain(remark)
  const { storehouseId, accountId } = eshopOrderVO ?? {}
  // Sent delivery fields override the stored ones, and fields left out keep their stored value.
  const delivery = { ...order, ...eshopOrderDeliveryVO }
  const isOtherNumber = delivery.deliverySn !== order.deliverySn
  // A sent order may still be saved as long as its number stays: '12345' over '12345' passes,
  // '12346' is refused. A converted order is refused in either case.
  if (order.isTransToWholesaleOrder || (order.isSend && isOtherNumber)) {
    refuse('订单已转销售单或已发货', { statusCode: UNCHANGEABLE })
  }
  checkDelivery(db, delivery)
  // Unlike the delivery, a remark, storehouse or account that is left out is cleared.
  db.update('eshopOrders', order.id, {
    remark,
    storehouseId: storehouseId || null,
    accountId: accountId || null,
    ...stored({ ...delivery, deliverySn: delivery.deliverySn ?? '' }),
  })
  return ok(toOrder(db, readEshopOrder(db, order.id)))
}

/**
 * Replaces the whole address: a field that is left out is stored as empty text, not kept. Allowed
 * until the order is sent, even if it is already a sale.
 */
function saveConsignee({ db, input }: Call) {
  const sent = input.jsonWith<EshopConsignee>(
    {
      orderId: 'number',
      consignee: 'text',
      cellphone: 'text',
      province: 'text',
      city: 'text',
      district: 'text',
      address: 'text',
    },
    'orderId',
  )
  const { id, isSend } = readEshopOrder(db, sent.orderId)
  if (isSend) refuse('订单已发货，不能修改收货人')
  const { consignee = '', cellphone = '', address = '' } = sent
  const { province = '', city = '', district = '' } = sent
  db.update('eshopOrders', id, { consignee, cellphone, province, city, district, address })
  return ok(toOrder(db, readEshopOrder(db, id)).eshopOrderConsigneeVO)
}

function linkGoods({ db, input }: Call) {
  const { eshopId, innerGoodsKey, thirdGoodsId, thirdGoodsSkuid } = input.jsonWith<GoodsMap>(
    { eshopId: 'value', innerGoodsKey: 'text', thirdGoodsId: 'text', thirdGoodsSkuid: 'text' },
    ...(['eshopId', 'innerGoodsKey', 'thirdGoodsId', 'thirdGoodsSkuid'] as const),
  )
  if (!db.get('SELECT 1 FROM goods WHERE goodsSn = ?', innerGoodsKey)) refuse('商品不存在')
  // The order of these keys matters, as their values fill the placeholders of the delete below by
  // position.
  const map = { eshopId: readShop(db, Number(eshopId)).id, thirdGoodsId, thirdGoodsSkuid }
  // The three columns are the table's primary key, so an earlier link has to go before the new one
  // can be inserted. Linking again thus replaces the old choice.
  db.run(
    'DELETE FROM eshopGoodsMaps WHERE eshopId = ? AND thirdGoodsId = ? AND thirdGoodsSkuid = ?',
    ...Object.values(map),
  )
  db.insert('eshopGoodsMaps', { ...map, innerGoodsKey })
  return ok({ ...map, innerGoodsKey })
}

/** A city's code ends in two zeros, a province's in four. */
function allAreas(): EshopArea[] {
  const { province_list, city_list, county_list } = areaList
  // Turns a table of code to name into areas, with the parent worked out from the code.
  const level = (names: Record<string, string> | undefined, parentOf: (code: number) => number) =>
    Object.entries(names ?? {}).map(([code, areaName]) => ({
      id: Number(code),
      pid: parentOf(Number(code)),
      areaName,
    }))
  // Provinces hang under the id 1. City 330100 gets the parent 330000, and county 330106 gets the
  // parent 330100, by cutting off the last four or two digits.
  return [
    ...level(province_list, () => 1),
    ...level(city_list, (code) => Math.floor(code / 10_000) * 10_000),
    ...level(county_list, (code) => Math.floor(code / 100) * 100),
  ]
}

export const orderEndpoints = [
  endpoint(`${PATH}/eshopOrderListJSON.ac`, listOrders),
  endpoint(`${PATH}/eshopOrderGet.ac`, (call) => ok(toOrder(call.db, askedOrder(call)))),
  endpoint(`${PATH}/saveOrderSale.ac`, saveOrder),
  endpoint(`${PATH}/updateConsignee.ac`, saveConsignee),
  endpoint(`${PATH}/updateDeliveryInfo.ac`, giveNumbers),
  endpoint(`${PATH}/sendEshopOrderAndSynDelivery.ac`, shipWithNumber),
  endpoint(`${PATH}/sendEshopOrder.ac`, (call) => {
    send(call.db, askedOrder(call))
    return ok()
  }),
  endpoint(`${PATH}/updatePrintFlag.ac`, (call) => {
    const isPrintExpress = call.input.flag('isPrint') ? 1 : 0
    call.db.update('eshopOrders', askedOrder(call).id, { isPrintExpress })
    return ok()
  }),
  endpoint(`${PATH}/transToWholesaleOrder.ac`, 'wholesaleOrderEdit', (call) => {
    // Among these endpoints this one names a right, as it creates a sale order.
    toSale(call.db, askedOrder(call), call.user)
    return ok()
  }),
  endpoint(`${PATH}/eshopOrderDelete.ac`, (call) => {
    deleteOrders(call.db, [askedOrder(call).id])
    return ok()
  }),
  endpoint(`${PATH}/eshopOrderDeleteBatch.ac`, ({ db, input }) => {
    deleteOrders(db, input.jsonList<number>('number'))
    return ok()
  }),
  endpoint('/admin/ecommerce/good/saveGoodsMap.ac', linkGoods),
  endpoint('/admin/ecommerce/logistics/getAllAreas.ac', () => ok(allAreas())),
]
