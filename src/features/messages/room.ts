import type { Room } from '@/foundation/platform'
import { batchShareScreens } from './batchShare/screens'
import { chatScreens } from './chat/screens'
import { noticeScreens } from './notices/screens'
import { officialAccountScreens } from './officialAccount/screens'
import { smsScreens } from './sms/screens'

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
