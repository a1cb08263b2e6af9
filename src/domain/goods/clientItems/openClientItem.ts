import { defineWindow } from '@/foundation/platform'

/** Answers the saved category, or null when it was deleted. */
export const openClientItem = defineWindow(() => import('./ClientItemForm.vue'))
