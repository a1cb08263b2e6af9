/*
 * Takes one client through 300 random steps and checks after them that open orders and balance
 * still fit together. Sales, returns, price cuts and opening debts are written straight to the
 * database, while receipts go through the app's own form and requests. `openForm` notes the
 * balance without the entry, the helpers then name orders or type amounts, and `pay` or `correct`
 * books the result. The test runs twice, without and with corrections, from the same seed.
 */
import { expect, it, vi } from 'vitest'
import { bookMoney, correctMoney, getStoredMoney } from '@/domain/ledger/moneyApi'
import { blankEntry, useMoneyForm } from '@/domain/ledger/money/useMoneyForm'
import { amountToClear, type MoneyEntry } from '@/domain/ledger/rules/moneyEntry'
import { balanceAfter } from '@/domain/ledger/rules/shares'
import { CLIENT } from '@/features/clients/partyKind'
import { cut } from '@/foundation/core/numbers/exact'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { add } from '../books/amounts'
import { readClient } from '../books/clients'
import { balanceAccountId, readDocument, replaceDocument } from '../books/documents'
import { findOpeningDebt, setOpeningDebt } from '../books/money'
import { CLIENTS, SETTLEMENT_ACCOUNTS } from '../books/seed/fixed'
import { connectShop } from '../connectShop'
import { seededRandom } from '../frame/random'
import { GOODS } from '../books/catalogue/seed/fixedGoods'
import { bookSale, seedLine } from '../sales/seed/bookSale'
import { ACCOUNTS } from '../session/accounts'

const { id: clientId } = CLIENTS.plain
const ticket = { pendingKey: undefined, confirmResend: vi.fn(), reportBookedEarlier: vi.fn() }

/**
 * Who owes nothing is not asked for an order again, and credit that stayed open after it was used would be
 * taken off the next receipt again. Money that is corrected away may have been used already.
 */
it.each([
  ['and paid', false],
  ['paid and corrected', true],
])(
  'leaves nothing open that is settled, whatever is sold, brought back, %s',
  async (_, isCorrected) => {
    const db = connectShop()
    ServerConfig.companyConfigData = { receiptWholesaleAvailable: 1 }
    const random = seededRandom(3)
    const balance = () => add(readClient(db, clientId).balance)
    const openOrders = async () =>
      (await CLIENT.openOrders.list(1, { partyId: clientId, ordersSn: '' })).rows

    function trade(kind: 'sale' | 'saleReturn') {
      const price = random.integer(1, 400) / 10
      // The client's credit as a positive number: a balance of -12.5 gives 12.5, and a debt gives
      // 0.
      const inHand = Math.max(-balance(), 0)
      // Nothing, the whole price, or what is left after the credit. A sale may also draw on the
      // credit itself through the balance account. With a price of 20 and 12.5 in hand, that is
      // 7.5 paid or 12.5 drawn.
      const [paid, accountId] = random.pick([
        [0],
        [price],
        [Math.max(add(price, -inHand), 0)],
        ...(kind === 'sale' ? [[Math.min(price, inHand), balanceAccountId(db)]] : []),
      ])
      const lines = [seedLine({ ...GOODS.tissue, price }, 1)]
      const id = bookSale(db, { kind, clientId, lines, paid, accountId }, ACCOUNTS.owner)
      return id
    }

    function lowerPrice() {
      const sale = readDocument(db, trade('sale'))
      // A sale paid out of credit stays booked, but keeps its price.
      if (sale.payments.some(({ accountId }) => accountId === balanceAccountId(db))) return
      // Halves the price, rounded down to a tenth: 12.3 becomes 6.1. If the 12.3 had been paid,
      // credit is left over.
      const needAmount = Math.floor(sale.needAmount * 5) / 10
      replaceDocument(db, sale, { ...sale, needAmount }, ACCOUNTS.owner)
    }

    function changeOpeningDebt() {
      setOpeningDebt(db, { clientId, needAmount: random.pick([0, 20.5, 50]) }, ACCOUNTS.owner)
    }

    /** The entry as booked before, in a correction. */
    function openForm(initial: MoneyEntry) {
      // Takes the entry's own effect out of the balance. With 30 owed after a receipt of 20, the
      // client owed 50 before. It must run while the old receipt still counts.
      const before = add(balance(), -balanceAfter(0, initial))
      const form = useMoneyForm({
        partyKind: CLIENT,
        kind: CLIENT.money.payment,
        initial: {
          ...initial,
          account: SETTLEMENT_ACCOUNTS.cash,
          accountItem: { id: 2, name: '' },
        },
        partyId: () => clientId,
        balance,
      })
      return { form, before }
    }

    async function nameOrders({ form, before }: ReturnType<typeof openForm>) {
      const open = await openOrders()
      // The added undefined stands for naming no order, and keeps the list from being empty.
      const order = random.pick([...open, undefined])
      const whole = amountToClear(before, form.amounts.value)
      // A choice whose condition fails does nothing, so the form may well stay without orders.
      await random.pick([
        () => order && order.receiptRemain > 0 && form.setOrders([order]),
        () => whole && form.settleAll(),
        () => open.length > 0 && form.setOrders(open.filter(() => random.chance(0.5))),
        () => undefined,
      ])()
    }

    /** She pays all that she owes, a little more, or a part. */
    function typeAmount({ form, before }: ReturnType<typeof openForm>) {
      const { amounts, said } = form
      // With credit and no orders named, the entry becomes a refund. This comes first because the
      // fallback amount below depends on it.
      if (before < 0 && !form.hasOrders.value) said.payOrCharge = 1
      // When there is nothing to clear, a receipt takes 20 as money in advance, and a refund stays
      // at 0.
      const whole = amountToClear(before, amounts.value) || (said.payOrCharge ? 0 : 20)
      // Each list is typed in turn, so the second one first enters a tenth less and then corrects
      // it. Rounding up, 12.3 to 13, pays too much; a refund is not rounded.
      const choices = random.pick([
        [whole],
        [add(whole, -0.1), whole],
        [said.payOrCharge ? whole : Math.ceil(whole)],
        [whole / 2],
      ])
      for (const amount of choices) form.typeAmount('receiptAmount', cut(amount, 1))
    }

    function letOff({ form: { amounts, typeAmount } }: ReturnType<typeof openForm>) {
      const asked = amounts.value.receiptAmount ?? 0
      typeAmount('discountAmount', 0.3)
      // A discount may lower the amount asked or leave it, but must not raise it. Absolute values
      // make this hold for refunds too.
      expect(Math.abs(amounts.value.receiptAmount ?? 0)).toBeLessThanOrEqual(Math.abs(asked))
    }

    async function pay() {
      const opened = openForm(blankEntry())
      // The discount may be typed before or after the orders are named, as the form has to cope
      // with both.
      if (random.chance(0.2)) letOff(opened)
      await nameOrders(opened)
      if (random.chance(0.2)) letOff(opened)
      if (random.chance(0.5)) typeAmount(opened)
      const request = await opened.form.toRequest(Date.now())
      // The form may give no request; nothing is booked then, and the balance stays as it was.
      if (!request) return
      await bookMoney(CLIENT, request, ticket)
      expect(balance()).toBe(balanceAfter(opened.before, opened.form.amounts.value))
    }

    async function correct() {
      // Takes the client's newest receipt.
      const sql = `SELECT ordersSn FROM documents WHERE clientId = ? AND kind = 'receipt' ORDER BY id DESC`
      const businessSn = db.value<string>(sql, clientId)
      if (!businessSn) return
      const reference = { businessSn, oppositeSideId: clientId }
      const { record, orders } = await getStoredMoney(CLIENT, reference)
      const { realAmount, discountAmount } = record
      // The stored amount carries a sign, but the form wants a direction and a positive amount:
      // -15 becomes 15 with `payOrCharge` 1.
      const booked: MoneyEntry = {
        ...blankEntry(),
        payOrCharge: realAmount < 0 ? 1 : 0,
        receiptAmount: Math.abs(realAmount),
        discountAmount,
        receiptOrders: orders,
      }
      const opened = openForm(booked)
      typeAmount(opened)
      const request = await opened.form.toRequest(Date.now())
      if (!request) return
      await correctMoney(CLIENT, reference, { ...request, businessSn }, ticket)
      expect(balance()).toBe(balanceAfter(opened.before, opened.form.amounts.value))
    }

    const trades = [() => trade('sale'), () => trade('saleReturn'), lowerPrice, changeOpeningDebt]
    for (let round = 0; round < 300; round++) {
      const before = balance()
      // Three of the seven entries are payments; in the second run, one of them is a correction.
      const step = random.pick([...trades, pay, pay, isCorrected ? correct : pay])
      await step()
      const open = (await openOrders()).map((order) => order.receiptRemain)
      // The opening debt is no order, so it has to be added to what the orders leave open.
      const openingDebt = findOpeningDebt(db, clientId)?.debtChange ?? 0
      // What is open must cover the balance, or the client would owe something that no order
      // shows. With corrections this is not asked.
      if (!isCorrected) expect(add(...open, openingDebt)).toBeGreaterThanOrEqual(balance())
      // A changed balance shows that something was booked, which leaves out steps that ended
      // without a request.
      const isPaid = (step === pay || step === correct) && balance() <= 0 && balance() !== before
      if (isPaid) expect(open.filter((remain) => remain > 0)).toEqual([])
      // Credit still open must not exceed the client's real credit: with a balance of -5, orders
      // that come to -8 would fail.
      if (isPaid) expect(add(...open)).toBeGreaterThanOrEqual(balance())
    }
  },
)
