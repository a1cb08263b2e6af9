/*
 * Tests the requests around a saved order by sending them to a test shop and comparing the replies
 * and the stored documents. Covered are finding orders, revoking, print rights, the order of
 * lines, notes, pushes and the operation log. shopWith gives a new shop with the number of one
 * seeded order and a read that fetches the document again, so a test can compare it before and
 * after a request. In the replies a statusCode of 1 means done and 0 refused.
 */
import { describe, expect, it } from 'vitest'
import { FEED_PATH } from '@/foundation/browserPlugins/messaging/types'
import type { Right } from '@/foundation/core/constants/rights'
import type { Envelope, RowsPage } from '@/foundation/core/http/replies'
import { transferGMTStringtoBJTime } from '@/foundation/core/time/dates'
import type { OrderRow } from '@/features/sales/saleList/types'
import type { OperationRecord, Postil } from '@/domain/documents/types'
import { findClient } from '../books/clients'
import { bookDocument, documentsMadeFrom, readDocument } from '../books/documents'
import { clientMoneyDocument } from '../books/money'
import { GOODS } from '../books/catalogue/seed/fixedGoods'
import { CLIENTS, SETTLEMENT_ACCOUNTS, SPEAKER_SERIAL_NOS } from '../books/seed/fixed'
import { readSerialNos } from '../books/stock'
import { DIRECTION } from '../books/types'
import { ACCOUNTS } from '../session/accounts'
import { grantOnly } from '../session/rights'
import { testShop } from '../testShop'
import { FIXED_ORDERS, fixedOrderSn } from './seed/fixedSales'

const LIST = '/admin/inner/sale/wholesaleOrdersListJSON.ac'
const REVOKE = '/admin/inner/sale/wholesaleOrderDestroy.ac'

type OrderPage = RowsPage<OrderRow> & { records: number }
type OrderName = keyof typeof FIXED_ORDERS

function shopWith(name: OrderName) {
  const shop = testShop()
  const ordersSn = fixedOrderSn(shop.db, name)
  return { ...shop, ordersSn, read: () => readDocument(shop.db, ordersSn) }
}

describe('the list', () => {
  // One shop serves the whole group, which works because its tests send nothing but list queries.
  const { db, asOwner, read } = shopWith('yesterday')
  // Used as either end of a range: the order of this very time is found with createTimeBegin and
  // not with createTimeEnd, so the begin is inclusive and the end exclusive.
  const soldAt = transferGMTStringtoBJTime(read().businessTime) ?? ''

  // The number is sent in lower case and without its first character, so the search must ignore
  // case and match inside the number. A remarkKey of % must find nothing, which shows that it is
  // not taken as a wildcard.
  it.each<[object, OrderName[]]>([
    [{}, ['draft', 'waiting', 'yesterday', 'partlyOut', 'revoked']],
    [{ state: 12 }, ['draft', 'waiting', 'yesterday', 'partlyOut']],
    [{ state: 9 }, ['revoked']],
    [{ debtStatus: 1 }, ['partlyOut']],
    [{ debtStatus: 0 }, ['waiting', 'yesterday']],
    [{ createTimeBegin: soldAt }, ['draft', 'waiting', 'yesterday']],
    [{ createTimeEnd: soldAt }, ['partlyOut', 'revoked']],
    [{ ordersSn: read().ordersSn.toLowerCase().slice(1) }, ['yesterday']],
    [
      { remarkKey: '自提', storeId: 1, printStatus: 0, hasRefund: 0, usedPromotion: 0 },
      ['yesterday'],
    ],
    [{ remarkKey: '%' }, []],
    [{ storeId: 0 }, []],
    [{ salerId: ACCOUNTS.salesperson.id }, []],
    [{ clientIsNull: true }, []],
  ])('finds by %j', async (query, names) => {
    const { rows } = await asOwner<OrderPage>(LIST, { clientId: CLIENTS.regular.id, ...query })
    // Remarks identify the orders, and toEqual also checks their sequence, so the names above
    // stand in the order of the list.
    expect(rows.map((row) => row.remark)).toEqual(names.map((name) => FIXED_ORDERS[name]))
  })

  it('gives every order on exactly one page', async () => {
    const { total, records } = await asOwner<OrderPage>(LIST)
    const pages = await Promise.all(
      Array.from({ length: total }, (_, index) => asOwner<OrderPage>(LIST, { page: index + 1 })),
    )
    const numbers = pages.flatMap(({ rows }) => rows.map((row) => row.ordersSn))
    const stored = db.value("SELECT count(*) FROM documents WHERE kind = 'sale'")
    // Equal length and an equal number of distinct values mean that no order is missing and none
    // appears on two pages.
    expect([records, numbers.length, new Set(numbers).size]).toEqual([stored, stored, stored])
  })
})

describe('a revoke', () => {
  it('is refused the second time, and to a salesperson', async () => {
    const { asOwner, asSalesperson, ordersSn, read } = shopWith('yesterday')
    expect((await asSalesperson(REVOKE, { ordersSn })).content).toContain('权限不足')
    expect((await asOwner(REVOKE, { ordersSn })).statusCode).toBe(1)
    // Kept after the first revoke, to prove that the refused second one changes nothing.
    const revoked = read()
    expect((await asOwner(REVOKE, { ordersSn })).content).toContain('不能重复撤销')
    expect(read()).toEqual(revoked)
  })

  it('needs consent for store-outs, but none beside a receipt, whose money stays with the client', async () => {
    const { db, asOwner, ordersSn, read } = shopWith('partlyOut')
    // No isRelatedDestroy is sent. The store-out makes this fail, and the same request passes
    // below once a receipt is settled on the order.
    expect((await asOwner(REVOKE, { ordersSn })).content).toContain('需连同出库单一起撤销：CK')

    const receipt = clientMoneyDocument({
      kind: 'receipt',
      clientId: CLIENTS.regular.id,
      accountId: SETTLEMENT_ACCOUNTS.cash.id,
      amount: 10,
      settlements: [{ orderId: read().id, amount: 10 }],
    })
    bookDocument(db, receipt, ACCOUNTS.owner)
    const balance = () => findClient(db, CLIENTS.regular.id)?.balance
    expect(balance()).toBe(310)
    expect((await asOwner(REVOKE, { ordersSn })).statusCode).toBe(1)
    // The revoke takes the order's 320 off the balance: 310 - 320 = -10, which is the 10 already
    // paid, now in the client's favour.
    expect([balance(), documentsMadeFrom(db, read().id, 'storeOut')]).toEqual([-10, []])
  })
})

it('revokes a sale or a return only while none of its serial numbers has moved on', async () => {
  const { db, asOwner } = testShop()
  const [serialNo = ''] = SPEAKER_SERIAL_NOS
  const book = (kind: 'sale' | 'saleReturn') => {
    const direction = kind === 'sale' ? DIRECTION.out : DIRECTION.in
    const line = { goodsId: GOODS.speaker.id, unitQuantity: 1, direction, serialNos: [serialNo] }
    const document = { kind, clientId: CLIENTS.plain.id, storehouseId: 1, lines: [line] }
    return readDocument(db, bookDocument(db, document, ACCOUNTS.owner))
  }
  // The return names no sale.
  const [sold, back, soldAgain] = [book('sale'), book('saleReturn'), book('sale')]
  const outcomes = []
  // The number was sold, returned and sold again. The first sale and the return are refused while
  // the later sale stands. After that sale is revoked, the first sale still has the return after
  // it, so the return goes next and the first sale last.
  for (const { kind, ordersSn } of [sold, back, soldAgain, sold, back, sold]) {
    const path = kind === 'sale' ? REVOKE : '/admin/inner/sale/rejectWholesaleOrderDestroy.ac'
    outcomes.push((await asOwner(path, { ordersSn })).statusCode)
  }
  expect(outcomes).toEqual([0, 0, 1, 0, 1, 1])
  expect(readSerialNos(db, GOODS.speaker.id, 1)).toEqual(SPEAKER_SERIAL_NOS)
})

// The right to print covers both requests, the right to view sales the picture alone, and the
// right to view returns neither.
it.each<[Right, number, number]>([
  ['wholesaleOrderView', 1, 0],
  ['wholesaleOrderPrint', 1, 1],
  ['wholesaleRejectOrderView', 0, 0],
])('with %s alone, its picture gets %d and a counted print %d', async (right, picture, print) => {
  const { db, asSalesperson, ordersSn } = shopWith('yesterday')
  grantOnly(db, ACCOUNTS.salesperson.id, [right])
  const path = '/admin/inner/sale'
  const replies = [
    await asSalesperson(`${path}/wholesaleOrdersGetForMobilePrint.ac`, { ordersSn }),
    await asSalesperson(`${path}/addPrintCounts.ac`, { orderSn: ordersSn }),
  ]
  expect(replies.map(({ statusCode }) => statusCode)).toEqual([picture, print])
})

it('saves an order of lines only when it names them all', async () => {
  const { asOwner, read } = shopWith('yesterday')
  const ids = () => read().lines.map(({ id }) => id)
  const reversed = ids().reverse()
  const places = reversed.map((id, index) => ({ id, showOrder: index + 1 }))
  const save = (sent: object) => asOwner('/admin/inner/sale/updateSaleDtShowOrder.ac', sent)
  expect((await save(places.slice(1))).statusCode).toBe(0)
  await save(places)
  expect(ids()).toEqual(reversed)
})

it("lets a salesperson delete her own note, but not the owner's", async () => {
  const { asOwner, asSalesperson, ordersSn } = shopWith('yesterday')
  const outcomes = []
  // The salesperson does the deleting in both rounds, and what changes is the note's author.
  for (const asAuthor of [asOwner, asSalesperson]) {
    const sent = { ordersSn, content: '周五来提' }
    const note = await asAuthor<Envelope<Postil>>('/admin/inner/postil/saveOrUpdatePostil.ac', sent)
    outcomes.push(
      await asSalesperson('/admin/inner/postil/deletePostil.ac', { id: note.object.id }),
    )
  }
  expect(outcomes.map(({ statusCode }) => statusCode)).toEqual([0, 1])
})

it('a push about a note opens its order and brings nothing else', async () => {
  const { app, asOwner, asSalesperson, ordersSn } = shopWith('yesterday')
  const { object: address } = await asOwner<Envelope<string>>(`${FEED_PATH}/subscribe`)
  const stream = (await app.request(address)).body?.getReader()
  // Each call takes the next chunk from the stream, so the pushes must be read in the order they
  // are sent.
  const nextPush = async () => new TextDecoder().decode((await stream?.read())?.value)
  const send = (extra: object) => {
    const sent = { title: '留言', msgContent: '周五来提', userIds: `${ACCOUNTS.owner.id},` }
    return asSalesperson('/push/sendNoBadgePush.ac', { ...sent, extra: JSON.stringify(extra) })
  }
  // The stream opens with a comment line, which must be read off before the first push.
  expect(await nextPush()).toBe(': open\n\n')

  const page = { currentUrl: 'https://example.com/password' }
  const opensPage = { path: 'inappBrowser', param: JSON.stringify(page) }
  const opensOrder = { path: 'eventmenu.saleDetail', param: ordersSn }
  const showsPage = { event: 'jpushActivityModal', parameter: { openType: 'iframe', ...page } }
  expect((await send(opensPage)).statusCode).toBe(0)
  // event and parameter are sent along too, and the check below shows that just path and param are
  // passed on.
  expect((await send({ ...opensOrder, ...showsPage })).statusCode).toBe(1)
  // The refused push must not have reached the stream either, or it would be read here first.
  expect(await nextPush()).toContain(`"extras":${JSON.stringify(opensOrder)}`)
})

it('shows the operations only of documents that the user may see', async () => {
  const { asOwner, asSalesperson, ordersSn } = shopWith('returned')
  const seenBy = async (call: typeof asOwner) => {
    const path = '/admin/inner/log/queryOrdersOperationLogs.ac'
    const reply = await call<Envelope<RowsPage<OperationRecord>>>(path, { orderSn: ordersSn })
    return reply.object.rows.map((row) => row.operateText)
  }
  // The salesperson gets an empty list instead of a refusal.
  expect([await seenBy(asOwner), await seenBy(asSalesperson)]).toEqual([['开单'], []])
})
