import { expect, it, vi } from 'vitest'
import { toastShow } from '@/foundation/platform'
import { registerRooms } from '@/foundation/platform/rooms'
import { GOODS } from '../../../../backend/books/catalogue/seed/fixedGoods'
import { bookDocument, readDocument } from '../../../../backend/books/documents'
import { supplierMoneyDocument } from '../../../../backend/books/money'
import { SETTLEMENT_ACCOUNTS } from '../../../../backend/books/seed/fixed'
import { connectShop } from '../../../../backend/connectShop'
import type { Database } from '../../../../backend/frame/database'
import { bookPurchase } from '../../../../backend/purchases/seed/bookPurchase'
import { seedLine } from '../../../../backend/sales/seed/bookSale'
import { ACCOUNTS } from '../../../../backend/session/accounts'
import { SUPPLIERS } from '../../../../backend/suppliers/seed'
import { getPurchase } from '../api'
import { PURCHASE, PURCHASE_RETURN } from '../kinds'
import { editorKindOf } from './editorKind'
import { openPurchase } from './opening'

registerRooms([{ documentKinds: [PURCHASE, PURCHASE_RETURN] }])

vi.mock('@/foundation/platform', async (load) => ({
  ...(await load<object>()),
  toastShow: vi.fn(),
}))

const { id: supplierId } = SUPPLIERS.plain
const lines = [seedLine({ ...GOODS.chips, price: 10 }, 10)]

async function copyAsReturn(db: Database, purchaseId: number) {
  const { order, orderGood: goodsGroup } = await getPurchase(
    PURCHASE,
    readDocument(db, purchaseId).ordersSn,
  )
  return openPurchase(editorKindOf(PURCHASE_RETURN), { copyOrder: { order, goodsGroup } })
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
  'of a purchase for 100 on credit, with %d paid beside it, %d stays off its return',
  async (paid, left) => {
    const db = connectShop()
    const purchaseId = bookPurchase(db, { supplierId, lines, paid: 0 }, ACCOUNTS.owner)
    const money = { supplierId, accountId: SETTLEMENT_ACCOUNTS.cash.id, amount: paid }
    if (paid) bookDocument(db, supplierMoneyDocument({ kind: 'payment', ...money }), ACCOUNTS.owner)
    expect((await copyAsReturn(db, purchaseId)).neverPaid).toBe(left)
  },
)

it('an earlier return may have lowered what is open, so the user is told to check', async () => {
  vi.mocked(toastShow).mockClear()
  const db = connectShop()
  const purchaseId = bookPurchase(db, { supplierId, lines, paid: 60 }, ACCOUNTS.owner)
  await copyAsReturn(db, purchaseId)
  expect(toastShow).not.toHaveBeenCalled()
  bookPurchase(db, { kind: 'purchaseReturn', supplierId, lines, paid: 60 }, ACCOUNTS.owner)
  bookPurchase(db, { supplierId, lines, paid: 0 }, ACCOUNTS.owner)
  await copyAsReturn(db, purchaseId)
  expect(toastShow).toHaveBeenCalledOnce()
})
