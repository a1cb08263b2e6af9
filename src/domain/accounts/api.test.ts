/*
 * Checks what a new entry is offered, with the cached request replaced by fixed rows.
 */
import { expect, it, vi } from 'vitest'
import { diraServices } from '@/foundation/core/http'
import { getFirstChoices, getOfferedAccountItems } from './api'

it('starts no entry with an account that is stopped, though the cloud lists it', async () => {
  const rows = [
    { id: 1, name: '旧钱箱', status: 0 },
    { id: 2, name: '现金', status: 1 },
  ]
  // Answers the request for items too, as both lists are asked for; only the accounts are
  // compared.
  vi.spyOn(diraServices.httpCacheGet, 'get').mockResolvedValue({ rows })
  expect((await getFirstChoices()).accounts).toEqual([rows[1]])
})

it('starts an entry with the item of deposits only when there is no other', async () => {
  const rows = [
    { id: 5, name: '优惠' },
    { id: 6, name: '充值' },
    { id: 41, name: '零售' },
  ]
  vi.spyOn(diraServices.httpCacheGet, 'get').mockResolvedValue({ rows })
  // Item 5 is dropped as a system item, and 6, the deposit, moves behind 41.
  expect((await getOfferedAccountItems()).map(({ id }) => id)).toEqual([41, 6])
})
