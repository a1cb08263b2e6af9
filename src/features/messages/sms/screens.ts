import type { Screens } from '@/foundation/platform'

export const smsScreens = {
  'eventmenu.smsSetting': {
    load: () => import('./centre/SmsCentre.vue'),
    right: 'smConfigView',
  },
  'eventmenu.smsDetail': {
    load: () => import('./records/SmsDetail.vue'),
    right: 'smConfigView',
    needsParams: true,
  },
  'eventmenu.smBatchSending': {
    load: () => import('./batch/SmBatchSending.vue'),
    right: 'smConfigView',
  },
  'eventmenu.smsService': {
    load: () => import('./service/SmsService.vue'),
    right: 'smConfigView',
  },
} satisfies Screens
