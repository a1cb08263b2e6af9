/*
 * Runs the printing endpoints against one test shop that every test here shares. The first test
 * follows the lock version of a template from save to save. The tables below it check who is
 * refused: a salesperson without the printing rights, and a stranger who shortens a link to
 * another site.
 */
import { expect, test } from 'vitest'
import type { Envelope } from '@/foundation/core/http/replies'
import type { PrintTemplate } from '@/domain/printing/types'
import { fixedOrderSn } from '../sales/seed/fixedSales'
import { ACCOUNTS } from '../session/accounts'
import { openSession } from '../session/sessions'
import { testShop } from '../testShop'

const { db, app, asOwner, asSalesperson } = testShop()

const SAVE = '/admin/system/printTemplate/printTemplateMobileSaveOrUpdate.ac'

test('a template keeps what a save does not send, and refuses an outdated save', async () => {
  const save = (template: object) =>
    asOwner<Envelope<PrintTemplate>>(SAVE, { orderType: 21, ...template })
  // No template of this type exists yet, so the save passes without a version. Its reply holds the
  // version that the next save has to send.
  const { optimisticLockVersion } = (await save({ headerText: '欢迎', param: '{}' })).object

  expect((await save({ optimisticLockVersion, footerText: '再见' })).object).toMatchObject({
    headerText: '欢迎',
    footerText: '再见',
    param: '{}',
  })
  // The save above raised the version, so the same number is now outdated. A missing version is
  // refused too, once a template is stored.
  expect((await save({ optimisticLockVersion })).statusCode).toBe(1404)
  expect((await save({})).statusCode).toBe(1404)
})

test.each([
  [SAVE, { orderType: 2 }],
  ['/cloudprint/printer/zel/operatePrinter.ac', { action: 'remove', deviceId: '1234' }],
  [
    '/cloudprint/order/zel/v2/getPrinterCommand.ac',
    { orderType: 1, orderSn: fixedOrderSn(db, 'returned') },
  ],
])('%s asks for its right', async (path, sent) => {
  expect((await asSalesperson(path, sent)).content).toContain('权限不足')
})

test.each([
  ['http://localhost/brd/1', false, 1],
  ['https://example.com/', false, 0],
  ['https://example.com/', true, 1],
])('a short link to %s, signed in %s, has the status %i', async (longUrl, isSignedIn, status) => {
  const headers = { ZELSessionSID: isSignedIn ? openSession(db, ACCOUNTS.owner.id) : '' }
  const reply = await app.request(`/share/shorten?${new URLSearchParams({ longUrl })}`, { headers })
  expect(await reply.json()).toMatchObject({ statusCode: status })
})
