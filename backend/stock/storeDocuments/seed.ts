/*
 * Fills the warehouse shop with orders in different stages of being stored, and lets tests and
 * journeys find them again. Each order is booked under the fixed remark of its name, and
 * waitingOrder later looks for that same remark, so the remarks must stay distinct. Sales and
 * purchases go through bookOrder, which also raises their pending documents; transfers go through
 * bookTransfer, which does so itself. The hours given to hoursAgo place every step in the past,
 * and a follow-up needs a smaller number than its booking.
 */
import { add, multiply } from '../../books/amounts'
import { GOODS } from '../../books/catalogue/seed/fixedGoods'
import { bookDocument, readDocument, revokeDocument } from '../../books/documents'
import { CLIENTS, DAY, STOREHOUSES } from '../../books/seed/fixed'
import { raisePending, storeIn, storeOut } from '../../books/stock'
import { DIRECTION, type NewLine } from '../../books/types'
import type { SeedOptions } from '../../frame/area'
import type { Database } from '../../frame/database'
import { writeSetting } from '../../frame/settings'
import { ACCOUNTS } from '../../session/accounts'
import { SUPPLIERS } from '../../suppliers/seed'
import { bookTransfer } from '../transfers/book'

const { chips, tissue, water, candle, speaker, giftBox, apples } = GOODS
/**
 * The order of the spreads matters: what the box defines replaces the bottle's value, and the rest
 * stays the bottle's.
 */
const waterBox = { ...water, ...water.box }

/** The warehouse shop's orders that journeys may rely on, by their remarks. */
const WAITING_ORDERS = {
  /** 10 chips, 2 boxes and 10 bottles of water, 2 speakers. */
  sale: '送到后门',
  /** 3 gift boxes, with 3 candles to match and 6 tissues as accessories. */
  withAccessories: '礼盒配齐再发',
  /** 20 chips, of which 5 have left, and 12.5 of apples. */
  partlyOut: '分两趟送',
  revoked: '客户改天再要',
  /** 6 chips, 2 boxes of water, 3 speakers. */
  purchase: '供应商分批送货',
  /** 30 tissues, of which 10 have come. */
  partlyIn: '先到十提',
  /** 4 chips go back. */
  purchaseReturn: '临期退回',
  /** 8 chips from the main warehouse to the back room. */
  transfer: '门市补薯片',
  /** 5 tissues have left for the back room. */
  moving: '门市补抽纸',
}

type Name = keyof typeof WAITING_ORDERS

/** The numbers of such an order, and of its pending document. */
export function waitingOrder(db: Database, name: Name) {
  // Joins each source to the documents that point at it and takes the pending one with the highest
  // id, should there be several.
  const sql = `
    SELECT source.ordersSn AS orderSn, pending.ordersSn AS pendingSn
    FROM documents AS source JOIN documents AS pending ON pending.sourceId = source.id
    WHERE source.remark = ? AND pending.kind LIKE 'pending%' ORDER BY pending.id DESC`
  // Without a match the numbers are empty strings, so callers can destructure the result
  // unchecked.
  const none = { orderSn: '', pendingSn: '' }
  return db.get<typeof none>(sql, WAITING_ORDERS[name]) ?? none
}

/**
 * A missing rate means 1. The cost counts per main unit, while the price is that of the unit given
 * by unitId.
 */
type Goods = { id: number; unitId: number; price: number; cost: number; rate?: number }
type Party = { clientId: number } | { supplierId: number }

/**
 * An actor whose action lies that far back: 12 hours give half a DAY before now.
 */
const hoursAgo = (hours: number) => ({
  id: ACCOUNTS.owner.id,
  time: Date.now() - (hours * DAY) / 24,
})

function bookOrder(
  db: Database,
  name: Name,
  hours: number,
  party: Party,
  goods: [Goods, number][],
) {
  // The party decides between selling and buying. The name matters for the kind just once, to tell
  // a purchase return from a purchase.
  const isSale = 'clientId' in party
  const kind = isSale ? 'sale' : name === 'purchaseReturn' ? name : 'purchase'
  const direction = kind === 'purchase' ? DIRECTION.in : DIRECTION.out
  const lines = goods.map(([{ id, unitId, rate = 1, ...prices }, unitQuantity]): NewLine => {
    // A sale takes the price of its unit as it is. The other kinds work up from the cost, so a box
    // of 12 bottles costing 2 each is booked at 24.
    const price = isSale ? prices.price : multiply(prices.cost, rate)
    const figures = { price, truePrice: price, trueAmount: multiply(price, unitQuantity, 2) }
    return { goodsId: id, unitId, rate, unitQuantity, direction, ...figures }
  })
  const total = add(...lines.map((line) => line.trueAmount ?? 0))
  const actor = hoursAgo(hours)
  // The sign of needAmount is the opposite of the goods' direction: with a total of 100, a sale or
  // a purchase return books 100 and a purchase books -100.
  const id = bookDocument(
    db,
    {
      kind,
      lines,
      isDeferred: 1,
      remark: WAITING_ORDERS[name],
      ...party,
      totalAmount: total,
      trueTotalAmount: total,
      needAmount: -direction * total,
      storehouseId: STOREHOUSES.main.id,
      salerId: actor.id,
    },
    actor,
  )
  raisePending(db, id, actor)
  // Read again after booking, because the callers need the ids that the lines now have.
  return readDocument(db, id)
}

function seedOrders(db: Database): void {
  // Says how much of the first line to store, keyed by line id; the other lines are not named in
  // the map.
  const ofFirstLine = ({ lines }: { lines: { id: number }[] }, quantity: number) =>
    new Map([[lines[0]?.id ?? 0, quantity]])
  const [debtor, regular] = [{ clientId: CLIENTS.debtor.id }, { clientId: CLIENTS.regular.id }]
  const supplier = { supplierId: SUPPLIERS.regular.id }

  revokeDocument(db, bookOrder(db, 'revoked', 50, regular, [[chips, 3]]), hoursAgo(49))
  const partlyOut = bookOrder(db, 'partlyOut', 30, regular, [
    [chips, 20],
    [apples, 12.5],
  ])
  // 5 of the 20 chips leave, so 15 chips and all the apples go on waiting.
  storeOut(db, partlyOut, hoursAgo(28), ofFirstLine(partlyOut, 5))
  const partlyIn = bookOrder(db, 'partlyIn', 27, supplier, [[tissue, 30]])
  storeIn(db, partlyIn, hoursAgo(25), ofFirstLine(partlyIn, 10))
  bookOrder(db, 'purchaseReturn', 20, supplier, [[chips, 4]])
  bookOrder(db, 'purchase', 5, supplier, [
    [chips, 6],
    [waterBox, 2],
    [speaker, 3],
  ])
  // The three names follow the order of the goods below, so reordering the goods would tie the
  // wrong lines to the gift box.
  const [owner, matching, accessory] = bookOrder(
    db,
    'withAccessories',
    3,
    { clientId: CLIENTS.member.id },
    [
      [giftBox, 3],
      [candle, 3],
      [tissue, 6],
    ],
  ).lines.map(({ id }) => id)
  // The candle and tissue lines are ordinary lines of the sale; these two rows attach them to the
  // gift box line, each in its own list.
  db.insert('additionalLines', { lineId: matching, ownerId: owner, list: 'matchingGoodsList' })
  db.insert('additionalLines', { lineId: accessory, ownerId: owner, list: 'accessoryList' })
  bookOrder(db, 'sale', 1, debtor, [
    [chips, 10],
    [waterBox, 2],
    [water, 10],
    [speaker, 2],
  ])
}

function seedTransfers(db: Database): void {
  const way = { outStorehouseId: STOREHOUSES.main.id, inStorehouseId: STOREHOUSES.backRoom.id }
  const book = (name: Name, goodsId: number, unitQuantity: number) => {
    const transfer = { ...way, remark: WAITING_ORDERS[name], lines: [{ goodsId, unitQuantity }] }
    return readDocument(db, bookTransfer(db, transfer, hoursAgo(8)))
  }
  book('transfer', chips.id, 8)
  // No quantities are given, unlike for the partly stored orders above, so all 5 tissues leave.
  storeOut(db, book('moving', tissue.id, 5), hoursAgo(7))
}

function seedShelves(db: Database): void {
  const shelves = { 'A-01': [chips, giftBox], 'A-02': [water, tissue], 'B-01': [water, speaker] }
  for (const [name, goods] of Object.entries(shelves)) {
    const storehouseId = STOREHOUSES.main.id
    const known = 'SELECT id FROM storageLocations WHERE storehouseId = ? AND name = ?'
    // An existing location of that name is reused, and the insert below ignores pairs already
    // there, so shelves may be seeded over existing ones. Water stands on two shelves on purpose
    // of the data: one goods can have several locations.
    const locationId =
      db.value<number>(known, storehouseId, name) ??
      db.insert('storageLocations', { storehouseId, name })
    for (const { id } of goods) {
      db.run('INSERT OR IGNORE INTO goodsStorageLocations VALUES (?, ?, 0)', id, locationId)
    }
  }
}

export function seedStoreDocuments(db: Database, { shop }: SeedOptions): void {
  if (shop !== 'warehouse') return
  // Settings come before the documents: bookTransfer asks usesStoreOut while it books, so whatever
  // that goes by has to be in place.
  writeSetting(db, 'woutOrWinStore', 1)
  writeSetting(db, 'goodsBatchEnable', 0)
  writeSetting(db, 'showStoreOutPrice', 1)
  seedShelves(db)
  seedOrders(db)
  seedTransfers(db)
}
