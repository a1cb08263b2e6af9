import type { RemarkColumn } from './expressTypes'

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

declare module '@/foundation/platform/events' {
  interface StaleMarks {
    /** A sender was saved or deleted. */
    deliverySenders: undefined
  }
}

declare module '@/foundation/core/serverConfig' {
  interface CommonConfig {
    deliveryServiceOrderRemark?: RemarkColumn[]
    deliveryServiceEOrderRemark?: RemarkColumn[]
    /** How a cancelled waybill is refused whose company is not authorised. */
    eOrderAuthErrorMessage?: string
  }
}
