import { expect, it, vi } from 'vitest'
import { getCounters, getRecords } from './devices/passengers/api'

const answer = (body: object | null) =>
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify(body)))

it('takes {} and null for devices and visits that are not told', async () => {
  for (const body of [{}, null]) {
    answer(body)
    expect(await getCounters()).toEqual([])
    expect(await getRecords(1, '7', 0)).toEqual({ rows: [], total: 1 })
  }
  answer({ statusCode: 0, content: '没有权限' })
  await expect(getRecords(1, '7', 0)).rejects.toThrow('没有权限')
})
