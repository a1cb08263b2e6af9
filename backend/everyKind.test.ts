/*
 * Drives one test shop through a seeded run of bookings and revocations, and checks after each
 * step that the screens agree with a set of notes. A step books something, then files the change
 * it expects in each figure. The test adds the effects still filed to the figures read at the
 * start, and compares the sum with what shown() reads back. Steps share the notes, the random
 * generator and the shop's woutOrWinStore setting, so a step whose outcome hangs on that setting
 * writes it before it sends.
 */
import { expect, it } from 'vitest'
import type { Envelope, RowsPage } from '@/foundation/core/http/replies'
import { add } from './books/amounts'
import { GOODS } from './books/catalogue/seed/fixedGoods'
import { KINDS, type DocumentKind } from './books/kinds'
import {
  CLIENTS,
  DAY,
  FREIGHT_ITEM,
  MILK_BATCHES,
  SETTLEMENT_ACCOUNTS,
  STOREHOUSES,
} from './books/seed/fixed'
import { MEMBERS } from './clients/members'
import { bookOpeningStock } from './books/stock'
import { PAY_CODES } from './documents/trades'
import { type Random, seededRandom } from './frame/random'
import { writeSetting } from './frame/settings'
import { handOver } from './lines/coupons'
import { ACCOUNTS } from './session/accounts'
import { placeOrder } from './shopOrders/place'
import { IN, OUT, type Door } from './stock/storeDocuments/doors'
import { SUPPLIERS } from './suppliers/seed'
import { testShop } from './testShop'

const { chips, tissue, milk, speaker, unused: kit } = GOODS
const { main, backRoom } = STOREHOUSES
const { plain, member } = CLIENTS
/**
 * Stock is read back for these goods only. A step that booked any others would note figures that
 * shown() doesn't supply, and the comparison would fail.
 */
const WATCHED = [chips, tissue, milk, speaker, kit]
/**
 * The order matters to moveBetweenAccounts, which pays from the first into the second.
 */
const TILLS = [SETTLEMENT_ACCOUNTS.cash, SETTLEMENT_ACCOUNTS.bank]
const SALE = '/admin/inner/sale'
const PURCHASE = '/admin/inner/orders/purchase'
const TRANSFER = '/admin/inner/storehouse/storeTransferOrder'
const RECORD = '/admin/inner/finance/banlance/record'
const SHOP_ORDERS = '/admin/shop/wechat/memberOrders'

type Goods = (typeof WATCHED)[number]
/**
 * Amounts by name. Notes and screens meet only through these strings, so both sides must spell a
 * figure exactly alike.
 */
type Figures = Record<string, number>

/**
 * The quantity is positive at either door. Whether it adds or takes away is decided by the door,
 * in passDoor.
 */
interface Waiting {
  door: Door
  goods: Goods
  quantity: number
  storehouseId: number
}

/** What a document does to each figure, as a clerk would note it on paper. */
interface Note {
  /**
   * Signed changes, which count for as long as the note is filed. What goods do later, at a door,
   * belongs to the store document's own note and not here.
   */
  effect: Figures
  /** The document that it follows, and is revoked with. */
  of?: string
  /** Where it can be taken back by itself. */
  revoke?: string
  /** An order's goods that still wait at a door, and those that a store document let pass. */
  waits?: Waiting[]
  /**
   * Set on a store document's note, so that takeBack can return the goods to the waiting list of
   * the order in `of`.
   */
  passed?: Waiting
}

/**
 * Adds up figures of the same name and drops those that come to 0, so that a missing figure equals
 * one at 0: {a: 3, b: 1} and {a: -3} give {b: 1}. Both sides of the comparison pass through here,
 * so a screen that lists a zero and one that leaves the row out count alike.
 */
const sumOf = (all: Figures[]): Figures => {
  const sums: Figures = {}
  for (const [name, value] of all.flatMap((figures) => Object.entries(figures))) {
    sums[name] = add(sums[name] ?? 0, value)
  }
  return Object.fromEntries(Object.entries(sums).filter(([, sum]) => sum !== 0))
}

/**
 * Stock has two figures for each storehouse. They part while an order waits at the door: the goods
 * are no longer free, but still there.
 */
const there = (goods: Goods, storehouseId: number) => `${goods.goodsSn} in ${storehouseId}`
const free = (goods: Goods, storehouseId: number) => `${goods.goodsSn} free in ${storehouseId}`

/** Goods that come in, or with a quantity below 0 leave. */
const moved = (goods: Goods, quantity: number, storehouseId: number = main.id): Figures => ({
  [there(goods, storehouseId)]: quantity,
  [free(goods, storehouseId)]: quantity,
})

/**
 * The same seed gives the same draws, so a failing round can be repeated. An added or removed draw
 * in any step shifts all the draws after it.
 */
function openBooks(seed: number) {
  const { db, asOwner } = testShop()
  const random: Random = seededRandom(seed)
  // Keyed by document number, or by a label where a step sets an opening figure. Insertion order
  // counts: at the end the test takes documents back from the newest to the oldest.
  const notes = new Map<string, Note>()
  /** The letters before the numbers of what was taken back. */
  const revoked = new Set<string>()

  async function send<Sent extends object>(path: string, body: object): Promise<Sent> {
    const reply = await asOwner<Envelope<Sent>>(path, body)
    // On a refusal the left side becomes the reply's message, so the failed assertion shows why
    // the shop refused and not just `false`.
    expect(reply.statusCode === 1 || reply.content, path).toBe(true)
    return reply.object
  }
  // Finds the number of a document that was just booked, for steps that don't get it from a reply.
  // Call it before another document of that kind is booked, or the note lands under the wrong
  // number. Without a match it gives ''.
  const latest = (kind: DocumentKind) =>
    db.value<string>('SELECT ordersSn FROM documents WHERE kind = ? ORDER BY id DESC', kind) ?? ''

  /** Every figure that the notes name, as the screens show it. */
  async function shown(): Promise<Figures> {
    // Collected as many small records and added up at the end, so rows that share a name are
    // summed and not overwritten.
    const figures: Figures[] = []
    for (const goods of WATCHED) {
      const { goodsSn } = goods
      const stored = await asOwner<Record<'storehouseId' | 'number' | 'availableNumber', number>[]>(
        `/admin/inner/storehouse/getGoodsStoredCountInfo.ac?goodsSn=${goodsSn}&storehouseId=-1`,
      )
      for (const row of stored) {
        figures.push({ [there(goods, row.storehouseId)]: row.number })
        figures.push({ [free(goods, row.storehouseId)]: row.availableNumber })
      }
    }
    const reports = [
      ['sold', '/admin/inner/report/sale/saleGroupByGoodListJSON.ac'],
      ['bought', '/admin/inner/report/purchase/purchaseGroupByGoodListJSON.ac'],
    ] as const
    for (const [verb, path] of reports) {
      type Row = { goodsSn: string; quantity: number; trueAmount: number }
      // Only the first page is read, so the watched goods have to be among its 1000 rows.
      const { rows } = await asOwner<RowsPage<Row>>(path, { page: 1, pageSize: 1000 })
      for (const { goodsSn, quantity, trueAmount } of rows) {
        // Goods that no step books are left out, as no note would explain them.
        if (!WATCHED.some((goods) => goods.goodsSn === goodsSn)) continue
        figures.push({ [`${goodsSn} ${verb}`]: quantity, [`${goodsSn} ${verb} for`]: trueAmount })
      }
    }
    const batches = await asOwner<RowsPage<Record<'batchId' | 'storehouseId' | 'number', number>>>(
      '/admin/inner/batch/getBatchGoodsStoredList.ac',
      { goodsSn: milk.goodsSn, page: 1, pageSize: 100 },
    )
    for (const { batchId, storehouseId, number } of batches.rows) {
      figures.push({ [`batch ${batchId} in ${storehouseId}`]: number })
    }
    const serials = await asOwner<Envelope<{ storehouseId: number; serialNo: string | null }[]>>(
      '/admin/inner/goods/goodssn/goodsSnListJSON.ac',
      { goodsSn: speaker.goodsSn, storehouseId: 0 },
    )
    for (const { storehouseId, serialNo } of serials.object) {
      // A numbered piece counts as 1 where it lies. Once sold, its -1 in the note cancels the 1
      // from the start, and the name vanishes from both sides.
      if (serialNo) figures.push({ [`${serialNo} in ${storehouseId}`]: 1 })
    }
    for (const { id } of [plain, member]) {
      const { banlance, score } = await asOwner<{ banlance: number; score: number }>(
        `/admin/inner/finance/banlance/banlanceClientGet.ac?clientId=${id}`,
      )
      figures.push({ [`owed by ${id}`]: banlance, [`points of ${id}`]: score })
    }
    const { banlance } = await asOwner<{ banlance: number }>(
      `/admin/inner/finance/banlance/banlanceSupplierGet.ac?supplierId=${SUPPLIERS.plain.id}`,
    )
    figures.push({ 'owed to the supplier': banlance })
    const accounts = await asOwner<{ accountId: number; balance: number }[]>(
      '/admin/inner/finance/banlance/banlanceCompanyGet.ac',
    )
    for (const { accountId, balance } of accounts)
      figures.push({ [`account ${accountId}`]: balance })
    return sumOf(figures)
  }
  return { db, asOwner, random, notes, revoked, send, latest, shown }
}

type Books = ReturnType<typeof openBooks>

/**
 * A line at full price. `more` is spread last, so a caller can add a batch or a type, or replace
 * defaults such as the empty serialNos.
 */
const line = ({ id, unitId }: Goods, unitQuantity: number, price: number, more = {}) => ({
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
const header = (more = {}) => ({
  clientId: plain.id,
  clientName: '',
  depotId: main.id,
  businessTime: Date.now(),
  remark: '',
  otherCost: 0,
  wipeZero: 0,
  promotionTypeArr: [],
  promotionAmount: 0,
  couponPromotionAmount: 0,
  ...more,
})
const paidBy = (accountId: number, amount: number, type = 'cash') => [
  { accountId, accountName: '', type, amount, combinedSn: '' },
]

/** What a report on sales adds up of a line. */
const reported = (verb: 'sold' | 'bought', goods: Goods, quantity: number, price: number) => ({
  [`${goods.goodsSn} ${verb}`]: quantity,
  [`${goods.goodsSn} ${verb} for`]: quantity * price,
})

/** On credit, in part paid, or at the till to whoever comes in. */
async function sell({ db, random, notes, send }: Books, isDeferred = random.chance(0.5)) {
  // Example on credit: 3 at 10 with 1 paid notes 29 owed, 1 in the till and 30 in the report. At
  // once, both stock figures fall by 3; deferred, only the free one does, and the other follows in
  // passDoor.
  const quantity = random.integer(1, 9)
  const price = random.integer(1, 40)
  const isRetail = random.chance(0.3)
  const total = quantity * price
  // A retail sale has client 0 and is paid in full, so its debt entry comes to 0 and sumOf drops
  // it. That is why the effect can name the plain client in either case.
  const paid = isRetail ? total : random.pick([0, 1, total])
  const till = random.pick(TILLS).id
  // The setting outlasts the step, so it has to be written before sending. Otherwise the sale
  // would follow whatever the step before had left.
  writeSetting(db, 'woutOrWinStore', Number(isDeferred))
  const { ordersSn } = await send<{ ordersSn: string }>(`${SALE}/wholesaleOrdersSave.ac`, {
    saveType: 'confirm',
    saleGoods: [line(chips, quantity, price)],
    saleCombinedPays: paidBy(till, paid),
    order: header({ clientId: isRetail ? 0 : plain.id }),
  })
  notes.set(ordersSn, {
    revoke: `${SALE}/wholesaleOrderDestroy.ac?isRelatedDestroy=1&ordersSn=${ordersSn}`,
    effect: sumOf([
      isDeferred ? { [free(chips, main.id)]: -quantity } : moved(chips, -quantity),
      reported('sold', chips, quantity, price),
      { [`owed by ${plain.id}`]: total - paid, [`account ${till}`]: paid },
    ]),
    waits: isDeferred ? [{ door: OUT, goods: chips, quantity, storehouseId: main.id }] : undefined,
  })
}

/** A batch and a numbered piece leave at once. */
async function sellNumbered({ db, random, notes, send, shown }: Books) {
  // Serial numbers are read from the names of the figures themselves: those in the main storehouse
  // that start with MD or SN, cut at the first space. The added 'none' keeps the list from being
  // empty, and when drawn makes the step do nothing.
  const held = Object.keys(await shown()).filter((name) => name.endsWith(` in ${main.id}`))
  const serialNo = random
    .pick(held.filter((name) => /^(MD|SN)/.test(name)).concat('none'))
    .split(' ')[0]
  if (!serialNo || serialNo === 'none') return
  writeSetting(db, 'woutOrWinStore', 0)
  const batchId = MILK_BATCHES.fresh.id
  const { ordersSn } = await send<{ ordersSn: string }>(`${SALE}/wholesaleOrdersSave.ac`, {
    saveType: 'confirm',
    saleGoods: [line(speaker, 1, 160, { serialNos: [serialNo] }), line(milk, 2, 50, { batchId })],
    saleCombinedPays: [],
    order: header(),
  })
  // One piece at 160 and two of milk at 50 make the 260 owed. The milk is noted twice, as goods
  // and as a batch, because the screens show both.
  notes.set(ordersSn, {
    revoke: `${SALE}/wholesaleOrderDestroy.ac?isRelatedDestroy=1&ordersSn=${ordersSn}`,
    effect: sumOf([
      ...[moved(speaker, -1), moved(milk, -2), { [`batch ${batchId} in ${main.id}`]: -2 }],
      ...[reported('sold', speaker, 1, 160), reported('sold', milk, 2, 50)],
      { [`${serialNo} in ${main.id}`]: -1, [`owed by ${plain.id}`]: 260 },
    ]),
  })
}

/** A coupon takes 8.8 off, and 500 points pay 5. What is left earns a point for each 1. */
async function sellPromoted({ db, notes, send }: Books) {
  writeSetting(db, 'woutOrWinStore', 0)
  // Each run issues a coupon of its own, as grantCount is 1. The sale of 600 is well above the
  // minimum of 200.
  const couponId = db.insert('coupons', {
    couponName: '满200减8.8',
    minConsume: 200,
    benifitAmount: 8.8,
    grantCount: 1,
    validBegin: 0,
    validEnd: Date.now() + DAY,
  })
  handOver(db, couponId, member.id)
  const { ordersSn } = await send<{ ordersSn: string }>(`${SALE}/wholesaleOrdersSave.ac`, {
    saveType: 'confirm',
    saleGoods: [line(tissue, 20, 30)],
    saleCombinedPays: [],
    order: header({
      clientId: member.id,
      promotionId: couponId,
      couponPromotionAmount: 8.8,
      promotionTypeArr: [2, 100],
      promotionAmount: 5,
    }),
  })
  // 20 at 30 make 600. Less 8.8 and 5 that leaves 586.2 owed, which earns 586 whole points, and
  // the 500 spent go off, so the points rise by 86. The report still counts the full 600, since
  // the promotions don't touch its line amounts.
  notes.set(ordersSn, {
    revoke: `${SALE}/wholesaleOrderDestroy.ac?isRelatedDestroy=1&ordersSn=${ordersSn}`,
    effect: sumOf([
      ...[moved(tissue, -20), reported('sold', tissue, 20, 30)],
      { [`owed by ${member.id}`]: 586.2, [`points of ${member.id}`]: 586 - 500 },
    ]),
  })
}

async function sellShopOrder({ db, random, notes, send }: Books) {
  writeSetting(db, 'woutOrWinStore', 0)
  const quantity = random.integer(1, 5)
  const { id: goodsId, unitId } = chips
  const shopOrder = placeOrder(db, {
    memberId: MEMBERS.wang.id,
    paymentType: 'cod',
    isAccepted: true,
    lines: [{ goodsId, unitId, unitQuantity: quantity, price: 12 }],
  })
  // The order number goes in a list because the call merges a client's orders into one sale. Here
  // there is one client with one order, so the first sale in the reply is the one to note.
  const info = { memberId: MEMBERS.wang.id, clientId: member.id, ordersSns: [shopOrder] }
  const [sale] = await send<{ orderSn: string }[]>(
    `${SHOP_ORDERS}/batchTransToWoutOrderMergeByClient.ac`,
    { transInfos: [info] },
  )
  // Debt and points rise by the same number: 3 packets at 12 give 36 of each.
  const total = quantity * 12
  notes.set(sale?.orderSn ?? '', {
    revoke: `${SALE}/wholesaleOrderDestroy.ac?isRelatedDestroy=1&ordersSn=${sale?.orderSn}`,
    effect: sumOf([
      ...[moved(chips, -quantity), reported('sold', chips, quantity, 12)],
      { [`owed by ${member.id}`]: total, [`points of ${member.id}`]: total },
    ]),
  })
}

/** Chips come back, and in exchange tissues leave. */
async function exchange({ db, random, notes, send }: Books) {
  writeSetting(db, 'woutOrWinStore', 0)
  // With 0 going out, no tissue line is sent, and the tissue entries in the effect come to 0 and
  // drop out. With 4 back and 2 out, the debt changes by 2 × 25 - 4 × 10 = 10, while the report
  // loses 40 on chips and gains 50 on tissues.
  const [back, out] = [random.integer(1, 6), random.integer(0, 3)]
  const saleGoods = [line(chips, back, 10, { type: 2 })]
  if (out) saleGoods.push(line(tissue, out, 25, { type: 1 }))
  const { ordersSn } = await send<{ ordersSn: string }>(`${SALE}/rejectWholesaleOrdersSave.ac`, {
    saveType: 'confirm',
    saleGoods,
    saleCombinedPays: [],
    order: header(),
  })
  notes.set(ordersSn, {
    revoke: `${SALE}/rejectWholesaleOrderDestroy.ac?ordersSn=${ordersSn}`,
    effect: sumOf([
      ...[moved(chips, back), moved(tissue, -out)],
      ...[reported('sold', chips, -back, 10), reported('sold', tissue, out, 25)],
      { [`owed by ${plain.id}`]: out * 25 - back * 10 },
    ]),
  })
}

async function buy(
  { db, random, notes, send }: Books,
  isReturn = false,
  isDeferred = random.chance(0.5),
) {
  const quantity = random.integer(1, 30)
  // A return is a purchase with the sign turned. 10 at 3 with 2 paid notes 28 more owed and 2 out
  // of the account; as a return, 28 less owed and 2 back in.
  const sign = isReturn ? -1 : 1
  // The price starts at 2 so that a payment of 2 can't exceed the total, even for a single unit.
  const [price, paid] = [random.integer(2, 9), random.pick([0, 2])]
  const till = random.pick(TILLS).id
  writeSetting(db, 'woutOrWinStore', Number(isDeferred))
  const { purchaseSn } = await send<{ purchaseSn: string }>(
    `${PURCHASE}/${isReturn ? 'rejectPurchaseOrderSave' : 'purchaseOrderSave'}.ac`,
    {
      saveType: 'confirm',
      orderGood: [line(tissue, quantity, price)],
      order: {
        supplierId: SUPPLIERS.plain.id,
        depotId: main.id,
        businessTime: Date.now(),
        accountId: till,
        alreadyPaid: paid,
      },
    },
  )
  const door = isReturn ? OUT : IN
  // A deferred purchase changes no stock until it arrives, but a deferred return takes its goods
  // out of the free figure at once. Money and the report are booked straight away in both cases.
  const waitingOut = isReturn ? { [free(tissue, main.id)]: -quantity } : {}
  notes.set(purchaseSn, {
    revoke: `${PURCHASE}/${isReturn ? 'rejectPurchaseOrderDestroy' : 'purchaseOrderDestroy'}.ac?purchaseSn=${purchaseSn}`,
    effect: sumOf([
      isDeferred ? waitingOut : moved(tissue, sign * quantity),
      reported('bought', tissue, sign * quantity, price),
      {
        'owed to the supplier': sign * (quantity * price - paid),
        [`account ${till}`]: -sign * paid,
      },
    ]),
    waits: isDeferred ? [{ door, goods: tissue, quantity, storehouseId: main.id }] : undefined,
  })
}

async function transferGoods({ db, random, notes, send }: Books) {
  const isDeferred = random.chance(0.5)
  const quantity = random.integer(1, 8)
  writeSetting(db, 'woutOrWinStore', Number(isDeferred))
  const { id: goodId, goodsSn, unitId } = chips
  const { orderNo } = await send<{ orderNo: string }>(`${TRANSFER}/storeTransfer.ac`, {
    storeTransferOrder: JSON.stringify({ outStorehouseId: main.id, inStorehouseId: backRoom.id }),
    goods: JSON.stringify([{ goodId, goodsSn, unitId, quantity }]),
    goodsSerialnoList: '[]',
  })
  // Deferred, the goods must leave before they arrive, so the order of `waits` counts. For 5
  // packets: booking takes 5 from free in the main storehouse, the first door takes 5 from there,
  // and the second adds 5 to both figures of the back room. That adds up to the effect of a
  // transfer done at once.
  notes.set(orderNo, {
    revoke: `${TRANSFER}/orderDestroy.ac?orderNo=${orderNo}`,
    effect: isDeferred
      ? { [free(chips, main.id)]: -quantity }
      : sumOf([moved(chips, -quantity), moved(chips, quantity, backRoom.id)]),
    waits: isDeferred
      ? [
          { door: OUT, goods: chips, quantity, storehouseId: main.id },
          { door: IN, goods: chips, quantity, storehouseId: backRoom.id },
        ]
      : undefined,
  })
}

/** Lets all that waits at its order's next door pass. */
async function passDoor({ db, random, notes, send }: Books) {
  const waiting = [...notes].filter(([, { waits }]) => waits?.length)
  const [orderSn, order] = waiting.length ? random.pick(waiting) : []
  // Takes the first entry off the order's own note, so the next call meets the following door.
  // With nothing waiting, `order` is undefined and the step ends without booking.
  const next = order?.waits?.shift()
  if (!orderSn || !next) return
  const { door, goods, quantity, storehouseId } = next
  writeSetting(db, 'woutOrWinStore', 1)
  // Finds the store document that the order left open at this door. A transfer can have one for
  // each door, so the kind has to be given as well as the source.
  const pending = db.value<string>(
    `SELECT ordersSn FROM documents WHERE kind = ? AND state = 2
      AND sourceId = (SELECT id FROM documents WHERE ordersSn = ?)`,
    ...[door.pending, orderSn],
  )
  // Passes the order's lines for this door's direction in full, which matches the whole quantity
  // in `next`.
  const { businessSn } = await send<{ businessSn: string }>(`${door.base}/approvalConfirm.ac`, {
    ordersSn: pending,
    businessTime: Date.now(),
    goodsSerialnoList: [],
    orderGoods: db.all(
      `SELECT id, unitQuantity FROM documentLines WHERE direction = ?
        AND documentId = (SELECT id FROM documents WHERE ordersSn = ?)`,
      ...[door.direction, orderSn],
    ),
  })
  // Going out changes only what is there, since the free figure fell when the order was booked.
  // Coming in changes both. The test is by identity, so `waits` must hold the IN and OUT objects
  // themselves.
  notes.set(businessSn, {
    of: orderSn,
    passed: next,
    revoke: `${door.base}/destroyOrder.ac?ordersSn=${businessSn}`,
    effect:
      door === OUT
        ? { [there(goods, storehouseId)]: -quantity }
        : moved(goods, quantity, storehouseId),
  })
}

/** Two packets of chips make a kit, which can be taken apart again. */
async function assemble({ db, random, notes, send, shown }: Books) {
  writeSetting(db, 'woutOrWinStore', 0)
  // sumOf drops zeros, so no kits means no entry, hence the 0. Kits that addOpeningStock puts in
  // the back room don't count here.
  const kits = (await shown())[there(kit, main.id)] ?? 0
  const takesApart = kits > 0 && random.chance(0.5)
  const made = takesApart ? -1 : 1
  const part = ({ goodsSn }: Goods, quantity: number) => ({ goodsSn, quantity, unitCost: '0' })
  const { ordersSn } = await send<{ ordersSn: string }>(
    '/admin/inner/goods/assembly/confirmAssemblyOrders.ac',
    {
      ordersType: takesApart ? 2 : 1,
      depotId: main.id,
      assemblyGoods: part(kit, 1),
      subGoods: [part(chips, 2)],
    },
  )
  // Making a kit notes +1 kit and -2 chips; taking one apart, -1 and +2. The note has no `revoke`,
  // so takeBack leaves it filed.
  notes.set(ordersSn, { effect: sumOf([moved(kit, made), moved(chips, -2 * made)]) })
}

async function count({ db, random, notes, send, latest, shown }: Books) {
  writeSetting(db, 'woutOrWinStore', 0)
  const difference = random.pick([-2, -1, 1, 3])
  // A count states the number found, not the change. If the screen shows 40 and the difference is
  // -2, 38 is sent and -2 noted, so the figure must be read before the count begins.
  const number = ((await shown())[there(tissue, main.id)] ?? 0) + difference
  const storeOrder = await send<{ orderNo: string; currentAffiliation: { id: number } }>(
    '/admin/inner/storehouse/storeOrderSaveInit.ac',
    { storeOrder: JSON.stringify({ storehouseId: main.id }) },
  )
  const { goodsSn, unitId } = tissue
  await send('/admin/inner/storehouse/storeOrderDetailSave.ac', {
    storeOrder: JSON.stringify(storeOrder),
    affiliationId: storeOrder.currentAffiliation.id,
    goods: JSON.stringify([{ goodsSn, unitId, unitNumber: number }]),
  })
  await send('/admin/inner/storehouse/confirmStoreOrder.ac', {
    storeOrder: JSON.stringify(storeOrder),
    lastUpdateTime: Date.now() + DAY,
  })
  // Filed under the number in the documents table, while the revocation asks for the orderNo from
  // the first call.
  notes.set(latest('count'), {
    revoke: `/admin/inner/storehouse/destroyStoreOrder.ac?orderNo=${storeOrder.orderNo}`,
    effect: moved(tissue, difference),
  })
}

/**
 * `kind` has to be the kind that the posting really creates, because moveMoney looks up its number
 * by it. `owes` names the debt that the money changes.
 */
const MONEY = [
  { path: 'receipt', kind: 'receipt', businessItem: 2, owes: `owed by ${plain.id}` },
  { path: 'receipt', kind: 'refund', businessItem: 2, owes: `owed by ${plain.id}` },
  { path: 'receipt', kind: 'deposit', businessItem: 6, owes: `owed by ${plain.id}` },
  { path: 'pay', kind: 'payment', businessItem: 3, owes: 'owed to the supplier' },
  { path: 'pay', kind: 'supplierRefund', businessItem: 3, owes: 'owed to the supplier' },
] as const

/** Money of a client, and what is paid to a supplier or comes back. */
async function moveMoney({ random, notes, send, latest }: Books, way: (typeof MONEY)[number]) {
  const { path, kind, businessItem, owes } = way
  const isBack = kind === 'refund' || kind === 'supplierRefund'
  // Money that comes back goes through the same path with an amount below 0.
  const amount = random.integer(1, 90) * (isBack ? -1 : 1)
  const till = random.pick(TILLS).id
  await send(`${RECORD}/${path}.ac`, {
    oppositeSideId: path === 'pay' ? SUPPLIERS.plain.id : plain.id,
    accountId: till,
    businessItem,
    realAmount: amount,
    discountAmount: 0,
    createTime: Date.now(),
    remark: '',
  })
  // A receipt of 30 takes 30 off the client's debt and adds 30 to the till; a refund sends -30 and
  // does the reverse. A payment of 30 lowers both the supplier's debt and the till, and a
  // supplier's refund raises both.
  const effect = { [owes]: -amount, [`account ${till}`]: path === 'pay' ? -amount : amount }
  notes.set(latest(kind), { effect })
}

/** Settles part of an open sale. When that is revoked, the money stays as her balance. */
async function settle({ db, random, notes, send, latest }: Books) {
  // At least 1 must remain, so that either choice below, 1 or the whole remainder, fits the sale.
  const open = db.all<{ ordersSn: string; receiptRemain: number }>(
    `SELECT ordersSn, receiptRemain FROM documentAmounts
     WHERE kind = 'sale' AND state = 2 AND clientId = ? AND receiptRemain >= 1`,
    plain.id,
  )
  if (open.length === 0) return
  const { ordersSn, receiptRemain } = random.pick(open)
  const receiptAmount = random.pick([1, receiptRemain])
  const till = random.pick(TILLS).id
  await send(`${RECORD}/receipt.ac`, {
    oppositeSideId: plain.id,
    accountId: till,
    businessItem: 2,
    realAmount: receiptAmount,
    discountAmount: 0,
    createTime: Date.now(),
    remark: '',
    receiptOrders: [{ ordersSn, receiptAmount }],
  })
  // The same effect as a receipt without orders: tying the money to a sale changes what remains
  // open on it, not what the client owes in total.
  notes.set(latest('receipt'), {
    effect: { [`owed by ${plain.id}`]: -receiptAmount, [`account ${till}`]: receiptAmount },
  })
}

async function charge({ random, notes, send }: Books) {
  const [amount, till] = [random.integer(1, 50), random.pick(TILLS).id]
  const { businessSn } = await send<{ businessSn: string }>(`${RECORD}/charge.ac`, {
    accountId: till,
    businessItem: FREIGHT_ITEM.id,
    createTime: Date.now(),
    outAmount: amount,
  })
  notes.set(businessSn, { effect: { [`account ${till}`]: -amount } })
}

async function moveBetweenAccounts({ random, notes, send }: Books) {
  const [amount, [from, to]] = [random.integer(1, 50), TILLS]
  const { businessSn } = await send<{ businessSn: string }>(`${RECORD}/accountTransfer.ac`, {
    fromAccountId: from?.id,
    toAccountId: to?.id,
    createTime: Date.now(),
    amount,
  })
  // The two changes cancel out over all accounts, but each account has its own figure, so a wrong
  // side would still show.
  notes.set(businessSn, {
    effect: { [`account ${from?.id}`]: -amount, [`account ${to?.id}`]: amount },
  })
}

async function takeQuickly({ random, notes, send }: Books) {
  const [amount, till] = [random.integer(1, 50), random.pick(TILLS).id]
  const { fastReceiptVO } = await send<{ fastReceiptVO: { receiptSn: string; tradeSn: string } }>(
    '/admin/inner/pay/saveFastReceipt.ac',
    { amount, accountId: till, payType: 'barpay', authCode: PAY_CODES.paid },
  )
  // The note goes by the receipt's number, but the money is refunded by the trade's number.
  notes.set(fastReceiptVO.receiptSn, {
    revoke: `/admin/inner/pay/refundTrade.ac?tradeSn=${fastReceiptVO.tradeSn}`,
    effect: { [`account ${till}`]: amount },
  })
}

const OPENING_DEBTS = [
  [`owed by ${plain.id}`, 'updateClientDebt', { clientId: plain.id }],
  ['owed to the supplier', 'updateSupplierDebt', { supplierId: SUPPLIERS.plain.id }],
] as const

/** What was owed before the books began can be corrected at any time. */
async function correctOpeningDebt(
  { random, notes, send }: Books,
  [name, path, party]: (typeof OPENING_DEBTS)[number],
) {
  const initDebtAmount = random.integer(1, 300)
  await send(`${RECORD}/${path}.ac`, { ...party, initDebtAmount })
  // A correction replaces the one before, and so does this note, as its key stays the same: 100
  // and then 40 leaves 40. The full amount is noted, which agrees only while the debt before the
  // books is 0 at the start.
  notes.set(`opening, ${name}`, { effect: { [name]: initDebtAmount } })
}

async function addAccount({ random, notes, send }: Books) {
  const initAmount = random.integer(1, 300)
  const account = { name: `备用金${notes.size}`, accountType: 1, showOrder: 9, status: 1 }
  const { id } = await send<{ id: number }>(
    '/admin/inner/finance/account/accountSaveOrUpdate.ac',
    account,
  )
  // A new account has no figure at the start, so its opening balance is the whole of its effect.
  await send(`${RECORD}/updateAccountBalanceInit.ac`, { accountId: id, initAmount })
  notes.set(`account ${id}`, { effect: { [`account ${id}`]: initAmount } })
}

/** The goods editor books it so. */
async function addOpeningStock({ db, random, notes, latest }: Books) {
  const number = random.integer(1, 20)
  // Booked directly and not over the API, so there is no reply to read and the number comes from
  // latest().
  bookOpeningStock(db, [{ goodsId: kit.id, storehouseId: backRoom.id, number }], ACCOUNTS.owner)
  notes.set(latest('openingStock'), { effect: moved(kit, number, backRoom.id) })
}

/** A refusal, as when goods have been sold on, changes nothing. */
async function takeBack({ notes, asOwner, revoked }: Books, number: string) {
  const { revoke, of: order = '', passed } = notes.get(number) ?? {}
  // A note without `revoke` stays filed. So does one that the shop refuses to take back, and the
  // next comparison then proves that the refusal changed nothing.
  if (!revoke || (await asOwner(revoke)).statusCode !== 1) return
  // Put back at the front, where passDoor took it from, so that a transfer's doors keep their
  // order.
  if (passed) notes.get(order)?.waits?.unshift(passed)
  // Leaves the letters of the number, as 'XS' of 'XS123'.
  revoked.add(number.replace(/\d+/, ''))
  notes.delete(number)
  // An order takes its store documents with it, so their effects have to go too.
  for (const [follower, { of }] of notes) if (of === number) notes.delete(follower)
}

const takeSomeBack = (books: Books) => takeBack(books, books.random.pick([...books.notes.keys()]))

/** An order some of whose goods have passed a door. */
async function takeOrderBack(books: Books) {
  // An order that has passed two doors is listed twice, and is so drawn more often.
  const orders = [...books.notes.values()].flatMap(({ of }) => of ?? [])
  if (orders.length > 0) await takeBack(books, books.random.pick(orders))
}

/**
 * A step has to leave the notes in agreement with the shop, even when it finds nothing to do.
 */
type Step = (books: Books) => Promise<void>

/** Each is taken once, and then at random. */
const STEPS: Step[] = [
  ...[(books: Books) => sell(books), (books: Books) => sell(books, true)],
  ...[sellNumbered, sellPromoted, sellShopOrder, exchange],
  (books) => buy(books),
  ...[(books: Books) => buy(books, false, true), (books: Books) => buy(books, true)],
  ...[transferGoods, passDoor, passDoor, assemble, count, settle, charge, moveBetweenAccounts],
  ...MONEY.map((way) => (books: Books) => moveMoney(books, way)),
  ...OPENING_DEBTS.map((debt) => (books: Books) => correctOpeningDebt(books, debt)),
  ...[takeQuickly, addAccount, addOpeningStock],
  ...[takeSomeBack, takeSomeBack, takeSomeBack, takeSomeBack, takeOrderBack],
]

it('keeps stock, debts, accounts and reports in step, whatever is booked and revoked', async () => {
  // Which documents get revoked depends on this seed, so another one can fail the last assertion
  // without any figure being wrong.
  const books = openBooks(26)
  const { db, random, notes, revoked, shown } = books
  // Documents up to this id came with the shop, and don't count as booked by a step.
  const first = db.value<number>('SELECT max(id) FROM documents')
  const start = await shown()
  // Adds up from the start each time and keeps no running total, so a deleted note takes its
  // effect with it.
  const expectAgreement = async (step: string) => {
    const expected = sumOf([start, ...[...notes.values()].map(({ effect }) => effect)])
    expect(await shown(), `after ${step}`).toEqual(expected)
  }
  // Drawn before the first step runs, from the generator that the steps use too. With the 32
  // entries of STEPS that makes 182 rounds.
  const further = Array.from({ length: 150 }, () => random.pick(STEPS))
  // The first pass keeps the order of STEPS: deferred orders come before passDoor, and bookings
  // before anything is taken back. Some of the arrow functions have no name, so the round number
  // is what identifies them in a failure.
  for (const [round, step] of [...STEPS, ...further].entries()) {
    await step(books)
    await expectAgreement(`round ${round}, ${step.name}`)
  }
  // Ends because each call removes one waiting entry. A transfer may need two.
  while ([...notes.values()].some(({ waits }) => waits?.length)) await passDoor(books)
  await expectAgreement('letting all goods pass')
  // Newest first, so that later documents are out of the way of those they build on. The keys are
  // copied beforehand, and a number that has gone with its order is passed over.
  for (const number of [...notes.keys()].reverse()) await takeBack(books, number)
  await expectAgreement('taking back whatever can be')

  const booked = db.all<{ kind: string }>('SELECT DISTINCT kind FROM documents WHERE id > ?', first)
  // A kind added to KINDS fails here until some step books it.
  expect(new Set(booked.map(({ kind }) => kind))).toEqual(new Set(Object.keys(KINDS)))
  // One prefix for each sort of document whose note has a `revoke`. Each must have been taken back
  // at least once.
  expect(revoked).toEqual(new Set(['XS', 'XT', 'CG', 'CT', 'DB', 'PD', 'CK', 'RK', 'KS']))
}, 120_000)
