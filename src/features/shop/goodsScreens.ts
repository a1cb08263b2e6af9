import type { Screens } from '@/foundation/platform'

export const goodsScreens = {} satisfies Screens
