import type { OpenPeriod } from '@/foundation/widgets'
import type { Screens } from '@/foundation/platform'

/** A client of the sales statistics; without an id, whoever bought without being named. */
export interface ChosenClient {
  clientId?: number
  clientName?: string
}

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.clientSalesStatisticsDetail': { item?: ChosenClient; period?: OpenPeriod }
  }
}

export const clientSalesScreens = {
  'eventmenu.clientSalesStatisticsDetail': {
    load: () => import('./ClientSales.vue'),
    right: 'saleReportView',
  },
} satisfies Screens
