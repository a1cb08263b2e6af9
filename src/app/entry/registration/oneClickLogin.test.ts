/*
 * Calls `oneClickLoginInit` twice on a fake phone, checking both its verdict and how often the
 * service was initialised.
 */
import { expect, it, vi } from 'vitest'
import { type FakePhoneOptions, installFakePhone } from '@/foundation/plugins/phone/fakePhone'

const WORKING = { init: '{"code":8000}', isInitSuccess: 'true', preLogin: '{"code":7000}' }

// Android initialises at each call, hence 2. iOS keeps the first outcome, even the failure 8004,
// hence 1. Harmony has no service, hence 0.
it.each<[FakePhoneOptions['platform'], Partial<typeof WORKING>, boolean, number]>([
  ['android', {}, true, 2],
  ['ios', {}, true, 1],
  ['ios', { init: '{"code":8004}' }, false, 1],
  ['android', { isInitSuccess: 'false' }, false, 2],
  ['android', { preLogin: 'no JSON' }, false, 2],
  ['harmony', {}, false, 0],
])('checks twice on %s with %o', async (platform, changes, isUsable, initialisations) => {
  // The outcome kept for iOS lives in the module; without a fresh import it would leak into the
  // next case.
  vi.resetModules()
  const answers = Object.entries({ ...WORKING, ...changes }).map(([action, result]) => [
    `OneClickLogin.${action}`,
    { result },
  ])
  const services = ['OneClickLogin']
  const phone = installFakePhone({ platform, services, answers: Object.fromEntries(answers) })
  const { oneClickLoginInit } = await import('./oneClickLogin')

  expect([await oneClickLoginInit(), await oneClickLoginInit()]).toEqual([isUsable, isUsable])
  expect(phone.callsOf('OneClickLogin.init')).toHaveLength(initialisations)
})
