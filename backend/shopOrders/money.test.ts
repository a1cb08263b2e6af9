/*
 * Checks what happens to money, goods and debts when a buyer sends back orders that the shop has
 * joined into one sale. soldShop places and converts the orders, and hands back takeBack, which
 * approves a return request, and money, which reads the WeChat account and her balance. Most
 * checks compare money with what it was before the first order: a return that is fully settled
 * leaves no trace in either figure.
 */
import { expect, it } from 'vitest'
import { PAYMENT_TYPE } from '@/features/shopOrders/types'
import { add } from '../books/amounts'
import { findClient } from '../books/clients'
import { GOODS } from '../books/catalogue/seed/fixedGoods'
import { bookDocument, readDocument, replaceDocument } from '../books/documents'
import { accountBalance } from '../books/money'
import { readStock } from '../books/stock'
import { CLIENTS, SETTLEMENT_ACCOUNTS } from '../books/seed/fixed'
import { DIRECTION, type NewDocument, type StoredDocument } from '../books/types'
import { MEMBERS } from '../clients/members'
import { writeSetting } from '../frame/settings'
import { ACCOUNTS } from '../session/accounts'
import { testShop } from '../testShop'
import { shopItself } from './actor'
import { toSaleOrder } from './convert'
import { placeOrder } from './place'
import { readShopOrder } from './read'

const { chips, tissue, apples } = GOODS

type Lines = [goods: typeof chips, unitQuantity: number, price: number][]

/**
 * Turns the short form into document lines: two tissues at 18.9 come to a trueAmount of 37.8.
 * Price and truePrice are the same, so no line carries a discount.
 */
const linesOf = (lines: Lines) =>
  lines.map(([{ id: goodsId, unitId }, unitQuantity, price]) => {
    const amounts = { price, truePrice: price, trueAmount: price * unitQuantity }
    return { goodsId, unitId, unitQuantity, ...amounts }
  })

/** One buyer's orders, paid by WeChat, that have become one sale. */
function soldShop(orders: Lines[], { deliveryAmount = 0, storesOut = false } = {}) {
  const shop = testShop()
  const { db, asOwner } = shop
  // Set before the orders are converted, since it decides whether the sold goods still wait to be
  // stored out.
  writeSetting(db, 'woutOrWinStore', Number(storesOut))
  /** What WeChat has brought in, and what she owes. */
  const money = () => [
    accountBalance(db, SETTLEMENT_ACCOUNTS.wechat.id),
    findClient(db, CLIENTS.member.id)?.balance ?? 0,
  ]
  // Taken before any order is placed, so it holds neither the payments nor the sale.
  const before = money()
  const buyer = { memberId: MEMBERS.wang.id, paymentType: PAYMENT_TYPE.wxpay, isPaid: true }
  const ordersSns = orders.map((lines) =>
    placeOrder(db, {
      ...buyer,
      deliveryAmount,
      lines: linesOf(lines).map(({ trueAmount, ...line }) => line),
    }),
  )
  // All the orders go into one conversion, so a return has to pick its own order's goods out of a
  // shared sale.
  const conversion = { ordersSns, clientId: CLIENTS.member.id }
  const { sale } = toSaleOrder(db, conversion, shopItself(db), { sells: true })

  /** Her goods are back, and her request is agreed to. */
  async function takeBack(ordersSn = ordersSns[0] ?? '') {
    // The number follows from the order's, and OR IGNORE passes over a row that would break a
    // unique key, so the last test can ask twice for one order.
    const afterSalesSn = `SH-${ordersSn}`
    db.run(
      `INSERT OR IGNORE INTO memberOrderAfterSales (afterSalesSn, orderId, afterSalesType, afterSalesState, createTime)
        SELECT ?, id, 'rejectAndRefund', 3, 0 FROM memberOrders WHERE ordersSn = ?`,
      afterSalesSn,
      ordersSn,
    )
    // Goes through the endpoint, as the shop's own screen would. A refusal comes back in content,
    // which the tests read.
    const { content } = await asOwner('/memberOrdersAfterSales/approveRefund.ac', { afterSalesSn })
    const sql = 'SELECT documentId FROM memberOrderAfterSales WHERE afterSalesSn = ?'
    // A function, because the answer changes: the request has no document after a refusal, and
    // points to another one once its return is revoked.
    const booked = () => readDocument(db, db.value<number>(sql, afterSalesSn) ?? 0)
    return { content, booked }
  }
  return { ...shop, ordersSns, sale, takeBack, money, before }
}

it('a return that is revoked brings no refund back: its buyer owes for the goods until the sale is revoked', async () => {
  // Her 37.8 came in by WeChat and went back with the return, so the first check finds both
  // figures as before.
  const { asOwner, sale, takeBack, money, before } = soldShop([[[tissue, 2, 18.9]]])
  const [wechat = 0, owed = 0] = before
  const { booked } = await takeBack()
  expect(money()).toEqual(before)
  const revoke = (path: string, ordersSn: string) =>
    asOwner(`/admin/inner/sale/${path}.ac`, { ordersSn })
  // Revokes the return document, not the sale.
  await revoke('rejectWholesaleOrderDestroy', booked().ordersSn)
  // The money stays with her, so WeChat does not rise again. She has the goods as well, and owes
  // their 37.8.
  expect(money()).toEqual([wechat, owed + 37.8])
  // The request now names the refund that took the place of the revoked return.
  expect(booked()).toMatchObject({ kind: 'refund', realAmount: -37.8 })
  // With the sale gone there are no goods to pay for, and her debt goes too.
  await revoke('wholesaleOrderDestroy', sale.ordersSn)
  expect(money()).toEqual(before)
})

/**
 * Comes to 6.5 + 37.8 = 44.3, the sum that the changed totals below start from.
 */
const ordered: Lines = [
  [chips, 1, 6.5],
  [tissue, 2, 18.9],
]
/**
 * The same chips at another price, to tell whether a return takes the price from the right order.
 */
const cheaper: Lines = [[chips, 1, 6]]
/**
 * Lines that the shop puts into the sale itself, with no order behind them.
 */
const added = (lines: Lines) =>
  linesOf(lines).map((line) => ({ ...line, direction: DIRECTION.out }))

/**
 * One sale made of orders, perhaps changed by the shop, and then returned order by order.
 */
interface Case {
  orders: Lines[]
  /** The freight of each. */
  deliveryAmount?: number
  /** What the shop has changed of the sale. */
  change?: (sale: StoredDocument) => Partial<NewDocument>
  /** What comes back, the last order first. */
  back: Lines[]
  /** What she owes in the end. */
  owed?: number
}

it.each<[string, Case]>([
  ['all that was ordered', { orders: [ordered], back: [ordered] }],
  [
    'nothing that the shop has added',
    {
      orders: [ordered],
      // Five apples at 5.8 add 29 that she has not paid. They stay with her when the order comes
      // back, so she ends up owing 29.
      change: ({ lines, needAmount }) => ({
        lines: [...lines, ...added([[apples, 5, 5.8]])],
        totalAmount: needAmount + 29,
        needAmount: needAmount + 29,
      }),
      back: [ordered],
      owed: 29,
    },
  ],
  [
    'what went in place of goods that were ordered',
    {
      orders: [ordered],
      // Drops the chips and puts apples in their place: 37.8 + 5.8 = 43.6, which is 0.7 less than
      // she paid. The apples must come back with the order, and no difference may stay in her
      // balance.
      change: ({ lines }) => ({
        lines: [...lines.slice(1), ...added([[apples, 1, 5.8]])],
        totalAmount: 43.6,
        needAmount: 43.6,
      }),
      back: [
        [
          [tissue, 2, 18.9],
          [apples, 1, 5.8],
        ],
      ],
    },
  ],
  [
    'the goods at the price of their own order',
    { orders: [ordered, cheaper], back: [cheaper, ordered] },
  ],
  [
    'no more than was sold',
    {
      orders: [ordered, ordered],
      // Index 3 is the tissue of the second order, cut from two to one, so 88.6 less 18.9 leaves
      // 69.7. Three tissues are sold for four ordered: the order returned first gets its two, and
      // the other only the one that is left.
      change: ({ lines }) => ({
        lines: lines.map((line, index) =>
          index === 3 ? { ...line, unitQuantity: 1, trueAmount: 18.9 } : line,
        ),
        totalAmount: 69.7,
        needAmount: 69.7,
      }),
      back: [
        ordered,
        [
          [chips, 1, 6.5],
          [tissue, 1, 18.9],
        ],
      ],
    },
  ],
  [
    'less by what was let off',
    {
      orders: [ordered, cheaper],
      deliveryAmount: 6,
      // Both go in one parcel.
      change: ({ needAmount }) => ({ wipeZero: 0.3, otherCost: 6, needAmount: needAmount - 6.3 }),
      back: [cheaper, ordered],
    },
  ],
])(
  'a return by request brings back %s',
  async (_what, { orders, deliveryAmount, change, back, owed = 0 }) => {
    const { db, ordersSns, sale, takeBack, money, before } = soldShop(orders, { deliveryAmount })
    // The change is laid over the whole sale and booked before any return, as if the shop had
    // edited it.
    if (change) replaceDocument(db, sale, { ...sale, ...change(sale) }, ACCOUNTS.owner)
    const returned = []
    // A copy is reversed, since reverse works in place. Starting from the last order shows that a
    // return does not simply take the first lines of the sale.
    for (const ordersSn of [...ordersSns].reverse()) {
      const { lines } = (await takeBack(ordersSn)).booked()
      // The price is compared as well as the quantity, or chips at 6 and at 6.5 would pass for
      // each other.
      returned.push(lines.map((line) => [line.goodsId, line.unitQuantity, line.truePrice]))
    }
    const expected = back.map((lines) => lines.map(([{ id }, ...figures]) => [id, ...figures]))
    expect(returned).toEqual(expected)
    const [wechat, owedBefore = 0] = before
    // WeChat must end where it began in every case; only what she never paid for may be left as a
    // debt.
    expect(money()).toEqual([wechat, owedBefore + owed])
  },
)

it("goods that came back by hand stop the request for them, and no other order's", async () => {
  // Two orders with different goods in one sale, so that a return of the chips concerns only the
  // first.
  const { db, ordersSns, sale, takeBack } = soldShop([[[chips, 1, 6.5]], [[tissue, 1, 18.9]]])
  const { id: sourceId, clientId, storehouseId } = sale
  const lines = linesOf([[chips, 1, 6.5]]).map((line) => ({ ...line, direction: DIRECTION.in }))
  // sourceId ties the return to the sale. No request stands behind it, which is what marks it as
  // made by hand.
  const byHand = { kind: 'saleReturn', sourceId, clientId, storehouseId, lines } as const
  bookDocument(db, { ...byHand, needAmount: -6.5 }, ACCOUNTS.owner)
  // Refused, because the chips are already in the return made by hand; a second return would bring
  // them in twice.
  expect((await takeBack(ordersSns[0])).content).toContain('请先撤销关联的退货单')
  // The tissue is in no other return, so its request goes through for the full 18.9.
  expect((await takeBack(ordersSns[1])).booked()).toMatchObject({ needAmount: -18.9 })
})

const SALE = '/admin/inner/sale'

it.each<[string, string[]]>([
  ['were stored out', [`${SALE}/outStoreByOneTime.ac?ordersSn=`]],
  ['were taken off the books with their sale', [`${SALE}/wholesaleOrderDestroy.ac?ordersSn=`]],
  [
    'were refunded, and then taken off the books',
    ['/admin/inner/pay/refundTrade.ac?tradeSn=', `${SALE}/wholesaleOrderDestroy.ac?ordersSn=`],
  ],
])('goods that still wait to leave cannot come back until they %s', async (_what, paths) => {
  // The setting leaves the sold goods waiting in the warehouse. Each case is a different way to
  // end the waiting, after which the same request must succeed.
  const { db, asOwner, ordersSns, sale, takeBack, money, before } = soldShop([ordered], {
    storesOut: true,
  })
  const stock = () => readStock(db, [chips.id])(chips.id)
  // Read while the sale waits: the chips are still counted in number, but one of them is no longer
  // available.
  const waiting = stock()
  expect((await takeBack()).content).toContain('请先出库，或撤销销售单后再退款')
  const { tradeSn } = readShopOrder(db, ordersSns[0] ?? '')
  for (const path of paths) {
    // The refund is asked for by the trade's number, the other steps by the sale's.
    const named = path.endsWith('tradeSn=') ? tradeSn : sale.ordersSn
    expect(await asOwner(path + named)).toMatchObject({ statusCode: 1 })
  }
  // In the third case her money went back earlier, so this also shows that it is not paid out a
  // second time.
  await takeBack()
  expect(money()).toEqual(before)
  const { number } = waiting
  // Whether the chips left and came back or never left, the number is the same as while they
  // waited, and one more is available.
  expect(stock()).toEqual({ number, availableNumber: add(waiting.availableNumber, 1) })
})
