/*
 * Runs the real editors against an in-process shop backend and checks which prices survive when a
 * sale is opened, copied, returned or given another client. Most tests prepare data through the
 * backend or by saving a sale, open it again by one of several routes, and compare price, discount
 * and true price. Server settings, user rights and the platform mocks are shared by the whole
 * module, so tests that change them depend on the hooks to put them back. The large table in the
 * middle goes one step further: it confirms the sale and then opens a new one, to see what price
 * was remembered.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { newBackupPlace } from '@/domain/documents/editor/backup'
import { getUnitsOf } from '@/domain/lines/goodsDetails'
import { CLIENT_PARTY } from '@/domain/lines/rules/policy'
import { GOODS_TRADE_TYPE } from '@/domain/lines/rules/types'
import { addOneOf } from '@/domain/lines/takeGoods'
import { AppContext } from '@/foundation/core/appContext'
import { accepted } from '@/foundation/core/http'
import { roundHalfUp } from '@/foundation/core/numbers/exact'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { toastShow } from '@/foundation/platform'
import { GOODS } from '../../../../backend/books/catalogue/seed/fixedGoods'
import { CLIENT_ITEMS, CLIENTS, DAY } from '../../../../backend/books/seed/fixed'
import { MEMBERS } from '../../../../backend/clients/members'
import { connectShop } from '../../../../backend/connectShop'
import type { Database } from '../../../../backend/frame/database'
import { writeSetting } from '../../../../backend/frame/settings'
import { openOnScreen } from '../../../../backend/openOnScreen'
import { bookSale, seedLine } from '../../../../backend/sales/seed/bookSale'
import { ACCOUNTS } from '../../../../backend/session/accounts'
import { shopItself } from '../../../../backend/shopOrders/actor'
import { toSaleOrder } from '../../../../backend/shopOrders/convert'
import { placeOrder, withPromotion } from '../../../../backend/shopOrders/place'
import { shopOrderSn } from '../../../../backend/shopOrders/seed'
import { getOrder, saveOrder } from '../api'
import { openBasket } from '../checkout/opening'
import { openReturn } from '../returnEdit/opening'
import { useReturnEditor } from '../returnEdit/returnEditCtrl'
import { refreshClient, setClient } from '../linePolicy'
import { getClientPricing } from '../pricingApi'
import { toSaleGood } from '../rules/orderLines'
import { ANONYMOUS_TERMS } from '../rules/pricing'
import { linesOfQuotation, saleOfQuotation } from '../rules/quotations'
import { openOrder } from '../saleEdit/opening'
import { useSaleEditor } from '../saleEdit/saleEditCtrl'
import type { SaleOpening } from '../saleEdit/types'
import type { OrderDetail, SaleClient } from '../types'

// Vitest hoists this above the imports, so the editors get these two fakes and the rest of the
// platform stays real. Every confirm dialog is answered with false, and toasts are recorded for
// the tests that count them.
vi.mock('@/foundation/platform', async (load) => ({
  ...(await load<object>()),
  toastShow: vi.fn(),
  // "保留当前"
  showConfirm: vi.fn(async () => false),
}))

const { chips, water, giftBox } = GOODS
/**
 * The same goods in their other unit: the box fields are spread last and override those of the
 * bottle, while whatever they lack, such as a shared goods number, comes from the bottle.
 */
const box: typeof giftBox = { ...water, ...water.box }
/** She pays 95% of 1.90 a bottle and of 43 a box. Gift boxes at 128 are sold at 80% just now. */
const MEMBER: SaleClient = { val: CLIENTS.member.id, text: CLIENTS.member.clientName }
const NOBODY: SaleClient = { val: 0, text: '' }
/** Her points give her 95%. */
const VIP: SaleClient = { val: CLIENTS.vip.id, text: CLIENTS.vip.clientName }

// These are module-wide objects, so each test starts from the same settings and rights. Decimal
// precision is not reset here; the tests that alter it restore it themselves.
beforeEach(() => {
  connectShop()
  ServerConfig.businessConfigValue = { defaultLastPrice: 1 }
  ServerConfig.companyConfigData = {}
  AppContext.rights = new Set([
    'clientAdd',
    'wholesaleOrderChangePriceByUnitPrice',
    'wholesaleOrderChangePriceByDiscountAndTruePrice',
  ])
})

/** Price, discount and true price of the opened order's line of this unit, picked or on offer. */
function figuresOf({ store }: Pick<SaleOpening, 'store'>, { goodsSn, unitId }: typeof giftBox) {
  // A line that is not found gives three undefined values, so the comparison fails with readable
  // figures instead of throwing.
  const { price, discount, truePrice } = store.lineOfUnit(goodsSn, unitId) ?? {}
  return [price, discount, truePrice]
}

/**
 * Sends the store's present lines as the editor would, with no extra costs or promotions, and
 * returns the number of the sale. Because an opened draft or sold order carries its number and
 * lock version along, saving it again changes that order instead of adding another. A refusal by
 * the backend rejects, which the gift test relies on.
 */
async function save(opened: SaleOpening, saveType: 'insert' | 'confirm') {
  const { store, header, saleClient, saved, booked } = opened
  const { depotId = 0, businessTime, salerId } = header
  const order = {
    clientId: saleClient.val,
    clientName: saleClient.text,
    depotId,
    businessTime,
    salerId,
    remark: '',
    otherCost: 0,
    wipeZero: 0,
    promotionTypeArr: [],
    promotionAmount: 0,
    couponPromotionAmount: 0,
    ordersSn: saved?.ordersSn,
    optimisticLockVersion: saved?.optimisticLockVersion,
  }
  const saleGoods = store.lines.map(toSaleGood)
  const ticket = {
    pendingKey: undefined,
    confirmResend: vi.fn(),
    reportBookedEarlier: vi.fn(),
  }
  // Only an opening that was already booked counts as an edit of a sold order; a reopened draft
  // does not.
  const request = { saveType, order, saleGoods, saleCombinedPays: [], isOrderEdit: !!booked }
  const reply = await saveOrder(request, ticket)
  return accepted(reply)?.ordersSn ?? ''
}

/**
 * Builds a quotation for two pieces and turns it into the opening of a copied sale. All units of
 * the goods are loaded as well, so the unit that was not quoted can be priced too.
 */
async function quoted(price: number, goods = box, client = MEMBER) {
  const { id: goodsId, goodsSn, unitId, unit, name } = goods
  const line = {
    id: 1,
    goodsId,
    spuId: goodsId,
    goodsSn,
    unitId,
    unit,
    name,
    price,
    quantity: 2,
    spuPropertyValue: '',
    imgUrl: '',
    spuImgUrl: '',
  }
  const asker = { partyId: 0, source: { party: CLIENT_PARTY } }
  const units = await getUnitsOf([{ goodId: goodsId, goodsSn }], asker)
  const quotation = {
    id: 1,
    priceOrderSn: 'BJ1',
    clientId: client.val || undefined,
    clientName: client.text,
    remark: '',
    currencySymbol: '',
    responsePriceOrderDts: [line],
  }
  return { copyOrder: saleOfQuotation(quotation, linesOfQuotation([line], units, 2)) }
}

/** A colleague's order of a box that she sold to the member at 90% of 50. */
async function orderedBox(saveType: 'insert' | 'confirm'): Promise<OrderDetail> {
  const opened = await openOrder({ saleClient: MEMBER, goodsId: water.id })
  const { store, header } = opened
  // Looks the line up afresh before each step, so no step works on a line object from before the
  // previous change.
  const key = (unitId: number) => store.lineOfUnit(water.goodsSn, unitId)!
  store.setQuantity(key(water.unitId), 0)
  store.setQuantity(key(box.unitId), 1)
  // The price goes in before the discount: 50 at 90% gives a true price of 45, the figures in
  // SOLD.
  store.enter(key(box.unitId), 'price', 50)
  store.enter(key(box.unitId), 'discount', 90)
  // Sets a seller other than the one the opening chose, so that the return test can tell that the
  // original seller is carried over.
  header.salerId = ACCOUNTS.salesperson.id
  return getOrder(await save(opened, saveType), 1)
}

/**
 * Passes on the content of an order without asking to open that order itself, so the result is a
 * new document.
 */
const asCopy = ({ order, orderGood }: OrderDetail) => ({
  copyOrder: { order, goodsGroup: orderGood },
})

const held = async () => ({ ordersSn: (await orderedBox('insert')).order.ordersSn })

const SOLD = [50, 90, 45]
/**
 * 95% of 1.90 is 1.805, which rounds half up to 1.81.
 */
const HER_BOTTLE = [1.9, 95, 1.81]

// Both editors must give the same figures, so each case below runs once per opening function.
describe.each([
  ['wholesale editor', openOrder],
  ['retail till', openBasket],
])('in the %s', (_editor, open) => {
  it('a sale of what was quoted to nobody costs that', async () => {
    const opened = await open(await quoted(44, box, NOBODY))
    expect(figuresOf(opened, box)).toEqual([44, 100, 44])
  })

  // A quotation holds one agreed price, so it comes back as 45 at 100%. The draft and the copy
  // keep how 45 was reached, 50 at 90%. The bottle was in none of them and takes the member's
  // current terms.
  it.each([
    ['a quotation', async () => open(await quoted(45)), [45, 100, 45]],
    ['a draft', async () => open(await held()), SOLD],
    ['a copied sale', async () => open(asCopy(await orderedBox('confirm'))), SOLD],
  ])('%s keeps its price, and its other unit costs what she pays', async (_road, openIt, own) => {
    const opened = await openIt()
    expect(figuresOf(opened, box)).toEqual(own)
    expect(figuresOf(opened, water)).toEqual(HER_BOTTLE)
  })
})

/** A gift box costs 100. While a limited-time discount runs, everybody pays 80%. */
const FULL = 100
/**
 * The field own is the discount in percent stored on the client, while category is a fixed price
 * for the gift box, not a percentage. With hasPoints the VIP client is used instead of the plain
 * one.
 */
const BUYERS = [
  { who: 'a client with 95%', own: 95 },
  { who: 'one whose points give 95%', own: 95, hasPoints: true },
  { who: 'one whose category pays 95', own: 100, category: 95 },
  { who: 'one with 95% whose category pays 95', own: 95, category: 95 },
]

type Road = (price: number, client: SaleClient, db: Database) => Promise<SaleOpening>

const openQuoted: Road = async (price, client) => {
  const opened = await openOrder(await quoted(price, giftBox, client))
  // Makes sure that the quoted price really arrived, since the later expectations are worked out
  // from it.
  expect(figuresOf(opened, giftBox)[2]).toBe(price)
  return opened
}

/**
 * Places a shop order at the given price, converts it into a sale for the client and opens that
 * sale by its number. The client named here is the first in the row, who need not be the final
 * buyer.
 */
const openOrdered: Road = async (price, { val: clientId }, db) => {
  const { id: goodsId, unitId } = giftBox
  const line = withPromotion(db, MEMBERS.wang.id, { goodsId, unitId, unitQuantity: 1, price })
  const order = { memberId: MEMBERS.wang.id, lines: [line], paymentType: 'cod', isAccepted: true }
  const conversion = { ordersSns: [placeOrder(db, order)], clientId }
  return openOrder({ ordersSn: toSaleOrder(db, conversion, shopItself(db)).sale.ordersSn })
}

/**
 * Moves the end of all activities a day ahead, or back to just after the epoch. The database is
 * changed directly, so an open editor learns of it only by asking again.
 */
const setOffer = (db: Database, isRunning: boolean) =>
  db.run('UPDATE activities SET validEnd = ?', isRunning ? Date.now() + DAY : 1)

/** Those whom a sale may be made out to before it turns out who buys. */
const OTHERS = [VIP, MEMBER, NOBODY]

// Nobody pays more for having been quoted what others are asked, and what was agreed with her alone she
// pays again, whoever was named before her. The notebook knows only what she was told.
describe.each([
  { how: 'quoted', open: openQuoted },
  { how: 'quoted to others', open: openQuoted, others: OTHERS },
  { how: 'ordered online', open: openOrdered, isOnline: true },
  { how: 'ordered online for others', open: openOrdered, isOnline: true, others: OTHERS },
])('what was $how', ({ open, isOnline, others = [] }) => {
  describe.each(BUYERS)('by $who', ({ own, category, hasPoints }) => {
    /** The price that a discount was taken off, as she understood it. */
    function priceBefore(price: number, inOffer: boolean): number {
      // What she is asked before any discount: the price of her category if there is one,
      // otherwise 100.
      const usual = category ?? FULL
      // A full or category price is taken as it is, and so is what was ordered online during an
      // offer. Without a category the list holds undefined, which matches no price.
      if ([FULL, category].includes(price) || (inOffer && isOnline)) return price
      // During an offer, 76 for a client with a category price of 95 is 80% of 95, so 95 is
      // remembered. For a client with 95% and no category, 76 is not 80% of 100, so it is read as
      // her own discount: 76 / 0.95 = 80.
      return inOffer && price === usual * 0.8 ? usual : price / (own / 100)
    }

    it.each([
      [FULL, false],
      [FULL, true],
      [95, false],
      [95, true],
      [80, true],
      [76, false],
      [76, true],
    ])('at %d, in an offer: %s, tells her next price', async (price, inOffer) => {
      const db = connectShop()
      const { id: goodsId, unitId } = giftBox
      const { id: clientItemId } = CLIENT_ITEMS.wholesale
      const { id, clientName } = hasPoints ? CLIENTS.vip : CLIENTS.plain
      db.run('UPDATE goodsUnits SET salePrice = ? WHERE goodsId = ?', FULL, goodsId)
      // The member gets 90% here, unlike any buyer in the table, so a discount left over from her
      // would show up as a different result.
      db.update('clients', MEMBER.val, { discount: 90 })
      db.update('clients', id, { discount: own })
      if (category) {
        db.update('clients', id, { clientItem: clientItemId })
        db.insert('goodsClientPrices', { goodsId, unitId, clientItemId, price: category })
      }
      setOffer(db, inOffer)
      const client = { val: id, text: clientName }
      // Without others the buyer is named from the start and later is empty. With others the sale
      // opens for the VIP, then goes to the member, to nobody and at last to the buyer.
      const [first = client, ...later] = [...others, client]
      const opening = await open(price, first, db)
      const { store } = opening
      // Taken before the client changes, because the amount agreed on must not move while the
      // names do.
      const due = store.sums.totalAmount
      const editor = openOnScreen(() => useSaleEditor(opening, newBackupPlace('sale')))
      for (const named of later) await editor.client.takeTapped(named)
      expect(store.sums.totalAmount).toBe(due)
      // The store is the one the editor worked on, but the opening may still name the first
      // client, so the buyer is put in before saving. Otherwise the price would be remembered for
      // somebody else.
      await save({ ...opening, saleClient: client }, 'confirm')

      // Opens a new sale and reads the true price without saving, so asking does not alter what is
      // remembered. The two calls must run one after the other, since both switch the offer in the
      // same database.
      const paysNext = async (isRunning: boolean) => {
        setOffer(db, isRunning)
        return figuresOf(await openOrder({ saleClient: client, goodsId }), giftBox)[2]
      }
      const before = priceBefore(price, inOffer)
      // The offer takes the place of her own discount and is not added to it. For 95 without an
      // offer, paid by a client with 95%, the price before is 100: next time she pays 95, or 80
      // during an offer.
      expect([await paysNext(false), await paysNext(true)]).toEqual([
        roundHalfUp((before * own) / 100, 2),
        roundHalfUp(before * 0.8, 2),
      ])
    })
  })
})

it.each([
  ['begins', true],
  ['ends', false],
])('a limited-time discount that %s while an order is open holds for it', async (_, begins) => {
  const db = connectShop()
  setOffer(db, !begins)
  const { store } = await openOrder({ saleClient: MEMBER, goodsId: giftBox.id })
  // The offer changes after opening, and only then are terms fetched again. Both directions end at
  // 80% of 128, which is 102.4: an offer that begins is taken up, and one that ended is kept for
  // the open order.
  setOffer(db, begins)
  const { terms, offers } = await getClientPricing(MEMBER.val, store.loadedGoods)
  refreshClient(store, terms, offers)
  expect(figuresOf({ store }, giftBox)).toEqual([128, 80, 102.4])
})

const shopSale = () => {
  const db = connectShop()
  const order = { ordersSns: [shopOrderSn(db, 'paid')], clientId: MEMBER.val }
  return toSaleOrder(db, order, shopItself(db)).sale.ordersSn
}

// At the till, a held or copied basket turns its 45 into a plain price at 100%, while the
// wholesale draft keeps 50 at 90%. The buyer's order keeps its discount even at the till: 95% of
// 13.16 is 12.502, rounded to 12.5.
it.each([
  ['a basket that was held', async () => openBasket(await held()), box, [45, 100, 45]],
  [
    'a copied basket',
    async () => openBasket(asCopy(await orderedBox('confirm'))),
    box,
    [45, 100, 45],
  ],
  [
    "a buyer's order at the till",
    () => openBasket({ ordersSn: shopSale() }),
    chips,
    [13.16, 95, 12.5],
  ],
  ['a wholesale draft', async () => openOrder(await held()), box, SOLD],
])('with fresh prices for a walk-in, %s costs her this', async (_road, open, goods, figures) => {
  const opened = await open()
  setClient(opened.store, ANONYMOUS_TERMS, undefined, true)
  expect(figuresOf(opened, goods)).toEqual(figures)
})

it('a sold sale that is changed keeps its price, and its other unit costs what she pays', async () => {
  const { ordersSn } = (await orderedBox('confirm')).order
  // Opened as an edit of a booked sale, not as a draft: the box must keep its sold figures
  // although the bottle follows the present terms.
  const opened = await openOrder({ ordersSn, isOrderEdit: true })
  expect([box, water].map((unit) => figuresOf(opened, unit))).toEqual([SOLD, HER_BOTTLE])
})

// In a return, the bottle follows the sale and not the member's present 1.90: 95% of 1.97 is
// 1.8715, rounded to 1.87. For a gift both units come back at 0, whatever discount they show.
it.each([
  ['as sold', {}, [SOLD, [1.97, 95, 1.87]]],
  [
    'as a gift',
    { isGift: 1, trueAmount: 0 } as const,
    [
      [0, 100, 0],
      [0, 95, 0],
    ],
  ],
])('goods come back %s in any unit, for who sold them', async (_how, given, expected) => {
  const { order, orderGood } = await orderedBox('confirm')
  const goodsGroup = orderGood.map((good) => ({ ...good, ...given }))
  const opened = await openReturn({ copyOrder: { order, goodsGroup }, formPage: 'saleDetail' })
  expect([box, water].map((unit) => figuresOf(opened, unit))).toEqual(expected)
  expect(opened.header.salerId).toBe(ACCOUNTS.salesperson.id)
})

describe('after the company has changed its settings', () => {
  // The toast mock collects calls across tests and the outer setup leaves the precision alone, so
  // without this one case would leak into the next.
  afterEach(() => {
    vi.mocked(toastShow).mockClear()
    ServerConfig.companyConfigData = {}
    Object.assign(ServerConfig, { pricePrecision: 2, quantityPrecision: 2 })
  })

  // Saves a sale with one gift while gifts are allowed, then forbids them both in the client's
  // settings and in the backend. What is returned was therefore saved under a rule that no longer
  // holds.
  async function withGift(saveType: 'insert' | 'confirm') {
    const db = connectShop()
    ServerConfig.companyConfigData = { openGiftConfig: 1 }
    const opened = await openOrder({ saleClient: MEMBER, goodsId: chips.id })
    opened.store.setGoodsToGift(opened.store.lineOfUnit(chips.goodsSn)!, true)
    const ordersSn = await save(opened, saveType)
    ServerConfig.companyConfigData = {}
    writeSetting(db, 'openGiftConfig', 0)
    return getOrder(ordersSn, 1)
  }

  it.each(['insert', 'confirm'] as const)(
    'what was saved as a gift stays free (%s)',
    async (how) => {
      const { ordersSn } = (await withGift(how)).order
      const opened = await openOrder({ ordersSn, isOrderEdit: how === 'confirm' })
      expect(opened.store.sums.totalAmount).toBe(0)
      // The order still offers to give goods away, so that is taken too.
      const asker = { partyId: 0, source: { party: CLIENT_PARTY } }
      opened.store.addGoods(await getUnitsOf([{ goodId: water.id, goodsSn: water.goodsSn }], asker))
      const bottle = opened.store.lineOfUnit(water.goodsSn)!
      opened.store.setQuantity(bottle, 1)
      // The line is looked up again, since the quantity has just been changed. The second gift is
      // accepted although the setting is off, because this order already contained one.
      opened.store.setGoodsToGift(opened.store.lineOfUnit(water.goodsSn)!, true)
      await save(opened, how)
      const gift = { isGift: 1, trueAmount: 0 }
      expect((await getOrder(ordersSn, 1)).orderGood).toMatchObject([gift, gift])
    },
  )

  it('a copy is paid for, and cannot be given away', async () => {
    const copy = await openOrder(asCopy(await withGift('confirm')))
    expect(copy.store.sums.totalAmount).toBeGreaterThan(0)
    // Loads the gift mark straight into the store, going round the editor's own way of setting it,
    // to show that saving refuses it as well.
    copy.store.load([{ ...copy.store.lines[0]!, timeStamp: 1, isGift: 1 }])
    await expect(save(copy, 'confirm')).rejects.toThrow('未开启开单标记赠品')
  })

  const reopened = (ordersSn: string) => openOrder({ ordersSn, isOrderEdit: true })
  const copied = async (ordersSn: string) => openOrder(asCopy(await getOrder(ordersSn, 1)))
  const takenBack = async (ordersSn: string) => openReturn(asCopy(await getOrder(ordersSn, 1)))

  // One and a half pieces do not fit a precision of 0, so each way of opening must tell. Two whole
  // pieces fit and must stay silent, which guards against a message on every opening.
  it.each([
    [{ quantityPrecision: 0 }, 1.5, 'a sold order', reopened, true],
    [{ quantityPrecision: 0 }, 1.5, 'a copy', copied, true],
    [{ quantityPrecision: 0 }, 1.5, 'a return', takenBack, true],
    [{ pricePrecision: 1 }, 1, 'a sold order', reopened, true],
    [{ quantityPrecision: 0 }, 2, 'a sold order', reopened, false],
  ])(
    'with %j, and %d pieces sold, %s says whether it was adjusted',
    async (places, quantity, _road, open, isTold) => {
      const first = await openOrder({ saleClient: MEMBER, goodsId: chips.id })
      first.store.setQuantity(first.store.lines[0]!, quantity)
      const ordersSn = await save(first, 'confirm')
      // The precision changes only after the sale was saved with the old one; set earlier, there
      // would be nothing left to adjust on opening.
      Object.assign(ServerConfig, places)
      await open(ordersSn)
      const told = '数量或金额已按现行小数位调整，保存前请核对'
      // Compares the complete list of calls, so a second toast, or one from the first opening,
      // fails the test too.
      expect(vi.mocked(toastShow).mock.calls).toEqual(isTold ? [[told]] : [])
    },
  )
})

it('a new client who is typed in place of another pays no price of hers, but what was typed', async () => {
  ServerConfig.companyConfigData = { orderAllowAddCustomer: 1 }
  const opening = await openOrder({ saleClient: MEMBER, goodsId: water.id })
  const { store, client } = openOnScreen(() => useSaleEditor(opening, newBackupPlace('sale')))
  store.setQuantity(store.lineOfUnit(water.goodsSn, box.unitId)!, 1)
  store.enter(store.lineOfUnit(water.goodsSn, water.unitId)!, 'price', 1.5)
  // For the member, the box costs 95% of 43, which is 40.85, and the typed 1.5 becomes 1.425,
  // rounded to 1.43. Once the name is replaced the box goes to 45, while the bottle with the typed
  // price stays at 1.43.
  expect([box, water].map((unit) => figuresOf({ store }, unit)[2])).toEqual([40.85, 1.43])
  client.typedName.value = '新来的小店'
  await client.takeTypedName()
  expect([box, water].map((unit) => figuresOf({ store }, unit)[2])).toEqual([45, 1.43])
})

it('a faulty piece is replaced for nothing also once a new client is typed in place of another', async () => {
  // Drops the defaultLastPrice setting made for the other tests, so this case runs without it
  // although the member has an earlier sale at 5.
  ServerConfig.businessConfigValue = {}
  ServerConfig.companyConfigData = { orderAllowAddCustomer: 1 }
  const lines = [seedLine({ ...chips, price: 5 }, 1)]
  bookSale(connectShop(), { clientId: MEMBER.val, lines }, ACCOUNTS.owner)
  const opening = await openReturn({})
  const { store, client } = openOnScreen(() => useReturnEditor(opening, newBackupPlace('return')))
  await client.takeTapped(MEMBER)
  await addOneOf({ store, context: { partyId: MEMBER.val } }, chips.id)
  store.copyLine(store.lines[0]!)
  // The copy becomes a wholesale line beside the returned one: one piece comes in and the same
  // piece goes out.
  store.setType(store.lines[1]!, GOODS_TRADE_TYPE.WHOLESALE)
  client.typedName.value = '新来的小店'
  await client.takeTypedName()
  // Both lines must move to the same price when the client changes. If only one followed, the
  // exchange would leave a difference to pay.
  expect(store.lines.map(({ truePrice }) => truePrice)).toEqual([6.5, 6.5])
})
