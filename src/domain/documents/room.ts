/*
 * Ties the operation records screen to a loader that imports it on demand.
 */
import type { Room } from '@/foundation/platform'

export default {
  screens: {
    'eventmenu.operationRecords': { load: () => import('./operationRecords/OperationRecords.vue') },
  },
} satisfies Room
