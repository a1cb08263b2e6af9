import { effectScope, ref } from 'vue'
import { expect, it, vi } from 'vitest'
import { RequestError } from '@/foundation/core/http'
import { useLoad } from './useLoad'

it('keeps a record that cannot be read again, but not as the answer to another query', async () => {
  const month = ref('May')
  let isOffline = false
  const load = async () => {
    if (isOffline) throw new RequestError('noReply')
    return `sales of ${month.value}`
  }
  const scope = effectScope()
  const sales = scope.run(() => useLoad(load, { query: month }))
  await vi.waitFor(() => expect(sales?.data.value).toBe('sales of May'))
  isOffline = true
  await sales?.reload()
  expect(sales?.failure.value).toBeTruthy()
  expect(sales?.data.value).toBe('sales of May')

  month.value = 'June'
  await vi.waitFor(() => expect(sales?.data.value).toBeUndefined())
  expect(sales?.failure.value).toBeTruthy()

  isOffline = false
  await sales?.reload()
  expect(sales?.data.value).toBe('sales of June')
  scope.stop()
})
