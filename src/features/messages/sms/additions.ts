import type { ChosenClient } from './types'

/** Without parameters, the SMS centre begins with the company's account. */
export interface SmsCentreParams {
  /** Begins with what is sent by itself, at this module and category. */
  smsModalId?: number
  categoryId?: number
  /** Begins with a campaign. The link to the flash sale lies on the clipboard. */
  flashSaleObj?: { moduleId: number; categoryId: number }
  /** Begins with a campaign to these clients. */
  isFromClientMasketingCenter?: boolean
  onClientList?: ChosenClient[]
}

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.smsSetting': SmsCentreParams
    /** The recipients of one sending. */
    'eventmenu.smsDetail': { id: number }
    'eventmenu.smBatchSending': object
    /** Which messages of each kind are switched on. */
    'eventmenu.smsService': object
  }
}

declare module '@/foundation/platform/events' {
  interface StaleMarks {
    /** What the company sends by itself after an order. */
    smartSms: undefined
  }
}
