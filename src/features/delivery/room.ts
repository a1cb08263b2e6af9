import { OrderType } from '@/foundation/core/constants/orderType'
import type { Room } from '@/foundation/platform'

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
