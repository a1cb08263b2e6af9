import { onTestFinished, vi } from 'vitest'
import { installFakePhone, type FakePhoneOptions } from './fakePhone'

/** Starts a test's app afresh on a fake phone. What the test uses is imported after this. */
export async function startOnPhone(options: FakePhoneOptions) {
  vi.resetModules()
  localStorage.clear()
  const phone = installFakePhone(options)
  onTestFinished(() => {
    delete window.phoneBridge
    vi.useRealTimers()
  })
  const { pluginProxy } = await import('..')
  if (options.answers?.['App.ready'] !== 'never') await pluginProxy.app.ready()
  return { phone, pluginProxy }
}
