// No more comes back from a supplier for a purchase than he was paid for it, and once all is back, he is owed what he was before.
// The normal run plays one history of eleven. ALL_HISTORIES=1 in the environment plays them all.
import { nextTick } from 'vue'
import { expect, it, vi } from 'vitest'
import { newBackupPlace } from '@/domain/documents/editor/backup'
import { showConfirm, toastShow } from '@/foundation/platform'
import { registerRooms } from '@/foundation/platform/rooms'
import { add } from '../../../../backend/books/amounts'
import { GOODS } from '../../../../backend/books/catalogue/seed/fixedGoods'
import { bookDocument, readDocument } from '../../../../backend/books/documents'
import { supplierMoneyDocument } from '../../../../backend/books/money'
import { SETTLEMENT_ACCOUNTS } from '../../../../backend/books/seed/fixed'
import { readSupplier } from '../../../../backend/books/suppliers'
import { connectShop } from '../../../../backend/connectShop'
import type { Database } from '../../../../backend/frame/database'
import { openNotebook, playHistories, type Step } from '../../../../backend/notebook'
import { openOnScreen } from '../../../../backend/openOnScreen'
import { bookPurchase, type SeedPurchase } from '../../../../backend/purchases/seed/bookPurchase'
import { seedLine } from '../../../../backend/sales/seed/bookSale'
import { ACCOUNTS } from '../../../../backend/session/accounts'
import { getPurchase } from '../api'
import { PURCHASE, PURCHASE_RETURN } from '../kinds'
import { editorKindOf } from './editorKind'
import { openPurchase } from './opening'
import { usePurchaseEditor } from './purchaseEditCtrl'

// Here the user says yes, so a question does not stop a return from being saved. sendAllBack looks
// up afterwards whether one was asked.
vi.mock('@/foundation/platform', async (load) => ({
  ...(await load<object>()),
  toastShow: vi.fn(),
  showConfirm: vi.fn(async () => true),
}))

registerRooms([{ documentKinds: [PURCHASE, PURCHASE_RETURN] }])

const { owner } = ACCOUNTS
const { id: accountId } = SETTLEMENT_ACCOUNTS.bank
const tenBags = [seedLine({ ...GOODS.chips, price: 10 }, 10)]
/**
 * Ten at 3.33 are 33.30, a total that does not come out even.
 */
const oddLine = seedLine({ ...GOODS.chips, price: 3.33 }, 10)

/** A new supplier, with a notebook of his own. */
function begin(db: Database, owedBefore: number) {
  // Each history starts here, so only its own questions count at the end.
  vi.mocked(showConfirm).mockClear()
  const supplierId = db.insert('suppliers', { supplierName: '顺达食品', createTime: Date.now() })
  const book = openNotebook(owedBefore)
  const owed = () => readSupplier(db, supplierId).balance
  // All accounts are added up, so it does not matter which one a payment used. The rounding takes
  // off what floating point leaves behind.
  const tills = () => db.value<number>('SELECT round(total(balance), 6) FROM accountBalances') ?? 0
  let purchaseId = 0
  /** What of the ten bags has not gone back. */
  let left = 10

  async function noteAsBooked(act: () => unknown) {
    // What a step did is read from the books, as the difference before and after. A purchase of
    // 100 with 60 paid gives paid 60 and owes 40; for a return, money that comes in makes paid
    // negative.
    const [tillBefore, owedBefore] = [tills(), owed()]
    await act()
    const paid = add(tillBefore, -tills())
    book.note({ paid, owes: add(owed(), -owedBefore) })
  }

  function bookPayment(amount: number, discountAmount = 0) {
    const money = { supplierId, accountId, amount, discountAmount }
    bookDocument(db, supplierMoneyDocument({ kind: 'payment', ...money }), owner)
  }

  function payInAdvance(amount: number) {
    bookPayment(amount)
    // This money names no purchase, so it is noted apart from what was paid with the purchase
    // itself.
    book.noteUnnamed(amount)
  }

  /** Tells whether there was anything to pay. */
  function settle(letOff = 0): boolean {
    // Of 40 owed with 10 let off, 30 are paid, and the 10 are noted separately because no money
    // left the till for them. If no more is owed than is let off, nothing is booked.
    const amount = add(owed(), -letOff)
    if (amount <= 0) return false
    bookPayment(amount, letOff)
    book.noteUnnamed(amount)
    book.noteUnnamed(letOff, false)
    return true
  }

  function takeBackAdvance(): boolean {
    // A negative balance is money that he holds for the shop: -40 lets 40 come back.
    const amount = -owed()
    if (amount <= 0) return false
    const money = { supplierId, accountId, amount }
    bookDocument(db, supplierMoneyDocument({ kind: 'supplierRefund', ...money }), owner)
    // Getting 40 back lifts the balance from -40 to 0, so what is owed since grows by 40.
    book.owed.since = add(book.owed.since, amount)
    return true
  }

  const buyElse = (amount: number, paid: number) =>
    bookPurchase(
      db,
      { supplierId, lines: [seedLine({ ...GOODS.tissue, price: amount }, 1)], paid },
      owner,
    )

  function buyMore(amount: number, paid: number) {
    buyElse(amount, paid)
    // Noted outside the purchase under test: 50 on credit adds 50, 50 for cash adds nothing.
    book.owed.since = add(book.owed.since, amount, -paid)
  }

  /** As the screens do it: from the purchase's page to the editor, what goes back, and the button. */
  async function sendBack(quantity: number) {
    // Fetched anew for each part, so a later return sees what the earlier ones and the payments
    // between them have changed.
    const { order, orderGood } = await getPurchase(PURCHASE, readDocument(db, purchaseId).ordersSn)
    const kind = editorKindOf(PURCHASE_RETURN)
    const opening = await openPurchase(kind, { copyOrder: { order, goodsGroup: orderGood } })
    const editor = openOnScreen(() =>
      usePurchaseEditor(kind, opening, newBackupPlace(kind.backupName)),
    )
    editor.store.setQuantity(editor.store.lines[0]!, quantity)
    // Lets the amounts that follow the quantity settle before the order is saved.
    await nextTick()
    await noteAsBooked(editor.save.complete)
    editor.close()
    // A return that was not saved stops the history here, before it is counted as gone back.
    expect(toastShow).toHaveBeenLastCalledWith('退货成功！', expect.anything())
    left -= quantity
  }

  // The opening balance is made with real documents, a purchase on credit or a payment. It is not
  // noted, since the notebook was opened with it.
  if (owedBefore > 0) buyElse(owedBefore, 0)
  if (owedBefore < 0) bookPayment(-owedBefore)

  return {
    // The terms come last, so a history can replace the ten bags as well as the payment. The id is
    // kept for sendBack.
    buy: (terms: Partial<SeedPurchase>) =>
      noteAsBooked(() => {
        purchaseId = bookPurchase(db, { supplierId, lines: tenBags, ...terms }, owner)
      }),
    payInAdvance,
    settle,
    takeBackAdvance,
    buyMore,
    sendBack,
    async sendAllBack(parts: number) {
      // Shares what is left over the parts still to come: 10 in three parts goes back as 3, 3 and
      // 4. The last part divides by 1, so nothing stays behind.
      for (let part = parts; part > 0; part--) {
        await sendBack(Math.floor(left / part))
        if (book.paid < 0) return `${-book.paid} more comes back than was paid`
      }
      // The notebook's entries must add up to the supplier's real balance.
      expect(owed()).toBeCloseTo(add(...Object.values(book.owed)))
      const [question] = vi.mocked(showConfirm).mock.calls
      // A text is an objection, and undefined means that the history holds. So even a harmless
      // question to the user counts against it.
      return book.objection() ?? (question && `the user is asked “${question[0]}”`)
    },
  }
}

type Steps = Record<string, Step<ReturnType<typeof begin>>>

/**
 * Positive is owed to the supplier, negative is what he holds in advance.
 */
const BEFORE = { nothing: 0, '50 owed': 50, '40 in advance': -40, '150 in advance': -150 }

/**
 * The ways to buy. The last one pays only what his advance does not cover, 60 with 40 in advance
 * and 0 with 150, and gives false if he holds nothing.
 */
const BOUGHT: Steps = {
  'paid in full': ({ buy }) => buy({}),
  'paid with 60': ({ buy }) => buy({ paid: 60 }),
  'for 33.30, less 0.30': ({ buy }) => buy({ lines: [oddLine], wipeZero: 0.3 }),
  'on credit': ({ buy }) => buy({ paid: 0 }),
  'paid in full, less 3': ({ buy }) => buy({ wipeZero: 3 }),
  'on credit, rounded up by 0.50': ({ buy }) => buy({ wipeZero: -0.5, paid: 0 }),
  'paid but for what he holds': ({ buy }, inAdvance) =>
    inAdvance > 0 && buy({ paid: Math.max(100 - inAdvance, 0) }),
}

/**
 * What may happen between the purchase and its full return. A step gives false when there was
 * nothing to pay or take back.
 */
const SINCE: Steps = {
  nothing: () => true,
  'a payment': ({ settle }) => settle(),
  'a payment, 10 off': ({ settle }) => settle(10),
  '300 in advance': ({ payInAdvance }) => payInAdvance(300),
  'his advance taken back': ({ takeBackAdvance }) => takeBackAdvance(),
  'another purchase on credit': ({ buyMore }) => buyMore(50, 0),
  'another purchase for cash': ({ buyMore }) => buyMore(50, 50),
  'a payment, and another purchase on credit': ({ settle, buyMore }) => {
    // The answer is that of the payment; the purchase after it is booked either way.
    const isPaid = settle()
    buyMore(50, 0)
    return isPaid
  },
  'a return of 5': ({ sendBack }) => sendBack(5),
  'a return of 5, and a payment, 10 off': async ({ sendBack, settle }) => {
    await sendBack(5)
    return settle(10)
  },
  'a return of 3, and 300 in advance': async ({ sendBack, payInAdvance }) => {
    await sendBack(3)
    payInAdvance(300)
  },
}

// Ten minutes, since one test plays many histories in a row.
vi.setConfig({ testTimeout: 600_000 })

it.each(Object.entries(BEFORE))(
  'a supplier with %s pays back what he got',
  async (_, owedBefore) => {
    // The histories of one test share this shop, which is why each brings a new supplier and the
    // tills are compared before and after.
    const db = connectShop()
    const begun = () => begin(db, owedBefore)
    expect(await playHistories({ owedBefore, steps: [BOUGHT, SINCE], begin: begun })).toEqual([])
  },
)
