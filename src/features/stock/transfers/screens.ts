/*
 * Registers the transfer screens, each loaded only when it is first needed, with the right that
 * opens it.
 */
import { getUserAccResource } from '@/foundation/core/appContext'
import type { Room } from '@/foundation/platform'

export const transferScreens = {
  'eventmenu.storeTransferList': {
    load: () => import('./transferList/TransferList.vue'),
    right: 'storeTransferOrderView',
  },
  'eventmenu.storeTransferEdit': {
    load: () => import('./transferEdit/TransferEdit.vue'),
    // Saving drafts or confirming is enough to enter the editor. Who has neither is measured by
    // the general edit right.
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
