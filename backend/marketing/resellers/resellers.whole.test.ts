/*
 * Tests the resellers' endpoints against a whole shop with its seeded orders, from the rule in
 * force when an order is placed to the payout of its commissions. Most tests open a fresh shop
 * with `openShop`, send requests as the owner and compare the replies with the booked expenses.
 * Returns, refunds and new orders are made through the backend's own functions. The last test goes
 * through the app's `api` module instead, to check what a user gets to see.
 */
import { expect, it, vi } from 'vitest'
import * as api from '@/features/marketing/resellers/api'
import type {
  DistributionOrder,
  DistributorRow,
  GoodsQuery,
  JxDistributionGood,
  ResellerSettings,
} from '@/features/marketing/resellers/types'
import type { Envelope, RowsPage } from '@/foundation/core/http/replies'
import { GOODS } from '../../books/catalogue/seed/fixedGoods'
import { SETTLEMENT_ACCOUNTS } from '../../books/seed/fixed'
import { MEMBERS } from '../../clients/members'
import { bookSale, seedLine } from '../../sales/seed/bookSale'
import { ACCOUNTS } from '../../session/accounts'
import { shopItself } from '../../shopOrders/actor'
import { toSaleOrder } from '../../shopOrders/convert'
import { giveBack } from '../../shopOrders/money'
import { placeOrder } from '../../shopOrders/place'
import { readShopOrder } from '../../shopOrders/read'
import { connectShop } from '../../connectShop'
import { testShop } from '../../testShop'

const PATH = '/admin/inner/distribution'
const { market, neighbour, wang } = MEMBERS
const cash = { accountId: SETTLEMENT_ACCOUNTS.cash.id }

/**
 * Adds two readers to a fresh shop: `orders` asks the endpoint, while `expenses` looks straight
 * into the account flow, so a payout is checked apart from what the reply claims.
 */
function openShop() {
  const shop = testShop()
  const orders = async (conditions = {}) =>
    (
      await shop.asOwner<RowsPage<DistributionOrder>>(
        `${PATH}/getDistributionOrdersInfo.ac`,
        conditions,
      )
    ).rows
  const expenses = () =>
    shop.db.all<{ amount: number }>(
      `SELECT amount FROM accountFlow WHERE kind = 'charge' AND accountItemId = 7`,
    )
  return { ...shop, orders, expenses }
}

/**
 * Names both levels, so the amount sent along has to be the sum of the two commissions.
 */
const payoutPath = ({ orderId }: DistributionOrder) =>
  `${PATH}/mobile/transferAccount.ac?orderId=${orderId}&oneLevelMemberId=${neighbour.id}&twoLevelMemberId=${wang.id}`

it('pays both commissions of an order once, as one expense', async () => {
  const { asOwner, orders, expenses } = openShop()
  const [order] = await orders({ orderStatus: 'orderCompleted', clientSearchKey: market.nickName })
  if (!order) throw new Error('no order')
  const one = Number(order.oneLevelInterestTotalAmount)
  const two = Number(order.twoLevelInterestTotalAmount)
  expect([order.oneLevelMemberId, order.twoLevelMemberId]).toEqual([neighbour.id, wang.id])
  // The seeded order earns 5 percent at level one and 2 percent at level two: 200 would give 10
  // and 4.
  expect(one).toBeCloseTo(Number(order.orderAmount) * 0.05)
  expect(two).toBeCloseTo(Number(order.orderAmount) * 0.02)

  // Sends the first commission's amount for both. The handler books before it compares, so the
  // empty list of expenses below proves that the refusal undid the booking.
  const wrong = await asOwner(payoutPath(order), { ...cash, outAmount: one })
  expect(wrong).toMatchObject({ statusCode: 0 })
  expect(expenses()).toEqual([])
  // Rounded to cents because the handler compares exactly, and a plain sum such as 0.1 + 0.2 is
  // not 0.3 in floating point.
  const outAmount = Math.round((one + two) * 100) / 100
  expect(await asOwner(payoutPath(order), { ...cash, outAmount })).toMatchObject({ statusCode: 1 })
  // The same request again meets commissions already paid, and the single expense below shows that
  // nothing was added.
  expect(await asOwner(payoutPath(order), { ...cash, outAmount })).toMatchObject({ statusCode: 0 })
  expect(expenses()).toEqual([{ amount: -outAmount }])
})

it('pays a distributor all that is due, and nothing the second time', async () => {
  const { asOwner, orders, expenses } = openShop()
  const statistics = async () =>
    (await asOwner<RowsPage<DistributorRow>>(`${PATH}/getStatisticsByDistributor.ac`)).rows.find(
      ({ memberId }) => memberId === wang.id,
    )
  // Must be above 0, or the payout would be refused and the later comparisons would prove nothing.
  const due = (await statistics())?.untransferredAmount ?? 0
  expect(due).toBeGreaterThan(0)
  const pay = () => asOwner(`${PATH}/bashTransferAccount.ac?memberId=${wang.id}`, cash)
  expect(await pay()).toMatchObject({ statusCode: 1 })
  expect(await statistics()).toMatchObject({ untransferredAmount: 0, transferredAmount: due })
  expect(await pay()).toMatchObject({ statusCode: 0 })
  // One expense covers all the orders, and the refused second payment left none behind.
  expect(expenses()).toEqual([{ amount: -due }])
  expect((await orders()).some((order) => order.twoLevelIsTransferAccount)).toBe(true)
})

it('a refunded order earns no commission, but keeps what was paid out', async () => {
  const { db, asOwner, orders } = openShop()
  const ofMarket = () => orders({ orderStatus: 'orderCompleted', clientSearchKey: market.nickName })
  const amounts = async () => (await ofMarket()).map((each) => each.oneLevelInterestTotalAmount)
  // Read before the refunds, since the amounts are recomputed afterwards. The list is newest
  // first, so the commission paid out here belongs to the later of the buyer's two completed
  // orders.
  const [order] = await ofMarket()
  const [paidOut] = await amounts()
  const path = `${PATH}/mobile/transferAccount.ac?orderId=${order?.orderId}&oneLevelMemberId=${neighbour.id}`
  expect(await asOwner(path, { ...cash, outAmount: paidOut })).toMatchObject({ statusCode: 1 })
  for (const { ordersSn } of await ofMarket()) {
    giveBack(db, readShopOrder(db, ordersSn), shopItself(db))
  }
  // Both orders still count as completed. The paid commission keeps its amount, while the unpaid
  // one falls to 0.
  expect(await amounts()).toEqual([paidOut, 0])
})

it('an order whose whole sale came back by hand earns no commission', async () => {
  const { db, orders } = openShop()
  const line = { goodsId: GOODS.tissue.id, unitId: GOODS.tissue.unitId, unitQuantity: 1, price: 20 }
  const orderSn = placeOrder(db, { memberId: market.id, paymentType: 'cod', lines: [line] })
  db.run('UPDATE memberOrders SET ownState = 1 WHERE ordersSn = ?', orderSn)
  const conversion = { ordersSns: [orderSn] }
  const { sale } = toSaleOrder(db, conversion, shopItself(db), { sells: true })
  // One piece at 20 with the rate of 5 percent earns 1.
  expect(await orders({ orderSn })).toMatchObject([{ oneLevelInterestTotalAmount: 1 }])
  const lines = [seedLine({ ...GOODS.tissue, price: 20 }, 1)]
  // `sourceId` ties the return to the sale made from the order. It takes back the one piece sold,
  // so nothing is left to earn on, though the order itself was not touched.
  bookSale(db, { kind: 'saleReturn', sourceId: sale.id, lines, paid: 20 }, ACCOUNTS.owner)
  expect(await orders({ orderSn })).toMatchObject([{ oneLevelInterestTotalAmount: 0 }])
})

it('keeps the rule of the day on which an order was placed', async () => {
  const { asOwner, db, orders } = openShop()
  const { object: settings } = await asOwner<Envelope<ResellerSettings>>(
    `${PATH}/getDistributionInfo.ac`,
  )
  // Turns the uniform rate off, so that the amount set for the single article below decides. This
  // save also raises the version of the settings, which is why the later one sends 1.
  await asOwner(`${PATH}/updateDistributionInfo.ac`, { ...settings, uniformRate: 0 })
  const { tissue } = GOODS
  const row = { goodsId: tissue.id, enable: 1, optimisticLockVersion: 0 }
  const save = (rule: Partial<JxDistributionGood>) =>
    asOwner(`${PATH}/updateDistributionGoodsBatch.ac`, {
      lstJxDistributionGood: [{ ...row, ...rule }],
    })
  expect(await save({ oneLevelInterestAmount: 1.5 })).toMatchObject({ statusCode: 1 })
  // The first save has raised the rule's version, so this one, still sending 0, is refused and 1.5
  // stays in force.
  expect(await save({ oneLevelInterestAmount: 9 })).toMatchObject({ statusCode: 1404 })
  const line = { goodsId: tissue.id, unitId: tissue.unitId, unitQuantity: 3, price: tissue.price }
  // Placed between the two changes of rules: 3 pieces at 1.5 each earn 4.5, and the 50 percent set
  // afterwards must not alter that. No amount was set for level two, hence 0.
  const orderSn = placeOrder(db, { memberId: market.id, paymentType: 'cod', lines: [line] })
  await asOwner(`${PATH}/updateDistributionInfo.ac`, {
    ...settings,
    optimisticLockVersion: 1,
    oneLevelInterestRates: 50,
  })
  expect(await orders({ orderSn })).toMatchObject([
    { oneLevelInterestTotalAmount: 4.5, twoLevelInterestTotalAmount: 0 },
  ])
})

it('shows a rule anew that another account has changed, and tells of a refusal', async () => {
  const db = connectShop()
  const { rows } = await api.getGoodsRules({}, 1)
  const reload = vi.fn()
  const everything: GoodsQuery = { categoryIdsStr: '', searchKey: '', _search: false, enable: '' }
  // Saving the first rule raises its version in the shop, while `rows` keeps the old one. That
  // makes the page switch below outdated.
  await api.updateDistributionGoodsBatch(rows.slice(0, 1), reload)
  const outdated = api.switchGoodsPage(everything, 0, rows, reload)
  await expect(outdated).rejects.toThrow('已为您重新加载数据')
  // Once in total: the successful save did not reload, the refused one did.
  expect(reload).toHaveBeenCalledTimes(1)
  // The page is one transaction, so none of it was saved.
  expect(db.value('SELECT count(*) FROM resellerGoods WHERE NOT enable')).toBe(0)
  // The buyer of the seeded orders has no commission due, so the shop refuses, and its own words
  // must reach the caller as the error.
  const nothingDue = api.bashTransferAccount(
    market.id,
    { ...cash, businessItem: 7, createTime: new Date(), remark: '' },
    { pendingKey: undefined, confirmResend: vi.fn(), reportBookedEarlier: vi.fn() },
  )
  await expect(nothingDue).rejects.toThrow('没有可转账的佣金')
})
