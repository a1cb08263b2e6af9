/*
 * Tests the system reset both against the schema and through its endpoints. The schema test works
 * out from the areas' reset lists and the cascading foreign keys which tables get emptied, and
 * expects the rest to equal a fixed list. The others run resets on a sample shop and check which
 * rows remain, what the choices and the daily limit do, and who is admitted. Each test sets up its
 * own shop.
 */
import { expect, it } from 'vitest'
import { areas } from '../../areas'
import { ACCOUNTS } from '../../session/accounts'
import { grantOnly } from '../../session/rights'
import { testShop } from '../../testShop'

/** A new table belongs here, or into its area's `resets`. */
const KEPT = `
  saveAttempt companyConfig heldConfig waitingConfig watermarkConfig numberChanges smsOutbox smsCodes pictures storageQuota
  company merchantCertificate staff roles staffRoles session userConfig customFields mutedPushes
  videos chatAccounts chatMessages slotItems slotReads welcomedStaff officialAccount autoReplies accountMenu ownMiniProgram numberProofs
  stores storehouses accounts accountItems units goodsAttributes barcodeConfigs
  pointRules clientItems clientItemPoints generalCreditPeriod userCards userCardPictures logisticsRoutes
  printTemplates labelTemplates userQrcodes printerNotes cloudPrinters cloudPrinterStatuses
  cainiaoAccount deliverySenders deliveryCompanies netPoints waybills expressRemarks
  priceOrderTemplates passengerCounters cameras
  proxyRecords proxyWithdrawals upstreamOrders
  wechatShop deliveryFeeTemplets
  shopDocuments shopPaymentDefaults eshops
  memberCard chargeRules wechatMerchant wechatCard workNotices
  aiGoodsMatchRules
  smsAccount smsTemplates smsCategories smsConfigs smsInvitation noticeConfigs
  agentConfig aiTags
  clientCrowds resellerSettings resellerClientItems
  bulletins bulletinPictures messages feedback consultant systemResets accountDeletion
`.split(/\s+/)

function shopToReset() {
  const { db, asOwner, asSalesperson } = testShop()
  const count = (table: string) => db.value<number>(`SELECT count(*) FROM ${table}`)

  // Goes through the three requests in the order a user would. Each run asks for a new code,
  // because a confirmed reset uses the old one up.
  async function reset(choices: object = {}) {
    await asOwner('/admin/system/reset/getSmsForReset.ac', {
      regesterCellphone: ACCOUNTS.owner.userName,
    })
    const smsCode = db.value<string>('SELECT code FROM smsCodes')
    // The choices come last, so a test can tick more parts or replace the right code with a wrong
    // one.
    const form = { businessRecord: true, goodsDelConfirm: true, smsCode, ...choices }
    // The answer is ignored: a warning about drafts does not stop the confirmation that follows.
    await asOwner('/admin/system/reset/needConformReset.ac', form)
    return asOwner('/admin/system/reset/resetConfirm.ac', form)
  }
  return { db, asSalesperson, count, reset }
}

/**
 * Leaves out SQLite's own tables, such as the sqlite_sequence that AUTOINCREMENT brings.
 */
const TABLES = `SELECT name FROM sqlite_schema WHERE type = 'table' AND name NOT LIKE 'sqlite%'`

// The sample shop leaves many tables empty, so this one goes by the schema.
it('knows of every table whether it is cleared, and no kept row can hold the reset up', () => {
  const { db } = testShop()
  // One row for each column of a foreign key. Tables without foreign keys drop out of the join.
  const links = db.all<{ child: string; parent: string; onDelete: string }>(
    `SELECT name AS child, "table" AS parent, on_delete AS onDelete
     FROM (${TABLES}) JOIN pragma_foreign_key_list(name)`,
  )
  const cleared = new Set(
    areas.flatMap((area) => area.resets ?? []).flatMap((lists) => Object.values(lists).flat()),
  )
  // A Set also visits what is added to it during the loop, so whole chains are followed. If b
  // cascades from a and c from b, visiting a adds b, and visiting b then adds c.
  for (const table of cleared) {
    for (const { child, parent, onDelete } of links) {
      if (parent === table && onDelete === 'CASCADE') cleared.add(child)
    }
  }
  const others = db.all<{ name: string }>(TABLES).filter(({ name }) => !cleared.has(name))
  // Fails both ways: for a new table that is neither kept nor cleared, and for a listed one that
  // is cleared or no longer exists. The filter drops the empty strings that the split leaves at
  // both ends.
  expect(others.map(({ name }) => name).sort()).toEqual(KEPT.filter(Boolean).sort())
  // These are kept rows that point at cleared ones. Cascading children were added to the cleared
  // set above, so SET NULL is the only rule left that lets the parent rows go.
  const holding = links.filter(({ child, parent }) => cleared.has(parent) && !cleared.has(child))
  expect(holding.filter(({ onDelete }) => onDelete !== 'SET NULL')).toEqual([])
})

it('leaves rows only in the tables that are kept', async () => {
  const { db, count, reset } = shopToReset()
  expect(await reset({ goods: true, client: true, supplier: true })).toMatchObject({
    statusCode: 1,
  })
  const filled = db.all<{ name: string }>(TABLES).filter(({ name }) => count(name))
  // Empty tables prove nothing here, so only those that still hold rows are compared with the kept
  // list.
  expect(filled.filter(({ name }) => !KEPT.includes(name))).toEqual([])
})

it('clears only what was ticked, and three times a day at most', async () => {
  const { db, count, reset } = shopToReset()
  const before = ['skus', 'clients', 'suppliers'].map(count)
  // Points that were set below what her sales had earned.
  db.run('UPDATE clients SET baseScore = -5')
  // These three tick neither goods, client nor supplier, so only the business records go.
  for (let done = 0; done < 3; done++) expect((await reset()).statusCode).toBe(1)
  // The fourth run also ticks the clients. As the last line finds them all still there, the
  // refusal must come before anything is cleared.
  expect((await reset({ client: true })).content).toContain('最多')
  // The reset lifts the -5 to 0, and with the documents gone no score may be left below zero.
  expect(db.value('SELECT min(score) FROM clientBooks')).toBe(0)
  expect(['documents', 'skus', 'clients', 'suppliers'].map(count)).toEqual([0, ...before])
})

it('needs the registrant and her code', async () => {
  const { db, asSalesperson, count, reset } = shopToReset()
  // She gets the right to reset, so the refusal that follows comes from her not being the
  // registrant and not from a missing right.
  grantOnly(db, ACCOUNTS.salesperson.id, ['systemResetEdit'])
  const sent = { regesterCellphone: ACCOUNTS.owner.userName }
  expect((await asSalesperson('/admin/system/reset/getSmsForReset.ac', sent)).statusCode).toBe(3)
  expect((await reset({ smsCode: 'wrong' })).content).toBe('短信验证码不正确')
  // A wrong code must stop the reset before the first table is emptied.
  expect(count('documents')).toBeGreaterThan(0)
})
