import { expect, it } from 'vitest'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { mayBeShortcut } from '../home/main/useShortcuts'
import { offeredFunctions } from './offeredFunctions'

it('offers the reconciliation of shifts to all, and as a shortcut to those who settle runs', () => {
  const key = 'TRAINRECONCILIATION'
  expect(offeredFunctions()).not.toContain(key)
  ServerConfig.companyConfigData = { shiftAndTrainAccounting: 1 }
  expect(offeredFunctions()).toContain(key)
  expect(mayBeShortcut(key)).toBe(false)
  ServerConfig.userConfigData = [{ configKey: 'trainAccountingMenu', configValue: '1' }]
  expect(mayBeShortcut(key)).toBe(true)
})
