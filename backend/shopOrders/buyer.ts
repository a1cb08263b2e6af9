/*
 * Plays the buyer's side of the shop, so that orders can come in without the real storefront. The
 * form offers known buyers, a first-time customer and the ways of payment. Its action settles who
 * buys, records the visit, places an order for up to two goods on sale, passes a prepaid one on to
 * transferByItself, and at last sends the push that announces it.
 */
import { html } from 'hono/html'
import { DeliveryServiceType } from '@/domain/documents/delivery/types'
import { PAYMENT_TYPE } from '@/features/shopOrders/types'
import type { Database } from '../frame/database'
import type { OutsideSection } from '../frame/area'
import { refuse } from '../frame/replies'
import { sendPush } from '../session/push'
import { recordShopVisit } from '../shop/visitors'
import { transferByItself } from './actions'
import { placeOrder, withPromotion } from './place'
import { HANGZHOU } from './seed'

/**
 * These keys fill the form's options and are also what the action accepts. Without isPaid the
 * order is placed as one whose money has yet to come.
 */
const WAYS: Record<string, { text: string; isPaid?: boolean }> = {
  [PAYMENT_TYPE.cod]: { text: '货到付款' },
  [PAYMENT_TYPE.wxpay]: { text: '微信支付', isPaid: true },
  [PAYMENT_TYPE.qrcodeTransfer]: { text: '微信转账' },
  [PAYMENT_TYPE.balance]: { text: '余额支付', isPaid: true },
}

/** Members who have told where their orders go. */
const BUYERS = `
  SELECT id, nickName FROM shopMembers WHERE id IN (SELECT memberId FROM memberAddresses) ORDER BY id`

const ON_SALE = `
  SELECT goodsId, unitId, price FROM shopCommodities
  WHERE isOnSale = 1 AND price > 0 ORDER BY id LIMIT 2`

/** A new shop has no buyers yet. Each who comes has a number of her own. */
function welcomeNewBuyer(db: Database): number {
  // The count gives both name and number: with 12 members the next is 新顾客13 with 13900000013.
  // Padding to eight digits keeps the number at eleven. Her address is stored too, since the form
  // lists only members who have one.
  const count = db.value<number>('SELECT count(*) FROM shopMembers') ?? 0
  const cellphone = `139${String(count + 1).padStart(8, '0')}`
  const nickName = `新顾客${count + 1}`
  const memberId = db.insert('shopMembers', { nickName, cellphone, createTime: Date.now() })
  const address = { consignee: nickName, consigneeCellphone: cellphone, street: '文三路66号' }
  db.insert('memberAddresses', { memberId, ...address, ...HANGZHOU })
  return memberId
}

/** The buyers' storefront is another program. Here one of them places an order. */
export const buyerSection: OutsideSection = {
  id: 'microShop',
  title: '微商城的买家',
  render: ({ db, form }) =>
    html`<small>买家进店，买两件在售的商品。登录着的应用会收到新订单的推送。</small> ${form(
        'order',
        '下单',
        html`<select name="memberId" aria-label="买家">
            ${db
              .all<{ id: number; nickName: string }>(BUYERS)
              .map(({ id, nickName }) => html`<option value="${id}">${nickName}</option>`)}
            <option value="0">第一次来的顾客</option>
          </select>
          <select name="paymentType" aria-label="付款方式">
            ${Object.entries(WAYS).map(
              ([way, { text }]) => html`<option value="${way}">${text}</option>`,
            )}
          </select>`,
      )}`,
  actions: {
    order({ db, input }) {
      const paymentType = input.text('paymentType')
      // An unknown way of payment is refused here, and an empty shop just below, before a new
      // buyer is written.
      const { isPaid } = WAYS[paymentType] ?? refuse('请选择付款方式')
      const goods = db.all<{ goodsId: number; unitId: number; price: number }>(ON_SALE)
      if (goods.length === 0) refuse('店里还没有在售的商品，请先上架')
      // The option for a first-time customer has the value 0, which is falsy and so makes a new
      // member.
      const memberId = input.requiredNumber('memberId') || welcomeNewBuyer(db)
      recordShopVisit(db, { memberId })
      // Quantities follow the position: one unit of the first item and two of the second. At
      // prices of 10 and 4 that is 18, before withPromotion has its say.
      const ordersSn = placeOrder(db, {
        memberId,
        paymentType,
        isPaid,
        deliveryType: DeliveryServiceType.normal,
        lines: goods.map((item, index) =>
          withPromotion(db, memberId, { ...item, unitQuantity: index + 1 }),
        ),
      })
      // This needs the number of an order that is already stored. Orders paid on delivery or by
      // transfer are left waiting for somebody to convert them.
      if (isPaid) transferByItself(db, ordersSn)
      // Sent last, so an order that was refused on the way announces nothing.
      sendPush(db, {
        title: '微商城订单',
        alert: '您有新的订单，请及时处理',
        path: 'eventmenu.brdOrderList',
        voiceBroadcast: 'true',
      })
      return `已下单：${ordersSn}`
    },
  },
}
