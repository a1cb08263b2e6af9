import { expect, it } from 'vitest'
import { registerRooms } from '@/foundation/platform/rooms'
import { GOODS } from '../../../../backend/books/catalogue/seed/fixedGoods'
import { bookDocument, readDocument } from '../../../../backend/books/documents'
import { supplierMoneyDocument } from '../../../../backend/books/money'
import { SETTLEMENT_ACCOUNTS } from '../../../../backend/books/seed/fixed'
import { connectShop } from '../../../../backend/connectShop'
import { bookPurchase } from '../../../../backend/purchases/seed/bookPurchase'
import { seedLine } from '../../../../backend/sales/seed/bookSale'
import { ACCOUNTS } from '../../../../backend/session/accounts'
import { SUPPLIERS } from '../../../../backend/suppliers/seed'
import { getPurchase } from '../api'
import { PURCHASE, PURCHASE_RETURN } from '../kinds'
import { editorKindOf } from './editorKind'
import { openPurchase } from './opening'

registerRooms([{ documentKinds: [PURCHASE, PURCHASE_RETURN] }])

it.each([
  [0, 100],
  [70, 30],
  [100, 0],
  // He holds more for the shop than the goods cost, and goes on doing so.
  [210, 100],
])(
  'of a purchase for 100 on credit, with %d paid beside it, %d stays off its return',
  async (paid, left) => {
    const db = connectShop()
    const { id: supplierId } = SUPPLIERS.plain
    const lines = [seedLine({ ...GOODS.chips, price: 10 }, 10)]
    const { ordersSn } = readDocument(
      db,
      bookPurchase(db, { supplierId, lines, paid: 0 }, ACCOUNTS.owner),
    )
    const money = { supplierId, accountId: SETTLEMENT_ACCOUNTS.cash.id, amount: paid }
    if (paid) bookDocument(db, supplierMoneyDocument({ kind: 'payment', ...money }), ACCOUNTS.owner)

    const { order, orderGood: goodsGroup } = await getPurchase(PURCHASE, ordersSn)
    const copyOrder = { order, goodsGroup }
    const opened = await openPurchase(editorKindOf(PURCHASE_RETURN), { copyOrder })
    expect(opened.neverPaid).toBe(left)
  },
)
