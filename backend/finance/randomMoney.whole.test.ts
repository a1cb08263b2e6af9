/*
 * Books 250 random steps in a shop (sales, returns, purchases, receipts, payments, charges,
 * transfers, corrections, revocations) and keeps a far simpler account of them in `run.notes`, a
 * map from document number to the debt and cash it should cause. A booking adds a note, a
 * correction overwrites it, a revocation deletes it. After a step, the sums over the notes are
 * compared with what the app's own queries show for clients, suppliers and accounts. All draws
 * come from one seeded generator, so adding or reordering a draw changes the whole course of the
 * test.
 */
import { expect, it, vi } from 'vitest'
import { getClientInfo } from '@/features/clients/api'
import { clientListQuery, keywordQuery } from '@/features/clients/searchApi'
import { getAccountBalances, getAccountBalanceSum } from '@/domain/accounts/managementApi'
import { getBalance, getLedger, ledgerQuery, updateOpeningDebt } from '@/domain/ledger/api'
import { bookMoney, correctMoney, getStoredMoney } from '@/domain/ledger/moneyApi'
import { CLIENT } from '@/features/clients/partyKind'
import {
  amountDue,
  balanceAfter,
  calcReceiptTotalAmount,
  realAmountOf,
  reopened,
} from '@/domain/ledger/rules/shares'
import type { OpenOrder } from '@/domain/ledger/types'
import { aMonthBefore, debtsOfPeriod } from '@/domain/ledger/rules/ledger'
import { type MoneyEntry, toMoneyRequest } from '@/domain/ledger/rules/moneyEntry'
import { revokeDocument } from '@/domain/documents/documentApi'
import { SALE, SALE_RETURN } from '@/features/sales/orderKinds'
import { PURCHASE, PURCHASE_RETURN } from '@/features/purchases/kinds'
import { getSupplierBalance, getSuppliers } from '@/features/suppliers/api'
import { SUPPLIER } from '@/features/suppliers/partyKind'
import {
  bookCharge,
  bookTransfer,
  updateCharge,
  updateTransfer,
} from '@/features/finance/chargeApi'
import {
  getFlow,
  getRecordsOfNumber,
  getTurnovers,
  getTurnoverSums,
} from '@/features/finance/flowApi'
import { toChargeRequest, toTransferForm } from '@/features/finance/rules/entries'
import { netOf } from '@/features/finance/rules/records'
import { DIRECTION } from '@/features/finance/types'
import { add } from '../books/amounts'
import { readDocument } from '../books/documents'
import { CLIENTS, DAY, FREIGHT_ITEM, SETTLEMENT_ACCOUNTS } from '../books/seed/fixed'
import { connectShop } from '../connectShop'
import type { Database } from '../frame/database'
import { type Random, seededRandom } from '../frame/random'
import { GOODS } from '../books/catalogue/seed/fixedGoods'
import { bookSale, seedLine } from '../sales/seed/bookSale'
import { ACCOUNTS } from '../session/accounts'
import { bookPurchase } from '../purchases/seed/bookPurchase'
import { SUPPLIERS } from '../suppliers/seed'

/**
 * Expected client debt is summed from the notes alone, so these clients must start with a balance
 * of zero. Suppliers and accounts get a starting figure instead.
 */
const BUYERS = [CLIENTS.plain, CLIENTS.member, CLIENTS.vip]
const SELLERS = [SUPPLIERS.plain, SUPPLIERS.creditor]
/**
 * `expectTills` and the expected balances both follow the order of this array, which lets them be
 * compared by position.
 */
const TILLS = Object.values(SETTLEMENT_ACCOUNTS)
const ticket = { pendingKey: undefined, confirmResend: vi.fn(), reportBookedEarlier: vi.fn() }

/** What a document does to a debt and an account, as a clerk would note it on paper. */
interface Note {
  /**
   * A charge or a transfer names neither party: it moves an account but nobody's debt.
   */
  clientId?: number
  supplierId?: number
  /**
   * Positive when the client owes the shop or when the shop owes the supplier, so a sale and a
   * purchase on credit both raise it.
   */
  debt: number
  /**
   * Missing for an opening debt, which touches no account.
   */
  accountId?: number
  /**
   * Positive when money comes into the account, negative when it leaves.
   */
  cash: number
}

/**
 * The state that the steps share. They change `notes` in place, and the main loop sums it up
 * afresh after a step.
 */
interface Run {
  db: Database
  random: Random
  /** By the numbers of the documents that count. */
  notes: Map<string, Note>
}

/**
 * Draws whole cents and divides, so the amount is above zero and has at most two decimals: 12345
 * becomes 123.45.
 */
const amountUpTo = (random: Random, most: number) => random.integer(1, most * 100) / 100
/**
 * Reaches back up to 60 days, further than the month that `balancesShown` asks the client ledger
 * for. Documents from before that month must still count in its end debt.
 */
const someDay = (random: Random) => Date.now() - random.integer(0, 60) * DAY

/**
 * The callers book money without getting a number from the call, so they read it from the row with
 * the highest id. That is right only directly after the booking, before another document is
 * written.
 */
const latestNumber = (db: Database) =>
  db.value<string>('SELECT ordersSn FROM documents ORDER BY id DESC') ?? ''

/**
 * Draws from the notes, so a revoked document cannot come up again. Without a number of that
 * prefix the result is undefined, and the callers then skip the step or book something new.
 */
function someNumber({ random, notes }: Run, prefix: string): string | undefined {
  return random.pick([...notes.keys()].filter((number) => number.startsWith(prefix)))
}

function sell({ db, random, notes }: Run, kind: 'sale' | 'saleReturn') {
  const [clientId, accountId] = [random.pick(BUYERS).id, random.pick(TILLS).id]
  const price = amountUpTo(random, 400)
  // Nothing paid is twice as likely as full payment or a third in whole units: of 100.50, the
  // third is 33. Below a price of 3 the third is zero too.
  const paid = random.pick([0, 0, price, Math.floor(price / 3)])
  const lines = [seedLine({ ...GOODS.tissue, price }, 1)]
  const id = bookSale(
    db,
    { kind, clientId, accountId, lines, paid, businessTime: someDay(random) },
    ACCOUNTS.owner,
  )
  // A sale of 100 with 33 paid notes a debt of 67 and cash of 33; a return of the same size notes
  // -67 and -33.
  const sign = kind === 'sale' ? 1 : -1
  notes.set(readDocument(db, id).ordersSn, {
    clientId,
    accountId,
    debt: sign * add(price, -paid),
    cash: sign * paid,
  })
}

/**
 * Makes the request and its note from one entry, so both describe the same receipt. `booked`
 * brings the orders that a receipt under correction already names; a new receipt has none.
 */
async function enterMoney(random: Random, clientId: number, booked: OpenOrder[] = []) {
  const way = random.pick(['receipt', 'byOrder', 'byOrder', 'refund', 'deposit'])
  const listed = await CLIENT.openOrders.list(1, { partyId: clientId, ordersSn: '' })
  const rows = reopened(listed.rows, booked, true)
  // An order that already carries an amount keeps it, and one without takes all that remains: with
  // 0 entered and 80 remaining, it gets 80. The chance is drawn only when paying by order.
  const receiptOrders = rows
    .filter(() => way === 'byOrder' && random.chance(0.4))
    .map((order) => ({ ...order, receiptAmount: order.receiptAmount || order.receiptRemain }))
  const discountAmount = random.pick([undefined, amountUpTo(random, 20)])
  // Four in five entries that name orders take their amount from these orders and the discount.
  // The others get a free amount, which may be more or less than the orders come to.
  const followsOrders = receiptOrders.length > 0 && random.chance(0.8)
  // The amount is entered without a sign, also for a refund; `payOrCharge` gives the direction.
  const entry: MoneyEntry = {
    payOrCharge: way === 'refund' ? 1 : 0,
    receiptAmount: followsOrders
      ? amountDue(calcReceiptTotalAmount(receiptOrders), discountAmount, 2)
      : amountUpTo(random, 200),
    discountAmount,
    account: random.pick(TILLS),
    accountItem: { id: way === 'deposit' ? 6 : 2, name: '' },
    createTime: someDay(random),
    remark: '',
    receiptOrders,
    pictures: [],
  }
  // Starting `balanceAfter` from zero yields the change that the entry makes, which is what a note
  // holds.
  return {
    request: toMoneyRequest(entry, { oppositeSideId: clientId, moment: Date.now(), places: 2 }),
    note: {
      clientId,
      accountId: entry.account?.id,
      debt: balanceAfter(0, entry),
      cash: realAmountOf(entry),
    },
  }
}

async function receive({ db, random, notes }: Run) {
  const { request, note } = await enterMoney(random, random.pick(BUYERS).id)
  await bookMoney(CLIENT, request, ticket)
  notes.set(latestNumber(db), note)
}

async function correct(run: Run) {
  const businessSn = someNumber(run, 'SK')
  if (!businessSn) return
  // Finds the receipt under the client it was last booked for, so this has to be read before the
  // note is overwritten below.
  const reference = { businessSn, oppositeSideId: run.notes.get(businessSn)?.clientId ?? 0 }
  const stored = await getStoredMoney(CLIENT, reference)
  // The client is drawn anew, so a correction may move the receipt to somebody else. The orders it
  // named belong to the former client and are passed on only when the client stays the same.
  const clientId = run.random.pick(BUYERS).id
  const booked = clientId === stored.record.oppositeSideId ? stored.orders : []
  const { request, note } = await enterMoney(run.random, clientId, booked)
  await correctMoney(CLIENT, reference, { ...request, businessSn }, ticket)
  // Keeping the number replaces the old note: the former client's share vanishes and the new one's
  // appears in a single step.
  run.notes.set(businessSn, note)
}

async function revoke(run: Run) {
  const ordersSn = someNumber(run, 'X')
  if (!ordersSn) return
  const discountOf = (number: string) => readDocument(run.db, number).needAmount
  // The amounts before must be read ahead of the revocation, as the difference is all that tells
  // how much discount lapsed.
  const receipts = [...run.notes]
    .filter(([number]) => number.startsWith('SK'))
    .map(([number, note]) => ({ number, note, before: discountOf(number) }))
  await revokeDocument(ordersSn.startsWith('XS') ? SALE : SALE_RETURN, ordersSn, ticket)
  // The discount that receipts gave on that order lapses.
  for (const { number, note, before } of receipts) {
    // If a receipt's `needAmount` goes from -5 to 0, its debt rises by 5. `note` is the very
    // object in the map, so the change needs no `set`.
    note.debt = add(note.debt, discountOf(number), -before)
  }
  run.notes.delete(ordersSn)
}

async function setOpeningDebt({ random, notes }: Run) {
  const clientId = random.pick(BUYERS).id
  // May be negative, in which case the client starts with credit.
  const debt = random.integer(-300, 300)
  await updateOpeningDebt(
    CLIENT,
    clientId,
    { initDebtAmount: debt, initDebtTime: someDay(random), initDebtRemark: '' },
    ticket,
  )
  // One key per client, so a later opening debt replaces the earlier one instead of adding to it.
  notes.set(`opening ${clientId}`, { clientId, debt, cash: 0 })
}

function buy({ db, random, notes }: Run) {
  const kind = random.pick(['purchase', 'purchase', 'purchaseReturn'] as const)
  const supplierId = random.pick(SELLERS).id
  const price = amountUpTo(random, 400)
  const paid = random.pick([0, price, Math.floor(price / 3)])
  const lines = [seedLine({ ...GOODS.tissue, price }, 1)]
  const order = { kind, supplierId, lines, paid, businessTime: someDay(random) }
  // A purchase of 90 with 30 paid notes a debt of 60 and cash of -30. A return turns both signs
  // round.
  const sign = kind === 'purchase' ? 1 : -1
  // The order names no account, and the note expects its payment on the bank account.
  notes.set(readDocument(db, bookPurchase(db, order, ACCOUNTS.owner)).ordersSn, {
    supplierId,
    accountId: SETTLEMENT_ACCOUNTS.bank.id,
    debt: sign * add(price, -paid),
    cash: -sign * paid,
  })
}

async function revokePurchase(run: Run) {
  const ordersSn = someNumber(run, 'C')
  if (!ordersSn) return
  await revokeDocument(ordersSn.startsWith('CG') ? PURCHASE : PURCHASE_RETURN, ordersSn, ticket)
  // Payments made by `pay` name no orders, so unlike in `revoke` no other note has to change.
  run.notes.delete(ordersSn)
}

/** Now and then the number of an earlier one of its kind, which is then corrected instead. */
const maybeNumber = (run: Run, prefix: string) =>
  run.random.chance(0.3) ? someNumber(run, prefix) : undefined

async function pay(run: Run) {
  const { db, random, notes } = run
  const businessSn = maybeNumber(run, 'FK')
  // One in three is negative: money that comes back from the supplier.
  const realAmount = random.pick([1, 1, -1]) * amountUpTo(random, 200)
  const discountAmount = random.pick([0, amountUpTo(random, 20)])
  const [supplierId, accountId] = [random.pick(SELLERS).id, random.pick(TILLS).id]
  const request = {
    oppositeSideId: supplierId,
    accountId,
    businessItem: 3,
    realAmount,
    discountAmount,
    createTime: someDay(random),
    remark: '',
  }
  if (businessSn) {
    const reference = { businessSn, oppositeSideId: supplierId }
    await correctMoney(SUPPLIER, reference, { ...request, businessSn }, ticket)
  } else await bookMoney(SUPPLIER, request, ticket)
  // The discount takes the sign of the payment. Paying 50 with 5 off lowers the debt by 55;
  // getting 50 back with 5 off raises it by 55.
  const debt = -add(realAmount, Math.sign(realAmount) * discountAmount)
  notes.set(businessSn ?? latestNumber(db), { supplierId, accountId, debt, cash: -realAmount })
}

const someEntry = (random: Random) => ({
  amount: amountUpTo(random, 900),
  createTime: someDay(random),
  remark: '',
})
const booking = () => ({ moment: Date.now(), places: 2 })

async function charge(run: Run) {
  const { random, notes } = run
  const type = random.pick(Object.values(DIRECTION))
  const entry = {
    ...someEntry(random),
    type,
    account: random.pick(TILLS),
    accountItem: FREIGHT_ITEM,
  }
  const request = toChargeRequest(entry, booking())
  const stored = maybeNumber(run, 'JZ')
  if (stored) {
    // The lock version is read right before the update that sends it. The empty default keeps the
    // destructuring from throwing when no record is found.
    const [{ optimisticLockVersion } = {}] = await getRecordsOfNumber(stored)
    await updateCharge({ ...request, businessSn: stored, optimisticLockVersion }, ticket)
  }
  const cash = type === DIRECTION.income ? entry.amount : -entry.amount
  // A corrected charge keeps its number, so its note is overwritten even when direction and
  // account have changed.
  const businessSn = stored ?? (await bookCharge(request, ticket)) ?? ''
  notes.set(businessSn, { accountId: entry.account.id, debt: 0, cash })
}

async function transfer(run: Run) {
  const { random, notes } = run
  const fromAccount = random.pick(TILLS)
  // Leaves out the source, so money never moves from an account to itself.
  const toAccount = random.pick(TILLS.filter((till) => till !== fromAccount))
  const entry = { ...someEntry(random), fromAccount, toAccount }
  const form = toTransferForm(entry, 0, booking())
  // Transfers are noted under prefixed keys, and the prefix has to go before the number is sent.
  const stored = maybeNumber(run, 'out of ')?.replace('out of ', '')
  if (stored) await updateTransfer({ ...form, businessSn: stored }, ticket)
  const businessSn = stored ?? (await bookTransfer(form, ticket))
  // A note holds one account, so a transfer needs two, with opposite cash. A correction rewrites
  // both under the same keys.
  notes.set(`out of ${businessSn}`, { accountId: fromAccount.id, debt: 0, cash: -entry.amount })
  notes.set(`into ${businessSn}`, { accountId: toAccount.id, debt: 0, cash: entry.amount })
}

/**
 * Worked out once on loading. The end lies a day ahead so that documents booked while the test
 * runs still fall inside.
 */
const ALWAYS = { period: { begin: Date.now() - 400 * DAY, end: Date.now() + DAY } }

async function owedShown({ id, supplierName: keyword }: (typeof SELLERS)[number]) {
  // The keyword may match several names, so the row is picked by id. A missing row gives
  // undefined, which fails the comparison.
  const isHe = (row: { id?: number }) => row.id === id
  const listed = await getSuppliers(1, { keyword, sidx: 'showOrder', sord: 'asc' })
  const debts = await SUPPLIER.debts.createLoad()(1, { keyword, onlyOwing: false })
  const ledger = await getLedger(
    SUPPLIER,
    1,
    ledgerQuery(SUPPLIER, id, { ...ALWAYS, businessSn: '' }),
  )
  // The period is meant to span all documents, so its debt has to equal the whole balance.
  return {
    list: listed.rows.find(isHe)?.balance,
    order: await getSupplierBalance(id),
    debts: debts.rows.find(isHe)?.balance,
    ledger: debtsOfPeriod(ledger, 2).periodDebt,
  }
}

async function expectTills(random: Random, tills: number[]) {
  const { rows } = await getTurnovers(1, ALWAYS)
  // Puts the rows in the order of `TILLS`. An account that is missing or listed twice changes the
  // length and fails the comparison.
  const shown = TILLS.flatMap(({ id }) => rows.filter(({ accountId }) => accountId === id))
  expect(shown.map(({ balance }) => balance)).toEqual(tills)
  expect(shown.map(netOf)).toEqual(tills)
  // Sums all rows, also of accounts outside `TILLS`, since the totals compared with it are not
  // limited to those.
  const total = add(...rows.map(({ balance = 0 }) => balance))
  expect((await getAccountBalanceSum({}))?.enableTotalBalance).toBe(total)
  expect((await getTurnoverSums(ALWAYS))?.banlanceAmountSum).toBe(total)

  // One account a round, drawn at random, has its detailed flow compared with its turnover row.
  const { accountId, accountName, inAmount, outAmount } = random.pick(rows)
  const account = { id: accountId ?? 0, name: accountName ?? '' }
  const { sums } = await getFlow(1, { ...ALWAYS, account })
  expect(sums).toEqual({ inAmountSum: inAmount, outAmountSum: outAmount })
}

async function balancesShown({ id, clientName }: (typeof BUYERS)[number]) {
  // Just the last month, unlike for suppliers: the end debt must carry over what was booked
  // earlier.
  const period = { begin: aMonthBefore(Date.now()), end: Date.now() }
  const isShe = (row: { id?: number }) => row.id === id
  return {
    list: (await clientListQuery({ page: 1, ...keywordQuery(clientName) })).rows.find(isShe)
      ?.balance,
    detail: (await getClientInfo(id)).client.balance,
    debts: (
      await CLIENT.debts.createLoad()(1, { keyword: clientName, onlyOwing: false })
    ).rows.find(isShe)?.balance,
    deposits: await getBalance(CLIENT, id),
    ledger: debtsOfPeriod(
      await getLedger(CLIENT, 1, ledgerQuery(CLIENT, id, { period, businessSn: '' })),
      2,
    ).endDebt,
  }
}

it('shows one balance everywhere, and the accounts agree, whatever is booked', async () => {
  const run: Run = { db: connectShop(), random: seededRandom(6), notes: new Map() }
  // Repeating a step makes it likelier: three of the 17 entries are sales, one is a transfer.
  const steps = [
    ...[1, 2, 3].map(() => () => sell(run, 'sale')),
    () => sell(run, 'saleReturn'),
    ...[receive, receive, receive, correct, revoke, setOpeningDebt],
    ...[buy, buy, revokePurchase, pay, pay, charge, transfer],
  ]
  // Both starting figures must be taken before the first step, or booked amounts would count
  // twice.
  const tillAtStart = await getAccountBalances()
  const owedAtStart = await Promise.all(SELLERS.map(({ id }) => getSupplierBalance(id)))

  for (let round = 0; round < 250; round++) {
    await run.random.pick(steps)(run)
    const notes = [...run.notes.values()]
    for (const client of BUYERS) {
      const debt = add(...notes.map((note) => (note.clientId === client.id ? note.debt : 0)))
      expect(await balancesShown(client)).toEqual({
        list: debt,
        detail: debt,
        debts: debt,
        deposits: debt,
        ledger: debt,
      })
    }
    for (const [index, supplier] of SELLERS.entries()) {
      const own = notes.filter(({ supplierId }) => supplierId === supplier.id)
      // `index` ties the supplier to the starting debt, as both lists follow `SELLERS`.
      const owed = add(owedAtStart[index] ?? 0, ...own.map(({ debt }) => debt))
      expect(await owedShown(supplier)).toEqual({
        list: owed,
        order: owed,
        debts: owed,
        ledger: owed,
      })
    }
    const tills = TILLS.map(({ id }) =>
      add(tillAtStart(id), ...notes.map((note) => (note.accountId === id ? note.cash : 0))),
    )
    await expectTills(run.random, tills)
  }
}, 120_000)
