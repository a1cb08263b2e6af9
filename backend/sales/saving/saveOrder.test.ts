/*
 * Drives sales through the app's own endpoints against a shop made afresh for the case, then
 * checks the reply and the books behind it. The helper counter() supplies that shop with a save
 * that fills in defaults and reads the booked result back. The first group covers new sales, the
 * second drafts and corrections, the third payments that are collected online. Amounts mostly rest
 * on chips at 6.5 and an opening stock of 500, so changing the seeded goods moves many
 * expectations.
 */
import { describe, expect, it } from 'vitest'
import type { Envelope } from '@/foundation/core/http/replies'
import type {
  ApplicableCoupon,
  OrderDetail,
  SaleGood,
  SaleOrder,
  SaveOrderRequest,
} from '@/features/sales/types'
import { readClient } from '../../books/clients'
import { bookDocument, readDocument, revokeDocument } from '../../books/documents'
import { accountBalance } from '../../books/money'
import {
  CLIENTS,
  DAY,
  MILK_BATCHES,
  SETTLEMENT_ACCOUNTS,
  SPEAKER_SERIAL_NOS,
  STORES,
} from '../../books/seed/fixed'
import { readStock, waitingLines } from '../../books/stock'
import { DIRECTION, STATE } from '../../books/types'
import { PAY_CODES } from '../../documents/trades'
import { writeSetting } from '../../frame/settings'
import { GOODS } from '../../books/catalogue/seed/fixedGoods'
import { ACCOUNTS } from '../../session/accounts'
import { grantOnly } from '../../session/rights'
import { type Answer, testShop } from '../../testShop'
import { readSaleOrder } from '../readOrder'
import { bookSale, seedLine } from '../seed/bookSale'
import { COUPONS } from '../seed/coupons'
import { fixedOrderSn } from '../seed/fixedSales'
import { clientPriceRows } from '../../lines/offers'

const { chips, water, milk, speaker, stopped, unused } = GOODS
const { cash, wechat, alipay, bank, southCash } = SETTLEMENT_ACCOUNTS

type Goods = { id: number; unitId: number; price: number }

/**
 * Sells at full price unless told otherwise. As `more` is spread last it can contradict the rest,
 * for instance with a true price that the discount does not give.
 */
const line = (
  { id, unitId, price }: Goods,
  unitQuantity: number,
  more?: Partial<SaleGood>,
): SaleGood => ({
  goodId: id,
  unitId,
  unitQuantity,
  price,
  discount: 100,
  truePrice: price,
  isGift: 0,
  remark: '',
  serialNos: [],
  ...more,
})

/**
 * The order may be given in part, since save() fills in what is missing.
 */
type Changes = Partial<Omit<SaveOrderRequest, 'order'>> & {
  order?: Partial<SaveOrderRequest['order']>
}

const pay = (amount: number, accountId = cash.id): Changes => ({
  saleCombinedPays: [{ accountId, accountName: '', type: 'cash', amount, combinedSn: '' }],
})

/**
 * Cases share nothing, as each call builds another shop. A case may therefore change settings,
 * rights or seeded rows without putting them back.
 */
function counter() {
  const shop = testShop()
  /** A save answers little, so what it has booked is read from the books. */
  function withBooked(reply: Answer<Envelope<SaleOrder>>) {
    // A refused save has no object, so nothing is read and the result's object stays undefined,
    // while its content still holds the message.
    const stored = reply.object && readDocument(shop.db, reply.object.id)
    // Two members are worked out here: the amount due comes from the stored document, and
    // isWaitingOut is 1 only for a deferred sale that still has lines to store out.
    const object = stored && {
      ...readSaleOrder(shop.db, stored.id),
      totalInvoiceAmount: stored.needAmount,
      isWaitingOut: Number(Boolean(stored.isDeferred) && waitingLines(stored).length > 0),
    }
    return { ...reply, object }
  }
  /** Sells on credit to the plain client, unless told otherwise. */
  function save(saleGoods: SaleGood[], changes: Changes = {}, call = shop.asOwner) {
    const order: SaveOrderRequest['order'] = {
      clientId: CLIENTS.plain.id,
      clientName: '',
      depotId: 1,
      businessTime: Date.now(),
      remark: '',
      otherCost: 0,
      wipeZero: 0,
      promotionTypeArr: [],
      promotionAmount: 0,
      couponPromotionAmount: 0,
      ...changes.order,
    }
    // The merged order has to come last, or the partial one in `changes` would replace it and drop
    // the defaults.
    const request = { saveType: 'confirm', saleGoods, saleCombinedPays: [], ...changes, order }
    return call<Envelope<SaleOrder>>('/admin/inner/sale/wholesaleOrdersSave.ac', request).then(
      withBooked,
    )
  }
  const load = (ordersSn: string, call = shop.asOwner) =>
    call<OrderDetail>('/admin/inner/sale/wholesaleOrdersGet.ac', { ordersSn })
  // Looks at warehouse 1, the same one that save() sells from by default.
  const stockOf = ({ id }: Goods) => readStock(shop.db, [id], 1)(id)
  return { ...shop, save, load, stockOf }
}

describe('a sale', () => {
  it('moves stock in main units, debt and account, and sets the last price', async () => {
    const { db, save, stockOf } = counter()
    const [stockBefore, cashBefore] = [stockOf(water).number, accountBalance(db, cash.id)]
    // The box is spread over the water so that its unit wins, and the price is set last.
    const box = { ...water, ...water.box, price: 44 }
    // Two boxes and one single gift. The stock falls by 49, which is 2 * 24 + 1. The gift costs
    // nothing, so 2 * 44 = 88 is due and 58 stays open after 30 in cash.
    const { object } = await save([line(box, 2), line(water, 1, { isGift: 1 })], pay(30))

    expect(object).toMatchObject({ state: 2, totalInvoiceAmount: 88, receiptRemain: 58 })
    expect(stockOf(water).number).toBe(stockBefore - 49)
    expect(readClient(db, CLIENTS.plain.id).balance).toBe(58)
    expect(accountBalance(db, cash.id)).toBeCloseTo(cashBefore + 30)
    // The gift was sold in the single unit and leaves no last price behind, so 44 stands alone.
    const lastPrices = clientPriceRows(db, readClient(db, CLIENTS.plain.id), [water.id])
    expect(lastPrices.flatMap((row) => row.clientPrice ?? [])).toEqual([44])
  })

  it('creates a client who has a name but no id', async () => {
    const { db, save } = counter()
    // Two chips at 6.5 on credit make the balance of 13.
    const { object } = await save([line(chips, 2)], {
      order: { clientId: 0, clientName: '新客户' },
    })
    expect(readClient(db, object.clientId)).toMatchObject({ clientName: '新客户', balance: 13 })
    // The same name without an id must find the client again instead of making a second one.
    const again = await save([line(chips, 1)], { order: { clientId: 0, clientName: '新客户' } })
    expect(again.object.clientId).toBe(object.clientId)
  })

  const BY_PRICE = 'wholesaleOrderChangePriceByUnitPrice'
  const BY_DISCOUNT = 'wholesaleOrderChangePriceByDiscountAndTruePrice'

  // At 95 percent, 6.5 comes to 6.175, rounded to 6.18, and passes without a right because that
  // discount is on offer. A price of 6 needs the right to set prices, and half price the one for
  // discounts. A true price of 1 fits neither 6.5 nor its discount of 100, so the price right
  // alone does not cover it.
  it.each<[Partial<SaleGood>, string[], boolean]>([
    [{ discount: 95, truePrice: 6.18 }, [], true],
    [{ price: 6, truePrice: 6 }, [BY_DISCOUNT], false],
    [{ price: 6, truePrice: 6 }, [BY_PRICE], true],
    [{ discount: 50, truePrice: 3.25 }, [BY_PRICE], false],
    [{ truePrice: 1 }, [BY_PRICE], false],
    [{ discount: 50, truePrice: 3.25 }, [BY_DISCOUNT], true],
  ])('takes %j from one who holds %j: %s', async (figures, rights, isTaken) => {
    const { db, save, asSalesperson } = counter()
    grantOnly(db, ACCOUNTS.salesperson.id, ['wholesaleOrderEdit', ...rights])
    // Kept as a function because the same sale is tried twice, before and after the owner has
    // saved these figures.
    const sell = () => save([line(chips, 1, figures)], {}, asSalesperson)
    expect((await sell()).statusCode).toBe(isTaken ? 1 : 0)

    // What the owner has granted once can be copied, or sold from her draft.
    await save([line(chips, 1, figures)], { saveType: 'insert' })
    // The owner's save is a mere draft, yet its lines already count as known prices and discounts.
    expect((await sell()).statusCode).toBe(1)
  })

  it('comes to what its session began with, whatever places the company has now', async () => {
    const { db, save, as, asOwner, asSalesperson } = counter()
    grantOnly(db, ACCOUNTS.salesperson.id, ['wholesaleOrderEdit'])
    const lowered = [{ configKey: 'pricePrecision', configValue: 0 }]
    await asOwner('/admin/system/companyConfig/saveCompanyConfigList.ac', lowered)
    // Signs in again once prices have no decimal places, while asSalesperson belongs to the
    // session from before.
    const afterwards = as('salesperson')
    // The earlier session still sells at 6.5. The later one sees 7 for the same chips. The last
    // sale brings a price with two places, and 3 * 6.18 = 18.54 is booked as 19.
    const taken = [
      await save([line(chips, 1)], {}, asSalesperson),
      await save([line(chips, 1, { price: 7, truePrice: 7 })], {}, afterwards),
      // It was begun, at her client's discount, before she signed in again.
      await save([line(chips, 3, { discount: 95, truePrice: 6.18 })], {}, afterwards),
    ]
    expect(taken.map(({ object }) => object?.totalInvoiceAmount)).toEqual([6.5, 7, 19])
  })

  // With 5 quoted, 5.26 at 95 percent is 4.997 and rounds to the agreed 5. Taking 95 percent off
  // the quoted 5 itself gives 4.75, which nobody agreed to. A quote by someone without the price
  // rights opens nothing.
  it.each<[string, 'asOwner' | 'asSalesperson', Partial<SaleGood>, boolean]>([
    ['what the owner has quoted', 'asOwner', { price: 5 }, true],
    ['the same beside her own discount', 'asOwner', { price: 5.26, discount: 95 }, true],
    ['less than that', 'asOwner', { discount: 95, truePrice: 4.75 }, false],
    ['what she has quoted without the right', 'asSalesperson', { price: 5 }, false],
  ])('at fixed prices, one may sell at %s', async (_what, quoter, figures, isTaken) => {
    // The shop is kept whole because the one who quotes is picked from it by name.
    const shop = counter()
    const quoted = { goodsSn: chips.goodsSn, unitId: chips.unitId, quantity: 1, price: 5 }
    grantOnly(shop.db, ACCOUNTS.salesperson.id, ['wholesaleOrderEdit'])
    await shop[quoter]('/admin/inner/priceorder/saveOrUpdate.ac', {
      clientId: '',
      clientName: '',
      remark: '',
      requestPriceOrderDts: [quoted],
    })
    // The row's figures go last, so the second one raises the price to 5.26 while the true price
    // stays 5.
    const sold = line(chips, 1, { price: 5, truePrice: 5, ...figures })
    expect((await shop.save([sold], {}, shop.asSalesperson)).statusCode).toBe(Number(isTaken))
  })

  // Each row holds the step that tries to plant a figure in the books and the one that tries to
  // profit from it. In the first, 6.18 is accepted as an agreed price but booked as derived, so a
  // further 95 percent, 5.87, finds no known price.
  it.each<[string, Partial<SaleGood>, Partial<SaleGood>]>([
    ['a discount on what a discount gave', { price: 6.18 }, { price: 6.18, discount: 95 }],
    [
      'a price that its sale did not cost',
      { price: 0.01, discount: 95, truePrice: 6.18 },
      { price: 0.01 },
    ],
    ['nothing, like a gift', { isGift: 1 }, { truePrice: 0 }],
  ])('at fixed prices, no sale is a way to %s', async (_what, first, then) => {
    const { db, save, asSalesperson } = counter()
    // Without this setting the gift itself would be refused and the last row would show nothing.
    writeSetting(db, 'openGiftConfig', 1)
    grantOnly(db, ACCOUNTS.salesperson.id, ['wholesaleOrderEdit'])
    // Works out the true price as a till would, to two places, unless the row brings its own.
    const draft = (figures: Partial<SaleGood>) => {
      const { price = 6.5, discount = 100 } = figures
      const truePrice = Number(((price * discount) / 100).toFixed(2))
      const sold = line(chips, 1, { truePrice, ...figures })
      return save([sold], { saveType: 'insert' }, asSalesperson)
    }
    // Puts a genuine 6.18 at 95 percent into the books, which the first two rows lean on.
    await draft({ discount: 95, truePrice: 6.18 })
    await draft(first)
    // The outcome of the step before is not looked at; what counts is that the last one is refused
    // for its price.
    expect((await draft(then)).content).toContain('没有修改')
  })

  it('uses a coupon and points once, and a revoke gives them back', async () => {
    const { db, save } = counter()
    // Ten chips cost 65. The 31 paid with points use 3100 of them and the coupon takes off 10,
    // which leaves 24 due and earns 24 points.
    const order = { clientId: CLIENTS.member.id, promotionId: 1, promotionAmount: 31 }
    const { object } = await save([line(chips, 10)], { order })
    expect(object).toMatchObject({ totalInvoiceAmount: 24, promotionTypeArr: [2, 100] })
    expect(readClient(db, order.clientId).score).toBe(3150 - 3100 + 24)
    // Fails on the coupon although nothing else in the request has changed.
    expect((await save([line(chips, 10)], { order })).content).toMatch('优惠券已使用')
    const edit = {
      isOrderEdit: true,
      order: { ...order, ordersSn: object.ordersSn, optimisticLockVersion: 0 },
    }
    // A correction may keep the coupon that its own order has used: 11 * 6.5 = 71.5, less 31 and
    // 10, is 30.5.
    expect((await save([line(chips, 11)], edit)).object.totalInvoiceAmount).toBe(30.5)

    revokeDocument(db, readDocument(db, object.id), ACCOUNTS.owner)
    // Passes again just because the revoke has returned both the coupon and the 3100 points.
    expect((await save([line(chips, 10)], { order })).statusCode).toBe(1)
  })

  it('keeps what points have paid and earned while only its remark changes', async () => {
    const { db, save } = counter()
    const order = { clientId: CLIENTS.member.id, promotionAmount: 31 }
    const { object } = await save([line(chips, 10)], { order })
    // This activity begins after the sale and halves the price of the chips, so figures worked out
    // anew would differ from those of the saved order.
    const activityId = db.insert('activities', {
      activityName: '',
      validBegin: Date.now() - DAY,
      validEnd: Date.now() + DAY,
    })
    const discounted = {
      activityId,
      spuId: chips.spuId,
      unitId: chips.unitId,
      activityDiscount: 50,
    }
    db.insert('activityGoods', discounted)
    const change = (optimisticLockVersion: number) => ({
      isOrderEdit: true,
      order: { ...order, ordersSn: object.ordersSn, optimisticLockVersion },
    })
    // The 34 earned are the 65 of the goods less the 31 paid with points.
    expect((await save([line(chips, 10)], change(0))).object.scoreChange).toBe(-3100 + 34)
    // With an eleventh chip the points are judged again under the present rules and exceed what
    // they may pay. The refusal leaves the lock version at 1, which the next change relies on.
    expect((await save([line(chips, 11)], change(1))).content).toMatch('超出可抵现')
    db.run('DELETE FROM pointRules')
    // Even with the point rules gone, the unchanged goods keep their 3100 spent and 34 earned.
    expect((await save([line(chips, 10)], change(1))).object.scoreChange).toBe(-3100 + 34)
  })

  it('offers a coupon that is usable at the till, measured against its own goods', async () => {
    const { db, asOwner } = counter()
    const { small, household } = COUPONS
    const snOf = ({ id }: { id: number }) =>
      db.value<string>('SELECT goodsSn FROM skus WHERE id = ?', id)
    // Asks again on every call, as the rows are changed between the expectations.
    const offered = async () => {
      const { object } = await asOwner<Envelope<ApplicableCoupon[]>>(
        '/admin/coupon/getGoodsApplyCoupon.ac',
        {
          clientId: CLIENTS.member.id,
          goodsList: [
            { goodsSn: snOf(GOODS.tissue), tradePrice: 40, quantity: 2 },
            { goodsSn: snOf(chips), tradePrice: 50, quantity: 1 },
          ],
        },
      )
      return new Map(object.map((coupon) => [coupon.couponId, coupon]))
    }
    // The chips do not count towards this coupon; their 50 would have covered the shortage of 20.
    expect((await offered()).get(household.id)).toMatchObject({ shortage: 20, isCanUse: false })

    db.run('DELETE FROM couponGoods WHERE goodsId = ?', GOODS.tissue.id)
    db.update('coupons', household.id, { minConsume: 0 })
    // With the tissue taken off the coupon none of its goods are in the cart, so it stays unusable
    // even at a minimum of 0.
    expect((await offered()).get(household.id)?.isCanUse).toBe(false)

    db.update('coupons', household.id, { isUseOfflineStore: 0 })
    db.update('coupons', small.id, { isEnded: 1 })
    // A coupon that may not be used in the shop vanishes from the list, while one that has merely
    // ended can still be used by the member.
    const coupons = await offered()
    expect(coupons.has(household.id)).toBe(false)
    expect(coupons.get(small.id)?.isCanUse).toBe(true)
    db.update('coupons', small.id, { validBegin: Date.now() + DAY })
    // A coupon whose time has not begun is left out, not shown as unusable.
    expect((await offered()).has(small.id)).toBe(false)
  })

  it('waits for its store-out where the company works so, unless stored out at once', async () => {
    const { db, save, stockOf, asSalesperson } = counter()
    // From here on a sale waits for its store-out, and asking for isWout skips that wait but needs
    // a right that the salesperson lacks.
    writeSetting(db, 'woutOrWinStore', 1)
    expect((await save([line(chips, 10)])).object.isWaitingOut).toBe(1)
    expect((await save([line(chips, 5)], { isWout: true })).object.isWaitingOut).toBe(0)
    expect((await save([line(chips, 1)], { isWout: true }, asSalesperson)).content).toMatch(
      '权限不足',
    )
    // Of 500 chips, the 5 stored out at once have left both figures. The 10 still waiting have
    // left the available one alone: 495 - 10 = 485.
    expect(stockOf(chips)).toEqual({ number: 495, availableNumber: 485 })
  })

  it('is refused, leaving no trace, when it breaks a rule', async () => {
    const { db, save, asSalesperson } = counter()
    // At 2 the check for stock below 0 is on; otherwise the case with too many chips would be
    // sold.
    writeSetting(db, 'saleNegativeStore', 2)
    const serialNos = SPEAKER_SERIAL_NOS.slice(0, 1)
    await save([line(speaker, 1, { serialNos })])
    const documents = () => db.value('SELECT count(*) FROM documents')
    // Counted after the speaker has been sold, as that sale is meant to stay.
    const before = documents()
    const member = { clientId: CLIENTS.member.id }
    db.update('skus', unused.id, { isOnSale: 0 })

    // Some figures sit right at a limit. Chips of 300 and 201 fit singly but make 501 of 500; 6.49
    // is a cent short for a client without a name; 7 is more than the 6.5 it would be taken off;
    // and 32 paid with points would need 3200 of the member's 3150.
    const cases: [string, ...Parameters<typeof save>][] = [
      ['请选择商品', []],
      ['数量或价格不正确', [line(chips, -1)]],
      [`【${stopped.name}】【${unused.name}】已停用`, [line(stopped, 1), line(unused, 1)]],
      ['库存不足', [line(chips, 300), line(chips, 201)]],
      ['请选择对应批次', [line(milk, 1)]],
      ['批次库存不足', [line(milk, 41, { batchId: MILK_BATCHES.old.id })]],
      ['已出售', [line(speaker, 1, { serialNos })]],
      ['匿名客户', [line(chips, 1)], { order: { clientId: 0 }, ...pay(6.49) }],
      ['匿名客户', [line(chips, 1)], { order: { clientId: undefined, clientName: undefined } }],
      ['同个门店', [line(chips, 1)], pay(6.5, southCash.id)],
      ['抹零金额', [line(chips, 1)], { order: { wipeZero: 7 } }],
      ['账目类型', [line(chips, 1)], { order: { otherCost: 5 } }],
      ['未达满减', [line(chips, 1)], { order: { ...member, promotionId: 1 } }],
      ['已失效', [line(chips, 10)], { order: { promotionId: 1 } }],
      ['积分不足', [line(chips, 10)], { order: { ...member, promotionAmount: 32 } }],
      ['超出可抵现', [line(GOODS.giftBox, 1)], { order: { ...member, promotionAmount: 1 } }],
      ['补录权限', [line(chips, 1)], { order: { businessTime: 1e12 } }, asSalesperson],
    ]
    for (const [message, ...request] of cases) {
      expect((await save(...request)).content).toMatch(message)
    }
    // One comparison at the end covers all the cases: had any of them left a document behind, the
    // count would be higher.
    expect(documents()).toBe(before)
  })
})

describe('a saved order', () => {
  it('counts for nothing as a draft, and is sold once under its number', async () => {
    const { save, stockOf, asSalesperson } = counter()
    const lines = [line(chips, 2), line(water, 1)]
    const draft = (await save(lines, { saveType: 'insert' })).object
    expect(stockOf(chips).number).toBe(500)
    // Leaves out the chips, which a salesperson without the right may not take off a draft.
    expect((await save(lines.slice(1), { order: draft }, asSalesperson)).content).toMatch(
      '删除草稿单商品',
    )

    // The draft's own number and lock version travel in `order`, so the sale continues that
    // document instead of opening another.
    const sold = (await save(lines, { order: draft })).object
    expect(sold).toMatchObject({ ordersSn: draft.ordersSn, state: 2, optimisticLockVersion: 1 })
    // The draft's version is out of date by now, which is answered with a code of its own. With
    // the current version the save still fails, because isOrderEdit is not set.
    expect((await save(lines, { order: draft })).statusCode).toBe(1404)
    expect((await save(lines, { order: sold })).content).toMatch('不能重复保存')
    expect(stockOf(chips).number).toBe(498)
  })

  it('can be changed down to what is stored out, and no further', async () => {
    const { db, save, load, stockOf } = counter()
    const { order, orderGood } = await load(fixedOrderSn(db, 'partlyOut'))
    // The line's id is passed along to mark it as the stored one; without it the save would look
    // like a removal and a new line.
    const boxes = (count: number) =>
      line({ ...GOODS.candle, ...GOODS.candle.box }, count, { orderGoodsId: orderGood[0]?.id })
    const change = (lines: SaleGood[]) => save(lines, { order, isOrderEdit: true })

    // Four boxes are already out, so 3 is too few and 4 is the lowest that passes. Nothing is left
    // to wait for then, and 4 boxes come to 112.
    expect((await change([boxes(3)])).content).toMatch('不能小于已出库数量')
    expect((await change([line(chips, 1)])).content).toMatch('不允许删除')
    expect((await change([boxes(4)])).object).toMatchObject({
      totalInvoiceAmount: 112,
      isWaitingOut: 0,
    })
    expect((await load(order.ordersSn)).orderGood).toMatchObject([{ outUnitNumber: 4 }])
    expect(stockOf(GOODS.candle)).toEqual({ number: 460, availableNumber: 450 })
  })

  it('keeps its serial number when the goods came back by a return of their own, and cannot swap it', async () => {
    const { db, save } = counter()
    const [sold = '', other = ''] = SPEAKER_SERIAL_NOS
    const { object: order } = await save([line(speaker, 1, { serialNos: [sold] })])
    const back = {
      goodsId: speaker.id,
      unitQuantity: 1,
      direction: DIRECTION.in,
      serialNos: [sold],
    }
    // Booked straight into the books and without naming the sale it came from, so the serial
    // number is in stock again while the sale still lists it.
    bookDocument(db, { kind: 'saleReturn', storehouseId: 1, lines: [back] }, ACCOUNTS.owner)
    const correct = (serialNo: string) =>
      save([line(speaker, 1, { serialNos: [serialNo] })], { order, isOrderEdit: true })
    // Another number would alter a movement that later ones build on, whereas sending the same
    // number changes nothing in stock.
    expect((await correct(other)).content).toContain('之后已有出入库')
    expect((await correct(sold)).statusCode).toBe(1)
  })

  it('keeps the warehouse and the account that were stopped since, and takes no other such', async () => {
    const { db, save } = counter()
    const { object: order } = await save([line(chips, 2)], pay(13, wechat.id))
    db.run('UPDATE accounts SET status = 0 WHERE id IN (?, ?)', wechat.id, alipay.id)
    db.run('UPDATE storehouses SET status = 0 WHERE id = 1')
    // Raises the goods from 2 to 3 in every attempt, so only the payment decides whether it
    // passes.
    const correct = (...[paid, accountId]: [number, number]) =>
      save([line(chips, 3)], { ...pay(paid, accountId), order, isOrderEdit: true })
    expect((await correct(13, alipay.id)).content).toBe('结算账户已停用，请重新选择')
    // The stopped account may keep its 13 but not grow to the 19.5 that the order now costs.
    expect((await correct(19.5, wechat.id)).content).toBe('结算账户已停用，请重新选择')
    expect((await correct(13, wechat.id)).object).toMatchObject({ alreadyPaid: 13 })
    // A new sale has no earlier claim to the stopped warehouse, unlike the corrected one above.
    expect((await save([line(chips, 2)])).content).toBe('请选择仓库！')
  })

  it('is not sold in the name of a colleague who was stopped, but stays hers once it was', async () => {
    const { db, save } = counter()
    const salerId = ACCOUNTS.salesperson.id
    // Both are saved while the colleague is still active, one as a draft and one as sold.
    const [{ object: draft }, { object: sold }] = [
      await save([line(chips, 1)], { saveType: 'insert', order: { salerId } }),
      await save([line(chips, 1)], { order: { salerId } }),
    ]
    db.update('staff', salerId, { isEnabled: 0 })
    // Selling the draft would be a new sale in her name, so it fails where the correction below
    // succeeds.
    expect((await save([line(chips, 1)], { order: draft })).content).toMatch('销售员已停用')
    const corrected = await save([line(chips, 2)], { order: sold, isOrderEdit: true })
    expect(corrected.object).toMatchObject({ salerId })
  })

  it("keeps another shop's account when a colleague corrects it, who may choose none of that", async () => {
    const { db, save, asSalesperson } = counter()
    db.run('UPDATE storehouses SET storeId = 0 WHERE id = 1')
    const confined = { homeStoreId: STORES.south.id, editOtherComStore: 0 }
    db.update('staff', ACCOUNTS.salesperson.id, confined)
    // `before` is the account that the owner books the payment to, `after` the one that the
    // colleague sends back.
    const corrected = async (before: number, after: number) => {
      const { object: order } = await save([line(chips, 2)], pay(13, before))
      const change = { ...pay(13, after), order, isOrderEdit: true }
      return (await save([line(chips, 2)], change, asSalesperson)).content
    }
    // The same account is accepted for this order alone; moving a payment from cash to it counts
    // as a choice and is refused.
    expect(await corrected(bank.id, bank.id)).toBe('操作成功')
    expect(await corrected(cash.id, bank.id)).toBe('不能使用其他门店的结算账户')
  })

  it('can be corrected though more was paid than it comes to, but takes no more', async () => {
    const { save } = counter()
    const { object: order } = await save([line(chips, 2)], pay(500))
    const correct = (amount: number) =>
      save([line(chips, 3)], { ...pay(amount), order, isOrderEdit: true })
    // Three chips cost 19.5, far below the 500 already paid. That sum may stay, but one more is
    // refused.
    expect((await correct(501)).content).toMatch('不能大于改单后总应收金额')
    expect((await correct(500)).object).toMatchObject({
      alreadyPaid: 500,
      totalInvoiceAmount: 19.5,
    })
  })

  it('is deleted only as a draft and with the right', async () => {
    const { db, asOwner, asSalesperson } = counter()
    const path = '/admin/inner/sale/orderDelete.ac'
    const draft = { ordersSn: fixedOrderSn(db, 'draft') }
    // A booked sale is refused even to the owner, and the draft to a salesperson, before the
    // deletion that succeeds.
    expect((await asOwner(path, { ordersSn: fixedOrderSn(db, 'yesterday') })).statusCode).toBe(0)
    expect((await asSalesperson(path, draft)).statusCode).toBe(0)
    expect((await asOwner(path, draft)).statusCode).toBe(1)
    expect(fixedOrderSn(db, 'draft')).toBe('')
  })

  it('shows no purchase prices', async () => {
    const { db, load, asSalesperson } = counter()
    const ordersSn = fixedOrderSn(db, 'yesterday')
    // Searching the serialised reply finds the name at any depth. The second pattern is wider, so
    // the salesperson's reply may hold no member that begins with `factory` either.
    expect(JSON.stringify(await load(ordersSn))).not.toMatch('factoryPrice')
    expect(JSON.stringify(await load(ordersSn, asSalesperson))).not.toMatch('factory')
  })
})

describe('a sale that is paid online', () => {
  // Declared as const so that the type stays the literal 'barpay', which the request's type asks
  // for.
  const byScan = { accountId: cash.id, accountName: '', type: 'barpay', combinedSn: '' } as const

  // Saves a sale of two chips that is not booked until its money is in, and returns the steps that
  // a till would take from there.
  async function awaitingMoney(saleCombinedPays: SaveOrderRequest['saleCombinedPays']) {
    const shop = counter()
    const { object } = await shop.save([line(chips, 2)], { saleCombinedPays })
    const { ordersSn = '', optimisticLockVersion } = object ?? {}
    // Charges the first payment, numbered from 1 as readCombinedPays does it.
    const charge = (authCode: string) =>
      shop.asOwner<Envelope<{ tradeSn: string }>>('/admin/inner/sale/combinePay.ac', {
        combinedSn: `${ordersSn}-1`,
        authCode,
      })
    const ask = async (tradeSn: string) =>
      (await shop.asOwner('/admin/inner/sale/queryAliTradeStatus.ac', { tradeSn })).content
    // Sends the lock version of the first save each time, so it works until one of these saves has
    // succeeded.
    const saveAgain = (changes: Changes) =>
      shop.save([line(chips, 2)], { ...changes, order: { ordersSn, optimisticLockVersion } })
    const stateOf = () => readDocument(shop.db, ordersSn).state
    return { ...shop, ordersSn, charge, ask, saveAgain, stateOf }
  }

  it('is booked when the client has paid, and is charged and refunded once', async () => {
    const { db, ordersSn, asOwner, charge, ask, stateOf } = await awaitingMoney([
      { ...byScan, amount: 13 },
    ])
    const before = accountBalance(db, cash.id)
    const { tradeSn } = (await charge(PAY_CODES.paidAfterWaiting)).object
    // The elements are evaluated in order: two questions find the client still paying, and the
    // document is a draft, state 1, after both.
    const waited = [await ask(tradeSn), await ask(tradeSn), stateOf()]
    expect(waited).toEqual(['WAIT_BUYER_PAY', 'WAIT_BUYER_PAY', 1])
    // The question that learns of the payment also books the sale, hence state 2 straight after
    // it.
    expect([await ask(tradeSn), stateOf()]).toEqual(['TRADE_SUCCESS', 2])
    expect((await charge(PAY_CODES.paid)).content).toContain('请勿重复收款')
    expect(accountBalance(db, cash.id)).toBeCloseTo(before + 13)

    // A return that is still a draft does not keep its money back.
    const { id: sourceId, clientId, storehouseId, lines } = readDocument(db, ordersSn)
    const draft = {
      kind: 'saleReturn',
      state: STATE.draft,
      sourceId,
      clientId,
      storehouseId,
    } as const
    // The lines are copied without their ids so that they become lines of the return and do not
    // claim those of the sale.
    bookDocument(
      db,
      { ...draft, lines: lines.map((line) => ({ ...line, id: undefined })) },
      ACCOUNTS.owner,
    )
    const refund = async () =>
      (await asOwner('/admin/inner/pay/refundTrade.ac', { tradeSn })).statusCode
    // The second refund of the same trade must fail, and the account then stands where it was
    // before the charge.
    expect([await refund(), await refund()]).toEqual([1, 0])
    expect(accountBalance(db, cash.id)).toBe(before)
  })

  it.each([
    { left: 2, after: 0 },
    { left: 1, after: 1 },
  ])('is stored out at once only when paid, and $left are still there', async ({ left, after }) => {
    const { db, charge, saveAgain, stateOf, stockOf } = await awaitingMoney([
      { ...byScan, amount: 13 },
    ])
    // Set after the first save, so the sale is saved again to carry the wish to be stored out at
    // once.
    writeSetting(db, 'woutOrWinStore', 1)
    writeSetting(db, 'saleNegativeStore', 2)
    await saveAgain({ saleCombinedPays: [{ ...byScan, amount: 13 }], isWout: true })
    // Sells all chips but `left` to someone else while the payment is still open.
    const sold = seedLine(chips, stockOf(chips).number - left)
    bookSale(db, { clientId: CLIENTS.plain.id, lines: [sold] }, ACCOUNTS.owner)
    expect(stockOf(chips).number).toBe(left)
    await charge(PAY_CODES.paid)
    // The sale needs two chips. With 2 left they go out and 0 remain; with 1 left the paid sale is
    // booked all the same, but its goods stay in stock.
    expect([stateOf(), stockOf(chips).number]).toEqual([2, after])
  })

  it('closes the waiting trade when it is sold for cash instead', async () => {
    const { charge, ask, saveAgain } = await awaitingMoney([{ ...byScan, amount: 13 }])
    const { tradeSn } = (await charge(PAY_CODES.paidAfterWaiting)).object
    // Cash needs no waiting, so this save books the sale at once and must not leave a trade open
    // that the client could still pay.
    expect((await saveAgain(pay(13))).object).toMatchObject({ state: 2 })
    expect(await ask(tradeSn)).toBe('TRADE_CLOSED')
  })

  it('keeps what was collected, whatever becomes of the other payment', async () => {
    const scan = { ...byScan, amount: 10 }
    const rest = { ...byScan, amount: 3 }
    // The order of 13 is split into 10 by scan and 3 by card. The charge below collects the first.
    const { charge, saveAgain, stateOf } = await awaitingMoney([scan, { ...rest, type: 'pos' }])
    await charge(PAY_CODES.paid)
    // Cash for the whole 13 would drop the 10 already collected, so the save is refused and the
    // document remains a draft.
    expect((await saveAgain(pay(13))).content).toBe('已收款不能修改')
    expect(stateOf()).toBe(1)
    // Keeps the collected payment as it was and turns the open 3 into cash. Nothing is left to
    // wait for, so the sale is booked.
    await saveAgain({ saleCombinedPays: [scan, { ...rest, type: 'cash' }] })
    expect(stateOf()).toBe(2)
  })
})
