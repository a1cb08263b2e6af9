/*
 * Converts a stored marketplace order into a sale order with its payment and delivery. The goods
 * are found through the links between marketplace goods and the company's own, then the sale is
 * saved, its id is written back to the marketplace order, and the delivery is saved on the new
 * document. That write-back is what marks the order as converted.
 */
import { DeliveryServiceType } from '@/domain/documents/delivery/types'
import { EshopDelivery } from '@/features/shopOrders/marketplace/types'
import { readDocument } from '../../books/documents'
import type { Actor } from '../../books/types'
import { saveDelivery } from '../../delivery/shipping/deliveries'
import type { User } from '../../frame/area'
import type { Database } from '../../frame/database'
import { refuse } from '../../frame/replies'
import { saveOrder } from '../../sales/saving/saveOrder'
import { usualAccount, usualStorehouse } from '../convert'
import { readLines, type StoredOrder } from './read'
import { readShop } from './shops'

const { selfPickUp, normal } = DeliveryServiceType

/**
 * A line without a link, or whose link names a goodsSn that no longer exists, refuses the whole
 * conversion. The agreed price is used as both price and truePrice.
 */
function toSaleGoods(db: Database, order: StoredOrder) {
  return readLines(db, order).map(({ goodsName, eshopGoodsMapVO, quantity, price }) => {
    const sql = 'SELECT id, unitId FROM goods WHERE goodsSn = ?'
    const linked = eshopGoodsMapVO?.innerGoodsKey
    const goods =
      (linked && db.get<{ id: number; unitId: number }>(sql, linked)) ||
      refuse(`商品【${goodsName}】尚未关联内部商品`)
    const figures = { unitQuantity: quantity, price, truePrice: price, discount: 100 }
    const own = { isGift: 0 as const, remark: '', serialNos: [] }
    return { goodId: goods.id, unitId: goods.unitId, ...figures, ...own }
  })
}

/** Makes a draft sale of an order, once, with what its buyer has paid and where it goes. */
export function toSale(db: Database, order: StoredOrder, user: User & Actor): void {
  // This flag is derived from the sale's state, so an order whose sale was revoked passes here and
  // can be converted again.
  if (order.isTransToWholesaleOrder) refuse('订单已转销售单')
  const shop = readShop(db, order.eshopId)
  // The order's own choice wins, then the shop's, then the usual one. The account is looked up
  // after the depot because its last fallback depends on it.
  const depotId = order.storehouseId || shop.storehouseId || usualStorehouse(db, user) || 0
  const accountId = order.accountId || shop.accountId || usualAccount(db, depotId) || 0
  const amount = order.totalAmount
  // One payment covers the whole total. An order that totals 0 is saved without a payment.
  const payment = { accountId, amount, accountName: '', combinedSn: '', type: 'cash' } as const
  const request = {
    saveType: 'insert' as const,
    order: {
      clientId: 0,
      clientName: '',
      depotId,
      businessTime: user.time ?? Date.now(),
      remark: [`${shop.name} ${order.thirdOrderSn}`, order.remark].filter(Boolean).join(' '),
      otherCost: 0,
      wipeZero: 0,
      promotionTypeArr: [],
      promotionAmount: 0,
      couponPromotionAmount: 0,
    },
    saleGoods: toSaleGoods(db, order),
    saleCombinedPays: amount ? [payment] : [],
  }
  // What the buyer has paid stands, whoever converts.
  const documentId = saveOrder(db, request, { ...user, can: () => true })
  // The link needs the id that saveOrder returns, so it can't be written earlier. Without it the
  // order would still count as unconverted and a second call would make another sale.
  db.update('eshopOrders', order.id, { documentId })
  const { province, city, district, address } = order
  saveDelivery(db, readDocument(db, documentId), {
    deliveryType: order.deliveryType === EshopDelivery.none ? selfPickUp : normal,
    deliveryId: order.deliveryId || undefined,
    deliverySn: order.deliverySn,
    contact: order.consignee,
    contactNumber: order.cellphone,
    toPoint: province + city + district + address,
  })
}
