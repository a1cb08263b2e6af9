/*
 * Runs the client editor's `useReferrer` on the shop that `connectShop` sets up, with only the
 * picker and the dialogs mocked. Each case varies the two memberships and looks at the name shown
 * afterwards.
 */
import { expect, it, vi } from 'vitest'
import { useReferrer } from '@/features/clients/clientEdit/useReferrer'
import { pickClient } from '@/features/clients/pickers/clients'
import { showConfirm } from '@/foundation/platform'
import { CLIENTS } from '../books/seed/fixed'
import { connectShop } from '../connectShop'

vi.mock('@/features/clients/pickers/clients')
vi.mock('@/foundation/platform/windows/dialogs')

const { member, regular } = CLIENTS

it.each([
  [undefined, undefined, member.clientName],
  [0, undefined, ''],
  [undefined, 0, ''],
])(
  'with her membership told as %s and his as %s, her referrer is "%s"',
  async (hers, his, name) => {
    connectShop()
    // Agrees to each dialog but the one with this title.
    vi.mocked(showConfirm).mockImplementation(async (_, options) => options?.title !== '无法修改')
    const chosen = { val: member.id, text: '', memberId: his, isClick: true }
    // The mock must ask `mayChoose` itself, or a refused client would be picked all the same.
    vi.mocked(pickClient).mockImplementation(async (options) =>
      (await options?.mayChoose?.(chosen)) ? chosen : undefined,
    )
    const referrer = useReferrer({ id: regular.id, memberId: hers }, undefined)
    await referrer.changeUpstreamClient()
    expect(referrer.name.value).toBe(name)
  },
)
