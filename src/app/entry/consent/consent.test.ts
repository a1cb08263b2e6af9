/*
 * Checks when consent lets the phone's plugins start, using the real consent and pluginStart
 * modules with fake plugins beneath them. Each test fills localStorage, starts a fresh app,
 * restores the consent and then lets the phone become ready. What counts is which plugin starts
 * were called by then.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import type { AppUpdatePlugin, PushPlugin } from '@/foundation/plugins/types'

/** A fresh run of the app on an Android phone that gets ready when the test says so. */
async function startOnPhone(model = 'Pixel 8 Android 14') {
  // The consent module remembers in a variable that the plugins have started, so each run needs
  // new modules. The imports must come after this reset, or the test would change a different
  // device and plugin set from the one that consent.ts sees.
  vi.resetModules()
  const { device } = await import('@/foundation/core/device')
  const { ServerConfig } = await import('@/foundation/core/serverConfig')
  const { installPlugins, pluginProxy } = await import('@/foundation/plugins')
  Object.assign(device, { isPhone: true, platform: 'android', description: model })

  let setReady = () => {}
  const ready = new Promise<void>((resolve) => (setReady = resolve))
  const [startPush, startAnalytics] = [vi.fn(async () => {}), vi.fn(async () => {})]
  installPlugins({
    app: { ...pluginProxy.app, ready: () => ready },
    push: { init: startPush } as unknown as PushPlugin,
    appUpdate: { getMetaData: async () => 'Xiaomi-Channel' } as unknown as AppUpdatePlugin,
    analytics: { init: startAnalytics, onEventWithLabel: vi.fn(), onEventWithParameters: vi.fn() },
  })

  async function getReady() {
    setReady()
    // The plugin start waits for a dynamic import as well as for the phone, so both must settle
    // before a test may count calls.
    await vi.dynamicImportSettled()
  }
  return { ...(await import('./consent')), ServerConfig, getReady, startPush, startAnalytics }
}

beforeEach(() => localStorage.setItem('isReadAndAgree', 'true'))

it('starts no plugin when the consent was withdrawn before the phone was ready', async () => {
  const app = await startOnPhone()
  app.restoreConsent()
  app.setReadAndAgree(false)
  await app.getReady()
  expect(app.startPush).not.toHaveBeenCalled()

  // The loop runs without a pause, so all three pending starts find the final consent, true. The
  // first one sets hasInitPlugin and the other two stop there, hence one call.
  for (const isAgreed of [true, false, true]) app.setReadAndAgree(isAgreed)
  await app.getReady()
  expect(app.startPush).toHaveBeenCalledOnce()
  expect(app.startAnalytics).toHaveBeenCalledExactlyOnceWith('Xiaomi-Channel')
})

it.each([
  { once: 'true', hasConsent: true, starts: 1 },
  { once: 'false', hasConsent: false, starts: 0 },
])(
  'after a sign-in without a box, goes by whether she has once agreed: $once',
  async ({ once, hasConsent, starts }) => {
    // As a screen with the box has left it.
    localStorage.setItem('isReadAndAgree', 'false')
    // With 'true' here, consentAfterSignIn turns the stored false back into true; with 'false' it
    // leaves it alone.
    localStorage.setItem('isAutoOpenReadAndAgreePopup', once)
    const app = await startOnPhone()
    app.restoreConsent()
    expect(app.consentAfterSignIn()).toBe(hasConsent)
    await app.getReady()
    expect(app.startPush).toHaveBeenCalledTimes(starts)
    expect(localStorage.getItem('isReadAndAgree')).toBe(String(hasConsent))
  },
)

it('keeps analytics off on the payment terminal, whatever its package says', async () => {
  const app = await startOnPhone('APOS A8 Android 5.1.1')
  app.restoreConsent()
  await app.getReady()
  expect(app.ServerConfig.androidChannel).toBe('fuyousf-Channel')
  expect(app.startAnalytics).not.toHaveBeenCalled()
})
