/*
 * Drives `useLoad` with requests that fail or wait on demand, and checks which record stays and
 * when the spinner shows. The composable runs in an effect scope in place of a component, and
 * stopping that scope stands for leaving the screen. The last test needs no record: it holds one
 * piece of work open and flips the lock over it.
 */
import { effectScope, nextTick, ref } from 'vue'
import { expect, it, vi } from 'vitest'
import { AppContext } from '@/foundation/core/appContext'
import { RequestError } from '@/foundation/core/http'
import { isBusy, withSpinner } from './busy'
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
  // A plain `reload` does not mark the record outdated, so its failure leaves May in place.
  await sales?.reload()
  expect(sales?.failure.value).toBeTruthy()
  expect(sales?.data.value).toBe('sales of May')

  // A new query goes through `renew`, which marks May outdated first; the failed load then clears
  // it, as it would pass for June.
  month.value = 'June'
  await vi.waitFor(() => expect(sales?.data.value).toBeUndefined())
  expect(sales?.failure.value).toBeTruthy()

  isOffline = false
  await sales?.reload()
  expect(sales?.data.value).toBe('sales of June')
  scope.stop()
})

it('drops a record that has changed, where it cannot be read again', async () => {
  const load = vi.fn(async () => 'unpaid')
  const scope = effectScope()
  const order = scope.run(() => useLoad(load))!
  await vi.waitFor(() => expect(order.data.value).toBe('unpaid'))
  // Only the next call fails; the first load has already used the usual answer.
  load.mockRejectedValueOnce(new RequestError('noReply'))
  await order.renew()
  expect([order.data.value, !!order.failure.value]).toEqual([undefined, true])
  scope.stop()
})

it('shows the spinner while an old record stands under a new query, and only then', async () => {
  const month = ref('May')
  const answers: (() => void)[] = []
  // The month is read when the reply is released, not when it is asked for.
  const load = () =>
    new Promise<string>((resolve) => answers.push(() => resolve(`sales of ${month.value}`)))
  const answer = async () => {
    // Releases overtaken requests too: at the first call both May's and June's are waiting, and
    // May's is dropped.
    answers.splice(0).forEach((reply) => reply())
    await vi.waitFor(() => expect(sales?.loading.value).toBe(false))
    await nextTick()
    return isBusy.value
  }
  const scope = effectScope()
  const sales = scope.run(() => useLoad(load, { query: month }))
  const isBusyAfter = async (change: () => unknown) => {
    change()
    await nextTick()
    await nextTick()
    return isBusy.value
  }
  // June is outdated and loading, but no record has come yet that could be mistaken for it.
  expect(await isBusyAfter(() => (month.value = 'June'))).toBe(false)
  expect(await answer()).toBe(false)
  expect(await isBusyAfter(() => sales?.reload())).toBe(false)
  expect(await answer()).toBe(false)
  // June's record now stands under July, so all three conditions of the spinner hold.
  expect(await isBusyAfter(() => (month.value = 'July'))).toBe(true)
  expect(await answer()).toBe(false)
  expect(await isBusyAfter(() => (month.value = 'August'))).toBe(true)
  // August is never answered, so only the end of the scope can take the spinner away.
  expect(await isBusyAfter(() => scope.stop())).toBe(false)
})

it('keeps the spinner off the gesture lock, under which the work goes on', async () => {
  let end = () => {}
  const work = withSpinner(new Promise<void>((resolve) => (end = resolve)))
  // Unlocked comes last, so the shared `AppContext` is left that way.
  const isShown = [true, false].map((isLocked) => {
    AppContext.isLocked = isLocked
    return isBusy.value
  })
  expect(isShown).toEqual([false, true])
  end()
  await work
})
