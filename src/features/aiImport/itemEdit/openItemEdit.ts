import { defineWindow } from '@/foundation/platform'

/** Answers the goods item as the user has confirmed it. */
export const openItemEdit = defineWindow(() => import('./ItemEdit.vue'))
