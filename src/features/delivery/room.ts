import { OrderType } from '@/foundation/core/constants/orderType'
import type { Room } from '@/foundation/platform'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.deliveryCompany': Record<string, never>
    'eventmenu.deliveryService': {
      /** Lists this document's express orders alone. */
      businessSn?: string
      /** Opens the editor of the document's express order. */
      isEdit?: boolean
      /** The tab to start on. */
      deliveryType?: number
      isShowBatchEdit?: boolean
    }
    'eventmenu.logisticsOrderList': Record<string, never>
    'eventmenu.printLogisticsForClient': Record<string, never>
    'eventmenu.deliveryCompanyEdit': {
      id?: number
      cainiaoCode?: string
      /** The kind with which a new company starts. */
      deliveryType?: number
      /** Called when the screen is gone, with the company's id if it was saved. */
      onLeft?: (savedId?: number) => void
    }
  }
}

export default {
  screens: {
    'eventmenu.deliveryCompany': { load: () => import('./companyList/DeliveryCompanyList.vue') },
    'eventmenu.deliveryCompanyEdit': {
      load: () => import('./companyEdit/DeliveryCompanyEdit.vue'),
    },
    'eventmenu.deliveryService': {
      load: () => import('./expressList/DeliveryService.vue'),
      right: 'expressOrderView',
    },
    'eventmenu.logisticsOrderList': {
      load: () => import('./sheets/LogisticsOrderList.vue'),
      right: 'wholesaleOrderView',
    },
    'eventmenu.printLogisticsForClient': {
      load: () => import('./sheets/PrintLogisticsForClient.vue'),
      right: 'expressOrderNew',
    },
  },
  prints: [
    {
      orderType: OrderType.logisticsOrder,
      loadReceivers: async (job) => (await import('./sheets/receivers')).loadReceivers(job),
    },
  ],
} satisfies Room
