import type { Room } from '@/foundation/platform'
import { batchShareScreens } from './batchShareScreens'
import { chatScreens } from './chatScreens'
import { noticeScreens } from './noticeScreens'
import { officialAccountScreens } from './officialAccountScreens'
import { smsScreens } from './smsScreens'

export default {
  screens: {
    ...batchShareScreens,
    ...chatScreens,
    ...noticeScreens,
    ...officialAccountScreens,
    ...smsScreens,
  },
  orderSmsTip: [() => import('./sms/tip/OrderSmsTip.vue')],
  officialAccountPopups: [
    async () => (await import('./officialAccount/popups')).officialAccountPopups,
  ],
  batchShareIntroduction: [
    async () => (await import('./batchShare/introduction/introduce')).introduceOverGoodsList,
  ],
} satisfies Room
