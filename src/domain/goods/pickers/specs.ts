import { defineWindow } from '@/foundation/platform'

/** The specs and values of a goods item. What was not confirmed is dropped. */
export const pickSpecs = defineWindow(() => import('../specs/choice/SpecChoiceWindow.vue'))
