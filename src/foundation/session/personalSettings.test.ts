import { expect, it } from 'vitest'
import { AppContext } from '@/foundation/core/appContext'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { getDefaultPayment } from './personalSettings'

it.each([
  [1, false, 1],
  [2, true, 2],
  [2, false, 3],
  [4, true, 3],
  [7, true, 3],
  [undefined, true, 3],
])('turns the default payment %s, with scan-to-pay %s, into %i', (chosen, isOpen, inForce) => {
  ServerConfig.businessConfigValue = { defaultPaymentAPP: chosen }
  AppContext.isScanPayOpen = isOpen
  expect(getDefaultPayment()).toBe(inForce)
})
