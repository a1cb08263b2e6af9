/*
 * Drives the assembly endpoints through a test shop. A table of orders has to be refused, each for
 * its own reason; the other test books kits as a salesperson who sees no costs, and reads them
 * back. The lines are sent with a unitCost of zero, so a value found afterwards was worked out by
 * the backend.
 */
import { expect, test } from 'vitest'
import type { Envelope } from '@/foundation/core/http/replies'
import { GOODS } from '../../books/catalogue/seed/fixedGoods'
import { costPriceOf } from '../../books/cost'
import { STOREHOUSES } from '../../books/seed/fixed'
import { writeSetting } from '../../frame/settings'
import { ACCOUNTS } from '../../session/accounts'
import { grantOnly } from '../../session/rights'
import { testShop } from '../../testShop'

const BASE = '/admin/inner/goods/assembly'
const { chips, milk, unused: kit } = GOODS
const depotId = STOREHOUSES.main.id

const line = ({ goodsSn }: { goodsSn: string }, quantity: number) => ({
  goodsSn,
  quantity,
  unitCost: '0.0000',
})
/**
 * Two kits by default. `more` is spread last so that it can override, as ordersType 2 does to take
 * kits apart.
 */
const order = (subGoods: object[], more = {}) => ({
  ordersType: 1,
  depotId,
  assemblyGoods: line(kit, 2),
  subGoods,
  ...more,
})

test.each([
  ['nothing to take', order([]), '请检查商品信息'],
  ['the kit among its components', order([line(kit, 1)]), '不允许相同'],
  ['goods in batches', order([line(milk, 1)]), '批次'],
  ['a negative quantity', order([line(chips, -1)]), '不正确'],
  ['more components than there are', order([line(chips, 9999)]), '】可用库存不足，不能组装'],
  [
    'a kit that is not there',
    order([line(chips, 1)], { ordersType: 2 }),
    '】可用库存不足，不能拆卸',
  ],
])('refuses %s', async (_what, body, reason) => {
  const { db, asOwner } = testShop()
  // Set before the call, so that the shortage cases do not hang on what the shop was seeded with.
  writeSetting(db, 'saleNegativeStore', 2)
  writeSetting(db, 'woutOrWinStore', 1)
  writeSetting(db, 'storedNumberJudgeWay', 'availableNumber')
  const reply = await asOwner<Envelope>(`${BASE}/confirmAssemblyOrders.ac`, body)
  expect(reply).toMatchObject({ statusCode: 0, content: expect.stringContaining(reason) })
})

test('values the kits itself for a user who sees no costs, and tells her none', async () => {
  const { db, asSalesperson } = testShop()
  grantOnly(db, ACCOUNTS.salesperson.id, ['storeOrderEdit', 'storeOrderConfirm'])
  const { object } = await asSalesperson<Envelope<{ ordersSn: string }>>(
    `${BASE}/confirmAssemblyOrders.ac`,
    order([line(chips, 6)]),
  )
  // Six chips went into two kits, so each kit is worth three of them. Comparing three decimals
  // leaves room for the kit's cost being rounded to four.
  expect(costPriceOf(db, kit.id, depotId)).toBeCloseTo(3 * costPriceOf(db, chips.id, depotId), 3)
  const read = await asSalesperson(`${BASE}/assemblyOrdersGet.ac`, object)
  // Asks for goodsGroup as well, so that a refusal without lines does not pass for a reply that
  // hides the costs.
  expect(JSON.stringify(read)).toMatch(/^(?!.*Cost).*goodsGroup/)
})
