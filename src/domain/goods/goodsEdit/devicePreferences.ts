import { remembered } from '@/foundation/core/remembered'

// Where these switches were left is where the next new goods item starts.

export const wasOpenSingle = remembered('isOpenSinglePrice_', {
  for: 'company',
  as: ['true', 'false'],
})

export const wasSkuSysAttrEnable = remembered('isOpenSkuSysAttrEnable_', {
  for: 'company',
  as: ['true', 'false'],
})
