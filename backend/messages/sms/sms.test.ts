/*
 * Tests sending through the endpoints and reads the results from the balance, the bills and the
 * outbox. Nearly all figures follow from one campaign: ten numbers that can get a message, two
 * that cannot, and a text long enough to count twice, so 20 of the 100 messages in the account.
 * Plans and automatic messages have no timer here; a request for a list is what sets them going.
 */
import { expect, it } from 'vitest'
import type { SmsBill, SmsBillDetail, SmsPlan } from '@/features/messages/sms/types'
import type { Envelope, RowsPage } from '@/foundation/core/http/replies'
import { CLIENTS } from '../../books/seed/fixed'
import { bookDocument, findDocument, revokeDocument } from '../../books/documents'
import { ACCOUNTS } from '../../session/accounts'
import { testShop } from '../../testShop'

const V2 = '/push/mss/sms/v2/zel'

/**
 * Each test gets its own shop, so the balance starts at 100 every time.
 */
function smsShop() {
  const shop = testShop()
  const { db, asOwner } = shop
  // 75 characters at 70 to a message make 2 messages for each client.
  const templateId = db.insert('smsTemplates', { name: '长短信', content: '好'.repeat(75) })
  const clientList = Array.from({ length: 12 }, (_, index) => ({
    // Whose number is masked gets none, though the shop knows her.
    clientId: index < 2 ? CLIENTS.debtor.id : 0,
    targetName: `客户${index}`,
    targetCellphone: index < 2 ? `138****000${index}` : `138000000${10 + index}`,
  }))
  const campaign = { templateId, categoryId: 3, moduleId: 4, clientItems: [], clientList }
  const balance = () => db.value<number>('SELECT remainTimes FROM smsAccount')
  // What is passed in `more` replaces the campaign's own fields, such as an empty `clientList`.
  const send = (more: object = {}) => asOwner(`${V2}/batchSendSms.ac`, { ...campaign, ...more })
  return { ...shop, balance, send }
}

it('charges by length, and only for numbers that get a message', async () => {
  const { asOwner, balance, send } = smsShop()
  expect(await send()).toMatchObject({ statusCode: 1 })
  // 10 numbers × 2 messages = 20, and 100 − 20 = 80. The two masked numbers are free.
  expect(balance()).toBe(80)

  const { object } = await asOwner<Envelope<RowsPage<SmsBill>>>(`${V2}/getSmsBill.ac`, {})
  expect(object.rows[0]).toMatchObject({ successCount: 10, failCount: 2, smsCount: 20 })
  // A bill has state 0 when it carries a reason for failing, so this asks for the two masked
  // numbers alone.
  const asked = { batchId: object.rows[0]?.batchId, state: 0 }
  const failed = await asOwner<Envelope<RowsPage<SmsBillDetail>>>(
    '/push/mss/sms/zel/getSmsBillDetail.ac',
    asked,
  )
  expect(failed.object.rows.map((row) => row.targetCellphone)).toEqual([
    '138****0000',
    '138****0001',
  ])
})

it('charges a text as it reads with what the sender has put in', async () => {
  const { db, asOwner, balance } = smsShop()
  const templateId = db.insert('smsTemplates', { name: '券', content: '送您${discountRule}' })
  const sent = {
    clientArr: [{ clientId: 0, targetName: '客户', targetCellphone: '13800000010' }],
    variablesMap: { discountRule: '券'.repeat(70) },
  }
  // Filled in, the text has 2 + 70 = 72 characters and costs 2. Counted with the bare placeholder
  // it would have 17, cost 1 and leave 99.
  await asOwner(`/push/mss/sms/zel/sendSmBatchWithVariable.ac?templateId=${templateId}`, sent)
  expect(balance()).toBe(98)
})

it('sends a planned campaign when it is due, and charges nothing for a cancelled one', async () => {
  const { db, asOwner, balance, send } = smsShop()
  const timingSendTime = Date.now() + 60_000
  await send({ timingSendTime })
  await send({ timingSendTime })
  const plans = await asOwner<Envelope<RowsPage<SmsPlan>>>(`${V2}/getSchedulePlan.ac`, {})
  await asOwner(`${V2}/cancelSchedulePlan.ac`, { id: plans.object.rows[0]?.id })
  // Planning charges nothing yet: neither the cancelled plan nor the one still waiting has touched
  // the balance.
  expect(balance()).toBe(100)

  // Moves both plans into the past, the cancelled one too. The next request for the list then
  // sends what is due; had the cancelled plan gone out as well, 60 would be left.
  db.run('UPDATE smsPlans SET scheduleTime = 1')
  await asOwner(`${V2}/getSchedulePlan.ac`, {})
  expect(balance()).toBe(80)
})

it('refuses a campaign without clients, and one that the balance does not reach', async () => {
  const { db, balance, send } = smsShop()
  expect(await send({ clientList: [] })).toMatchObject({ statusCode: 0, content: '请选择客户' })
  // One less than the 20 the campaign costs. The balance stays at 19, as the refusal comes before
  // anything is sent.
  db.run('UPDATE smsAccount SET remainTimes = 19')
  expect(await send()).toMatchObject({ statusCode: 0, content: '短信余额不足，请先充值' })
  expect(balance()).toBe(19)
})

it('writes to clients whose sale was booked or revoked, where that is switched on', async () => {
  const { db, asOwner } = smsShop()
  const texts = async () => {
    // This request makes the waiting events go out. The outbox is never emptied, so later calls
    // return the earlier texts too.
    await asOwner(`${V2}/userCategoryListJSON.ac`)
    return db.all<{ text: string }>('SELECT text FROM smsOutbox').map(({ text }) => text)
  }
  const id = bookDocument(
    db,
    { kind: 'sale', clientId: CLIENTS.debtor.id, needAmount: 12.5 },
    ACCOUNTS.owner,
  )
  const sale = findDocument(db, id)!
  // 12.5 is written with two decimals, as 12.50.
  expect(await texts()).toEqual([expect.stringContaining(`12.50元，单号${sale.ordersSn}`)])

  const condition = { clientItems: [999] }
  // An empty condition lets every client through, while the list with only 999 matches nobody
  // here.
  for (const [categoryId, sendCondition] of [
    [20, ''],
    [18, JSON.stringify(condition)],
  ]) {
    await asOwner(`${V2}/saveUserCategory.ac`, {
      categoryId,
      moduleId: 2,
      isOpen: 1,
      sendCondition,
    })
  }
  revokeDocument(db, sale, ACCOUNTS.owner)
  bookDocument(db, { kind: 'sale', clientId: CLIENTS.debtor.id }, ACCOUNTS.owner)
  // The first text is left from the first sale, the second tells of the revoked one. The new sale
  // adds none, because its category now asks for item 999.
  expect(await texts()).toEqual([expect.anything(), expect.stringContaining('已撤销')])
})
