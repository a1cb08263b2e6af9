/*
 * Checks that the two recalculations give a client the category and discount that her points call
 * for. Each test saves a rule with three levels through the client-side API, sets the data up
 * directly in the database, recalculates, and reads the client back.
 */
import { expect, it } from 'vitest'
import { getClient } from '@/features/clients/api'
import { recalculate, saveOrUpdatePointRules } from '@/features/clients/pointRules/api'
import { useSave } from '@/foundation/platform'
import { setClientScore } from '../../books/clients'
import { CLIENT_ITEMS, CLIENTS } from '../../books/seed/fixed'
import { connectShop } from '../../connectShop'
import { GOODS } from '../../books/catalogue/seed/fixedGoods'
import { bookSale, seedLine } from '../../sales/seed/bookSale'
import { ACCOUNTS } from '../../session/accounts'
import { readRule } from './pointRules'

const { id } = CLIENTS.plain
const { retail, member, vip } = CLIENT_ITEMS

async function shopWithLevels() {
  const db = connectShop()
  // The middle level names no category, which lets the tests tell the category's level from the
  // discount's.
  const clientItemPoints = [
    { minPoint: 900, discount: 90, clientItem: vip.id },
    { minPoint: 500, discount: 95 },
    { minPoint: 100, discount: 99, clientItem: member.id },
  ]
  // All three categories are under the one rule, so a client who moves between them stays under
  // it.
  const clientItemPointRules = [retail, member, vip].map((item) => ({ clientItem: item.id }))
  const rule = { ...readRule(db, vip.pointRuleId), clientItemPoints, clientItemPointRules }
  await saveOrUpdatePointRules(rule, useSave().ticket)
  return db
}

// 99 lies just below the lowest level, and the other scores lie exactly on one.
it.each([
  [99, retail.id, 100],
  [100, member.id, 99],
  [500, member.id, 95],
  [900, vip.id, 90],
])(
  'refreshes a client with %i points into category %i at %i',
  async (score, clientItem, discount) => {
    setClientScore(await shopWithLevels(), id, score)
    await recalculate('refreshClientItemAndDiscount')
    expect(await getClient(id)).toMatchObject({ score, clientItem, discount })
  },
)

it('works her points out from what she bought and kept, and follows them', async () => {
  const db = await shopWithLevels()
  // Ten at 100.25 are 1002.5 and three returned are 300.75, which leaves 701.75 and so 701 points.
  const lines = (quantity: number) => [seedLine({ ...GOODS.tissue, price: 100.25 }, quantity)]
  bookSale(db, { clientId: id, lines: lines(10), paid: 0 }, ACCOUNTS.owner)
  bookSale(db, { clientId: id, kind: 'saleReturn', lines: lines(3), paid: 0 }, ACCOUNTS.owner)
  // Cleared so that the score can only come from the recalculation.
  setClientScore(db, id, 0)
  await recalculate('initCustomerPoint')
  expect(await getClient(id)).toMatchObject({ score: 701, clientItem: member.id, discount: 95 })
})
