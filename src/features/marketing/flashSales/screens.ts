/*
 * Maps the two flash sale screens to components imported on demand, both with one right.
 */
import type { Screens } from '@/foundation/platform'

const right = 'marketingManagementView'

export const flashSaleScreens = {
  'eventmenu.flashSale': { load: () => import('./list/FlashSaleList.vue'), right },
  'eventmenu.flashSaleEdit': { load: () => import('./edit/FlashSaleEdit.vue'), right },
} satisfies Screens
