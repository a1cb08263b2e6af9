/*
 * Registers this feature's screens, its print source and its menu functions as one `Room`. Each
 * function names in `state` the key of a screen above it, so renaming a key needs both places
 * changed. The screens and the print source are imported when their loader is called, not when
 * this object is read.
 */
import envelope from '@phosphor-icons/core/duotone/envelope-simple-duotone.svg?raw'
import van from '@phosphor-icons/core/duotone/van-duotone.svg?raw'
import waybill from '@phosphor-icons/core/duotone/sticker-duotone.svg?raw'
import { baseSet, saleBusiness } from '@/foundation/core/constants/menuType'
import { OrderType } from '@/foundation/core/constants/orderType'
import type { Room } from '@/foundation/platform'

export default {
  screens: {
    'eventmenu.deliveryCompany': { load: () => import('./companyList/DeliveryCompanyList.vue') },
    'eventmenu.deliveryCompanyEdit': {
      // This screen and `eventmenu.printLogisticsForClient` are named by no function below, so
      // they are reached from elsewhere.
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
      // Hands the job on as it is. The module is fetched with the first such job and reused after
      // that.
      loadReceivers: async (job) => (await import('./sheets/receivers')).loadReceivers(job),
    },
  ],
  // prettier-ignore
  functions: [
    { key: 'DELIVERYSERVICE', hashValue: '24', name: '快递单', hint: '订阅、打面单', drawing: waybill, state: 'eventmenu.deliveryService', heading: saleBusiness, place: 200 },
    { key: 'LOGISTICSORDERLIST', hashValue: '25', name: '快递单打印', hint: '按销售单套打', drawing: envelope, state: 'eventmenu.logisticsOrderList', heading: saleBusiness, place: 210 },
    { key: 'DELIVERYMGMT', hashValue: '74', name: '物流管理', hint: '快递、查件', drawing: van, state: 'eventmenu.deliveryCompany', heading: baseSet, place: 850 },
  ],
} satisfies Room
