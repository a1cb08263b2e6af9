import type { Room } from '@/foundation/platform'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.operationRecords': { orderSn?: string }
  }
}

export default {
  screens: {
    'eventmenu.operationRecords': { load: () => import('./operationRecords/OperationRecords.vue') },
  },
} satisfies Room
