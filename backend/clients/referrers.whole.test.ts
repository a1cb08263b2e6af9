import { expect, it, vi } from 'vitest'
import { useReferrer } from '@/features/clients/clientEdit/useReferrer'
import { pickClient } from '@/features/clients/pickers/clients'
import { CLIENTS } from '../books/seed/fixed'
import { connectShop } from '../connectShop'

vi.mock('@/features/clients/pickers/clients')
vi.mock('@/foundation/platform/windows/dialogs')

const { member, regular } = CLIENTS

it.each([
  [undefined, member.clientName],
  [0, ''],
])('a client whose membership is told as %s gets the referrer "%s"', async (memberId, name) => {
  connectShop()
  vi.mocked(pickClient).mockResolvedValue({ val: member.id, text: '', isClick: true })
  const referrer = useReferrer({ id: regular.id, memberId }, undefined)
  await referrer.changeUpstreamClient()
  expect(referrer.name.value).toBe(name)
})
