import { defineWindow } from '@/platform'

/** Answers the saved category, or null when it was deleted. */
export const openClientItem = defineWindow(() => import('./ClientItemForm.vue'))
