/*
 * Saves purchases and returns through the shop's endpoints and checks what they leave in stock,
 * debts, accounts, batches and price records. Each test opens a shop of its own with openShop,
 * while the saves within one test build on each other. Small helpers make the sent lines, and save
 * wraps them in a request that is complete unless the test overrides a field. Expected figures
 * start from seeded ones, such as a debt of 200 to the creditor and 24 bottles to a box of water.
 */
import { expect, it } from 'vitest'
import type {
  PriceSyncOffer,
  SavePurchaseRequest,
  SentPurchaseLine,
} from '@/features/purchases/saveTypes'
import type { PurchaseOrder } from '@/features/purchases/types'
import type { Right } from '@/foundation/core/constants/rights'
import type { Envelope } from '@/foundation/core/http/replies'
import { GOODS } from '../books/catalogue/seed/fixedGoods'
import { costPriceOf } from '../books/cost'
import { readDocument } from '../books/documents'
import { accountBalance } from '../books/money'
import { FREIGHT_ITEM, MILK_BATCHES, SETTLEMENT_ACCOUNTS, STOREHOUSES } from '../books/seed/fixed'
import { readSerialNos, readStock } from '../books/stock'
import { readSupplier } from '../books/suppliers'
import { writeSetting } from '../frame/settings'
import { ACCOUNTS } from '../session/accounts'
import { grantOnly } from '../session/rights'
import { bookSale, seedLine } from '../sales/seed/bookSale'
import { SUPPLIERS } from '../suppliers/seed'
import { testShop } from '../testShop'
import { bookPurchase } from './seed/bookPurchase'

const BASE = '/admin/inner/orders/purchase'
const { unused: kite, water, speaker, milk, shirt } = GOODS
const supplierId = SUPPLIERS.creditor.id
const depotId = STOREHOUSES.main.id
const accountId = SETTLEMENT_ACCOUNTS.bank.id

/**
 * Without a discount the true price equals the price. As more is spread last, an explicit
 * undefined in it takes a field away again, which the tests of untold prices rely on.
 */
const line = (
  { id, unitId }: { id: number; unitId: number },
  unitQuantity: number,
  price: number,
  more?: Partial<SentPurchaseLine>,
): SentPurchaseLine => ({
  goodId: id,
  unitId,
  unitQuantity,
  price,
  discount: 100,
  truePrice: price,
  remark: '',
  serialNos: [],
  ...more,
})
/**
 * The id comes after the spread so that the line names the water itself, with just the unit taken
 * from the box.
 */
const boxes = (count: number, price: number) => line({ ...water.box, id: water.id }, count, price)
const numbered = (serialNo: string) => line(speaker, 1, 128, { serialNos: [{ serialNo }] })

/**
 * Header fields go into the order as they are. The two named here do not: saveType stands beside
 * the order in the request, and isReturn picks the endpoint.
 */
interface Way extends Partial<SavePurchaseRequest['order']> {
  saveType?: SavePurchaseRequest['saveType']
  isReturn?: boolean
}

/**
 * Given rights, even an empty list, the calls come from the salesperson, who is granted those;
 * without them the owner calls.
 */
function openShop(rights?: Right[]) {
  const shop = testShop()
  if (rights) grantOnly(shop.db, ACCOUNTS.salesperson.id, rights)
  const call = rights ? shop.asSalesperson : shop.asOwner
  const save = (orderGood: SentPurchaseLine[], way: Way = {}) => {
    const { saveType = 'confirm', isReturn, ...header } = way
    // The header is spread last, so a test can replace a default, for instance with a supplierId
    // of 0.
    const order = { supplierId, depotId, accountId, businessTime: Date.now(), ...header }
    const path = `${BASE}/${isReturn ? 'rejectPurchaseOrderSave' : 'purchaseOrderSave'}.ac`
    return call<Envelope<PurchaseOrder>>(path, { saveType, order, orderGood })
  }
  return { db: shop.db, call, save }
}

// An insert keeps the date 9 on the draft's own line and leaves the batch alone. The later save
// uses the default saveType, confirm, and that is what makes noteOnGoods write the date to the
// batch.
it('keeps the dates that a draft gives a batch, and puts them on file once it is completed', async () => {
  const { db, call, save } = openShop()
  const { id: batchId, batchSn } = MILK_BATCHES.old
  const corrected = [line(milk, 1, 2, { batchId, batchSn, expireDate: 9 })]
  const { purchaseSn } = (await save(corrected, { saveType: 'insert' })).object
  const onFile = () => db.value<number>('SELECT expireDate FROM batches WHERE id = ?', batchId)
  expect(onFile()).not.toBe(9)
  const path = `${BASE}/purchaseOrderGet.ac?purchaseSn=${purchaseSn}`
  expect(await call(path)).toMatchObject({ orderGood: [{ batchSn, expireDate: 9 }] })
  await save(corrected)
  expect(onFile()).toBe(9)
})

it('moves stock, cost, debt and account once a draft is completed, and only once', async () => {
  const { db, save } = openShop()
  const bank = accountBalance(db, accountId)
  // Stock of kites, debt to the supplier, and the change in the bank account since the start. The
  // change is rounded to whole units to drop floating-point residue, so payments in this test have
  // to be whole.
  const books = () => [
    readStock(db, [kite.id], depotId)(kite.id).number,
    readSupplier(db, supplierId).balance,
    Math.round(accountBalance(db, accountId) - bank),
  ]
  // 10 × 12.35 is 123.5; with 6 of freight and 0.5 wiped off, 129 is due. Paying 100 of it takes
  // the debt from 200 to 229 and the bank to -100. The cost price stays 12.35, so freight does not
  // enter it.
  const lines = [line(kite, 10, 12.35)]
  const header = {
    otherCost: 6,
    otherAccountItemId: FREIGHT_ITEM.id,
    wipeZero: 0.5,
    alreadyPaid: 100,
  }

  const { purchaseSn } = (await save(lines, { ...header, saveType: 'insert' })).object
  expect(books()).toEqual([0, 200, 0])
  await save(lines, { ...header, purchaseSn, optimisticLockVersion: 0 })
  // The order is no longer a draft by now, so this save must fail and leave the books as the first
  // completion left them.
  const again = await save(lines, { ...header, purchaseSn, optimisticLockVersion: 1 })
  expect([again.statusCode, ...books()]).toEqual([0, 10, 229, -100])
  expect(costPriceOf(db, kite.id, depotId)).toBe(12.35)

  // Two kites back are worth 24.7, of which the supplier repays 20: the debt goes from 229 to
  // 224.3 and the bank from -100 to -80.
  await save([line(kite, 2, 12.35)], { isReturn: true, alreadyPaid: 20 })
  expect(books()).toEqual([8, 224.3, -80])
})

// 0.333 × 5, and 0.5 of freight.
it.each([
  [0, 202.17],
  [2, 202.17],
  [4, 202.165],
])('owes purchases to the cent, with %s price places: %s', async (places, balance) => {
  // The line comes to 1.665. With 0 or 2 price places it is rounded to 1.67, with 4 it stays, so
  // 2.17 or 2.165 is added to the debt of 200. Fewer than two price places do not make amounts
  // coarser than a cent.
  const { db, save } = openShop()
  writeSetting(db, 'pricePrecision', places)
  await save([line(kite, 0.333, 5)], { otherCost: 0.5, otherAccountItemId: FREIGHT_ITEM.id })
  expect(readSupplier(db, supplierId).balance).toBe(balance)
})

it('lets goods and their serial numbers wait for the store-in, and buys none again that is sold but still here', async () => {
  const { db, save, call } = openShop()
  writeSetting(db, 'woutOrWinStore', 1)
  const south = STOREHOUSES.south.id
  const { purchaseSn } = (await save([numbered('N1')], { depotId: south })).object
  expect(readSerialNos(db, speaker.id, south)).toEqual([])
  // N1 is refused although it is still waiting to come in, and although this order is for another
  // storehouse than the first.
  expect((await save([numbered('N1')])).content).toContain('N1已存在')
  await call(`${BASE}/inStoreByOneTime.ac?purchaseSn=${purchaseSn}`)
  expect(readSerialNos(db, speaker.id, south)).toEqual(['N1'])

  // The deferred sale has sold N1 but not yet handed it out, so it still counts as held and cannot
  // be bought again.
  const lines = [{ ...seedLine(speaker, 1), serialNos: ['N1'] }]
  bookSale(db, { storehouseId: south, isDeferred: 1, lines }, ACCOUNTS.owner)
  expect((await save([numbered('N1')])).content).toContain('N1已存在')
})

it('refuses what cannot be booked', async () => {
  const { db, save } = openShop()
  writeSetting(db, 'saleNegativeStore', 2)
  // One box holds 24 bottles, so a box and bottles - 23 single ones ask for one bottle more than
  // there is. Each line alone could be met; the stock check has to add up both units to refuse.
  const bottles = readStock(db, [water.id], depotId)(water.id).number
  const cases: [string, SentPurchaseLine[], Way?][] = [
    ['请选择供应商', [line(kite, 1, 8)], { supplierId: 0 }],
    ['已停用', [line(kite, 1, 8)], { supplierId: SUPPLIERS.stopped.id }],
    ['请选择账目类型', [line(kite, 1, 8)], { otherCost: 5 }],
    ['抹零金额', [line(kite, 1, 8)], { wipeZero: 8.01 }],
    ['请选择对应批次', [line(milk, 1, 2)]],
    ['MD880001已存在', [numbered('MD880001')]],
    ['N1已存在', [numbered('N1'), numbered('N1')]],
    ['N1不在该仓库', [numbered('N1')], { isReturn: true }],
    ['不能退货', [boxes(1, 24), line(water, bottles - 23, 1)], { isReturn: true }],
  ]
  // The cases share one shop, so each relies on the refused ones before it having booked nothing:
  // N1 is in a refused purchase right before the return that must not find it.
  for (const [refusal, lines, way] of cases) {
    expect((await save(lines, way)).content).toContain(refusal)
  }
})

// The same line is sent twice, and only the direction differs: savePurchase calls checkNoneStopped
// for purchases alone.
it('sends goods that are no longer sold back to their supplier, but buys no more', async () => {
  const { save } = openShop()
  const one = [line(GOODS.stopped, 1, 5)]
  expect((await save(one)).content).toContain('已停用')
  expect((await save(one, { isReturn: true })).statusCode).toBe(1)
})

it('sends a supplier who was stopped what he has sold, and nothing else', async () => {
  const { db, save } = openShop()
  const { id: supplierId } = SUPPLIERS.stopped
  // This purchase is seeded straight into the books, because the endpoint would refuse a new one
  // from a stopped supplier.
  const bought = { supplierId, lines: [seedLine({ ...kite, price: 8 }, 1)] }
  const { ordersSn } = readDocument(db, bookPurchase(db, bought, ACCOUNTS.owner))
  // With the sourceSn, the source's supplier matches the stopped one and the return passes.
  // Without it there is no source to vouch for him.
  const sendBack = (sourceSn?: string) =>
    save([line(kite, 1, 8)], { supplierId, isReturn: true, sourceSn })
  expect((await sendBack(ordersSn)).statusCode).toBe(1)
  expect((await sendBack()).content).toContain('已停用')
})

it('keeps drafts, completing, returns and typed prices for those who may', async () => {
  // The draft right alone lets true prices of 7.6 and 8 through, the second from 8.42 at 95
  // percent, but not 8.42, 7 or 4. Completing and returning ask for other rights, so the last two
  // fail before prices matter.
  const { save } = openShop(['purchaseOrderSaveDraft'])
  const draft = (one: SentPurchaseLine) => save([one], { saveType: 'insert' })
  const replies = [
    await draft(line(kite, 1, 8, { discount: 95, truePrice: 7.6 })),
    await draft(line(kite, 1, 8.42, { discount: 95, truePrice: 8 })),
    await draft(line(kite, 1, 8.42)),
    await draft(line(kite, 1, 7)),
    await draft(line(kite, 1, 8, { discount: 50, truePrice: 4 })),
    await save([line(kite, 1, 8)]),
    await save([line(kite, 1, 8)], { isReturn: true }),
  ]
  // A success becomes true and a refusal its first four characters, enough to tell a missing price
  // right from a missing right to save.
  const outcomes = replies.map(
    ({ statusCode, content }) => statusCode === 1 || content?.slice(0, 4),
  )
  expect(outcomes).toEqual([
    ...[true, true, '没有修改', '没有修改', '没有修改', '权限不足', '权限不足'],
  ])
})

/**
 * isTold goes by whether price is null or undefined, so these lines get their prices from
 * untoldPrices. A price of 0 would count as told.
 */
const untold = { price: undefined, discount: undefined, truePrice: undefined }

// The purchase of three at 7 sets a last price that differs from the usual one. New purchases
// still take 7.6, which is 95 percent of the 8 on record, while the return takes the 7 that was
// paid.
it.each([
  ['a draft', {}, 7.6],
  ['a purchase', { saveType: 'confirm' }, 7.6],
  ['a return, which costs what was paid last', { saveType: 'confirm', isReturn: true }, 7],
] satisfies [string, Way, number][])(
  'books a line without prices at those that it knows, in %s',
  async (_, way, cost) => {
    const { save } = openShop()
    const his = { supplierId: SUPPLIERS.discounting.id }
    await save([line(kite, 3, 7)], his)
    const saved = await save([line(kite, 1, 0, untold)], { saveType: 'insert', ...his, ...way })
    expect(saved).toMatchObject({ statusCode: 1, object: { trueTotalAmount: cost } })
  },
)

// The second save leaves out both prices and alreadyPaid. The draft's price of 9 is kept, so four
// kites cost 36; 18 of 18 was all and becomes 36, while 10 of 18 stays 10.
it.each([
  ['all', 18, 36],
  ['a part', 10, 10],
])(
  'keeps what a draft costs, and that %s is paid, where its buyer is told neither',
  async (_, alreadyPaid, paid) => {
    const { save } = openShop()
    const saved = await save([line(kite, 2, 9)], { saveType: 'insert', alreadyPaid })
    const { purchaseSn, optimisticLockVersion } = saved.object
    const bought = await save([line(kite, 4, 0, untold)], { purchaseSn, optimisticLockVersion })
    expect(bought.object).toMatchObject({ trueTotalAmount: 36, alreadyPaid: paid })
  },
)

// The creditor sold boxes only, so the bottle has no supplierPrice, and the box shows his second
// price, 25 less 4 percent, not the first. The sale's floor follows the latest purchase from
// whichever supplier: 0.9 a bottle, hence 21.6 for a box of 24.
it("tells a supplier's last price to a buyer, and the latest one to a sale's floor", async () => {
  const { db, save, call } = openShop()
  await save([boxes(1, 20)])
  await save([{ ...boxes(1, 25), discount: 96, truePrice: 24 }])
  await save([line(water, 1, 0.9)], { supplierId: SUPPLIERS.plain.id })
  const prices = await call(`${BASE}/getSupplierWithPrices.ac`, { supplierId, goodIds: [water.id] })
  expect(prices.object).toMatchObject([
    { thisFactoryPrice: 1.1, supplierPrice: null },
    { supplierPrice: 25, supplierTruePrice: 24 },
  ])
  writeSetting(db, 'salesLimitPricingMode', 1)
  writeSetting(db, 'salesLimitPricingType', 'lastFactoryPrice')
  expect(
    await call('/admin/inner/goods/goodsExactSelectForOrder.ac', { ids: [water.id] }),
  ).toMatchObject({
    optionList: [{ lastFactoryPrice: 0.9 }, { lastFactoryPrice: 21.6 }],
  })
})

const PRICE_OFFER = `${BASE}/getSynchronizeGoodsPurchasePricesInfo.ac?supplierId=${supplierId}`

// The kite is at its recorded price and the shirt at 0, so neither gives a row. The box at 24
// counts as 1 a bottle, which together with the 1.2 makes one row with a lowest and a highest
// price.
it('offers the prices that differ from those on record', async () => {
  const { db, call } = openShop()
  const bought = [line(kite, 1, 8), line(shirt, 1, 0), line(water, 1, 1.2), boxes(1, 24)]
  const { object } = await call<Envelope<PriceSyncOffer>>(PRICE_OFFER, bought)
  expect(object).toMatchObject({
    existSkusFactoryPrice: true,
    rows: [{ goodId: water.id, currentMinFactoryPrice: 1, currentMaxFactoryPrice: 1.2 }],
  })
  // The record has four decimals here, and the same price must not look different through rounding
  // on either side.
  db.run('UPDATE goodsUnits SET factoryPrice = 0.0833 WHERE goodsId = ?', kite.id)
  const asOnPaper = await call<Envelope<PriceSyncOffer>>(PRICE_OFFER, [line(kite, 1, 0.0833)])
  expect(asOnPaper.object.rows).toEqual([])
})

const both = (bottle: number, box: number) => [line(water, 1, bottle), boxes(1, box)]

// A box holds 24: 25.5 makes 1.0625 a bottle, recorded as 1.06, and 1.2 a bottle makes 28.8 a box.
// Bottles at 1.06 and a box at 25.5 therefore count as one price. In the last case the box comes
// to 25.5 with the switch because it follows the unrounded 1.0625; 1.06 × 24 would give 25.44.
it.each([
  // The box's record, what was bought, the offered price, then bottle and box without and with the switch.
  ['a box', 26.4, [boxes(1, 25.5)], '箱 25.5', [1.1, 25.5], [1.06, 25.5]],
  ['a box, as its bottles cost', 20, [boxes(1, 26.4)], '箱 26.4', [1.1, 26.4], [1.1, 26.4]],
  ['bottles', 26.4, [line(water, 1, 1.2)], '瓶 1.2', [1.2, 26.4], [1.2, 28.8]],
  ['both at one price', 26.4, both(1.06, 25.5), '箱 25.5', [1.06, 25.5], [1.06, 25.5]],
  ['both at two', 26.4, both(1, 25.5), '瓶 1.0625', [1.06, 26.4], [1.06, 25.5]],
])('records what was paid for %s', async (_what, boxPrice, bought, offered, alone, byRate) => {
  const { db, call } = openShop()
  // NOT main leaves the bottle's record as seeded, at 1.1, and changes the box alone.
  const ofBox = 'UPDATE goodsUnits SET factoryPrice = ? WHERE goodsId = ? AND NOT main'
  db.run(ofBox, boxPrice, water.id)
  const { rows } = (await call<Envelope<PriceSyncOffer>>(PRICE_OFFER, bought)).object
  expect(rows.map((row) => `${row.unitName} ${row.currentMaxFactoryPrice}`)).toEqual([offered])

  // Accepts each offer at its highest price. The rows are read once, so both writes below send the
  // same prices.
  const written = rows.map((row) => ({ ...row, factoryPrice: row.currentMaxFactoryPrice }))
  async function write(followsRates: boolean) {
    const path = '/admin/inner/goods/editGoodsFactoryPriceBatch.ac'
    await call(`${path}?isUpdatePriceByRelation=${followsRates}`, written)
    const sql = 'SELECT factoryPrice AS price FROM goodsUnits WHERE goodsId = ? ORDER BY rate'
    return db.all<{ price: number }>(sql, water.id).map(({ price }) => price)
  }
  // The order matters: the write with the switch goes on top of what the plain one has left.
  expect(await write(false)).toEqual(alone)
  expect(await write(true)).toEqual(byRate)
})
