/*
 * Checks how report requests read replies that are empty, refuse or carry an odd status. The tests
 * replace the global `fetch` through `answer` and then call the real API functions, so `answer`
 * has to come before the request it is meant for.
 */
import { expect, it, vi } from 'vitest'
import { getReportPage, getReportSums } from '@/domain/reporting/api'
import { getProfitRanking } from './charts/api'
import { getCounters, getRecords } from './devices/passengers/api'
import { getShiftRecord } from './shifts/api'

/**
 * Makes a new `Response` for each request, because a body can be read only once and several
 * requests share one answer below.
 */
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

// The status alone decides nothing: 0 beside `sumQuantity` 2 is accepted, while 0 with only a
// message and an empty `object` rejects with that message.
it('takes figures whatever status stands beside them, but no refusal for figures of 0', async () => {
  answer({ statusCode: 0, rows: [{ quantity: 2 }], total: 1, sumQuantity: 2, profitReportLevel: 3 })
  const page = () => getReportPage('/report.ac', {}, { sends: 'json' })
  expect((await page()).rows).toEqual([{ quantity: 2 }])
  expect(await getReportSums('/sums.ac', {})).toMatchObject({ sumQuantity: 2 })
  expect((await getProfitRanking(0, 1)).level).toBe(3)
  for (const object of [null, { rows: [] }]) {
    answer({ statusCode: 0, content: '没有权限', object })
    for (const refused of [page(), getReportSums('/sums.ac', {}), getProfitRanking(0, 1)]) {
      await expect(refused).rejects.toThrow('没有权限')
    }
  }
})

it('finds no shift in a reply without one, whatever its status', async () => {
  const ask = () => getShiftRecord('current', 1, { sidx: '', sort: 'asc' })
  answer({ statusCode: 0, content: '没有接班记录' })
  expect(await ask()).toEqual({ rows: [], total: 0 })
  answer({ statusCode: 400, data: { pageNo: '页码不正确' } })
  await expect(ask()).rejects.toThrow('页码不正确')
})
