// No more leaves the till for a sale than came in for it, and once all is back, she has what she had before.
// The normal run plays one history of eleven. ALL_HISTORIES=1 in the environment plays them all.
import { nextTick } from 'vue'
import { expect, it, vi } from 'vitest'
import { newBackupPlace } from '@/domain/documents/editor/backup'
import { GOODS_TRADE_TYPE } from '@/domain/lines/rules/types'
import { addOneOf } from '@/domain/lines/takeGoods'
import { showConfirm, toastShow } from '@/foundation/platform'
import { registerRooms } from '@/foundation/platform/rooms'
import { add } from '../../../../backend/books/amounts'
import { GOODS } from '../../../../backend/books/catalogue/seed/fixedGoods'
import { readClient } from '../../../../backend/books/clients'
import { balanceAccountId, bookDocument, readDocument } from '../../../../backend/books/documents'
import { accountBalance, clientMoneyDocument } from '../../../../backend/books/money'
import { SETTLEMENT_ACCOUNTS } from '../../../../backend/books/seed/fixed'
import type { Settlement } from '../../../../backend/books/types'
import { connectShop } from '../../../../backend/connectShop'
import type { Database } from '../../../../backend/frame/database'
import { openNotebook, playHistories, type Step } from '../../../../backend/notebook'
import { openOnScreen } from '../../../../backend/openOnScreen'
import { bookPurchase } from '../../../../backend/purchases/seed/bookPurchase'
import { bookSale, seedLine } from '../../../../backend/sales/seed/bookSale'
import { ACCOUNTS } from '../../../../backend/session/accounts'
import { SUPPLIERS } from '../../../../backend/suppliers/seed'
import { getOrder } from '../api'
import { SALE, SALE_RETURN } from '../orderKinds'
import { openReturn } from './opening'
import { type ReturnEditor, useReturnEditor } from './returnEditCtrl'

// Every question is answered with yes, so a save runs through. The calls are kept, and sendAllBack
// reports a question that was asked.
vi.mock('@/foundation/platform', async (load) => ({
  ...(await load<object>()),
  toastShow: vi.fn(),
  showConfirm: vi.fn(async () => true),
}))

registerRooms([{ documentKinds: [SALE, SALE_RETURN] }])

const { owner } = ACCOUNTS
const { id: accountId } = SETTLEMENT_ACCOUNTS.cash
const oddLine = seedLine({ ...GOODS.chips, price: 3.33 }, 10)
const tenBags = [seedLine({ ...GOODS.chips, price: 10 }, 10)]

/** A new client, with a notebook of her own. */
function begin(db: Database, owedBefore: number) {
  vi.mocked(toastShow).mockClear()
  vi.mocked(showConfirm).mockClear()
  const clientId = db.insert('clients', { clientName: '林小雨', createTime: Date.now() })
  const book = openNotebook(owedBefore)
  const owes = () => readClient(db, clientId).balance
  let saleId = 0
  /** What of the ten bags she has not brought back. */
  let left = 10
  /** What goods cost that she has taken in exchange. */
  let otherGoods = 0
  /** Nobody can tell what a receipt has let off the sale that does not name it, so that stands to her credit. */
  let mustWarn = false

  async function noteAsBooked(act: () => unknown) {
    // Takes the difference that act makes to the till and to her balance, so it has to wait for
    // act to end. A sale of 100 with 60 paid is noted as paid 60, owes 40.
    const [tillBefore, owedBefore] = [accountBalance(db, accountId), owes()]
    await act()
    const paid = add(accountBalance(db, accountId), -tillBefore)
    book.note({ paid, owes: add(owes(), -owedBefore) })
  }

  /** Of the sale and its returns. */
  const openOrders = () =>
    db.all<{ orderId: number; amount: number }>(
      `SELECT id AS orderId, receiptRemain AS amount FROM documentAmounts
         WHERE :saleId IN (id, sourceId) AND receiptRemain <> 0`,
      { saleId },
    )

  function bookReceipt(amount: number, discountAmount = 0, settlements: Settlement[] = []) {
    const money = { clientId, accountId, amount, discountAmount, settlements }
    bookDocument(db, clientMoneyDocument({ kind: 'receipt', ...money }), owner)
  }

  function payInAdvance(amount: number) {
    bookReceipt(amount)
    book.noteUnnamed(amount)
  }

  /** A discount or a bonus lowers what she owes, but no money comes in with it. */
  function credit(amount: number) {
    book.owed.since = add(book.owed.since, -amount)
  }

  function topUp(amount: number, bonus: number) {
    const money = { clientId, accountId, amount, discountAmount: bonus }
    bookDocument(db, clientMoneyDocument({ kind: 'deposit', ...money }), owner)
    book.noteUnnamed(amount)
    credit(bonus)
  }

  /** Tells whether there was anything to settle. */
  function settle({ letOff = 0, isNamed = true }): boolean {
    const settlements = isNamed ? openOrders() : []
    // A named receipt settles the open amounts of this sale and its returns, an unnamed one her
    // whole balance. With 100 due and 10 let off, 90 comes in and 100 is settled.
    const due = isNamed ? add(...settlements.map(({ amount }) => amount)) : owes()
    const amount = add(due, -letOff)
    if (amount <= 0) return false
    bookReceipt(amount, letOff, settlements)
    if (isNamed) book.note({ paid: amount, owes: -due })
    else {
      // Kept from before the money is noted. If book.paid has grown afterwards, some of the
      // unnamed money went to this sale, and what was let off with it may concern the sale too.
      const { paid } = book
      book.noteUnnamed(amount)
      credit(letOff)
      mustWarn = letOff > 0 && book.paid > paid
    }
    return true
  }

  function sellElse(amount: number, paid: number) {
    const lines = [seedLine({ ...GOODS.tissue, price: amount }, 1)]
    bookSale(db, { clientId, lines, paid }, owner)
  }

  function takeInHand(): boolean {
    // A balance below zero is money she has in hand. Paying it out brings the balance back to 0,
    // so the notebook adds the same amount to what she owes.
    const amount = -owes()
    if (amount <= 0) return false
    bookDocument(db, clientMoneyDocument({ kind: 'refund', clientId, accountId, amount }), owner)
    book.owed.since = add(book.owed.since, amount)
    return true
  }

  function buyElse(amount: number, paid: number) {
    sellElse(amount, paid)
    // An order of 50 on credit adds 50 to her debt, one paid in cash adds 50 − 50 = 0. Neither
    // touches saleId.
    book.owed.since = add(book.owed.since, amount, -paid)
  }

  /** As the screens do it: from the sale's page to the editor, what comes back, and the button. */
  async function bringBack(quantity: number, swap?: (editor: ReturnEditor) => unknown) {
    const { order, orderGood: goodsGroup } = await getOrder(readDocument(db, saleId).ordersSn)
    const opening = await openReturn({ copyOrder: { order, goodsGroup }, formPage: 'saleDetail' })
    const editor = openOnScreen(() => useReturnEditor(opening, newBackupPlace('return')))
    editor.store.setQuantity(editor.store.lines[0]!, quantity)
    await swap?.(editor)
    // Lets Vue carry out the updates that the changed lines have set off before the return is
    // saved.
    await nextTick()
    await noteAsBooked(editor.save.complete)
    editor.close()
    // A save that was refused or ended in another message fails here, before the bags are counted
    // as returned.
    expect(toastShow).toHaveBeenLastCalledWith('退货成功！', expect.anything())
    left -= quantity
  }

  const swapForTheSame = () =>
    bringBack(2, ({ store }) => {
      // The copy is expected right behind its original. It becomes a sold line of 2, so two bags
      // go out as two come back, and left is raised here by what bringBack then takes off.
      store.copyLine(store.lines[0]!)
      const copy = store.lines[1]!
      store.setType(copy, GOODS_TRADE_TYPE.WHOLESALE)
      store.setQuantity(copy, 2)
      left += 2
    })

  const exchange = () =>
    bringBack(2, async ({ store, header }) => {
      const context = { partyId: clientId, storehouseId: header.depotId }
      const goodsSn = await addOneOf({ store, context }, GOODS.candle.id)
      // Looked up by its number rather than by its place among the lines.
      const candles = store.lines.find((line) => line.goodsSn === goodsSn)!
      store.setType(candles, GOODS_TRADE_TYPE.WHOLESALE)
      store.setQuantity(candles, 10)
      // Ten candles at their list price are what she may rightly have paid in the end, and
      // sendAllBack passes that to the notebook.
      otherGoods = 10 * GOODS.candle.price
    })

  // Debt comes from another sale on credit, money in hand from a receipt that names no sale.
  // Neither is noted, as the notebook was opened with owedBefore.
  if (owedBefore > 0) sellElse(owedBefore, 0)
  if (owedBefore < 0) bookReceipt(-owedBefore)

  return {
    book,
    sell: (terms: Partial<Parameters<typeof bookSale>[1]>) =>
      noteAsBooked(() => {
        saleId = bookSale(db, { clientId, lines: tenBags, ...terms }, owner)
      }),
    // Paid from another account than the cash till, so noteAsBooked sees no money come in.
    payFromBalance: (paid: number) => ({ accountId: balanceAccountId(db), paid }),
    payInAdvance,
    topUp,
    settle,
    takeInHand,
    buyElse,
    bringBack,
    swapForTheSame,
    exchange,
    async sendAllBack(parts: number) {
      // Each part takes an even share rounded down, and the last takes the rest: 10 bags in 3
      // parts go back as 3, 3 and 4.
      for (let part = parts; part > 0; part--) {
        await bringBack(Math.floor(left / part))
        // Checked after each part, since a later one could hide that too much was paid out in
        // between.
        if (book.paid < 0) return `${-book.paid} more goes out than came in`
      }
      expect(owes()).toBeCloseTo(add(...Object.values(book.owed)))
      const isWarned = vi.mocked(toastShow).mock.calls.some(([text]) => text.includes('请核对'))
      if (mustWarn && !isWarned) return 'nobody is told to check what is paid out'
      const [question] = vi.mocked(showConfirm).mock.calls
      // Gives a text for what went wrong and nothing when all is well. The notebook's objection
      // goes before a question the user was asked.
      return book.objection(otherGoods) ?? (question && `the user is asked “${question[0]}”`)
    },
  }
}

type Steps = Record<string, Step<ReturnType<typeof begin>>>

/**
 * Above zero is what she owes before the sale, below zero what the shop holds for her.
 */
const BEFORE = { nothing: 0, 'a debt of 50': 50, '40 in hand': -40, '150 in hand': -150 }

/**
 * The ways to sell the ten bags. The last two need money in hand: with 40, one takes 60 in cash
 * and the other 40 from the balance; with 150, they take 0 and 100. Without any they give false
 * and book nothing.
 */
const SOLD: Steps = {
  'paid in full': ({ sell }) => sell({}),
  'paid with 60': ({ sell }) => sell({ paid: 60 }),
  'for 33.30, less 0.30': ({ sell }) => sell({ lines: [oddLine], wipeZero: 0.3 }),
  'on credit': ({ sell }) => sell({ paid: 0 }),
  'paid in full, less 3': ({ sell }) => sell({ wipeZero: 3 }),
  'on credit, rounded up by 0.50': ({ sell }) => sell({ wipeZero: -0.5, paid: 0 }),
  'paid but for her money in hand': ({ sell }, inHand) =>
    inHand > 0 && sell({ paid: Math.max(100 - inHand, 0) }),
  'paid by 余额支付': ({ sell, payFromBalance }, inHand) =>
    inHand > 0 && sell(payFromBalance(Math.min(inHand, 100))),
}

/**
 * What may happen between the sale and the final returns. Steps that find nothing to settle or pay
 * out give false.
 */
const SINCE: Steps = {
  nothing: () => true,
  'a receipt for it': ({ settle }) => settle({}),
  'a receipt for it, 10 off': ({ settle }) => settle({ letOff: 10 }),
  'a receipt': ({ settle }) => settle({ isNamed: false }),
  'a receipt, 10 off': ({ settle }) => settle({ isNamed: false, letOff: 10 }),
  '300 in advance': ({ payInAdvance }) => payInAdvance(300),
  'a top-up of 60 with a bonus of 40': ({ topUp }) => topUp(60, 40),
  'a receipt for it, and 300 in advance': ({ settle, payInAdvance }) =>
    settle({}) && payInAdvance(300),
  'all that she has in hand is paid out': ({ takeInHand }) => takeInHand(),
  'another order on credit': ({ buyElse }) => buyElse(50, 0),
  'another order for cash': ({ buyElse }) => buyElse(50, 50),
  'a return of 5': ({ bringBack }) => bringBack(5),
  'a return of 5, and a receipt for it, 10 off': async ({ bringBack, settle }) => {
    // The return has to be booked first, because settle reads what is still open at that moment.
    await bringBack(5)
    return settle({ letOff: 10 })
  },
  'an exchange': ({ exchange }) => exchange(),
  'a swap for the same goods': ({ swapForTheSame }) => swapForTheSame(),
}

vi.setConfig({ testTimeout: 600_000 })

it.each(Object.entries(BEFORE))(
  'a client with %s gets back what she paid',
  async (_, owedBefore) => {
    const db = connectShop()
    // A history that ends early leaves the goods with her.
    const lines = [seedLine(GOODS.chips, 9999)]
    bookPurchase(db, { supplierId: SUPPLIERS.plain.id, lines }, owner)
    // Every history gets a new client in the same shop, so balances do not mix while the stock is
    // shared.
    const begun = () => begin(db, owedBefore)
    // Compared with an empty list, so a failure shows what the histories had to object to.
    expect(await playHistories({ owedBefore, steps: [SOLD, SINCE], begin: begun })).toEqual([])
  },
)
