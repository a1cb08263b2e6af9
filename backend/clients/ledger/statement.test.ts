/*
 * Checks the client statement, its PDFs and the saved print fields through the shop's endpoints,
 * mostly by comparing replies with figures in the books. All tests but one share the shop made at
 * the top, and the one that revokes an order makes its own. Orders and receipts are booked
 * directly or sent as requests, then the statement is read back as JSON or as the text of a PDF.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import type { CustomField } from '@/foundation/core/commonDataInterface/customFields'
import { OrderType } from '@/foundation/core/constants/orderType'
import type { Envelope } from '@/foundation/core/http/replies'
import type { Statement } from '@/features/clients/statement/types'
import { readPdf } from '../../../tools/readFiles'
import { add } from '../../books/amounts'
import { GOODS } from '../../books/catalogue/seed/fixedGoods'
import { bookDocument, readDocument, revokeDocument } from '../../books/documents'
import { clientMoneyDocument } from '../../books/money'
import { CLIENTS } from '../../books/seed/fixed'
import { bookSale, seedLine } from '../../sales/seed/bookSale'
import { ACCOUNTS, type AccountName } from '../../session/accounts'
import { grantOnly } from '../../session/rights'
import { openSession } from '../../session/sessions'
import { testShop } from '../../testShop'

const shop = testShop()
const STATEMENT = '/admin/inner/finance/banlance/record/clientStatement.ac'
const FIELDS = '/admin/inner/config/customField'

/**
 * Returns the raw response, since a PDF has to be read as bytes and its headers are checked too.
 * The session is opened straight in the database, for whichever account is asked for.
 */
function fetchPdf(action: string, account: AccountName = 'owner') {
  const headers = { ZELSessionSID: openSession(shop.db, ACCOUNTS[account].id) }
  return shop.app.request(`/zel/admin/inner/excelImport/finance/${action}`, { headers })
}

const textOf = async (action: string) =>
  (await readPdf(new Uint8Array(await (await fetchPdf(action)).arrayBuffer()))).text

test('every client’s statement leads from her opening debt to her balance, by order and by detail', async () => {
  // Starting 20 days back puts older records into the opening debt, so that the sums below have to
  // join both parts correctly.
  const createTimeBegin = new Date(Date.now() - 20 * 24 * 60 * 60 * 1000)
  for (const { id, balance } of shop.db.all<{ id: number; balance: number }>(
    'SELECT id, balance FROM clientBooks',
  )) {
    const { object } = await shop.asOwner<Envelope<Statement>>(STATEMENT, {
      oppositeSideId: id,
      createTimeBegin,
    })
    const { totals, saleDetail, rejectDetail, otherDetail, collectionDetail, orderDetail } = object
    // The details must add up to the same debt as the orders. For a sale of 100 with 20 paid at
    // once, and a receipt of 30 with a discount of 5, the details give 100 - 20 - 30 - 5 = 45. By
    // order it is 80 for the sale and -35 for the receipt, again 45.
    const byDetail = [
      ...[...saleDetail, ...rejectDetail].map((line) => line.trueAmount),
      ...otherDetail.map((other) => other.amount),
      ...collectionDetail.flatMap((record) => [-record.realAmount, -record.discountAmount]),
    ]
    expect(totals.endDebt).toBe(balance)
    expect(add(totals.initialDebt, ...byDetail)).toBe(balance)
    expect(add(totals.initialDebt, ...orderDetail.map((record) => record.balanceDueAmount))).toBe(
      balance,
    )
    // Returned goods count as negative, so a quantity of 0 would be wrong here. The amount may be
    // 0, for goods given back at no price.
    expect(rejectDetail.every((line) => line.unitQuantity < 0 && line.trueAmount <= 0)).toBe(true)
  }
})

test('what a receipt settled of an order that was revoked since is not on the statement', async () => {
  const { db, asOwner } = testShop()
  const clientId = CLIENTS.plain.id
  // Two unpaid orders at a price of 10: 5 pieces make 50 and 3 pieces make 30.
  const [kept, revoked] = [5, 3].map((quantity) => {
    const lines = [seedLine({ ...GOODS.tissue, price: 10 }, quantity)]
    return bookSale(db, { clientId, lines, paid: 0 }, ACCOUNTS.owner)
  })
  // The settlements come to 80, which the receipt covers with 70 in money and 10 in discount.
  const settlements = [
    { orderId: kept ?? 0, amount: 50 },
    { orderId: revoked ?? 0, amount: 30 },
  ]
  const receipt = {
    kind: 'receipt',
    clientId,
    accountId: 1,
    amount: 70,
    discountAmount: 10,
  } as const
  bookDocument(db, clientMoneyDocument({ ...receipt, settlements }), ACCOUNTS.owner)
  // Revoking has to come after the receipt is booked, so that the receipt still holds a settlement
  // of an order that no longer counts.
  revokeDocument(db, readDocument(db, revoked ?? 0), ACCOUNTS.owner)
  const { object } = await asOwner<Envelope<Statement>>(STATEMENT, {
    oppositeSideId: clientId,
  })
  // 50 and not 80: the 30 for the revoked order has dropped out, while the receipt itself is still
  // listed.
  expect(object.collectionDetail[0]).toMatchObject({ typeName: '收款', writeOffAmount: 50 })
})

test('a quick receipt has its name on the statement, and is no discount', async () => {
  const oppositeSideId = CLIENTS.plain.id
  const receipt = { clientId: oppositeSideId, amount: 26.5, accountId: 1, payType: 'cash' }
  await shop.asOwner('/admin/inner/pay/saveFastReceipt.ac', receipt)
  const { object } = await shop.asOwner<Envelope<Statement>>(STATEMENT, { oppositeSideId })
  const [record] = object.collectionDetail
  // An alreadyAmount of 26.5 shows that the record is not treated as one of the money kinds, for
  // which it would be 0. What is due and what is paid cancel out, hence the end debt of 0.
  expect(record).toMatchObject({ typeName: '快速收款', realAmount: 26.5, alreadyAmount: 26.5 })
  expect(object.totals).toMatchObject({ discountAmount: 0, endDebt: 0 })
})

test('a statement has the street once', async () => {
  const oppositeSideId = CLIENTS.plain.id
  // The detailed address already contains the street, so joining the two fields would print the
  // street twice.
  shop.db.update('clients', oppositeSideId, {
    address: '文三路8号',
    addressDetail: '杭州市文三路8号',
  })
  const { object } = await shop.asOwner<Envelope<Statement>>(STATEMENT, { oppositeSideId })
  expect(object.client.address).toBe('杭州市文三路8号')
})

test('the three PDFs hold the client’s figures, and only the third needs the right to export', async () => {
  const { id } = CLIENTS.debtor
  const byOrder = `accountRecordClientListPdf.ac?oppositeSideId=${id}`
  const debts = `accountRecordClientDetailListPdf.ac?clientId=${id}`
  // `[^]*` also matches line breaks, which the text of a PDF has between its heading and its
  // totals.
  expect(await textOf(byOrder)).toMatch(/好邻居便利店[^]*合计 800.00 0.00 800.00/)
  // The filter lowers the total from 800 to 600, and the heading has to say that the records are
  // filtered.
  expect(await textOf(`${byOrder}&businessItem=2`)).toMatch(/已筛选[^]*合计 600.00/)
  expect(await textOf(`clientWholesaleOrdersListPdf.ac?oppositeSideId=${id}`)).toMatch(
    /销售明细[^]*合计 15 600.00/,
  )
  expect(await textOf(debts)).toContain('合计 600.00 0.00 0.00 600.00')

  // With the right to view alone, the PDF by order still comes as a PDF. The PDF of debts and the
  // JSON statement both ask for the right to export, so they answer with statusCode 0.
  grantOnly(shop.db, ACCOUNTS.salesperson.id, ['clientFinanceManView'])
  expect((await fetchPdf(byOrder, 'salesperson')).headers.get('content-type')).toBe(
    'application/pdf',
  )
  expect(await (await fetchPdf(debts, 'salesperson')).json()).toMatchObject({ statusCode: 0 })
  expect(await shop.asSalesperson(STATEMENT, { oppositeSideId: id })).toMatchObject({
    statusCode: 0,
  })
})

test('papers and PDFs bear the shop’s time, wherever the stand-in runs', async () => {
  // 07:30 on 2 March at +08:00 is 23:30 on 1 March in UTC. Any date written in the time zone of
  // the process would therefore show as 2025-03-01, which the PDF checks below rule out.
  vi.stubEnv('TZ', 'UTC')
  // Registered at once, so that the time zone is put back even when an expectation fails.
  onTestFinished(() => void vi.unstubAllEnvs())
  const clientId = CLIENTS.plain.id
  const order = { clientId, lines: [seedLine(GOODS.tissue, 1)], paid: 0 }
  bookSale(shop.db, order, { id: ACCOUNTS.owner.id, time: Date.parse('2025-03-02T07:30+08:00') })
  // The end is midnight of 3 March and is not part of the period, so the papers must print 2 March
  // as both first and last day.
  const [begin, end] = ['02', '03'].map((day) => Date.parse(`2025-03-${day}T00:00+08:00`))

  const paper = await shop.asOwner('/cloudprint/order/zel/v2/getPrinterCommand.ac', {
    orderType: OrderType.clientDebtBilling,
    clientRecordDTO: { oppositeSideId: clientId, createTimeBegin: begin, createTimeEnd: end },
  })
  expect(JSON.stringify(paper)).toMatch(/2025-03-02至2025-03-02.*2025-03-02 07:30/)
  const ofLedger = `oppositeSideId=${clientId}&createTimeBegin=${begin}&createTimeEnd=${end}`
  for (const action of [
    `accountRecordClientListPdf.ac?${ofLedger}`,
    `clientWholesaleOrdersListPdf.ac?${ofLedger}`,
    `accountRecordClientDetailListPdf.ac?clientId=${clientId}&beginTime=${begin}&endTime=${end}`,
  ]) {
    const text = await textOf(action)
    expect(text).toMatch(/2025-03-02 至 2025-03-02[^]*2025-03-02/)
    expect(text).not.toContain('2025-03-01')
  }
})

test('saved fields are the user’s own until they are copied, and an outdated save is refused', async () => {
  const field = { type: 'list', fieldKey: 'name', displayName: '品名' }
  const read = async (as: typeof shop.asOwner) =>
    (await as<Envelope<CustomField[]>>(`${FIELDS}/queryList.ac`, { type: 'list' })).object
  await shop.asOwner(`${FIELDS}/saveOrUpdateBatch.ac`, [field])
  expect(await read(shop.asSalesperson)).toEqual([])

  // Read before the salesperson copies her fields, so these rows become outdated by the next
  // request.
  const owners = await read(shop.asOwner)
  await shop.asSalesperson(`${FIELDS}/saveOrUpdateBatchInOtherUser.ac`, [
    { ...field, displayName: '货品' },
  ])
  expect((await shop.asOwner(`${FIELDS}/saveOrUpdateBatch.ac`, owners)).content).toContain(
    '已被其他账号修改',
  )
  // The owner's row keeps its id but has the copied name: the copy overwrote it, and the refused
  // save left it alone.
  expect(await read(shop.asOwner)).toMatchObject([{ id: owners[0]?.id, displayName: '货品' }])
})
