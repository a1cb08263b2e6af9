/*
 * Checks the edits of a client's opening debt and points from the client-side calls through to the
 * stored record. The dialogs are mocked, so a test can answer a prompt or see which alert was
 * shown.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { editOpeningDebt } from '@/domain/ledger/pickers/openingDebt'
import { getClient } from '@/features/clients/api'
import { editClientScore, saveOpeningDebt } from '@/features/clients/clientEdits'
import { CLIENT } from '@/features/clients/partyKind'
import { AppContext } from '@/foundation/core/appContext'
import { showAlert, showPrompt } from '@/foundation/platform'
import { setClientScore } from '../../books/clients'
import { CLIENTS, DAY } from '../../books/seed/fixed'
import { connectShop } from '../../connectShop'

vi.mock('@/foundation/platform/windows/dialogs')
vi.mock('@/foundation/platform/toast')

const { id } = CLIENTS.member
const debtOf = (initDebtAmount: number) => ({
  initDebtAmount,
  initDebtTime: Date.now(),
  initDebtRemark: '',
})

// One test empties the rights, so they are set again before each.
beforeEach(() => {
  AppContext.rights = new Set(['clientFinanceManReceipt', 'customerPoint'])
  vi.clearAllMocks()
})

// The amount is kept to the cent, and one beyond eight digits before the point leaves the balance
// at 0.
it.each([
  [-12.345, -12.34],
  [99_999_999.99, 99_999_999.99],
  [-100_000_000, 0],
])('books a typed opening debt of %d as %d', async (typed, balance) => {
  connectShop()
  await saveOpeningDebt(id, debtOf(typed))
  expect(await getClient(id)).toMatchObject({ balance })
})

it('says that the right is missing, and books no opening debt', async () => {
  AppContext.rights = new Set()
  const save = vi.fn()
  expect(await editOpeningDebt(CLIENT, { id, name: '王秀英' }, { save })).toBe(false)
  expect(save).not.toHaveBeenCalled()
  expect(showAlert).toHaveBeenCalledWith('无客户收款权限，不能修改期初欠款')
})

it('puts no earlier points back, whether an opening debt is refused or booked', async () => {
  const db = connectShop()
  // The prompt is answered by handing 40 straight to its save callback.
  vi.mocked(showPrompt).mockImplementation(async (_, options) => void options?.save?.('40'))
  expect(await editClientScore({ id, score: 3150 })).toMatchObject({ score: 40 })
  // From here the backend lets the user book debts but not change points.
  db.run(`UPDATE roles SET rights = '["clientFinanceManReceipt"]'`)
  const backdated = { ...debtOf(5), initDebtTime: Date.now() - DAY }
  await expect(saveOpeningDebt(id, backdated)).rejects.toThrow('权限不足')
  expect(await getClient(id)).toMatchObject({ score: 40, balance: 0 })
  // Set behind the caller's back: a debt saved together with an older score would bring 40 back,
  // or be refused.
  setClientScore(db, id, 45)
  expect(await saveOpeningDebt(id, debtOf(5))).toMatchObject({ score: 45, balance: 5 })
})
