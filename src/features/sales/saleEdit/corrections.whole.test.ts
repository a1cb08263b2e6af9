// A sold sale that is corrected: saved unchanged it changes nothing, and changed and changed back it leaves what was.
// So does one that is revoked, copied and sold again.
import { nextTick } from 'vue'
import { afterEach, expect, it, vi } from 'vitest'
import { newBackupPlace } from '@/domain/documents/editor/backup'
import { addOneOf } from '@/domain/lines/takeGoods'
import { AppContext } from '@/foundation/core/appContext'
import { saveOrUpdateUserConfig } from '@/foundation/core/commonDataInterface'
import { ALL_RIGHTS } from '@/foundation/core/constants/rights'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { showAlert, toastShow } from '@/foundation/platform'
import { registerRooms } from '@/foundation/platform/rooms'
import { openKeyBoard } from '@/foundation/widgets'
import { GOODS } from '../../../../backend/books/catalogue/seed/fixedGoods'
import { readClient, setClientScore } from '../../../../backend/books/clients'
import {
  balanceAccountId,
  bookDocument,
  readDocument,
  revokeDocument,
} from '../../../../backend/books/documents'
import { accountBalance, clientMoneyDocument } from '../../../../backend/books/money'
import {
  CLIENTS,
  DAY,
  FREIGHT_ITEM,
  SETTLEMENT_ACCOUNTS,
} from '../../../../backend/books/seed/fixed'
import { readStock } from '../../../../backend/books/stock'
import { connectShop } from '../../../../backend/connectShop'
import type { Database } from '../../../../backend/frame/database'
import { writeSetting } from '../../../../backend/frame/settings'
import { freeShops, someOf } from '../../../../backend/histories'
import { openOnScreen } from '../../../../backend/openOnScreen'
import { bookSale, seedLine } from '../../../../backend/sales/seed/bookSale'
import { COUPONS } from '../../../../backend/sales/seed/coupons'
import { ACCOUNTS } from '../../../../backend/session/accounts'
import { getOrder } from '../api'
import { openBasket } from '../checkout/opening'
import { SALE } from '../orderKinds'
import type { ApplicableCoupon } from '../types'
import { openOrder } from './opening'
import { type SaleEditor, useSaleEditor } from './saleEditCtrl'
import type { SaleOpening } from './types'

// Vitest lifts this above the imports, so the editor's modules get these functions too. The rest
// of the module stays real, while toasts and alerts only record their calls for the tests to read.
vi.mock('@/foundation/platform', async (load) => ({
  ...(await load<object>()),
  toastShow: vi.fn(),
  showAlert: vi.fn(),
  // Prices stay when the client changes. Every other question is answered with yes.
  showConfirm: async (question: string) => !question.includes('重新刷新'),
}))
// Gives undefined unless an answer was queued, and each queued answer serves one opening of the
// keypad.
vi.mock('@/foundation/widgets', async (load) => ({
  ...(await load<object>()),
  openKeyBoard: vi.fn(),
}))

// With every right granted, no history stops at a question of rights.
AppContext.rights = new Set(ALL_RIGHTS)
registerRooms([{ documentKinds: [SALE] }])
// The tests write to these global objects, so each one must leave them empty for the next. The
// result of freeShops is returned so that Vitest waits for it if it is a promise.
afterEach(() => {
  ServerConfig.companyConfigData = {}
  ServerConfig.businessConfigValue = {}
  AppContext.isScanPayOpen = false
  return freeShops()
})

const { tissue, chips, candle } = GOODS
const { member, vip, regular } = CLIENTS
const { id: accountId } = SETTLEMENT_ACCOUNTS.cash
/**
 * Turns a seeded client into the val and text pair that both openOrder and takeTapped accept.
 */
const choiceOf = ({ id: val, clientName: text }: typeof regular) => ({ val, text })

/**
 * One action of the user on the open editor. It may return a promise, which is awaited before the
 * next action.
 */
type Edit = (editor: SaleEditor, db: Database) => unknown

/** The keypad refuses what its field does not take. */
const type = (amount: number) =>
  vi
    .mocked(openKeyBoard)
    .mockImplementationOnce(async (options) => (options?.rule?.(amount) ? undefined : amount))
/**
 * The place is the index of the payment. In the sale paid in two ways, pay(20, 1) fills the second
 * payment and pay(10) then the first.
 */
const pay =
  (amount: number, place = 0): Edit =>
  ({ paying }) => {
    // The answer must be queued before the edit opens the keypad, or the keypad would give
    // undefined.
    type(amount)
    return paying.editAmount(paying.payments.value[place]!)
  }
const letOff =
  (amount: number): Edit =>
  ({ amounts }) => {
    type(amount)
    return amounts.editWipeZero()
  }
/**
 * The quantity is a difference. From five tissues a step of -4 leaves one, so the line still
 * exists when the step of 4 brings back five.
 */
const step =
  (quantity: number): Edit =>
  ({ store }) =>
    store.stepQuantity(store.lineOfUnit(tissue.goodsSn)!, quantity)
/**
 * Adds to the freight that is there, so that a negative amount undoes an earlier one. A sale with
 * freight 5 goes to 12 with addFreight(7) and back to 5 with addFreight(-7).
 */
const addFreight =
  (amount: number): Edit =>
  ({ header }) =>
    Object.assign(header, { otherCost: header.otherCost + amount, otherAccountItem: FREIGHT_ITEM })
/**
 * The client and the depot are read from the editor at the time of the call, so goods added after
 * a change of client are added for the new one.
 */
const add = ({ store, header, client }: SaleEditor, goodsId: number) => {
  const context = { partyId: client.saleClient.value.val, storehouseId: header.depotId }
  return addOneOf({ store, context }, goodsId)
}

/**
 * The setting is written on both sides, in the shop's database and in the configuration that the
 * app reads. With only one of them the two would round differently.
 */
function roundToYuan(db: Database) {
  writeSetting(db, 'saleAutoWipeZeroEnable', '1')
  ServerConfig.companyConfigData = { saleAutoWipeZeroEnable: '1' }
}
/**
 * Three at a price of 10 with nothing paid make the debt of 30 that the histories speak of.
 */
const owe = (db: Database, clientId: number) =>
  bookSale(db, { clientId, lines: [seedLine({ ...chips, price: 10 }, 3)], paid: 0 }, ACCOUNTS.owner)
/**
 * With an order the whole amount settles that order. Without one the settlements are empty, and
 * the money is simply received from the client.
 */
const receive = (db: Database, clientId: number, amount: number, orderId?: number) => {
  const settlements = orderId ? [{ orderId, amount }] : []
  const money = { kind: 'receipt', clientId, accountId, amount, settlements } as const
  return bookDocument(db, clientMoneyDocument(money), ACCOUNTS.owner)
}

/**
 * What the client's account looks like before the sale. Each entry is run with the client's id
 * before the editor is opened.
 */
const BEFORE = {
  nothing: () => undefined,
  'a debt of 30': owe,
  '50 in hand': (db: Database, clientId: number) => receive(db, clientId, 50),
}

/**
 * A constant because sell compares with it to pick the vip client. Its list of edits is empty,
 * since the discount comes from the client and not from an action.
 */
const DISCOUNTED = 'with the discount that her points give'

/** How five tissues and a candle are sold. */
const SALES: Record<string, Edit[]> = {
  paid: [],
  'on credit': [pay(0)],
  'paid with 20': [pay(20)],
  'paid with 300': [pay(300)],
  'paid in two ways': [({ paying }) => paying.toggleSecondPayment(), pay(20, 1), pay(10)],
  'by 余额支付': [
    ({ paying: { payments } }, db) => {
      const balance = { accountId: balanceAccountId(db)!, accountName: '余额支付', amount: 50 }
      // Every payment is moved to the balance account with an amount of 50 and keeps its other
      // fields. A new array is assigned instead of changing the payments in place.
      payments.value = payments.value.map((payment) => ({ ...payment, ...balance }))
    },
  ],
  'less 1.70': [letOff(1.7)],
  'less 5, in a shop that rounds': [(_, db) => roundToYuan(db), letOff(5)],
  'with freight': [addFreight(5)],
  [DISCOUNTED]: [],
  'at 90%': [({ store }) => store.setOrderDiscount(90)],
  'for 10 by points': [({ offers }) => offers.togglePoints(10)],
  'for a coupon and 5 by points': [
    ({ offers }) => offers.chooseCoupon({ couponId: COUPONS.small.id } as ApplicableCoupon),
    ({ offers }) => offers.togglePoints(5),
  ],
}

/**
 * Something that happens in the shop's books between the sale and its correction, while no editor
 * is open.
 */
type Since = (db: Database, sale: { id: number; clientId: number }) => unknown
/**
 * The receipt for the sale itself is booked only where at least 5 is still due, so after a fully
 * paid sale that entry does nothing.
 */
const SINCE: Record<string, Since> = {
  nothing: () => undefined,
  'a receipt for it': (db, { id, clientId }) =>
    readDocument(db, id).receiptRemain >= 5 && receive(db, clientId, 5, id),
  'a receipt': (db, { clientId }) => receive(db, clientId, 5),
  'another sale': (db, { clientId }) => owe(db, clientId),
  'her points are gone': (db, { clientId }) => setClientScore(db, clientId, 0),
  'her discount is another': (db, { clientId: id }) => db.update('clients', id, { discount: 80 }),
  'all costs twice as much': (db) => db.run('UPDATE goodsUnits SET salePrice = salePrice * 2'),
  'all is at half price': (db) => {
    // The activity began a day ago and ends a day from now, so it is running when the correction
    // is opened.
    const validity = { validBegin: Date.now() - DAY, validEnd: Date.now() + DAY }
    const activityId = db.insert('activities', { activityName: '限时折扣', ...validity })
    // Goods that share a spuId and a unit would yield the same row several times, which DISTINCT
    // prevents. The 50 is the discount in percent that halves the price.
    const sql = `
      INSERT INTO activityGoods (activityId, spuId, unitId, activityDiscount)
      SELECT DISTINCT ?, spuId, goodsUnits.unitId, 50 FROM goodsUnits JOIN skus ON skus.id = goodsId`
    db.run(sql, activityId)
  },
  'the shop rounds': roundToYuan,
}

/** What is changed, and back. */
const CHANGES: Record<string, Edit[]> = {
  nothing: [],
  'one more': [step(1), step(-1)],
  'four less': [step(-4), step(4)],
  'other goods': [
    (editor) => add(editor, chips.id),
    ({ store }) => store.removeGoods(chips.goodsSn),
  ],
  price: [
    ({ store }) => store.enter(store.lineOfUnit(tissue.goodsSn)!, 'price', 3),
    ({ store }) => store.enter(store.lineOfUnit(tissue.goodsSn)!, 'price', tissue.price),
  ],
  freight: [addFreight(7), addFreight(-7)],
  client: [
    ({ client }) => client.takeTapped(choiceOf(regular)),
    ({ client, opening: { booked } }) =>
      client.takeTapped({ val: booked!.order.clientId, text: booked!.order.clientName }),
  ],
}

/**
 * Runs one whole visit to the editor: open, make the edits in turn, save, close, and expect the
 * given toast. It serves new sales, corrections and copies alike.
 */
async function edit(db: Database, opening: SaleOpening, edits: Edit[], done: string) {
  const editor = openOnScreen(() => useSaleEditor(opening, newBackupPlace('sale')))
  // The empty first step lets the editor settle and look up its offers once before anything is
  // edited, also when there are no edits.
  for (const each of [() => undefined, ...edits]) {
    await each(editor, db)
    // Lets Vue run the watchers that the edit has triggered, so that the offers are looked up for
    // the changed order.
    await nextTick()
    // As a moment later by itself.
    await editor.offers.lookUpQuietly()
  }
  // A copy is sold with the same toast as the first sale, so a call left from that sale would
  // satisfy the expectation below.
  vi.mocked(toastShow).mockClear()
  await editor.save.complete()
  editor.close()
  expect(toastShow).toHaveBeenLastCalledWith(done, expect.anything())
}

/** What a clerk would count, and what the sale says. */
function standingOf(db: Database, ordersSn: string) {
  // Neither the id nor the number of the order is returned, so a sale can be compared with the
  // copy that was sold in its place.
  const { lines, payments, ...order } = readDocument(db, ordersSn)
  // The client is taken from the document, so a change of client that was not undone shows up as
  // another client's points and balance.
  const { balance, score } = readClient(db, order.clientId!)
  // The chips are counted too, although the sale has none, since one of the changes adds them and
  // takes them away again.
  const goodsIds = [tissue, chips, candle].map(({ id }) => id)
  return {
    points: score,
    owes: balance,
    tills: Object.values(SETTLEMENT_ACCOUNTS).map(({ id }) => accountBalance(db, id)),
    stock: goodsIds.map(readStock(db, goodsIds)),
    comesTo: order.needAmount,
    promotions: [order.promotionDiscount, order.promotionAmount, order.couponPromotionAmount],
    prices: lines.map(({ price, discount, truePrice }) => [price, discount, truePrice]),
    payments,
  }
}

/** Its points, coupon and discount by points are not agreed again. */
const SETTLED_AGAIN = Object.keys(SALES).filter((sale) => !/points/.test(sale))

/**
 * Names one entry from each table. Only before is checked by the compiler, as the other three
 * tables are keyed by plain strings.
 */
interface History {
  before: keyof typeof BEFORE
  sale: string
  since: string
  change: string
}

/**
 * The full product of the tables: 3 × 13 × 9 × 7 gives 2457 histories, of which the test below
 * takes a part. One more sale adds 189.
 */
const HISTORIES = (Object.keys(BEFORE) as History['before'][]).flatMap((before) =>
  Object.keys(SALES).flatMap((sale) =>
    Object.keys(SINCE).flatMap((since) =>
      Object.keys(CHANGES).map((change): History => ({ before, sale, since, change })),
    ),
  ),
)

/**
 * Takes the document with the highest id, whatever its kind, so it has to be read before anything
 * else is booked.
 */
const lastSold = (db: Database) =>
  db.get<{ id: number; ordersSn: string }>('SELECT * FROM documents ORDER BY id DESC')!

/**
 * The client's earlier dealings are booked before the order is opened, so that the editor starts
 * from them. The number of the new sale is read straight after saving.
 */
async function sell(db: Database, { before, sale }: Pick<History, 'before' | 'sale'>) {
  const client = sale === DISCOUNTED ? vip : member
  BEFORE[before](db, client.id)
  const opening = await openOrder({ saleClient: choiceOf(client) })
  const goods = [tissue, tissue, tissue, tissue, tissue, candle]
  // Each piece is an edit of its own, so the editor settles after every one, as it would when
  // goods are tapped one by one.
  const fill = goods.map(
    (one): Edit =>
      (editor) =>
        add(editor, one.id),
  )
  await edit(db, opening, [...fill, ...SALES[sale]!], '出售成功！')
  return { client, ...lastSold(db) }
}

it.each(someOf(HISTORIES, 43))(
  'with $before, a sale $sale, then $since: $change changed and back',
  async ({ before, sale, since, change }) => {
    const db = connectShop()
    const { client, ...sold } = await sell(db, { before, sale })
    SINCE[since]!(db, { id: sold.id, clientId: client.id })
    // Taken after the event in between, because a receipt or another sale moves the balance by
    // itself. What differs later comes from the correction alone.
    const was = standingOf(db, sold.ordersSn)
    const { ordersSn } = sold
    await edit(db, await openOrder({ ordersSn, isOrderEdit: true }), CHANGES[change]!, '修改成功！')
    expect(standingOf(db, ordersSn)).toEqual(was)
  },
)

/**
 * Gives the opening for a copy of a revoked sale. The open parameter chooses between the editor
 * and the till, and trade is laid over each payment.
 */
async function revokeAndCopy(db: Database, ordersSn: string, open = openOrder, trade = {}) {
  // Revoked before it is read, so the copied order already carries its revoked state.
  revokeDocument(db, readDocument(db, ordersSn), ACCOUNTS.owner)
  const { order, orderGood: goodsGroup, ...detail } = await getOrder(ordersSn, SALE.itemType)
  const saleCombinedPays = detail.saleCombinedPays.map((one) => ({ ...one, ...trade }))
  // The same shape as a copy made from the detail screen, where corrected marks the revoked sale
  // that this one replaces.
  return open({ copyOrder: { order, goodsGroup, corrected: { order, saleCombinedPays } } })
}

// Three beginnings and the ten sales that do not mention points make 30 cases.
it.each(
  (Object.keys(BEFORE) as History['before'][]).flatMap((before) =>
    SETTLED_AGAIN.map((sale) => ({ before, sale })),
  ),
)(
  'with $before, a sale $sale is settled again as it was, once it is revoked and copied',
  async (history) => {
    const db = connectShop()
    const { ordersSn } = await sell(db, history)
    // Taken before the sale is revoked. Revoking and selling again must together come back to it,
    // in money, stock and points.
    const was = standingOf(db, ordersSn)
    await edit(db, await revokeAndCopy(db, ordersSn), [], '出售成功！')
    expect(standingOf(db, lastSold(db).ordersSn)).toEqual(was)
  },
)

/**
 * Laid over the payments of the copied detail only. The books still hold the sale as bookSale
 * wrote it.
 */
const SCANNED = { tradeStatus: 'success', payType: 'wxpayScanPay' }

// What is received lies in the drawer of the day on which it was.
it.each([
  { what: 'paid by hand', by: 'editor', open: openOrder, day: 'its day' },
  { what: 'paid by scan', by: 'editor', open: openOrder, day: 'today', trade: SCANNED },
  { what: 'on credit', by: 'editor', open: openOrder, day: 'its day', paid: 0 },
  { what: 'paid by hand', by: 'till', open: openBasket, day: 'its day' },
  { what: 'paid by scan', by: 'till', open: openBasket, day: 'today', trade: SCANNED },
  { what: 'paid in part', by: 'till', open: openBasket, day: 'today', paid: 20 },
])(
  'a revoked sale that was $what is corrected in the $by for $day',
  async ({ open, paid, trade, day }) => {
    const db = connectShop()
    // A day back, so that a date that is kept can be told from that of today.
    const businessTime = Date.now() - DAY
    // The sale comes to 30, so the row that pays 20 leaves 10 open.
    const lines = [seedLine({ ...chips, price: 10 }, 3)]
    const id = bookSale(db, { clientId: member.id, businessTime, lines, paid }, ACCOUNTS.owner)
    const { header } = await revokeAndCopy(db, readDocument(db, id).ordersSn, open, trade)
    // Only the opening is examined, and any time but the exact one of the sale counts as today.
    expect(header.businessTime === businessTime ? 'its day' : 'today').toBe(day)
  },
)

it('a payment that was typed too high is lowered to what is due', async () => {
  const db = connectShop()
  const { ordersSn } = await sell(db, { before: 'nothing', sale: 'paid with 300' })
  const opening = await openOrder({ ordersSn, isOrderEdit: true })
  // Read from the booked sale instead of written out, so the test holds when the seeded prices
  // change.
  const { needAmount } = readDocument(db, ordersSn)
  await edit(db, opening, [pay(needAmount)], '修改成功！')
  expect(readDocument(db, ordersSn)).toMatchObject({ realAmount: needAmount, receiptRemain: 0 })
})

it('a sale on credit that is revoked and copied would be paid into the usual account', async () => {
  const db = connectShop()
  const { ordersSn } = await sell(db, { before: 'nothing', sale: 'on credit' })
  const opening = await revokeAndCopy(db, ordersSn)
  const { id: usual } = SETTLEMENT_ACCOUNTS.wechat
  // Must be saved before the editor is set up, since the first payment is expected to name this
  // account already.
  await saveOrUpdateUserConfig('wholesaleOrdersList.accountId', usual)
  const editor = openOnScreen(() => useSaleEditor(opening, newBackupPlace('sale')))
  // The amount stays 0, so the sale is still on credit. The array also demands that there is
  // exactly one payment.
  expect(editor.paying.payments.value).toMatchObject([{ accountId: usual, amount: 0 }])
})

const SCAN_TO_PAY = 2
/**
 * An explicit choice of the way to pay, unlike the default that the scanning shop sets. The last
 * row of the table below depends on this difference.
 */
const byScan: Edit = ({ paying }) => paying.chooseWay(paying.payments.value[0]!, 'barpay')

/**
 * Sets up a company with scan-to-pay open and as its default way. Both values are global, and
 * afterEach takes them back.
 */
function connectScanningShop() {
  AppContext.isScanPayOpen = true
  ServerConfig.businessConfigValue = { defaultPaymentAPP: SCAN_TO_PAY }
  return connectShop()
}

const ringUp = () => openOrder({ saleClient: choiceOf(regular), goodsId: candle.id })

/**
 * Saves a new order as a draft and opens it again by its number, without isOrderEdit, just as the
 * detail screen does for a draft.
 */
async function takeUpDraft({ isOnCredit = false } = {}) {
  const opening = await ringUp()
  const editor = openOnScreen(() => useSaleEditor(opening, newBackupPlace('sale')))
  // Puts the draft on credit by marking its first payment as not paid before it is saved.
  if (isOnCredit) await editor.paying.setPaid(editor.paying.payments.value[0]!, false)
  await editor.save.saveDraft()
  return openOrder({ ordersSn: editor.saved.value?.ordersSn })
}

it.each([
  ['is on credit', ringUp, [pay(0)], undefined],
  ['is on credit, also from a draft', () => takeUpDraft(), [pay(0)], undefined],
  ['is refused once she has chosen to scan', ringUp, [byScan, pay(0)], '在线支付金额必须大于0'],
])(
  'with scan-to-pay as the usual way, a sale without money %s',
  async (_, open, edits, refusal) => {
    const db = connectScanningShop()
    // The newest document before the sale. After a refusal it must still be the newest.
    const last = lastSold(db)
    const opening = await open()
    const editor = openOnScreen(() => useSaleEditor(opening, newBackupPlace('sale')))
    // The edits follow each other without a look at the offers in between, as only the payment
    // matters here.
    for (const each of edits) await each(editor, db)
    await editor.save.complete()
    // Without an alert there is no last call, and the undefined that results is what the rows
    // without a refusal expect.
    expect(vi.mocked(showAlert).mock.lastCall?.[0]).toBe(refusal)
    expect(lastSold(db).id > last.id).toBe(!refusal)
  },
)

it('a draft on credit is paid by scan after all, where that is the usual way', async () => {
  connectScanningShop()
  const opening = await takeUpDraft({ isOnCredit: true })
  const { paying } = openOnScreen(() => useSaleEditor(opening, newBackupPlace('sale')))
  // The amount is still 0 but the way is barpay again, so a draft on credit does not hold on to
  // having no way to pay.
  expect(paying.payments.value).toMatchObject([{ amount: 0, type: 'barpay' }])
})
