/*
 * Opens returns in the real editor composables against a shop from connectShop, and checks what
 * they pay back once their sale has changed. A typical test books a sale, books a draft return of
 * it, alters the sale and only then opens the draft, since the order decides what the draft can
 * know. The helpers above the tests do that booking and opening, and hand back the document's
 * number or the editor. Questions and toasts are mocked, so a test reads from their calls what the
 * user would have been told.
 */
import { effectScope, nextTick, shallowRef } from 'vue'
import { expect, it, onTestFinished, vi } from 'vitest'
import { newBackupPlace } from '@/domain/documents/editor/backup'
import { editDocument } from '@/domain/documents/editor/editedDocument'
import { useHeading } from '@/domain/documents/editor/useHeading'
import { useUnsaved } from '@/domain/documents/editor/useUnsaved'
import { GOODS_TRADE_TYPE } from '@/domain/lines/rules/types'
import { linesOfShopOrder } from '@/features/shopOrders/soldLines'
import { diraServices, HttpActionConstant } from '@/foundation/core/http'
import { add } from '@/foundation/core/numbers/exact'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { showConfirm, toastShow } from '@/foundation/platform'
import { registerRooms } from '@/foundation/platform/rooms'
import { GOODS } from '../../../../backend/books/catalogue/seed/fixedGoods'
import { bookDocument, readDocument, replaceDocument } from '../../../../backend/books/documents'
import { clientMoneyDocument } from '../../../../backend/books/money'
import { CLIENTS, SETTLEMENT_ACCOUNTS, STOREHOUSES } from '../../../../backend/books/seed/fixed'
import {
  DIRECTION,
  type NewDocument,
  type NewLine,
  STATE,
  type StoredDocument,
} from '../../../../backend/books/types'
import { connectShop } from '../../../../backend/connectShop'
import type { Database } from '../../../../backend/frame/database'
import { bookSale, linesAmount, seedLine } from '../../../../backend/sales/seed/bookSale'
import { ACCOUNTS } from '../../../../backend/session/accounts'
import { shopItself } from '../../../../backend/shopOrders/actor'
import { toSaleOrder } from '../../../../backend/shopOrders/convert'
import { giveBack } from '../../../../backend/shopOrders/money'
import { readShopOrder } from '../../../../backend/shopOrders/read'
import { shopOrderSn } from '../../../../backend/shopOrders/seed'
import { getOrder } from '../api'
import { SALE, SALE_RETURN } from '../orderKinds'
import { checkSale } from './checkSale'
import { openBackup, openReturn, RETURN_EDITOR, type ReturnOpening } from './opening'
import { getNotReturned } from './returnsOfSale'
import { useReturnMoney } from './useReturnMoney'
import { useReturnable } from './useReturnable'

// The user answers no to every question, so a check that asks comes back false and one that has
// nothing to ask comes back true. Everything else of the platform stays real.
vi.mock('@/foundation/platform', async (load) => ({
  ...(await load<object>()),
  showConfirm: vi.fn(async () => false),
  toastShow: vi.fn(),
}))

vi.mock('@/foundation/widgets', async (load) => ({
  ...(await load<object>()),
  // Whatever is typed on the number pad is 1. The test that edits the wipe-zero by hand counts on
  // it for its total of 99.
  openKeyBoard: async () => 1,
}))

registerRooms([
  { documentKinds: [SALE, SALE_RETURN], shopOrderLines: [async () => ({ linesOfShopOrder })] },
])

const { id: clientId } = CLIENTS.plain
const { id: accountId } = SETTLEMENT_ACCOUNTS.cash

/**
 * Runs between the saving of the draft and its opening, with the sale as it was read before.
 */
type Happening = (db: Database, sale: StoredDocument) => unknown

/** 10 at 10.00 each. */
const sellFor100 = (paid: number) => (db: Database) =>
  bookSale(
    db,
    { clientId, lines: [seedLine({ ...GOODS.chips, price: 10 }, 10)], paid },
    ACCOUNTS.owner,
  )

/** A walk-in's order of 13.00 that was paid online. */
const sellFromShop = (db: Database) =>
  toSaleOrder(db, { ordersSns: [shopOrderSn(db, 'unlinked')] }, shopItself(db), { sells: true })
    .sale.id

/** The return's draft may have been saved within the same millisecond, and is older all the same. */
const change =
  (changeOf: (sale: StoredDocument) => Partial<NewDocument>): Happening =>
  (db, sale) => {
    const later = { ...ACCOUNTS.owner, time: Date.now() + 1 }
    replaceDocument(db, sale, { ...sale, ...changeOf(sale) }, later)
  }

/**
 * Settles a sale of 100.00 in full, with what is not received booked as a discount: collect(80)
 * takes in 80.00 and lets off 20.00, collect(100) lets off nothing.
 */
const collect =
  (amount: number): Happening =>
  (db, { id: orderId }) => {
    const settlements = [{ orderId, amount: 100 }]
    const money = { clientId, accountId, amount, discountAmount: 100 - amount, settlements }
    bookDocument(db, clientMoneyDocument({ kind: 'receipt', ...money }), ACCOUNTS.owner)
  }

/**
 * Gives back the same shop order that sellFromShop makes its sale of, so the two belong together
 * in a case.
 */
const refund: Happening = (db) =>
  giveBack(db, readShopOrder(db, shopOrderSn(db, 'unlinked')), shopItself(db))

/** All that was sold comes back, with what was paid for it. Whatever goes in exchange is paid for. */
function draftReturn(
  db: Database,
  sale: StoredDocument,
  { exchange = [], paidBack = sale.realAmount }: Pick<Case, 'exchange' | 'paidBack'>,
) {
  const { id: sourceId, clientId, storehouseId } = sale
  // Negative where money goes back to the client. Goods of 90.00 in exchange for a sale of 100.00
  // give -10.00; with no exchange it is the whole -100.00.
  const due = add(linesAmount([...exchange]), -sale.needAmount)
  // With an exchange the difference is settled in full and paidBack plays no part. Without one,
  // paidBack may be less than what is due, and the rest stays as her credit.
  const payments = [{ accountId, amount: exchange.length > 0 ? due : -paidBack }]
  // Each line drops its own id, as it becomes a new line, and keeps the old one as copiedLineId,
  // which ties it to the line that was sold. Lines in exchange have no such tie.
  const back = sale.lines.map(({ id: copiedLineId, ...line }) => ({
    ...line,
    id: undefined,
    copiedLineId,
    direction: DIRECTION.in,
  }))
  const amounts = { totalAmount: due, trueTotalAmount: due, needAmount: due }
  const header = { sourceId, clientId, storehouseId, ...amounts, payments }
  const lines = [...back, ...exchange]
  const draft = { kind: 'saleReturn', state: STATE.draft, ...header, lines } as const
  return readDocument(db, bookDocument(db, draft, ACCOUNTS.owner)).ordersSn
}

/** As long as the test lasts: the timer of an editor's backup would ring after the page has gone. */
function whileTested<Editor>(open: () => Editor): Editor {
  // Composables called outside a component have no owner to dispose of their watchers and computed
  // values. The scope collects what is made while open runs.
  const screen = effectScope()
  // Registered before open runs, so the scope is stopped even if opening throws.
  onTestFinished(() => screen.stop())
  // run gives undefined only for a scope that has been stopped, and this one is new.
  return screen.run(open)!
}

function edit(opening: ReturnOpening) {
  // No screen tells of a new day here.
  opening.header.followsClock = false
  // Handed back with the editor, so a test can switch the client as the user would and see the
  // money follow.
  const saleClient = shallowRef(opening.saleClient)
  const offers = { promotions: shallowRef({}) }
  // Each step builds on the one before: the heading needs the edited document, and the money needs
  // both. All three run within one scope so that they end together.
  const edited = whileTested(() => {
    const order = editDocument(RETURN_EDITOR, opening, 'sale_return_edit')
    const heading = useHeading(order)
    return { ...order, ...useReturnMoney({ ...order, heading }, { saleClient }, offers) }
  })
  return { ...edited, saleClient }
}

const openDraft = async (ordersSn: string) => edit(await openReturn({ ordersSn }))

/**
 * Ten at 8.00 make 80.00. The totals and the payment go down with the lines, so the sale is still
 * paid in full and only its price differs. The amount is fixed, so this fits only a sale of a
 * single line of ten.
 */
const atEight = ({ lines }: StoredDocument) => ({
  lines: lines.map((line) => ({ ...line, price: 8, truePrice: 8, trueAmount: 80 })),
  totalAmount: 80,
  trueTotalAmount: 80,
  needAmount: 80,
  payments: [{ accountId, amount: 80 }],
})

interface Case {
  /** What has become of the sale since its return was saved as a draft. */
  since: string
  /**
   * Gives the id of the sale that was booked.
   */
  sell: (db: Database) => number
  happens?: Happening
  exchange?: NewLine[]
  paidBack?: number
  /**
   * Part of the question that completing must raise. Without it, completing must ask nothing.
   */
  asked?: string
  /** What the draft comes to as it opens, where the sale alone decides that. */
  due?: number
  /**
   * Part of the toast at opening, looked at only where due is given. Without it, the toast about
   * an updated wipe-zero is expected.
   */
  told?: string
}

// At 8.00 the sale holds 80.00 where the draft pays back 100.00. With 90.00 of goods in exchange
// the sign turns: the draft gives back 10.00, yet 90.00 - 80.00 leaves 10.00 to be paid. Where
// 20.00 of the debt was let off, 100.00 - 20.00 makes 80.00 due, while the draft of the unpaid
// sale pays back nothing. After the online refund the returned goods hold no money, so the
// exchange costs its full 2 x 10.00 = 20.00.
it.each<Case>([
  { since: 'paid as before', sell: sellFor100(100) },
  { since: 'paid as before, and left as her credit', sell: sellFor100(100), paidBack: 0 },
  { since: 'owed as before', sell: sellFor100(0) },
  {
    since: 'charged less',
    sell: sellFor100(100),
    happens: change(atEight),
    asked: '售价低于本单。本单实退应为 ¥80.00，现在是 ¥100.00',
  },
  {
    since: 'charged less than what goes in exchange',
    sell: sellFor100(100),
    happens: change(atEight),
    exchange: [seedLine({ ...GOODS.chips, price: 9 }, 10)],
    asked: '售价低于本单。本单应收 ¥10.00，现在是应退 ¥10.00',
  },
  {
    since: "another client's, who owes it",
    sell: sellFor100(0),
    happens: change(() => ({ clientId: CLIENTS.member.id })),
    due: 0,
    told: `原销售单的客户是“${CLIENTS.member.clientName}”`,
  },
  {
    since: 'collected, but for what was let off',
    sell: sellFor100(0),
    happens: collect(80),
    asked: '有 ¥20.00 优惠。本单实退应为 ¥80.00，现在是 ¥0.00',
  },
  {
    since: 'collected',
    sell: sellFor100(0),
    happens: collect(100),
    asked: '已收清。本单实退应为 ¥100.00，现在是 ¥0.00',
  },
  {
    since: 'refunded online, and its goods are exchanged',
    sell: sellFromShop,
    happens: refund,
    exchange: [seedLine({ ...GOODS.chips, price: 10 }, 2)],
    due: 20,
  },
])('a sale that is $since: $asked', async ({ sell, happens, asked, due, told, ...written }) => {
  // The mocks are shared by all rows, so calls of an earlier row would otherwise be counted here.
  vi.mocked(showConfirm).mockClear()
  vi.mocked(toastShow).mockClear()
  const db = connectShop()
  const sale = readDocument(db, sell(db))
  const ordersSn = draftReturn(db, sale, written)
  // Has to come after the draft is saved and before it is opened: the draft then carries the old
  // money and the editor meets the new sale.
  happens?.(db, sale)
  const edited = await openDraft(ordersSn)
  if (due !== undefined) {
    expect(edited.amounts.totalInvoiceAmount.value).toBe(due)
    const text = told ?? '抹零已按原销售单更新'
    expect(toastShow).toHaveBeenCalledWith(expect.stringContaining(text))
  }
  // Called twice, so that the second call shows what the first one left behind in the editor.
  const complete = () => checkSale(edited)({ isDraft: false })
  expect(await complete()).toBe(!asked)
  const { calls } = vi.mocked(showConfirm).mock
  // Compares the whole list of calls, so a second question would fail as well as a missing one.
  expect(calls).toEqual(asked ? [[expect.stringContaining(asked), expect.anything()]] : [])

  // The return has followed, but for its client, whom the user corrects.
  const { clientId: val } = readDocument(db, sale.id)
  // A walk-in's sale has no client, which the editor takes as 0.
  edited.saleClient.value = { ...edited.saleClient.value, val: val ?? 0 }
  await nextTick()
  // The mocked answer is still no, so this passes only when nothing is left to ask.
  expect(await complete()).toBe(true)
})

it.each([
  ['还是草稿', STATE.draft],
  ['已撤销', STATE.revoked],
] as const)('asks before goods of a sale come back that %s', async (asked, state) => {
  vi.mocked(showConfirm).mockClear()
  const db = connectShop()
  const sale = readDocument(db, sellFor100(100)(db))
  const edited = await openDraft(draftReturn(db, sale, {}))
  // Here the sale changes after the draft has been opened, so the editor still holds the former
  // state and the check has to read the sale again to notice.
  change(() => ({ state }))(db, sale)
  expect(await checkSale(edited)({ isDraft: false })).toBe(false)
  expect(showConfirm).toHaveBeenCalledWith(
    expect.stringMatching(`^原销售单${asked}.*退款 ¥100.00 会`),
    expect.anything(),
  )
})

it('keeps the account of a draft for who may see none', async () => {
  const db = connectShop()
  const ordersSn = draftReturn(db, readDocument(db, sellFor100(100)(db)), {})
  // Kept so that every address but the one for the accounts is still answered as before.
  const ask = fetch
  vi.stubGlobal('fetch', async (address: string, request: RequestInit) =>
    address.includes('allAccount') ? Response.json({ statusCode: 0 }) : ask(address, request),
  )
  // A cached list of accounts could be used instead of the stubbed answer, which holds none.
  diraServices.httpCacheGet.remove(HttpActionConstant.ALLACCOUNTBYCOMSTORE)
  const { paying } = await openDraft(ordersSn)
  // The draft stores the payment as -100.00, while the editor shows money paid back as a positive
  // amount.
  expect(paying.payments.value).toMatchObject([{ accountId, amount: 100 }])
})

it('asks about goods that were taken off the sale since, and not about those from elsewhere', async () => {
  vi.mocked(showConfirm).mockClear()
  const db = connectShop()
  const sale = readDocument(db, sellFor100(100)(db))
  const draft = readDocument(db, draftReturn(db, sale, {}))
  // The tissue is added straight to the draft with no copiedLineId and at no price, so it has no
  // tie to the sale and leaves the money alone.
  const lines = [
    ...draft.lines,
    { ...seedLine({ ...GOODS.tissue, price: 0 }, 1), direction: DIRECTION.in },
  ]
  replaceDocument(db, draft, { ...draft, lines }, ACCOUNTS.owner)
  // One candle at 100.00 takes the place of the chips. The sale still comes to 100.00, so the
  // question is raised by the missing goods and not by a different amount.
  change(() => ({ lines: [seedLine({ ...GOODS.candle, price: 100 }, 1)] }))(db, sale)
  const edited = await openDraft(draft.ordersSn)
  expect(await checkSale(edited)({ isDraft: false })).toBe(false)
  expect(showConfirm).toHaveBeenCalledWith(
    expect.stringContaining('已没有“好味来 原味薯片”。本单实退 ¥100.00，请确认没有重复退款'),
    expect.anything(),
  )
  // Goods that left the sale have 0 to return, whereas goods that never were on it have no entry
  // at all.
  const left = await getNotReturned(sale.ordersSn, edited.store.lines)
  expect([left.get(GOODS.chips.goodsSn), left.get(GOODS.tissue.goodsSn)]).toEqual([0, undefined])
})

// In the first row the sale stays in view and only its return is booked elsewhere; in the second
// the sale itself is out of view too.
it.each([
  ['a return of the sale', STOREHOUSES.main, STOREHOUSES.south],
  ['the sale', STOREHOUSES.south, STOREHOUSES.south],
])('asks before goods come back where she may not see %s', async (_, soldFrom, broughtTo) => {
  vi.mocked(showConfirm).mockClear()
  const db = connectShop()
  const lines = [seedLine(GOODS.chips, 2)]
  const sourceId = bookSale(db, { lines, storehouseId: soldFrom.id }, ACCOUNTS.owner)
  const back = { kind: 'saleReturn', sourceId, lines } as const
  // Books and opens a new draft at each call, so the second count is made under the narrower
  // rights and with the return booked in between.
  const checkCounts = async () => {
    const draft = { ...back, state: STATE.draft, paid: 0 }
    const { ordersSn } = readDocument(db, bookSale(db, draft, ACCOUNTS.owner))
    return useReturnable(await openDraft(ordersSn), () => 0).checkCounts({ isDraft: false })
  }
  expect(await checkCounts()).toBe(true)
  bookSale(db, { ...back, storehouseId: broughtTo.id }, ACCOUNTS.owner)
  // From here on she sees only her home store, so the answer about earlier returns can no longer
  // be complete.
  db.update('staff', ACCOUNTS.owner.id, { homeStoreId: 1, viewOtherComStore: 0 })
  expect(await checkCounts()).toBe(false)
  // Exactly once over both counts, which also proves that the first one asked nothing.
  expect(showConfirm).toHaveBeenCalledExactlyOnceWith(
    '没有查到原单的全部退货情况，是否继续？',
    expect.anything(),
  )
})

it('a copied return pays back its part of the sale, but all to another client', async () => {
  const db = connectShop()
  const lines = [seedLine({ ...GOODS.chips, price: 10 }, 10)]
  // 50.00 is let off goods of 100.00. Four of the ten are worth 40.00 and carry 20.00 of it, so
  // the return pays back 20.00.
  const sourceId = bookSale(db, { clientId, lines, wipeZero: 50 }, ACCOUNTS.owner)
  const back = { kind: 'saleReturn', sourceId, clientId, wipeZero: 20 } as const
  const some = [seedLine({ ...GOODS.chips, price: 10 }, 4)]
  const { ordersSn } = readDocument(db, bookSale(db, { ...back, lines: some }, ACCOUNTS.owner))
  const { order, orderGood: goodsGroup } = await getOrder(ordersSn, SALE_RETURN.itemType)
  const editor = edit(await openReturn({ copyOrder: { order, goodsGroup } }))
  const { header, amounts, saleClient } = editor
  const { value: first } = saleClient
  const check = checkSale(editor)
  const { ordersSn: sourceSn } = readDocument(db, sourceId)
  expect([header.sourceSn, amounts.totalInvoiceAmount.value]).toEqual([sourceSn, 20])
  saleClient.value = { val: CLIENTS.member.id, text: CLIENTS.member.clientName }
  await nextTick()
  // For another client the sale no longer applies: its number is dropped, and with it the share
  // that was let off, so the full 40.00 is due.
  expect([header.sourceSn, amounts.totalInvoiceAmount.value]).toEqual([undefined, 40])
  // With no number of a sale in the header, the check passes before it reads anything.
  expect(await check({ isDraft: false })).toBe(true)
  saleClient.value = first
  await nextTick()
  // Choosing the first client again brings back both the sale and its share, so the link is set
  // aside and not lost.
  expect([header.sourceSn, amounts.totalInvoiceAmount.value]).toEqual([sourceSn, 20])
})

// Nine of ten are worth 90.00. A typed 0.50 stays and leaves 89.50; a share of 20.00 shrinks to
// 18.00 and leaves 72.00; 19.96 shrinks to 17.964, which is 18.0 at one decimal place; a typed
// 30.00 stays and leaves 60.00.
it.each([
  ['that was typed stays', 0, 0.5, 89.5],
  ["is its goods' part of what was let off their sale", 20, 20, 72],
  ['of former decimal places is that part too', 19.96, 19.96, 72],
  ['that was typed over that part stays', 20, 30, 60],
])('once a draft has a tenth less, the wipe-zero %s', async (_, letOff, wipeZero, due) => {
  vi.mocked(toastShow).mockClear()
  vi.spyOn(ServerConfig, 'pricePrecision', 'get').mockReturnValue(1)
  const db = connectShop()
  const lines = [seedLine({ ...GOODS.chips, price: 10 }, 10)]
  const sourceId = bookSale(db, { clientId, lines, wipeZero: letOff }, ACCOUNTS.owner)
  const draft = { kind: 'saleReturn', state: STATE.draft, sourceId, clientId, lines } as const
  const draftId = bookSale(db, { ...draft, wipeZero }, ACCOUNTS.owner)
  const { store, amounts } = await openDraft(readDocument(db, draftId).ordersSn)
  // Within 0.05, so 19.96 matches whether or not it is rounded to 20.0 at opening.
  expect(amounts.wipeZero.value).toBeCloseTo(wipeZero, 1)
  expect(toastShow).not.toHaveBeenCalledWith(expect.stringContaining('原销售单'))
  store.setQuantity(store.lines[0]!, 9)
  // The money follows the lines through watchers, which have not run yet right after the change.
  await nextTick()
  expect(amounts.totalInvoiceAmount.value).toBe(due)
})

it.each([undefined, clientId])(
  'a draft of no known sale is for any client, %s first',
  async (first) => {
    vi.mocked(toastShow).mockClear()
    const db = connectShop()
    const sale = readDocument(db, sellFor100(100)(db))
    // draftReturn takes the id and client from the sale it is given, so a null id makes a draft
    // that names no sale. The cast is needed as a stored document has an id.
    const elsewhere = { ...sale, id: null, clientId: first } as unknown as StoredDocument
    const { amounts, paying, saleClient } = await openDraft(
      draftReturn(db, elsewhere, { paidBack: 60 }),
    )
    const shown = () => [amounts.totalInvoiceAmount.value, paying.totalAlreadyPaid.value]
    // 100.00 is due and 60.00 paid back. With no sale to follow, both have to survive the change
    // of client.
    expect(shown()).toEqual([100, 60])
    saleClient.value = { val: CLIENTS.member.id, text: CLIENTS.member.clientName }
    await nextTick()
    expect(shown()).toEqual([100, 60])
    expect(toastShow).not.toHaveBeenCalled()
  },
)

it('what was not paid of a sale is not due to another client, whatever was typed for the first', async () => {
  const db = connectShop()
  vi.spyOn(ServerConfig, 'companyConfigData', 'get').mockReturnValue({
    saleAutoWipeZeroEnable: '1',
  })
  const { ordersSn } = readDocument(db, sellFor100(60)(db))
  const { order, orderGood: goodsGroup } = await getOrder(ordersSn)
  const editor = edit(await openReturn({ copyOrder: { order, goodsGroup } }))
  const { header, saleClient, amounts, paying } = editor
  // A wipe-zero typed for the first client, which must not reach the second one's total.
  header.wipeZero = { amount: 1, by: 'user' }
  saleClient.value = { val: CLIENTS.member.id, text: CLIENTS.member.clientName }
  await nextTick()
  // Of 100.00 sold only 60.00 was ever paid, so no more than that goes back to whoever is chosen.
  expect([amounts.totalInvoiceAmount.value, paying.totalAlreadyPaid.value]).toEqual([60, 60])
  await amounts.editWipeZero()
  // The mocked number pad gives 1, and what the user types now for this client does count: 100.00
  // - 1.00.
  expect(amounts.totalInvoiceAmount.value).toBe(99)
})

it('an unsaved return that leaves a credit on purpose still does so once it is restored', async () => {
  vi.mocked(showConfirm).mockClear()
  const db = connectShop()
  const { ordersSn } = readDocument(db, sellFor100(100)(db))
  const { order, orderGood: goodsGroup } = await getOrder(ordersSn)
  const opening = await openReturn({ copyOrder: { order, goodsGroup } })
  const { paying, ...left } = edit(opening)
  // Taking the payment off the return leaves its 100.00 as her credit, by the user's own choice.
  await paying.setPaid(paying.payments.value[0]!, false)
  const own = { saleClient: left.saleClient.value, promotions: {} }
  const place = newBackupPlace('return')
  const unsaved = whileTested(() =>
    useUnsaved({ ...left, paying }, place, { partyName: () => '', own: () => own }),
  )
  const backup = { ...unsaved.wholeBackup(), own }
  // Built from the backup alone apart from the opening, so the choice has to have been saved for
  // the restored editor to know it.
  const restored = edit((await openBackup(backup, opening))!)
  expect(await checkSale(restored)({ isDraft: false })).toBe(true)
  expect(showConfirm).not.toHaveBeenCalled()
})

it('goods that are kept after all are paid for now, whatever is still owed on their sale', async () => {
  const db = connectShop()
  const sale = { clientId, lines: [seedLine(GOODS.chips, 1)], paid: 0 }
  const { ordersSn } = readDocument(db, bookSale(db, sale, ACCOUNTS.owner))
  const { order, orderGood: goodsGroup } = await getOrder(ordersSn)
  const { store, paying } = edit(await openReturn({ copyOrder: { order, goodsGroup } }))
  // The sale was never paid, so the 6.50 of its goods has nothing to be paid back yet.
  expect([paying.totalAlreadyPaid.value, paying.unpaid.value]).toEqual([0, 6.5])
  // Turns the line from goods that come back into goods that are sold, so its 6.50 is now paid on
  // this document and the debt on the old sale does not hold it up.
  store.setType(store.lines[0]!, GOODS_TRADE_TYPE.WHOLESALE)
  await nextTick()
  expect([paying.totalAlreadyPaid.value, paying.unpaid.value]).toEqual([6.5, 0])
})
