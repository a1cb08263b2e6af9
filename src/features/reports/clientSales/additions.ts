import type { OpenPeriod } from '@/foundation/widgets'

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
