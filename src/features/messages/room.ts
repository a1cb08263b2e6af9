import type { Room } from '@/foundation/platform'
import { officialAccountScreens } from './officialAccountScreens'

export default {
  screens: { ...officialAccountScreens },
  officialAccountPopups: [
    async () => (await import('./officialAccount/popups')).officialAccountPopups,
  ],
} satisfies Room
