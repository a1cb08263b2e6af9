/*
 * Drives the endpoints for saved purchases over seeded shops and compares the replies with what
 * the books say afterwards. The first block shares one shop and leaves its books as they were,
 * with lists that read and calls that are refused. The later tests write, so each case makes its
 * own shop, books a purchase or return straight into the database, and then sends the request
 * under test. The last test is about goods rather than purchases: it publishes them and puts them
 * on sale in the shop.
 */
import { describe, expect, it } from 'vitest'
import type { PurchaseRow } from '@/features/purchases/types'
import type { Envelope, RowsPage } from '@/foundation/core/http/replies'
import { GOODS } from '../books/catalogue/seed/fixedGoods'
import { readDocument } from '../books/documents'
import { accountBalance } from '../books/money'
import { SETTLEMENT_ACCOUNTS, STOREHOUSES } from '../books/seed/fixed'
import { readSerialNos, readStock } from '../books/stock'
import { readSupplier } from '../books/suppliers'
import { bookSale, seedLine } from '../sales/seed/bookSale'
import { ACCOUNTS } from '../session/accounts'
import { SUPPLIERS } from '../suppliers/seed'
import { testShop } from '../testShop'
import { bookPurchase } from './seed/bookPurchase'
import { FIXED_PURCHASES, fixedPurchaseSn } from './seed/purchases'

const BASE = '/admin/inner/orders/purchase'
const { owner } = ACCOUNTS
const { water, speaker, chips, apples } = GOODS
const supplierId = SUPPLIERS.creditor.id

/**
 * Each fixed purchase is known by its remark, which is the value in this map. The tests recognise
 * a listed row by it.
 */
type Name = keyof typeof FIXED_PURCHASES

describe('an untouched shop', () => {
  // The table below reads db for a purchase number while vitest is still collecting tests, so the
  // shop has to exist in the describe body and not first in a hook.
  const { db, asOwner, asSalesperson } = testShop()
  // A query may override the supplier, since it is spread last. Table rows without a third element
  // pass undefined as the path, which selects the default.
  const list = (query: object, path = 'purchaseListJSON') =>
    asOwner<RowsPage<PurchaseRow>>(`${BASE}/${path}.ac`, {
      supplierId: SUPPLIERS.regular.id,
      ...query,
    })

  // The names are in the order in which the list must return them, because toEqual compares the
  // arrays place by place.
  it.each<[object, Name[], string?]>([
    [{}, ['draft', 'waiting', 'revoked', 'tracked', 'onCredit']],
    [{ state: 9 }, ['revoked']],
    [{ remark: '月底' }, ['onCredit']],
    [{ purchaseSn: fixedPurchaseSn(db, 'tracked') }, ['tracked']],
    [{ depotId: STOREHOUSES.south.id }, []],
    [{}, ['returned'], 'rejectPurchaseListJSON'],
  ])('lists for %j: %j', async (query, names, path) => {
    const { rows } = await list(query, path)
    expect(rows.map((row) => row.remark)).toEqual(names.map((name) => FIXED_PURCHASES[name]))
  })

  it.each<[string, Name]>([
    ['purchaseListJSON', 'waiting'],
    ['purchaseOrderGet', 'waiting'],
    ['rejectPurchaseOrderGet', 'returned'],
    ['purchaseOrderDestroy', 'waiting'],
    ['rejectPurchaseOrderDestroy', 'returned'],
    ['inStoreByOneTime', 'waiting'],
    ['addPrintCounts', 'waiting'],
    ['images/purchaseOrdersImgs', 'waiting'],
  ])('refuses %s to a salesperson', async (path, name) => {
    const { id, ordersSn } = readDocument(db, fixedPurchaseSn(db, name))
    // One body serves all the paths: the document's number under two names and its id under a
    // third.
    const sent = { purchaseSn: ordersSn, orderSn: ordersSn, orderId: id }
    // Checking the words of the refusal tells a missing right apart from other failures, such as a
    // document that is not found.
    expect((await asSalesperson(`${BASE}/${path}.ac`, sent)).content).toContain('权限不足')
  })
})

// The figures are stock, supplier balance and bank. Two boxes of 24 at 50 cost 100, of which 40 is
// paid: stock 500 + 48 = 548, balance 200 + 100 - 40 = 260, bank -40. A return mirrors this: 452,
// 200 - 100 + 40 = 140, and +40.
it.each([
  ['purchase', 0, 'purchaseOrderDestroy', [548, 260, -40]],
  ['purchase', 1, 'purchaseOrderDestroy', [548, 260, -40]],
  ['purchaseReturn', 0, 'rejectPurchaseOrderDestroy', [452, 140, 40]],
] as const)(
  'a revoke takes all of a %s back (waiting: %d)',
  async (kind, isDeferred, path, booked) => {
    const { db, asOwner } = testShop()
    const stock = () => readStock(db, [water.id])(water.id).number
    const cash = () => accountBalance(db, SETTLEMENT_ACCOUNTS.bank.id)
    const [stockBefore, cashBefore] = [stock(), cash()]
    // Stock and cash are measured against the readings above, so only the balance depends on the
    // amounts seeded.
    const figures = () => [
      500 + stock() - stockBefore,
      readSupplier(db, supplierId).balance,
      Math.round(cash() - cashBefore),
    ]
    const lines = [seedLine({ ...water.box, id: water.id, price: 50 }, 2)]
    const id = bookPurchase(db, { kind, isDeferred, supplierId, lines, paid: 40 }, owner)
    const sent = { purchaseSn: readDocument(db, id).ordersSn }
    // A deferred purchase leaves stock alone until it is stored in, after which it must show the
    // same figures as an immediate one.
    if (isDeferred) {
      expect(stock()).toBe(stockBefore)
      await asOwner(`${BASE}/inStoreByOneTime.ac`, sent)
    }
    expect(figures()).toEqual(booked)

    const reply = await asOwner(`${BASE}/${path}.ac`, sent)
    expect(reply.object).toEqual({ updateTime: readDocument(db, id).updateTime })
    expect(figures()).toEqual([500, 200, 0])
    // A document can be revoked once; the second try fails and so cannot take the goods and money
    // back twice.
    expect((await asOwner(`${BASE}/${path}.ac`, sent)).statusCode).toBe(0)
  },
)

it('keeps a purchase one of whose serial numbers has been sold', async () => {
  const { db, asOwner } = testShop()
  const piece = (serialNo: string) => ({ ...seedLine(speaker, 1), serialNos: [serialNo] })
  // The callback runs after the purchase is booked and before it is revoked, which is when its
  // piece can be sold.
  const buyAndRevoke = (serialNo: string, between?: () => void) => {
    const id = bookPurchase(db, { supplierId, lines: [piece(serialNo)] }, owner)
    between?.()
    return asOwner(`${BASE}/purchaseOrderDestroy.ac`, { purchaseSn: readDocument(db, id).ordersSn })
  }
  expect((await buyAndRevoke('N1')).statusCode).toBe(1)
  expect(readSerialNos(db, speaker.id, STOREHOUSES.main.id)).not.toContain('N1')

  // The sale takes the very piece that the purchase brought in, so the refusal must name N2.
  const refused = await buyAndRevoke('N2', () => bookSale(db, { lines: [piece('N2')] }, owner))
  expect(refused.content).toContain('N2')
  expect(readSupplier(db, supplierId).balance).toBe(200)
})

it('publishes only goods with a picture, and puts on sale what the check names', async () => {
  const { db, asOwner, asSalesperson } = testShop()
  const goodsSns = [chips.goodsSn, apples.goodsSn]
  const publish = '/admin/inner/shoppost/batchEnableShopPost.ac'
  // Publishing is recorded on the spu, whereas the shop endpoints further down work with sku ids.
  const posted = () =>
    db.all('SELECT id FROM spus WHERE postStatus = 1 AND id IN (?, ?)', chips.spuId, apples.spuId)
  const lines = goodsSns.map((goodsSn) => ({ goodsSn }))
  await asSalesperson(publish, lines)
  expect(posted()).toEqual([])
  await asOwner(publish, lines)
  expect(posted()).toEqual([{ id: chips.spuId }])

  const shop = '/admin/shop/wechat/commodity'
  const missing = async () =>
    (await asOwner<Envelope<number[]>>(`${shop}/checkIsCommodityGoods.ac`, goodsSns)).object
  await asOwner(`${shop}/commodityPutOnSale.ac`, { goodsId: [chips.id] })
  // The check answers with the ids of the asked goods that are not yet on sale: chips has just
  // been put there, so apples is left.
  expect(await missing()).toEqual([apples.id])
})
