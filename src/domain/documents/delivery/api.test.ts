/*
 * Checks that a single company keeps the requested id when the row in the reply carries none.
 */
import { expect, it, vi } from 'vitest'
import { diraServices } from '@/foundation/core/http'
import { getDeliveryCompany } from './api'

it('knows the id of the company that it asked for, where the reply does not name it', async () => {
  vi.spyOn(diraServices, 'post').mockResolvedValue({ rows: [{ name: '顺丰' }] })
  expect(await getDeliveryCompany(7)).toMatchObject({ id: 7, name: '顺丰' })
})
