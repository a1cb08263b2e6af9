/*
 * Checks that a batch whose reply names no failures is followed by a look-up of each document.
 */
import { expect, it, vi } from 'vitest'
import { diraServices } from '@/foundation/core/http'
import { storeWholeDocuments } from './api'
import { OUT } from './doors'

const ticket = { pendingKey: undefined, confirmResend: vi.fn(), reportBookedEarlier: vi.fn() }

it('looks up what a batch left behind, where the reply does not tell', async () => {
  vi.spyOn(diraServices, 'post').mockResolvedValue({ statusCode: 1 })
  // The replies are used up in call order: DC1 is found done and drops out, DC2 is reported.
  vi.spyOn(diraServices, 'postEncode')
    .mockResolvedValueOnce({ rows: [{ woutSn: 'DC1', status: 2 }] })
    .mockResolvedValueOnce({ rows: [{ woutSn: 'DC2', status: 0 }] })
  const failures = await storeWholeDocuments(OUT, ['DC1', 'DC2'], ticket)
  expect(failures).toEqual([{ orderSn: 'DC2', tipsMessage: '仍待出库' }])
})
