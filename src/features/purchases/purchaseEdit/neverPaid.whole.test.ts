/*
 * Checks what the purchase editor takes over when a purchase or its return is copied, reopened as
 * a draft or corrected: the part that was never paid, what is still due for the goods, the payment
 * and the amount let off. Each test connects a shop, books documents straight into its database
 * and reads them back through the same api and opening steps that the editor uses. Where amounts
 * have to follow a change, the editor's parts are mounted in a bare Vue app. The mocked platform
 * functions are shared by all tests here, so a test that counts calls clears them first.
 */
import { createApp, nextTick } from 'vue'
import { expect, it, onTestFinished, vi } from 'vitest'
import { confirmSource } from '@/domain/documents/editor/confirmSource'
import { ALL_RIGHTS } from '@/foundation/core/constants/rights'
import { toastShow } from '@/foundation/platform'
import { registerRooms } from '@/foundation/platform/rooms'
import { GOODS } from '../../../../backend/books/catalogue/seed/fixedGoods'
import {
  bookDocument,
  readDocument,
  replaceDocument,
  revokeDocument,
} from '../../../../backend/books/documents'
import { supplierMoneyDocument } from '../../../../backend/books/money'
import { SETTLEMENT_ACCOUNTS } from '../../../../backend/books/seed/fixed'
import { connectShop } from '../../../../backend/connectShop'
import { STATE } from '../../../../backend/books/types'
import type { Database } from '../../../../backend/frame/database'
import { bookPurchase } from '../../../../backend/purchases/seed/bookPurchase'
import { seedLine } from '../../../../backend/sales/seed/bookSale'
import { ACCOUNTS } from '../../../../backend/session/accounts'
import { grantOnly } from '../../../../backend/session/rights'
import { SUPPLIERS } from '../../../../backend/suppliers/seed'
import { getPurchase } from '../api'
import { PURCHASE, PURCHASE_RETURN } from '../kinds'
import { getReturnsSince, wayBackOf } from '../returnsSince'
import { editorKindOf, type PurchaseEditorKind } from './editorKind'
import { moneyOfPurchase } from './moneyOfPurchase'
import { openPurchase } from './opening'
import type { PurchaseOpening } from './types'
import { type PurchaseParts, usePurchaseParts } from './usePurchaseParts'

registerRooms([{ documentKinds: [PURCHASE, PURCHASE_RETURN] }])

// The real platform stays, but for three functions. showConfirm answers no, so a question that is
// asked shows as a result of false, and useScreen registers nothing, as no screen is open here.
vi.mock('@/foundation/platform', async (load) => ({
  ...(await load<object>()),
  toastShow: vi.fn(),
  showConfirm: vi.fn(async () => false),
  useScreen: () => ({ onStale: () => undefined, onReturn: () => undefined }),
}))

const { id: supplierId } = SUPPLIERS.plain
/**
 * Ten bags at 10 make the purchase of 100 on which the expected figures below rest.
 */
const lines = [seedLine({ ...GOODS.chips, price: 10 }, 10)]

/**
 * The kind is that of the document copied, needed to fetch it by its number; what opens is a
 * return in either case.
 */
async function copyAsReturn(db: Database, id: number, kind = PURCHASE) {
  const { order, orderGood: goodsGroup } = await getPurchase(kind, readDocument(db, id).ordersSn)
  return openPurchase(editorKindOf(PURCHASE_RETURN), { copyOrder: { order, goodsGroup } })
}

/**
 * The parts are made inside a mounted component, so that their watchers have an owner and stop
 * with it when the test ends. mount runs setup at once, which is why parts is set on return. The
 * void keeps setup from returning the parts, which Vue would take for the component's state.
 */
function edit(kind: PurchaseEditorKind, opening: PurchaseOpening) {
  let parts!: PurchaseParts
  const setup = () => void (parts = usePurchaseParts(kind, opening))
  const app = createApp({ setup, render: () => null })
  app.mount(document.createElement('div'))
  onTestFinished(() => app.unmount())
  return parts
}

it.each([
  [0, 100],
  [70, 30],
  [100, 0],
  // A payment that was rounded up is no prepayment.
  [101, 0],
  // He holds more for the shop than the goods cost, and goes on doing so.
  [210, 100],
])(
  'without his ledger, of a purchase for 100 on credit with %d paid beside it, %d stays off its return',
  async (paid, left) => {
    const db = connectShop()
    // The owner keeps each right but this one, so what was never paid has to be worked out without
    // the supplier's ledger.
    const others = ALL_RIGHTS.filter((right) => right !== 'supplierFinanceManView')
    grantOnly(db, ACCOUNTS.owner.id, others)
    const purchaseId = bookPurchase(db, { supplierId, lines, paid: 0 }, ACCOUNTS.owner)
    const money = { supplierId, accountId: SETTLEMENT_ACCOUNTS.cash.id, amount: paid }
    // The payment is a document of its own and names no purchase. With 0 none is booked: the whole
    // 100 is still open.
    if (paid) bookDocument(db, supplierMoneyDocument({ kind: 'payment', ...money }), ACCOUNTS.owner)
    expect((await copyAsReturn(db, purchaseId)).header.source?.neverPaid).toBe(left)
  },
)

it('an earlier return may have lowered what is open, so the user is told to check', async () => {
  vi.mocked(toastShow).mockClear()
  const db = connectShop()
  const purchaseId = bookPurchase(db, { supplierId, lines, paid: 60 }, ACCOUNTS.owner)
  await copyAsReturn(db, purchaseId)
  expect(toastShow).not.toHaveBeenCalled()
  // This return does not say which purchase it belongs to, so it may have been one of the copied
  // purchase. The same copy that gave no message before now gives one.
  bookPurchase(db, { kind: 'purchaseReturn', supplierId, lines, paid: 60 }, ACCOUNTS.owner)
  bookPurchase(db, { supplierId, lines, paid: 0 }, ACCOUNTS.owner)
  await copyAsReturn(db, purchaseId)
  expect(toastShow).toHaveBeenCalledOnce()
})

it('a copied return goes back of the same purchase', async () => {
  const db = connectShop()
  const sourceId = bookPurchase(db, { supplierId, lines, paid: 0 }, ACCOUNTS.owner)
  const some = [seedLine({ ...GOODS.chips, price: 10 }, 4)]
  const way = { kind: 'purchaseReturn', supplierId, lines: some, paid: 0 } as const
  const copyOf = (source?: { sourceId: number }) =>
    copyAsReturn(db, bookPurchase(db, { ...way, ...source }, ACCOUNTS.owner), PURCHASE_RETURN)
  const { ordersSn: sourceSn } = readDocument(db, sourceId)
  // Of the 10 bags bought 4 went back with the copied return, so 6 at 10 are left: 60.
  expect((await copyOf({ sourceId })).header).toMatchObject({
    sourceSn,
    source: { due: { [GOODS.chips.goodsSn]: 60 } },
  })
  // A return that names no purchase gets none by guesswork, though the supplier has one with the
  // same goods.
  expect((await copyOf()).header).toMatchObject({ sourceSn: '', source: undefined })
})

it.each([
  ['asks about a purchase that was paid since', 100, false],
  ['does not ask about one that does not tell what was paid', undefined, true],
])('a draft that pays back less than its goods cost %s', async (_asks, alreadyPaid, passes) => {
  const db = connectShop()
  const sourceId = bookPurchase(db, { supplierId, lines, paid: 0 }, ACCOUNTS.owner)
  const way = { kind: 'purchaseReturn', state: STATE.draft, sourceId, supplierId, lines } as const
  const draftId = bookPurchase(db, { ...way, paid: 40 }, ACCOUNTS.owner)
  const kind = editorKindOf(PURCHASE_RETURN)
  const parts = edit(
    kind,
    await openPurchase(kind, { purchaseSn: readDocument(db, draftId).ordersSn }),
  )
  const bought = await getPurchase(PURCHASE, readDocument(db, sourceId).ordersSn)
  // A second ahead of the clock, so the purchase counts as changed after the draft even when both
  // are written in the same millisecond.
  const updateTime = Date.now() + 1000
  const found = { ...bought, order: { ...bought.order, alreadyPaid, updateTime } }
  const moneyBy = async () => parts.moneyNow(await moneyOfPurchase(found))
  expect(await confirmSource(parts, { name: '采购单', found, moneyBy })).toBe(passes)
})

it('a draft without a payment pays back what was paid for its goods', async () => {
  const db = connectShop()
  const sourceId = bookPurchase(db, { supplierId, lines, paid: 60 }, ACCOUNTS.owner)
  const way = { kind: 'purchaseReturn', state: STATE.draft, sourceId, supplierId, lines } as const
  const draft = readDocument(db, bookPurchase(db, way, ACCOUNTS.owner))
  // The payment is taken out after booking, so the opening finds neither an account nor an amount
  // and hands over no payments. The 60 can then only come from the source.
  replaceDocument(db, draft, { ...draft, payments: [] }, ACCOUNTS.owner)
  const kind = editorKindOf(PURCHASE_RETURN)
  const { paying } = edit(kind, await openPurchase(kind, { purchaseSn: draft.ordersSn }))
  expect(paying.totalAlreadyPaid.value).toBe(60)
})

it('goods that went back of another purchase are no second return of this one', async () => {
  const db = connectShop()
  const buy = () => bookPurchase(db, { supplierId, lines }, ACCOUNTS.owner)
  const [bought, another] = [buy(), buy()]
  const purchase = await getPurchase(PURCHASE, readDocument(db, bought).ordersSn)
  const wentBack = async (sourceId?: number) => {
    bookPurchase(db, { kind: 'purchaseReturn', sourceId, supplierId, lines }, ACCOUNTS.owner)
    const [goods] = wayBackOf(purchase.orderGood, await getReturnsSince(purchase.order))
    return goods?.wentBack
  }
  // The three returns are booked one after the other and add up: the first belongs to the other
  // purchase and counts 0, the second brings 10, and the third, which names no purchase, is
  // counted as well and makes 20.
  expect([await wentBack(another), await wentBack(bought), await wentBack()]).toEqual([0, 10, 20])
})

it('what was let off a purchase outlasts the line that its copy corrects', async () => {
  const db = connectShop()
  const booked = readDocument(
    db,
    bookPurchase(db, { supplierId, lines, wipeZero: 8 }, ACCOUNTS.owner),
  )
  // Only a revoked purchase is opened as a correction. A copy of one that stands would take the 8
  // as given by rule, not as a fixed amount.
  revokeDocument(db, booked, ACCOUNTS.owner)
  const { order, orderGood: goodsGroup } = await getPurchase(PURCHASE, booked.ordersSn)
  const kind = editorKindOf(PURCHASE)
  const parts = edit(kind, await openPurchase(kind, { copyOrder: { order, goodsGroup } }))
  parts.store.setQuantity(parts.store.lines[0]!, 11)
  await nextTick()
  // 11 bags at 10 are 110, less the 8 let off.
  expect(parts.amounts.totalInvoiceAmount.value).toBe(102)
})
