/*
 * Remembers two scan switches per user; the serial number switch takes effect only where the
 * policy's scan rules also take serial numbers.
 */
import { remembered } from '@/foundation/core/remembered'
import type { LinePolicy } from '../rules/policy'

export const isContinuousScanMode = remembered('isContinuousScanModeLocalStorage_', {
  for: 'user',
  as: ['1', '0'],
})

export const isSerialNumberSearch = remembered('isSerialNumberSearchLocalStorage_', {
  for: 'user',
  as: ['1', '0'],
})

export const scansSerialNos = ({ scan }: LinePolicy) =>
  !!scan.takesSerialNos && isSerialNumberSearch.value
