import { remembered } from '@/foundation/core/remembered'

export const isContinuousScanMode = remembered('isContinuousScanModeLocalStorage_', {
  for: 'user',
  as: ['1', '0'],
})

export const isSerialNumberSearch = remembered('isSerialNumberSearchLocalStorage_', {
  for: 'user',
  as: ['1', '0'],
})
