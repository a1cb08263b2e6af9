import { defineWindow } from '@/foundation/platform'

/** Edits a text with formats and pictures, and answers it as HTML. */
export const editDescription = defineWindow(() => import('./DescriptionWindow.vue'))
