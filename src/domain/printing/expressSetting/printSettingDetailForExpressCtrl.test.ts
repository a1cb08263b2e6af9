/*
 * Checks that a save of the express sheet settings leaves alone what is typed before the answer
 * comes, with the api, screen and platform helpers replaced by stubs.
 */
import { expect, it, vi } from 'vitest'
import { getTemplate, saveTemplate } from '../api'
import { usePrintSettingDetailForExpress } from './printSettingDetailForExpressCtrl'

vi.mock('../api')
vi.mock('../settings/printConfigs', () => ({ getPrintFields: async () => [] }))
vi.mock('@/foundation/platform', async (original) => ({
  ...(await original<object>()),
  useScreen: () => ({ params: { typeId: 31 } }),
  useLoad: () => ({}),
  useSave: () => ({ run: (work: () => unknown) => work() }),
  toastShow: vi.fn(),
}))
vi.mock('@/foundation/widgets', () => ({ useUnsavedGuard: () => ({ markSaved: vi.fn() }) }))

it('what is typed while a save is under way stays, and goes with the next one', async () => {
  vi.mocked(getTemplate).mockResolvedValue(undefined)
  const { draft, saveSetting } = usePrintSettingDetailForExpress()
  // The phone is typed after store has copied the draft, and the answer echoes only what was sent,
  // so nothing but the merge in store can keep it.
  vi.mocked(saveTemplate).mockImplementation(async (sent) => {
    draft.sender.phone = '13900000000'
    return sent
  })
  draft.sender.name = '仓库'
  await saveSetting()
  expect(draft.sender).toEqual({ name: '仓库', phone: '13900000000' })
  await saveSetting()
  const senders = vi.mocked(saveTemplate).mock.calls.map(([{ headerText }]) => headerText)
  // The second call carries the phone, which shows that it still counted as a change.
  expect(senders).toEqual(['{"name":"仓库"}', '{"name":"仓库","phone":"13900000000"}'])
})
