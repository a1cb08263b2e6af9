/*
 * Opens the debt ledger of a busy client, in a shop set up with 5,000 ledger entries, for the
 * shared long-list measurement.
 */
import { BUSY_CLIENT } from '../../backend/sales/seed/longLedger'
import { measureLongList, test } from './support'

const ENTRIES = 5000

test.use({ shopSize: { ledgerEntries: ENTRIES } })

test('ledger', async ({ app }) => {
  await app.signIn()
  await app.open('eventmenu.clientDebtDetail', {
    oppositeSideId: BUSY_CLIENT.id,
    clientName: BUSY_CLIENT.clientName,
  })
  await measureLongList(app, ENTRIES, 'entries')
})
