import type { Room } from '@/foundation/platform'
import { chatScreens } from './chatScreens'
import { noticeScreens } from './noticeScreens'
import { officialAccountScreens } from './officialAccountScreens'
import { smsScreens } from './smsScreens'

export default {
  screens: { ...chatScreens, ...noticeScreens, ...officialAccountScreens, ...smsScreens },
  orderSmsTip: [() => import('./sms/tip/OrderSmsTip.vue')],
  officialAccountPopups: [
    async () => (await import('./officialAccount/popups')).officialAccountPopups,
  ],
} satisfies Room
