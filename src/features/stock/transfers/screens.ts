import { getUserAccResource } from '@/foundation/core/appContext'
import type { Room } from '@/foundation/platform'
import type { TransferEditParams } from './types'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.storeTransferList': object
    'eventmenu.storeTransferEdit': TransferEditParams
    'eventmenu.storeTransferDetail': { orderNo: string }
  }
}

export const transferScreens = {
  'eventmenu.storeTransferList': {
    load: () => import('./transferList/TransferList.vue'),
    right: 'storeTransferOrderView',
  },
  'eventmenu.storeTransferEdit': {
    load: () => import('./transferEdit/TransferEdit.vue'),
    right: () =>
      (['storeTransferOrderSaveDraft', 'storeTransferOrderConfirm'] as const).find((right) =>
        getUserAccResource(right),
      ) ?? 'storeTransferOrderEdit',
  },
  'eventmenu.storeTransferDetail': {
    load: () => import('./transferDetail/TransferDetail.vue'),
    right: 'storeTransferOrderView',
    needsParams: true,
  },
} satisfies Room['screens']
