/*
 * Follows a refused draft through sendOrAsNew and a backup through asNewDocument. The dialogs are
 * mocked, so the tables decide what the user answers and what has become of the draft.
 */
import { expect, it, vi } from 'vitest'
import { RequestError } from '@/foundation/core/http'
import { showConfirm } from '@/foundation/platform'
import { ORDER_STATE } from '../types'
import { type CombinedPay, newPayment } from '../rules/payments'
import { asNewDocument, sendOrAsNew } from './lostDraft'

vi.mock('@/foundation/platform', () => ({
  showConfirm: vi.fn(),
  withSpinner: (work: Promise<unknown>) => work,
}))
vi.mock('@/foundation/platform/toast')

const refusal = new RequestError('refused', { message: '单据不存在或已被删除' })

it.each([
  ['deleted and wanted as a new one', true, 'sent anew'],
  ['deleted and not wanted', false, 'dropped'],
  // Its goods would be booked twice.
  ['completed by a colleague', undefined, 'refused'],
])('a refused draft that was %s', async (_fate, isWanted, expected) => {
  vi.mocked(showConfirm).mockResolvedValue(!!isWanted)
  let isNew = false
  // The first send is refused. Only forget sets isNew, so "sent anew" proves that it ran before
  // the second send.
  const outcome = sendOrAsNew(async () => (isNew ? 'sent anew' : Promise.reject(refusal)), {
    name: '草稿 ZZ01',
    // An undefined isWanted means that the draft is still found, but as sold: no question is due,
    // and the first refusal comes through.
    getState: async () =>
      isWanted === undefined ? ORDER_STATE.sold : Promise.reject(new RequestError('refused')),
    forget: () => (isNew = true),
  })
  // A rejection is turned into its kind, so that answers and errors fit one column of the table.
  expect(await outcome.catch((error: RequestError) => error.kind)).toBe(expected)
})

it.each<[string, Partial<CombinedPay>, number]>([
  ['what was entered for it', { combinedSn: 'P1' }, 1],
  ['nothing that its buyer had paid for the former one', { mayBePrepaid: true }, 0],
])('a new document in a lost one’s place keeps %s', (_name, payment, kept) => {
  const payments = [{ ...newPayment(undefined), amount: 59.5, ...payment }]
  const payer = { id: 0, name: '' }
  const paying = { payments, entered: payments, payer, due: 59.5, isBeyondDue: false }
  const header = { businessTime: 0, remark: '', otherCost: 0 }
  const backup = { own: {}, partyName: '', goodsGroup: [], header, pictures: [], keptAt: 0 }
  // A prepaid payment drops the whole paying part, which counts as 0 here.
  expect(asNewDocument({ ...backup, paying }).paying?.payments ?? []).toHaveLength(kept)
})
