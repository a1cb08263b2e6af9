/*
 * Shares a client's statement from the ledger and reads it through the link, as the client would.
 */
import { CLIENTS } from '../../backend/books/seed/fixed'
import { tap } from '../support/controls'
import { openLedger } from '../support/money'
import { expect, test } from '../support/test'

test('a statement is shared as a link that opens without signing in', async ({ app, browser }) => {
  await app.signIn()
  await openLedger(app, CLIENTS.debtor)
  await tap(app.screen, '对账单')
  await app.window.getByText('微信分享').click()
  await app.answer('确认离开当前APP，打开微信分享给好友？', '确认')
  await expect(app.window).toContainText(CLIENTS.debtor.clientName)

  // A page made by the browser gets a context of its own, without the signed-in session, so the
  // link alone must open the statement.
  const client = await browser.newPage()
  await client.goto((await app.window.getByRole('link').getAttribute('href')) ?? '')
  await expect(client.getByText('期末欠款')).toHaveText('期末欠款800.00')
  await expect(client.getByRole('row', { name: /360\.00/ })).toBeVisible()
  await client.close()
})
