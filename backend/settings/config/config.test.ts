/*
 * Tests credit periods, the check of proposed settings and the industry defaults. The credit tests
 * book documents directly into a fresh shop, date them in the past, change the rule through its
 * endpoint and then ask isOverdue. The last test needs no shop and compares two sets of constants.
 */
import { expect, it } from 'vitest'
import { itemsOf } from '@/foundation/session/industry/configTree'
import { readClient } from '../../books/clients'
import { bookDocument } from '../../books/documents'
import { CLIENTS } from '../../books/seed/fixed'
import type { NewDocument } from '../../books/types'
import { isOverdue } from '../../clients/records/creditPeriods'
import { ACCOUNTS } from '../../session/accounts'
import { INDUSTRY_TREE } from '../../session/industryTree'
import { testShop } from '../../testShop'
import { INDUSTRY_DEFAULTS } from './industries'

/**
 * 24 × 60 × 60 × 1000 milliseconds.
 */
const DAY_MS = 86_400_000

it('lets a sale keep the settlement date that it was booked with', async () => {
  const { db, asOwner } = testShop()
  const clientId = CLIENTS.plain.id
  // A function, because the client has to be read again after each booking or change of rule.
  const overdue = () => isOverdue(db, readClient(db, clientId))
  const sellTenDaysAgo = () =>
    bookDocument(
      db,
      { kind: 'sale', clientId, needAmount: 30, businessTime: Date.now() - 10 * DAY_MS },
      ACCOUNTS.owner,
    )
  const allow = (creditPeriodDays: number) =>
    asOwner('/admin/inner/client/creditPeriod/saveGeneralRule.ac', {
      creditPeriodMode: 2,
      creditPeriodDays,
      clientId: 0,
    })

  // Booked before this test saves any rule. The five days allowed next must not reach back to it,
  // so the client is not yet overdue.
  sellTenDaysAgo()
  await allow(5)
  expect(overdue()).toBe(false)
  // Booked under the rule of five days and dated ten days ago, so it fell due five days ago. The
  // later sixty days would move that into the future, but the sale keeps its date and stays
  // overdue.
  sellTenDaysAgo()
  await allow(60)
  expect(overdue()).toBe(true)
})

it('no sale whose goods came back is overdue, whatever else its client owes', async () => {
  const { db, asOwner } = testShop()
  const clientId = CLIENTS.plain.id
  const rule = { creditPeriodMode: 2, creditPeriodDays: 5, clientId: 0 }
  await asOwner('/admin/inner/client/creditPeriod/saveGeneralRule.ac', rule)
  // The spread comes last, so a document may name a client of its own.
  const book = (document: NewDocument) =>
    bookDocument(db, { clientId, ...document }, ACCOUNTS.owner)
  const businessTime = Date.now() - 10 * DAY_MS
  const sourceId = book({ kind: 'sale', needAmount: 30, businessTime })
  // A second debt without a past date. It is still owed after the return below, so the test would
  // fail if the client's balance alone decided.
  book({ kind: 'sale', needAmount: 100 })
  const overdue = () => isOverdue(db, readClient(db, clientId))
  expect(overdue()).toBe(true)
  // sourceId ties the return to the old sale, and -30 cancels its 30 in full.
  book({ kind: 'saleReturn', needAmount: -30, sourceId })
  expect(overdue()).toBe(false)
})

it('refuses store-out documents while batches are on', async () => {
  const reply = await testShop().asOwner('/admin/system/companyConfig/checkCompanyConfigParam.ac', [
    { configKey: 'woutOrWinStore', configValue: 1 },
  ])
  expect(reply.content).toContain('同时开启')
})

it("gives industries only values of the tree, and none that is the tree's default", () => {
  // Maps each key of the tree to its default value.
  const usual = new Map<unknown, unknown>(
    itemsOf(INDUSTRY_TREE).map((item) => [item.configKey, item.defaultValue]),
  )
  const values = INDUSTRY_DEFAULTS.flatMap(({ configlist }) => configlist)
  // Collects the offending entries instead of a yes or no, so a failure shows which they are. The
  // comparison is strict: the text '1' would not count as equal to the number 1.
  expect(
    values.filter(
      ({ configKey, configValue }) => !usual.has(configKey) || usual.get(configKey) === configValue,
    ),
  ).toEqual([])
})
