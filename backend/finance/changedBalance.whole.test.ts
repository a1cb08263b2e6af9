/*
 * Checks what the money window does when the books change between its opening and its saving. Each
 * case opens the window on a debt or credit, lets a colleague change the books, saves, and saves
 * again if nothing was booked. The change in the till then shows how much was really paid. The
 * confirmation is mocked, so the test chooses the answer.
 */
import { expect, it, vi } from 'vitest'
import type { PartyKind } from '@/domain/ledger/partyKind'
import { CLIENT } from '@/features/clients/partyKind'
import { SUPPLIER } from '@/features/suppliers/partyKind'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { showConfirm } from '@/foundation/platform'
import { GOODS } from '../books/catalogue/seed/fixedGoods'
import { askedFor, bookDocument, readDocument, replaceDocument } from '../books/documents'
import {
  accountBalance,
  type ClientMoney,
  clientMoneyDocument,
  setOpeningDebt,
  setSupplierOpeningDebt,
} from '../books/money'
import { CLIENTS, SETTLEMENT_ACCOUNTS } from '../books/seed/fixed'
import { connectShop } from '../connectShop'
import type { Database } from '../frame/database'
import { bookSale, seedLine } from '../sales/seed/bookSale'
import { ACCOUNTS } from '../session/accounts'
import { SUPPLIERS } from '../suppliers/seed'
import { openMoneyWindow } from './moneyWindow'

vi.mock('@/foundation/platform', async (load) => ({
  ...(await load<object>()),
  showConfirm: vi.fn(),
  // Its timer would ring after the page has gone.
  toastShow: vi.fn(),
}))

const { plain, debtor, prepaid } = CLIENTS
const clientId = plain.id
const { id: accountId } = SETTLEMENT_ACCOUNTS.cash

/**
 * Sells one piece at the given price with nothing paid, so the whole price is added to her debt.
 */
function sell(db: Database, price: number) {
  const lines = [seedLine({ ...GOODS.tissue, price }, 1)]
  return readDocument(db, bookSale(db, { clientId, lines, paid: 0 }, ACCOUNTS.owner))
}

type Correct = (changed: Partial<ClientMoney>) => void
/** What a colleague does while the window is open. */
const MEANWHILE = {
  // The credit now names the order, so 65 − 40 = 25 is left on it, the same sum that the window
  // shows.
  linked: (correct: Correct, orderId: number) =>
    correct({ settlements: [{ orderId, amount: 40 }] }),
  // The credit goes to another client, so she owes the whole 65 again.
  moved: (correct: Correct) => correct({ clientId: debtor.id }),
  // With only 4 paid she owes 65 − 4 = 61, and after 25 are received 36 stay open.
  lowered: (correct: Correct) => correct({ amount: 4 }),
  'left, and more is sold': (_: Correct, _orderId: number, db: Database) => sell(db, 100),
}

// She owes 65 for an order, and has paid 40 without its number. "All" is what she owes but for a second order.
it.each<[keyof typeof MEANWHILE, string, 'the order' | 'all', number, number]>([
  ['linked', '返回核对', 'the order', 25, 0],
  ['linked', '返回核对', 'all', 25, 0],
  ['moved', '返回核对', 'the order', 25, 40],
  ['moved', '返回核对', 'all', 65, 0],
  ['moved', '继续收款', 'the order', 25, 40],
  ['lowered', '返回核对', 'the order', 25, 36],
  ['lowered', '继续收款', 'all', 25, 36],
  ['left, and more is sold', '继续收款', 'the order', 25, 0],
])(
  'where her credit is %s, and the answer %s, %s is paid with %d, and %d stays open',
  async (change, answer, asked, received, open) => {
    const db = connectShop()
    ServerConfig.companyConfigData = { receiptWholesaleAvailable: 1 }
    vi.mocked(showConfirm).mockResolvedValue(answer === '继续收款')
    const { id: orderId, ordersSn } = sell(db, 65)
    const credit = { kind: 'receipt', clientId, accountId, amount: 40 } as const
    const creditId = bookDocument(db, clientMoneyDocument(credit), ACCOUNTS.owner)
    const correct: Correct = (changed) => {
      const corrected = clientMoneyDocument({ ...credit, ...changed })
      replaceDocument(db, readDocument(db, creditId), corrected, ACCOUNTS.owner)
    }
    // For "all", a second order of 30 brings her debt to 65 + 30 − 40 = 55. Taking that order out
    // of the window leaves 25 again.
    const second = asked === 'all' ? sell(db, 30) : undefined

    const window = await openMoneyWindow(CLIENT, clientId, second ? undefined : ordersSn)
    if (second) {
      await window.form.settleAll()
      window.form.removeOrder(second.ordersSn)
    }
    expect(window.form.amounts.value.receiptAmount).toBe(25)
    MEANWHILE[change](correct, orderId, db)
    // Read after the colleague's change, as lowering the credit from 40 to 4 moves the till by
    // itself.
    const inTill = accountBalance(db, accountId)
    await window.save()
    // After 返回核对 the first save books nothing and the window stays open. The second pays what is
    // asked by then, such as 65 where the credit was moved and all is to be paid.
    if (!window.isBooked()) await window.save()

    expect(window.isBooked()).toBe(true)
    expect(accountBalance(db, accountId) - inTill).toBe(received)
    expect(askedFor(db, [readDocument(db, orderId)])(orderId)).toBe(open)
  },
)

// The last number is the change in the till, negative because money goes out: 70 to the supplier,
// who is owed just that by then, and 30 back to the client.
it.each<[string, PartyKind, number, 0 | 1, (db: Database) => void, number]>([
  [
    'a supplier whom a colleague has paid in part',
    SUPPLIER,
    SUPPLIERS.creditor.id,
    0,
    (db) =>
      setSupplierOpeningDebt(db, { supplierId: SUPPLIERS.creditor.id, owed: 70 }, ACCOUNTS.owner),
    -70,
  ],
  [
    'a client whose credit a colleague has lowered',
    CLIENT,
    prepaid.id,
    1,
    (db) => setOpeningDebt(db, { clientId: prepaid.id, needAmount: 20 }, ACCOUNTS.owner),
    -30,
  ],
])('pays %s no more than is left', async (_, partyKind, partyId, payOrCharge, change, paid) => {
  const db = connectShop()
  // The answer stays no for both saves, so the second can book only if the window has taken over
  // the new sum and has nothing left to ask.
  vi.mocked(showConfirm).mockResolvedValue(false)
  const window = await openMoneyWindow(partyKind, partyId)
  window.form.said.payOrCharge = payOrCharge
  await window.form.settleAll()
  change(db)
  const inTill = accountBalance(db, accountId)
  await window.save()
  expect(window.isBooked()).toBe(false)
  await window.save()
  expect(window.isBooked()).toBe(true)
  expect(accountBalance(db, accountId) - inTill).toBe(paid)
})
