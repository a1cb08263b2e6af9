/*
 * Sets the shared `ServerConfig` and `AppContext` by hand, then checks which payment comes out and
 * what the server's reply makes of scan-to-pay.
 */
import { expect, it, vi } from 'vitest'
import { AppContext } from '@/foundation/core/appContext'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { getDefaultPayment, getPayConfigs } from './personalSettings'

// No choice counts as 1. A choice that is not possible, as 2 without scan-to-pay, falls back to
// cash.
it.each([
  [1, false, 'Last'],
  [2, true, 'Scan'],
  [2, false, 'Cash'],
  [4, true, 'Cash'],
  [7, true, 'Cash'],
  [undefined, true, 'Last'],
])('turns the default payment %s, with scan-to-pay %s, into %s', (chosen, isOpen, inForce) => {
  ServerConfig.businessConfigValue = { defaultPaymentAPP: chosen }
  AppContext.isScanPayOpen = isOpen
  expect(getDefaultPayment()).toBe(inForce)
})

it.each([1, '1'])(
  'knows by %o that scan-to-pay is open, whatever the receipt code',
  async (isAppOpen) => {
    // Starting from false, only the reply can make it true.
    AppContext.isScanPayOpen = false
    vi.stubGlobal('fetch', async (address: string) =>
      Response.json(
        address.includes('getBarpayConfig.ac')
          ? { statusCode: 1, object: { isAppOpen } }
          : { statusCode: 0 },
      ),
    )
    // A failure would have every screen ask for both again.
    await getPayConfigs()
    expect(AppContext.isScanPayOpen).toBe(true)
  },
)
