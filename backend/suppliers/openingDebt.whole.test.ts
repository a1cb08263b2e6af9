/*
 * Saves an opening debt once while the answer gets lost and once more with the network back, and
 * expects the second save to report that the debt was booked earlier. A client and a supplier go
 * through the same steps, and just the save call differs.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { saveOpeningDebt } from '@/features/clients/clientEdits'
import { getSupplier, saveSupplier } from '@/features/suppliers/api'
import { AppContext } from '@/foundation/core/appContext'
import type { SaveTicket } from '@/foundation/core/http'
import { CLIENTS } from '../books/seed/fixed'
import { connectShop } from '../connectShop'
import { SUPPLIERS } from './seed'

vi.mock('@/foundation/platform/windows/dialogs')
vi.mock('@/foundation/platform/toast')

const debt = { initDebtAmount: 50, initDebtTime: Date.now(), initDebtRemark: '' }

beforeEach(() => void (AppContext.rights = new Set(['clientFinanceManReceipt'])))

it.each([
  ["client's", (ticket: SaveTicket) => saveOpeningDebt(CLIENTS.member.id, debt, ticket)],
  [
    "supplier's",
    async (ticket: SaveTicket) => saveSupplier(await getSupplier(SUPPLIERS.plain.id), ticket, debt),
  ],
])('knows a %s opening debt again whose answer was lost', async (_whose, save) => {
  connectShop()
  const { fetch } = window
  const reportBookedEarlier = vi.fn(async () => {})
  const [confirmResend, confirmChanged] = [async () => false, async () => false]
  // Both saves get this same object, so whatever the first one leaves in it is there for the
  // second.
  const ticket = { pendingKey: undefined, confirmResend, confirmChanged, reportBookedEarlier }
  // The real request goes out before the error is thrown, so the debt is booked and just its
  // answer is lost. Questions about the outcome fail too, which is why the first save has to end
  // as unknownOutcome.
  vi.stubGlobal('fetch', async (address: string, init: RequestInit) => {
    const reply = await fetch(address, init)
    if (/BaseInfoSave|outcome/.test(address)) throw new TypeError('offline')
    return reply
  })
  await expect(save(ticket)).rejects.toMatchObject({ kind: 'unknownOutcome' })
  vi.stubGlobal('fetch', fetch)
  await save(ticket)
  expect(reportBookedEarlier).toHaveBeenCalledOnce()
})
