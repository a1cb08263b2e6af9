/*
 * Fills orders at random in the app's line store, saves them through the app's calls and compares
 * the stored result with the app's own figures. An order is built in the sequence of a real sale:
 * goods, the client's terms, edits, promotions, then rounding off. What the app worked out must
 * come back unchanged: totals, line amounts, the client's balance and the sums of the reopened
 * order.
 */
import { expect, it, vi } from 'vitest'
import { getOrder, saveOrder, toSavedOrder } from '@/features/sales/api'
import { getClientPricing, getGoodsApplyCoupon } from '@/features/sales/pricingApi'
import { getClientBanlance } from '@/features/clients/api'
import { linesOfOrder, toSaleGood } from '@/features/sales/rules/orderLines'
import {
  couponGoodsList,
  maxCouponAsCash,
  promotionFields,
} from '@/features/sales/rules/promotions'
import { orderTotals } from '@/domain/documents/rules/totals'
import { getOrderWipeZero } from '@/domain/documents/rules/wipeZero'
import type { PointRules, SaveOrderRequest } from '@/features/sales/types'
import { offerGoodsById } from '@/domain/lines/goodsDetails'
import { lineAmount } from '@/domain/lines/rules/lines'
import { LineStore } from '@/domain/lines/store/lineStore'
import { SAMPLE_POLICY } from '@/domain/lines/rules/sampleGoods'
import { setClient } from '@/features/sales/linePolicy'
import { takesPoints } from '@/features/sales/rules/pricing'
import { add } from '../books/amounts'
import { CLIENTS, DAY, FREIGHT_ITEM } from '../books/seed/fixed'
import { connectShop } from '../connectShop'
import { type Random, seededRandom } from '../frame/random'
import { writeSetting } from '../frame/settings'
import { GOODS } from '../books/catalogue/seed/fixedGoods'
import { handOver } from '../lines/coupons'

const { chips, tissue, water, candle, apples, giftBox, speaker } = GOODS
const GOODS_IDS = [chips, tissue, water, candle, apples, giftBox, speaker].map((goods) => goods.id)
/**
 * 0 is an order without a client. The member is listed twice to be drawn more often, being the one
 * who is handed the coupons.
 */
const CLIENT_IDS = [0, CLIENTS.member.id, CLIENTS.member.id, CLIENTS.vip.id, CLIENTS.debtor.id]

function editAtRandom(store: LineStore, random: Random): void {
  const line = random.pick(random.pick(store.loadedGoods).unitList)
  // Gives thousandths as text with three decimals: 7250 becomes '7.250'.
  const figure = (most: number) => (random.integer(0, most * 1000) / 1000).toFixed(3)
  // These are functions so that only the picked edit runs and draws its own figures. Steps go up
  // twice as often as down, and a discount on the whole order is held back by a further chance of
  // 0.2, since it is meant to be rarer than the edits of a line.
  const edits = [
    () => store.setQuantity(line, figure(12)),
    () => store.stepQuantity(line, random.pick([1, 1, -1])),
    () => store.spreadTotal(line.goodsSn, figure(80)),
    () =>
      store.enter(line, random.pick(['price', 'discount', 'truePrice', 'trueAmount']), figure(110)),
    () => store.setGoodsToGift(line, random.chance(0.5)),
    () => store.splitLine(line),
    () => store.removeLine(line),
    () => random.chance(0.2) && store.setOrderDiscount(figure(100)),
  ]
  random.pick(edits)()
}

/**
 * Takes the first usable coupon, if there is one, and then as much point cash as the app allows
 * beside it. The coupon has to be chosen first, because that limit depends on it.
 */
async function promote(store: LineStore, clientId: number, rules: PointRules, clientScore: number) {
  const goodsList = couponGoodsList(store.lines, store.policy)
  const offered = await getGoodsApplyCoupon({ clientId, goodsList })
  const coupon = offered.find(({ isCanUse }) => isCanUse)
  const funds = {
    pointAmount: store.subtotal(takesPoints).totalAmount,
    clientScore,
    rule: rules.clientPointAsCashConfigs,
  }
  return promotionFields({ coupon, pointCash: maxCouponAsCash(funds, coupon).amount })
}

async function fillOrder(random: Random, pricePrecision: number) {
  const clientId = random.pick(CLIENT_IDS)
  const store = new LineStore({
    ...SAMPLE_POLICY,
    pricePrecision,
    quantityPrecision: 3,
    isSaleSetGift: true,
    followsTruePrice: random.pick(['discount', 'price']),
  })
  // The goods must be loaded before the pricing call, which asks for the terms of just these
  // goods. The client is set before the edits, so that they start from the client's terms.
  await offerGoodsById({ store, context: { partyId: 0, storehouseId: 1 } }, GOODS_IDS)
  const { terms, offers, pointRules } = await getClientPricing(clientId, store.loadedGoods)
  setClient(store, terms, offers)
  // Makes at least 25 edits and goes on while the order is empty, as edits can also remove lines
  // and an order to be saved needs some.
  for (let edit = 0; edit < 25 || store.lines.length === 0; edit++) editAtRandom(store, random)

  const { banlance, score } = await getClientBanlance(clientId)
  const adjustments = {
    ...(await promote(store, clientId, pointRules, score)),
    otherCost: random.pick([0, 7.35]),
  }
  // The rounding is worked out from the amount that promotions and other cost leave, so it can
  // join the adjustments only afterwards.
  const { beforeWipeZero } = orderTotals(store.sums.totalAmount, adjustments)
  const wipeZero = getOrderWipeZero(beforeWipeZero, {
    accuracy: random.pick(['yuan', 'jiao']),
    rule: random.pick(['upWipeZero', 'downWipeZero', 'rounding', 'none']),
  })
  return { store, clientId, banlance, adjustments: { ...adjustments, wipeZero } }
}

// Each case books 120 orders, which takes a busy machine longer than a test is usually given.
vi.setConfig({ testTimeout: 120_000 })

// The number of places is also the seed, so each case draws the same sequence of choices on every
// run.
it.each([2, 4])('finds no difference between app and back end at %d places', async (places) => {
  const db = connectShop()
  // The back end takes its places from this setting and the line store gets the same number
  // through fillOrder. With different places the two would round differently.
  writeSetting(db, 'pricePrecision', places)
  const random = seededRandom(places)
  const ticket = { pendingKey: undefined, confirmResend: vi.fn(), reportBookedEarlier: vi.fn() }
  const promotionsSeen = new Set<number>()

  for (let round = 0; round < 120; round++) {
    // Every round hands the member a new coupon, so that one used up in an earlier round does not
    // leave later orders without any.
    const couponId = db.insert('coupons', {
      couponName: '满200减8.8',
      minConsume: 200,
      benifitAmount: 8.8,
      grantCount: 1,
      validBegin: 0,
      validEnd: Date.now() + DAY,
    })
    handOver(db, couponId, CLIENTS.member.id)
    const { store, clientId, banlance, adjustments } = await fillOrder(random, places)
    const { trueTotalAmount, totalInvoiceAmount } = orderTotals(store.sums.totalAmount, adjustments)
    // A client pays between 0 and 50 whatever the order comes to, so something may stay owed or be
    // overpaid. Without a client the order is paid in full.
    const amount = clientId ? random.integer(0, 50) : totalInvoiceAmount
    const header = { clientId, clientName: '', depotId: 1, businessTime: Date.now(), remark: '' }
    const request: SaveOrderRequest = {
      saveType: 'confirm',
      order: { ...header, ...adjustments, otherAccountItemId: FREIGHT_ITEM.id },
      saleGoods: store.lines.map(toSaleGood),
      saleCombinedPays: [{ accountId: 1, accountName: '', type: 'cash', amount, combinedSn: '' }],
    }
    const detail = await getOrder(toSavedOrder(await saveOrder(request, ticket)).ordersSn)

    const { totalAmount } = store.sums
    // What remains is the invoice amount less the payment: 80 with 50 paid leaves 30.
    expect(detail.order).toMatchObject({
      totalAmount,
      trueTotalAmount,
      receiptRemain: add(totalInvoiceAmount, -amount),
    })
    const amounts = store.lines.map((line) => lineAmount(line, store.policy))
    expect(detail.orderGood.map((good) => good.trueAmount)).toEqual(amounts)
    // The balance may move only by the unpaid part of this order, counted from what it was before
    // saving.
    expect((await getClientBanlance(clientId)).banlance).toBe(
      add(banlance, totalInvoiceAmount, -amount),
    )

    // Loads the saved lines into an empty store with the same policy. Equal sums show that the
    // saved fields are enough to go on editing the order.
    const reopened = new LineStore(store.policy)
    reopened.load(linesOfOrder(detail, store.policy))
    expect(reopened.sums).toEqual(store.sums)
    for (const type of detail.order.promotionTypeArr) promotionsSeen.add(type)
  }
  // Guards the test itself: if the random orders had used only one kind of promotion, or none, the
  // comparisons above could pass without having tried the other.
  expect(promotionsSeen).toEqual(new Set([2, 100]))
})
