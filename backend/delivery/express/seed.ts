/*
 * Fills a new shop with quick remarks, a template for the express sheet, and express orders in
 * every stage from unnumbered to printed. Sales are sent off through saveDelivery and subscribe,
 * the functions of the shipping area, and some waybills are added as if by hand. Companies, places
 * and stages are chosen by counting and not by chance, so the result depends only on the sales
 * already there.
 */
import { OrderType } from '@/foundation/core/constants/orderType'
import { CLIENTS } from '../../books/seed/fixed'
import { type DocumentRow, STATE } from '../../books/types'
import type { Database } from '../../frame/database'
import { saveDelivery } from '../shipping/deliveries'
import { addExpressOrder, findExpressOrder } from '../shipping/expressOrders'
import { DELIVERY_COMPANIES, SENDERS } from '../shipping/seed'
import { subscribe } from '../shipping/waybills'

const { freight, unlinked, zto, sf } = DELIVERY_COMPANIES
const SHIPPED_SALES = 44

type Place = [province: number, city: number, county: number, street: string]

/**
 * The type demands at least one place, which gives inTurn an item to fall back on.
 */
const PLACES: [Place, ...Place[]] = [
  [330000, 330200, 330212, '钟公庙街道四明中路999号'],
  [320000, 320500, 320508, '干将东路566号宏盛大厦8楼'],
  [310000, 310100, 310115, '张江镇科苑路88号2幢301室'],
  [340000, 340100, 340104, '长江西路189号之心城B座'],
  [350000, 350200, 350203, '湖滨南路76号'],
]

/**
 * Goes round the list: with five places, turn 7 takes the one at index 2.
 */
const inTurn = <Item>(items: readonly [Item, ...Item[]], turn: number) =>
  items[turn % items.length] ?? items[0]

function placeOf(turn: number) {
  const [recipientProvincesId, recipientCityId, recipientCountyId, street] = inTurn(PLACES, turn)
  // Turn 3 gives 2111 as the last four digits. They stay four up to turn 216, which gives 9992.
  const phone = `1590571${String(2000 + turn * 37)}`
  return { area: { recipientProvincesId, recipientCityId, recipientCountyId }, street, phone }
}

export function seedRemarksAndSheet(db: Database): void {
  for (const content of ['易碎品，请轻拿轻放', '送货前请电话联系', '请勿放快递柜']) {
    // All share one showOrder, so the list falls back on their ids and keeps this order.
    db.insert('expressRemarks', { type: 0, content, showOrder: 100 })
  }
  const { senderName: name, senderMobile: phone, senderDetailsAddr } = SENDERS.shop
  // The header is JSON inside JSON, so a reader has to parse headerText a second time.
  const fields = JSON.stringify({
    templateType: 'ep-basic',
    printType: 'ZTO',
    selectColumnNames: 'remark,date',
    headerText: JSON.stringify({ name, phone, address: `浙江省杭州市上城区${senderDetailsAddr}` }),
  })
  db.insert('printTemplates', { orderType: OrderType.logisticsOrder, fields })
}

/** Of every three, one has no number yet, one has, and one is printed as well. */
function advance(db: Database, sn: string, turn: number): void {
  const order = findExpressOrder(db, sn)
  // Finding no order is not an error here; the sale simply stays as it is.
  if (!order || turn % 3 === 0) return
  // Subscribes as of the order's own time, not the time of seeding. Orders of other kinds get a
  // made-up number, unique through the id: order 7 gets DPK364500120007.
  if (order.deliveryType === zto.deliveryType) subscribe(db, order, order.createTime)
  else db.update('expressOrders', order.id, { deliverySn: `DPK${364_500_120_000 + order.id}` })
  // Turn 1 leaves the count at 0 and turn 2 makes it 1; turn 0 has returned above.
  db.update('expressOrders', order.id, { printCounts: (turn % 3) - 1 })
}

function ship(db: Database, state: number, count: number): void {
  // Relies on the fixed clients having the lowest ids, so that comparing with their number leaves
  // them out.
  const sales = db.all<DocumentRow & { clientName: string }>(
    `SELECT documents.*, clientName FROM documents JOIN clients ON clients.id = clientId
      WHERE kind = 'sale' AND state = ? AND clientId > ? AND NOT isDeferred
      ORDER BY businessTime DESC LIMIT ?`,
    ...[state, Object.keys(CLIENTS).length, count],
  )
  sales.forEach((sale, turn) => {
    // Seven companies against three stages have no common divisor, so within 21 sales each place
    // in this list meets each stage.
    const company = inTurn([zto, freight, sf, freight, zto, unlinked, zto], turn)
    // Counting by client and not by turn sends all parcels of one client to the same address.
    const { area, street, phone } = placeOf(sale.clientId ?? 0)
    saveDelivery(db, sale, {
      deliveryType: company.deliveryType,
      deliveryId: company.id,
      contact: sale.clientName,
      contactNumber: phone,
      toPoint: street,
      ...area,
    })
    // Must follow saveDelivery, as the order is looked up by the number of the sale just sent off.
    // Adding 1 gives the first sale a number at once.
    advance(db, sale.ordersSn, turn + 1)
  })
}

/** Waybills of today that were added by hand: unsubscribed, subscribed and printed. */
const HAND_WAYBILLS = ['周晓燕', '韩立', '宋佳怡'] as const

/** Sends off the latest sales, so it runs after them. It leaves the fixed clients' orders alone. */
export function seedExpressOrders(db: Database): void {
  ship(db, STATE.booked, SHIPPED_SALES)
  ship(db, STATE.revoked, 4)
  HAND_WAYBILLS.forEach((recipientName, turn) => {
    const { area, street, phone } = placeOf(turn)
    const orderSn = addExpressOrder(db, {
      deliveryType: zto.deliveryType,
      deliveryCompanyId: zto.id,
      logisticsCompanyId: zto.logisticsCompanyId,
      deliverySenderId: SENDERS.shop.id,
      recipientName,
      recipientCellphone: phone,
      recipientDetailsAddr: street,
      ...area,
      remark: turn === 1 ? '补寄样品' : '',
    })
    // Counts from 0, unlike ship, so the first waybill stays without a number.
    advance(db, orderSn, turn)
  })
}
