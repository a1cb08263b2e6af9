import { defineWindow } from '@/foundation/platform'

/**
 * One goods item with all its specs and units. It answers null when the user confirms that none is
 * to be chosen.
 */
export const pickSpu = defineWindow(() => import('../itemPicker/ItemPicker.vue'))
