import { expect, it, vi } from 'vitest'
import { bookMoney } from '@/domain/ledger/moneyApi'
import { blankEntry, useMoneyForm } from '@/domain/ledger/money/useMoneyForm'
import { balanceAfter } from '@/domain/ledger/rules/moneyEntry'
import { CLIENT } from '@/features/clients/partyKind'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { add } from '../books/amounts'
import { readClient } from '../books/clients'
import { balanceAccountId, readDocument, replaceDocument } from '../books/documents'
import { settleFromBalance } from '../books/fromBalance'
import { CLIENTS, SETTLEMENT_ACCOUNTS } from '../books/seed/fixed'
import { connectShop } from '../connectShop'
import { seededRandom } from '../frame/random'
import { GOODS } from '../books/catalogue/seed/fixedGoods'
import { bookSale, seedLine } from '../sales/seed/bookSale'
import { ACCOUNTS } from '../session/accounts'

const { id: clientId } = CLIENTS.plain
const ticket = { pendingKey: undefined, confirmResend: vi.fn(), reportBookedEarlier: vi.fn() }

/** A document that stays open to her credit after that was used would be taken off the next receipt again. */
it('leaves no credit open that has been used, whatever is sold, brought back and paid', async () => {
  const db = connectShop()
  ServerConfig.companyConfigData = { receiptWholesaleAvailable: 1 }
  const random = seededRandom(3)
  const balance = () => readClient(db, clientId).balance
  const openOrders = async () =>
    (await CLIENT.openOrders.list(1, { partyId: clientId, ordersSn: '' })).rows

  function trade(kind: 'sale' | 'saleReturn') {
    const price = random.integer(1, 400) / 10
    const inHand = Math.max(-balance(), 0)
    const [paid, accountId] = random.pick([
      [0],
      [price],
      [Math.max(add(price, -inHand), 0)],
      ...(kind === 'sale' ? [[Math.min(price, inHand), balanceAccountId(db)]] : []),
    ])
    const lines = [seedLine({ ...GOODS.tissue, price }, 1)]
    const id = bookSale(db, { kind, clientId, lines, paid, accountId }, ACCOUNTS.owner)
    if (kind === 'sale') settleFromBalance(db, id, ACCOUNTS.owner)
    return id
  }

  function lowerPrice() {
    const sale = readDocument(db, trade('sale'))
    if (sale.payments.some(({ accountId }) => accountId === balanceAccountId(db))) return
    const needAmount = Math.floor(sale.needAmount * 5) / 10
    replaceDocument(db, sale, { ...sale, needAmount }, ACCOUNTS.owner)
  }

  async function pay(fill: (form: ReturnType<typeof useMoneyForm>) => unknown) {
    const form = useMoneyForm({
      partyKind: CLIENT,
      kind: CLIENT.money.payment,
      initial: {
        ...blankEntry(),
        account: SETTLEMENT_ACCOUNTS.cash,
        accountItem: { id: 2, name: '' },
      },
      partyId: () => clientId,
      balanceAfter: () => balanceAfter(balance(), form.entry),
    })
    await fill(form)
    const request = await form.toRequest(balance(), Date.now())
    if (request) await bookMoney(CLIENT, request, ticket)
  }

  async function collect() {
    const order = random.pick([...(await openOrders()), undefined])
    if (order && order.receiptRemain > 0) await pay((form) => form.settleOrders([order], balance()))
  }

  const payUnnamed = () =>
    pay((form) => {
      form.entry.payOrCharge = balance() < 0 ? 1 : 0
      const whole = Math.abs(balance()) || 20
      form.typeAmount('receiptAmount', random.pick([whole, Math.ceil(whole * 5) / 10]))
    })

  const steps = [() => trade('sale'), () => trade('saleReturn'), lowerPrice, collect, payUnnamed]
  for (let round = 0; round < 300; round++) {
    await random.pick(steps)()
    const open = add(...(await openOrders()).map((order) => order.receiptRemain))
    expect(open).toBeGreaterThanOrEqual(balance())
  }
})
