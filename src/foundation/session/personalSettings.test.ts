import { expect, it } from 'vitest'
import { AppContext } from '@/foundation/core/appContext'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { getDefaultPayment } from './personalSettings'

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
