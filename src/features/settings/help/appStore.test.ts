/*
 * Checks that `askForRatingOnce` asks on iOS only, from exactly 48 hours after the installation,
 * and not a second time.
 */
import { expect, it, vi } from 'vitest'
import { startOnPhone } from '@/foundation/plugins/phone/startOnPhone'

/**
 * Hoisted because `vi.mock` is moved above the imports and its factory needs this function.
 */
const showConfirm = vi.hoisted(() => vi.fn(async () => false))
vi.mock('@/foundation/platform', () => ({ showConfirm }))
vi.mock('@/foundation/services/links/links', () => ({}))

it.each([
  ['ios', 172_800, 1],
  ['ios', 172_799, 0],
  ['android', 172_800, 0],
] as const)('on %s, %d seconds after installing, asks %d times', async (platform, age, times) => {
  await startOnPhone({ platform, services: [] })
  const { askForRatingOnce } = await import('./appStore')
  showConfirm.mockClear()
  localStorage.setItem('appInstallTime', '1000')
  // The install time is in seconds and the clock in milliseconds: 1000 + 172,800 gives 173,800
  // seconds, times 1000.
  vi.setSystemTime((1000 + age) * 1000)
  await askForRatingOnce()
  await askForRatingOnce()
  expect(showConfirm).toHaveBeenCalledTimes(times)
})
