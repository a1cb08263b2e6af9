import { defineWindow } from '@/foundation/platform'

/** Answers the template that is now in use for the target. */
export const showChangeModal = defineWindow(() => import('./TemplatePicker.vue'))

/** Answers the template once it is stored. */
export const openTemplateEditor = defineWindow(() => import('./TemplateEditor.vue'))
