/*
 * Tests the clients' ledger from the outside: requests go in as the owner or a salesperson, and
 * the checks look at the reply or at the books behind it. Most tests open a shop of their own with
 * `testShop`, so the seeded figures they start from, such as a debt of 800 for `debtor`, are not
 * disturbed by one another. `money` supplies a valid receipt, of which each test changes only what
 * matters to it.
 */
import { describe, expect, it } from 'vitest'
import type { Envelope, RowsPage } from '@/foundation/core/http/replies'
import type { MoneyRequest, WireRecord } from '@/domain/ledger/types'
import { readClient } from '../../books/clients'
import { findDocument, readDocument, revokeDocument } from '../../books/documents'
import { accountBalance } from '../../books/money'
import { CLIENTS, DAY, SETTLEMENT_ACCOUNTS } from '../../books/seed/fixed'
import { GOODS } from '../../books/catalogue/seed/fixedGoods'
import { bookSale, seedLine } from '../../sales/seed/bookSale'
import { fixedOrderSn } from '../../sales/seed/fixedSales'
import { ACCOUNTS } from '../../session/accounts'
import { testShop } from '../../testShop'

const RECORD = '/admin/inner/finance/banlance/record'
const { debtor, plain } = CLIENTS
const { cash, southCash } = SETTLEMENT_ACCOUNTS

/**
 * By default 100 in cash from `debtor` that settles no order. `fields` comes last and so wins over
 * these values.
 */
const money = (fields: Partial<MoneyRequest> = {}): MoneyRequest => ({
  oppositeSideId: debtor.id,
  accountId: cash.id,
  businessItem: 2,
  realAmount: 100,
  discountAmount: 0,
  createTime: Date.now(),
  remark: '',
  receiptOrders: [],
  imgIds: [],
  ...fields,
})

// The cases share one shop. That works because each must leave the balance at 800, so none can
// affect the next.
describe('refusals', () => {
  const { db, asOwner, asSalesperson } = testShop()
  const ordersSn = fixedOrderSn(db, 'firstOnCredit')
  const settling = (...amounts: number[]) =>
    amounts.map((receiptAmount) => ({ ordersSn, receiptAmount }))

  // Each row spoils one thing in a valid receipt. The order has 240 open, so 240.01 is just too
  // much, and two shares of 200 fail because they name the same order. With `realAmount` 0 the
  // discount is 0 as well, hence the message about both. 1.001 has a decimal too many.
  it.each<[string, Partial<MoneyRequest>]>([
    ['不属于该客户', { oppositeSideId: plain.id, receiptOrders: settling(10) }],
    ['不能大于未核销金额', { receiptOrders: settling(240.01) }],
    ['不能大于未核销金额', { receiptOrders: settling(-1) }],
    ['不能重复核销', { receiptOrders: settling(200, 200) }],
    ['不能同时为空或零', { realAmount: 0 }],
    ['不能小于0', { discountAmount: -1 }],
    ['金额不正确', { realAmount: 1.001 }],
    ['超出限制', { realAmount: 1e8 }],
    ['不可用', { businessItem: 1 }],
    ['不可用', { accountId: 99 }],
  ])('books nothing and says %s', async (reason, fields) => {
    expect((await asOwner(`${RECORD}/receipt.ac`, money(fields))).content).toContain(reason)
    expect(readClient(db, debtor.id).balance).toBe(800)
  })

  it.each([
    ...[
      'receipt',
      'updateReceipt',
      'updateClientDebt',
      'clientRecordPageList',
      'clientRecordPrint',
    ].map((name) => `${RECORD}/${name}.ac`),
    '/admin/inner/sale/getUnReceiptOrders.ac',
    '/admin/inner/finance/account/accountSaveOrUpdate.ac',
  ])('keeps %s from a user without the right', async (path) => {
    // The same body serves for every path, since the refusal is expected to concern the right and
    // not the fields.
    expect((await asSalesperson(path, money())).content).toContain('权限不足')
  })
})

it('lets a correction settle anew what the receipt had settled, once for each version', async () => {
  const { db, asOwner } = testShop()
  const ordersSn = fixedOrderSn(db, 'firstOnCredit')
  const settling = (receiptAmount: number) =>
    money({ realAmount: receiptAmount, receiptOrders: [{ ordersSn, receiptAmount }] })
  const booked = await asOwner<Envelope<unknown>>(`${RECORD}/receipt.ac`, settling(240))
  // The debt of 800 less the 240 received.
  expect(booked.object).toEqual({ banlance: 560 })
  // The receipt was booked last, so it has the highest id.
  const businessSn = db.value<string>('SELECT ordersSn FROM documents ORDER BY id DESC')

  // Both corrections claim version 0. The first is taken and moves the version on, so the second
  // comes back with 1404.
  const correct = (amount: number) =>
    asOwner(`${RECORD}/updateReceipt.ac`, {
      ...settling(amount),
      businessSn,
      optimisticLockVersion: 0,
    })
  expect((await correct(200)).statusCode).toBe(1)
  expect((await correct(100)).statusCode).toBe(1404)
  // The order's 240 less the corrected 200. It would be 0 if the original 240 still counted, and
  // 140 if the second correction had gone through.
  expect(findDocument(db, ordersSn)?.receiptRemain).toBe(40)

  // Once the order is revoked, the receipt must no longer list it among the orders it settled.
  revokeDocument(db, readDocument(db, ordersSn), ACCOUNTS.owner)
  const path = '/admin/inner/receiptwholesale/getReceiptOrdersDetail.ac'
  const reference = { businessSn, oppositeSideId: debtor.id }
  const { object } = await asOwner<Envelope<{ receiptWholesales: unknown }>>(path, reference)
  expect(object.receiptWholesales).toEqual([])
})

it('keeps how a receipt was paid when it is corrected', async () => {
  const { db, asOwner } = testShop()
  const businessSn = db.value<string>(
    "SELECT ordersSn FROM documents JOIN documentPayments ON documentId = id WHERE payType = 'wxpayPub'",
  )
  // The correction says nothing of `payType`, so `wxpayPub` in the later reply can only come from
  // what was stored before.
  const correction = { ...money({ oppositeSideId: plain.id, realAmount: 168 }), businessSn }
  expect((await asOwner(`${RECORD}/updateReceipt.ac`, correction)).statusCode).toBe(1)
  const { object } = await asOwner<Envelope<WireRecord>>(`${RECORD}/getClientRecord.ac`, {
    businessSn,
    oppositeSideId: plain.id,
  })
  expect(object).toMatchObject({ payType: 'wxpayPub', realAmount: 168 })
})

it('narrows the totals of the ledger by its filters, and holds an order that is dated ahead', async () => {
  const { db, asOwner } = testShop()
  // With the discount this takes 105 off the debt, 100 of it as money.
  await asOwner(`${RECORD}/receipt.ac`, money({ discountAmount: 5 }))
  const lines = [seedLine({ ...GOODS.tissue, price: 7 }, 1)]
  bookSale(
    db,
    { clientId: debtor.id, lines, paid: 0, businessTime: Date.now() + 9 * DAY },
    ACCOUNTS.owner,
  )
  // The order above is dated nine days ahead, well past this end, yet the totals below include its
  // 7.
  const period = {
    oppositeSideId: debtor.id,
    createTimeBegin: new Date(Date.now() - 7 * DAY),
    createTimeEnd: new Date(Date.now() + DAY),
  }
  // Gives the number of rows, the amount needed and the amount received, in that order.
  async function totals(filters: object) {
    type Reply = { data: RowsPage<WireRecord>; totalNeedAmount: number; totalRealAmount: number }
    const reply = await asOwner<Reply>(`${RECORD}/clientRecordPageList.ac`, {
      ...period,
      ...filters,
    })
    return [reply.data.rows.length, reply.totalNeedAmount, reply.totalRealAmount]
  }

  expect((await asOwner(`${RECORD}/getInitialDebt.ac`, period)).object).toBe(440)
  // The opening 440 plus 362 less 100 makes 702. That equals the former debt of 800, less the
  // receipt's 105, plus the 7 of the order dated ahead. The 362 is 367 of orders less the discount
  // of 5.
  expect(await totals({})).toEqual([3, 362, 100])
  // A receipt's discount counts as a negative need, hence -5 beside the 100 received. Filtering by
  // the cash account leaves the same single row.
  expect(await totals({ orderItemType: 3 })).toEqual([1, -5, 100])
  expect(await totals({ accountId: cash.id })).toEqual([1, -5, 100])
  expect(await totals({ showDebtType: 1 })).toEqual([2, 367, 0])
  // Lower case on purpose: the search for a number must find the orders whatever the case.
  expect(await totals({ businessSn: 'xs' })).toEqual([2, 367, 0])
  expect(await totals({ handlerId: ACCOUNTS.salesperson.id })).toEqual([0, 0, 0])
})

it('reads the days of the receipt status in Beijing time, wherever it runs', async () => {
  const { db, asOwner } = testShop()
  // In Beijing, eight hours ahead of UTC, this is 00:30 on 1 March. Were `beginTime` read as UTC,
  // the sale would fall before March and the list would be empty.
  const businessTime = Date.parse('2024-02-29T16:30Z')
  bookSale(
    db,
    { clientId: plain.id, lines: [seedLine(GOODS.tissue, 1)], businessTime },
    ACCOUNTS.owner,
  )
  const path = '/admin/inner/report/sale/getSaleGroupByReceiptStatusListJson.ac'
  const march = {
    clientId: plain.id,
    beginTime: '2024-03-01 00:00:00',
    endTime: '2024-04-01 00:00:00',
  }
  expect((await asOwner<Envelope<RowsPage<unknown>>>(path, march)).object.rows).toHaveLength(1)
})

it('deletes an account only while no money has gone through it', async () => {
  const { db, asOwner } = testShop()
  // Sets the opening balance, which alone is enough to make the account count as used.
  const open = (initAmount: number) =>
    asOwner(`${RECORD}/updateAccountBalanceInit.ac`, { accountId: southCash.id, initAmount })
  const remove = async () =>
    (await asOwner('/admin/inner/finance/account/accountDelete.ac', southCash)).statusCode
  await open(-12.34)
  // The array is evaluated from left to right, so the balance is read before the deletion is
  // tried. Status 0 is the refusal, and after the opening balance returns to 0 the deletion
  // succeeds with 1.
  expect([accountBalance(db, southCash.id), await remove()]).toEqual([-12.34, 0])
  await open(0)
  expect(await remove()).toBe(1)
})

it.each(['余额支付', 'Tavrel支付'])(
  'lets %s be closed, but neither renamed nor deleted',
  async (name) => {
    const { db, asOwner } = testShop('retail')
    const account = db.get<{ id: number }>('SELECT * FROM accounts WHERE name = ?', name)
    // Sends the whole stored account with one field changed, so a refusal can only be due to that
    // change.
    const save = (change: object) =>
      asOwner('/admin/inner/finance/account/accountSaveOrUpdate.ac', { ...account, ...change })
    // The calls are awaited one after another. Closing comes last and still succeeds, which shows
    // that the two refusals before it left the account in place.
    const replies = [
      await save({ name: '建行卡' }),
      await asOwner(`/admin/inner/finance/account/accountDelete.ac?id=${account?.id}`),
      await save({ status: 0 }),
    ]
    expect(replies.map(({ statusCode }) => statusCode)).toEqual([0, 0, 1])
  },
)
