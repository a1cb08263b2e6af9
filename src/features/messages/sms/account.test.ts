/*
 * Checks that a signature edited before any was stored reaches the save request.
 */
import { expect, it, vi } from 'vitest'
import { diraServices } from '@/foundation/core/http'
import { saveSmsAccount } from './api'

it('stores the first signature without asking about the name that was offered', async () => {
  const sent = vi.spyOn(diraServices, 'fullPathPostEncode')
  // The same reply answers both requests, first the read and then the save, so the last call is
  // the save.
  sent.mockResolvedValue({ statusCode: 1, object: { signName: null, emergencyMobile: '' } })
  const opened = { signName: '国华批发', emergencyMobile: '', alertRemainTimes: 10 }
  await saveSmsAccount(opened, { ...opened, signName: '国华食品' })
  expect(sent.mock.lastCall?.[1]).toMatchObject({ signName: '国华食品' })
})
