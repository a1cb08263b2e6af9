import type { Room } from '@/foundation/platform'
import { assistantScreens } from './assistantScreens'
import { pictureScreens } from './pictureScreens'

export default {
  afterLogin: [async () => (await import('./profile/afterLogin')).afterLogin()],
  pictureSearch: [async () => (await import('./pictureSearch/searchByPicture')).pictureSearch],
  screens: { ...assistantScreens, ...pictureScreens },
} satisfies Room
