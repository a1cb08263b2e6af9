// The same money ends in the same books, whoever receives it and in however many parts.
import { expect, it, vi } from 'vitest'
import { CLIENT } from '@/features/clients/partyKind'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { showConfirm } from '@/foundation/platform'
import { GOODS } from '../books/catalogue/seed/fixedGoods'
import { add } from '../books/amounts'
import { readClient } from '../books/clients'
import { askedFor, bookDocument, readDocument } from '../books/documents'
import { accountBalance, clientMoneyDocument, setOpeningDebt } from '../books/money'
import { SETTLEMENT_ACCOUNTS } from '../books/seed/fixed'
import type { NewDocument } from '../books/types'
import { connectShop } from '../connectShop'
import type { Database } from '../frame/database'
import { someOf } from '../histories'
import { bookSale, seedLine } from '../sales/seed/bookSale'
import { ACCOUNTS } from '../session/accounts'
import { openMoneyWindow } from './moneyWindow'

vi.mock('@/foundation/platform', async (load) => ({
  ...(await load<object>()),
  showConfirm: vi.fn(),
  // Its timer would ring after the page has gone.
  toastShow: vi.fn(),
}))

const { id: accountId } = SETTLEMENT_ACCOUNTS.cash
const byOwner = ACCOUNTS.owner

function trade(db: Database, clientId: number, price: number, more: Partial<NewDocument> = {}) {
  const lines = [seedLine({ ...GOODS.tissue, price }, 1)]
  return bookSale(db, { clientId, paid: 0, lines, ...more }, byOwner)
}

type Act = (db: Database, clientId: number, orderId?: number) => unknown

const giveBack =
  (price: number): Act =>
  (db, clientId, sourceId) =>
    trade(db, clientId, price, { kind: 'saleReturn', sourceId })

const pay =
  (amount: number, discountAmount = 0): Act =>
  (db, clientId, orderId) => {
    // What is let off settles the order too: 20 paid and 5 let off settle 25. Without an order the
    // money is booked with no settlement.
    const settlements = orderId ? [{ orderId, amount: amount + discountAmount }] : []
    const money = { clientId, accountId, amount, discountAmount, settlements }
    bookDocument(db, clientMoneyDocument({ kind: 'receipt', ...money }), byOwner)
  }

const haveOldDebt: Act = (db, clientId) => setOpeningDebt(db, { clientId, needAmount: 20 }, byOwner)

/** What happened, by how much it lessens what she owes, and for which of her orders. */
type Event = [act: Act, off: number, order?: 0 | 1]

const nothing: Event = [() => undefined, 0]

const BEFORE: Record<string, Event> = {
  nothing,
  'an old debt': [haveOldDebt, -20],
  'money in hand': [pay(30), 30],
  'a credit for goods of old': [giveBack(10), 10],
}

const SINCE: Record<string, Event> = {
  nothing,
  'a part of the first is back': [giveBack(10), 10, 0],
  'the second is back': [giveBack(40), 40, 1],
  'some is paid': [pay(25), 25],
  'a part of the second is paid': [pay(25), 25, 1],
  'a part of the first is paid, and some let off': [pay(20, 5), 25, 0],
}

interface Part {
  /** One of her two orders, or her own page. */
  from?: 0 | 1
  /** All that is asked for, unless it is typed. */
  sum?: number
  letOff?: number
  /** On another phone, where the window was open before the first part was booked. Who is asked there says this. */
  otherSays?: '返回核对' | '继续收款'
}

const PARTS: Part[] = ([undefined, 0, 1] as const).flatMap((from) => [
  { from },
  { from, letOff: 5 },
  { from, sum: 10 },
  { from, sum: 25, letOff: 5 },
])

/**
 * Only parts with a typed sum are also played on another phone, once with each answer. That makes
 * 12 + 6 × 2 = 24 second parts.
 */
const SECOND: Part[] = [
  ...PARTS,
  ...PARTS.filter(({ sum }) => sum).flatMap((part): Part[] => [
    { ...part, otherSays: '返回核对' },
    { ...part, otherSays: '继续收款' },
  ]),
]

/**
 * Six events, 12 first parts and 24 second ones make 1,728 histories.
 */
const HISTORIES = Object.keys(SINCE).flatMap((since) =>
  PARTS.flatMap((first) => SECOND.map((second) => ({ since, parts: [first, second] }))),
)

/** What she owes in all, and of her orders what is not paid by their names. All else pays the oldest. */
class Notebook {
  /**
   * Both orders, 60 and 40, are counted from the start, though play books them only after the
   * first event.
   */
  owed = 100
  private readonly open = [60, 40]

  /**
   * Money without an order lowers only the total; asked then works out which order it has paid.
   */
  lessen(off: number, order?: 0 | 1) {
    this.owed -= off
    if (order !== undefined) this.open[order]! -= off
  }

  /**
   * The second order takes its share of the debt first, so whatever was paid without a name comes
   * off the first. With 30 in hand she owes 70: the second asks for 40, the first for 70 − 40 =
   * 30. Without an order the answer is the total, where a credit counts as 0.
   */
  asked(order?: 0 | 1) {
    const owed = Math.max(this.owed, 0)
    const second = Math.min(this.open[1]!, owed)
    return [Math.min(this.open[0]!, owed - second), second, owed][order ?? 2]!
  }
}

/**
 * Plays one history in the books and in the notebook side by side, and compares them after each
 * payment. Each history gets a new client, so the debts of earlier ones do not mix with hers.
 */
async function play(db: Database, before: Event, since: Event, parts: Part[]) {
  const clientId = db.insert('clients', { clientName: '林小雨', createTime: Date.now() })
  const notebook = new Notebook()
  const orders: number[] = []
  const happen = ([act, off, order]: Event) => {
    act(db, clientId, order === undefined ? undefined : orders[order])
    notebook.lessen(off, order)
  }
  happen(before)
  orders.push(trade(db, clientId, 60), trade(db, clientId, 40))
  happen(since)

  const openFor = async ({ from, sum }: Part) => {
    const ordersSn = from === undefined ? undefined : readDocument(db, orders[from]!).ordersSn
    const window = await openMoneyWindow(CLIENT, clientId, ordersSn)
    if (from === undefined && !sum) await window.form.settleAll()
    return { ...window, asked: notebook.asked(from), owed: notebook.owed }
  }
  // These windows open before any part is booked, and keep what was asked and owed then. A part
  // without otherSays leaves undefined here, and its window opens when its turn comes.
  const onOthers = await Promise.all(parts.map((part) => part.otherSays && openFor(part)))

  for (const [place, part] of parts.entries()) {
    const { form, save, asked, owed, ...window } = onOthers[place] || (await openFor(part))
    const { from, sum, letOff = 0, otherSays } = part
    const proposed = form.amounts.value.receiptAmount ?? 0
    if (from !== undefined || !sum) expect(proposed, 'proposed').toBe(asked)
    if (asked === 0) {
      window.close()
      continue
    }
    if (letOff) form.typeAmount('discountAmount', letOff)
    if (sum) form.typeAmount('receiptAmount', sum)
    // If 60 is asked and 5 let off, 55 is received and 60 comes off her debt.
    const received = sum ?? Math.max(asked - letOff, 0)
    const off = received + letOff

    const now = notebook.asked(from)
    // A question is due if less is asked now than at the opening, or if the sum goes beyond what
    // was asked while her whole debt has shrunk. Say the first order asks for 20 and she owes 60.
    // Once 10 is paid on the second, the first still asks for 20, but 25 received with 5 let off
    // goes beyond that, and the total is down to 50.
    const isPaidSince = now < asked || (off > asked && notebook.owed < owed)
    // For an order, a question is also due when more comes off than she owes in all. On her own
    // page that alone raises none.
    const isDoubtful = isPaidSince || (from !== undefined && off > notebook.asked())
    const inTill = accountBalance(db, accountId)
    const insists = otherSays === '继续收款'
    vi.mocked(showConfirm).mockClear().mockResolvedValue(insists)
    await save()
    expect(vi.mocked(showConfirm).mock.calls.length, 'questions').toBe(isDoubtful ? 1 : 0)
    expect(window.isBooked(), 'booked').toBe(!isDoubtful || insists)
    // After a no, the window is saved again with a yes, so the part is booked in the end. The till
    // must then have grown by it once, not twice.
    vi.mocked(showConfirm).mockResolvedValue(true)
    if (!window.isBooked()) await save()
    expect(accountBalance(db, accountId), 'in the till').toBe(add(inTill, received))
    // What goes beyond the order lowers the total alone: with 30 off and 20 asked, 10 go without a
    // name and 20 to the order.
    notebook.lessen(off - Math.min(off, now))
    notebook.lessen(Math.min(off, now), from)
    expect(readClient(db, clientId).balance, 'owed').toBe(notebook.owed)
    const stored = orders.map((id) => readDocument(db, id))
    const askedNow = [notebook.asked(0), notebook.asked(1)]
    expect(orders.map(askedFor(db, stored)), 'asked for').toEqual(askedNow)
  }
}

vi.setConfig({ testTimeout: 600_000 })

it.each(Object.entries(BEFORE))('a client with %s pays what she owes, once', async (_, before) => {
  const db = connectShop()
  ServerConfig.companyConfigData = { receiptWholesaleAvailable: 1 }
  const broken: string[] = []
  for (const { since, parts } of someOf(HISTORIES, 23)) {
    // A failure is noted with its history and the rest are still played, so one run shows all that
    // broke.
    await play(db, before, SINCE[since]!, parts).catch((error: Error) =>
      broken.push(`${since}, ${JSON.stringify(parts)}: ${error.message}`),
    )
  }
  expect(broken).toEqual([])
})
