import type { Room } from '@/foundation/platform'
import { assistantScreens } from './assistantScreens'

export default {
  afterLogin: [async () => (await import('./profile/afterLogin')).afterLogin()],
  screens: { ...assistantScreens },
} satisfies Room
