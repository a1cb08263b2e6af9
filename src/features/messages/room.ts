import type { Room } from '@/foundation/platform'
import { chatScreens } from './chatScreens'
import { officialAccountScreens } from './officialAccountScreens'
import { smsScreens } from './smsScreens'

export default {
  screens: { ...chatScreens, ...officialAccountScreens, ...smsScreens },
  orderSmsTip: [() => import('./sms/tip/OrderSmsTip.vue')],
  officialAccountPopups: [
    async () => (await import('./officialAccount/popups')).officialAccountPopups,
  ],
} satisfies Room
