/*
 * Starts the plugins on a simulated phone of one channel and checks that a fetched document can
 * switch smart SMS off.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { startOnPhone } from '@/foundation/plugins/phone/startOnPhone'

afterEach(() => void vi.unstubAllGlobals())

it('lets the maker take smart SMS out of one store’s build', async () => {
  await startOnPhone({
    services: ['AppUpdate'],
    answers: { 'AppUpdate.getMetaData': { result: 'Huawei-Channel' } },
  })
  vi.stubGlobal('fetch', async () => Response.json({ isShowSmartSms: 0 }))
  const { AppContext } = await import('@/foundation/core/appContext')
  expect(AppContext.isShowSmartSms).toBe(true)
  await (await import('./pluginStart')).startPlugins()
  // startPlugins does not wait for that document, so the flag may change only after it has
  // returned.
  await vi.waitFor(() => expect(AppContext.isShowSmartSms).toBe(false))
})
