import { go } from '@/foundation/platform'
import type { MenuItem } from '@/foundation/widgets'

/** The menu's way to what was done with one document, or with all. */
export const operationRecordsItem = (orderSn?: string): MenuItem => ({
  text: '操作记录',
  icon: 'clock-o',
  run: () => go('eventmenu.operationRecords', { orderSn }),
})
