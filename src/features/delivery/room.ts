import type { Room } from '@/foundation/platform'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.deliveryCompany': Record<string, never>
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
  },
} satisfies Room
