import { defineWindow } from '@/foundation/platform'

/** Gives batches to the lines of one SKU. Answers the lines with the batches that they now have. */
export const pickBatch = defineWindow(() => import('../batchWindow/BatchWindow.vue'))
