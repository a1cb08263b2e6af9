/*
 * Merges the transfer screens, with the params that each takes, into the platform's
 * `ScreenParams`.
 */
import type { TransferEditParams } from './types'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.storeTransferList': object
    'eventmenu.storeTransferEdit': TransferEditParams
    'eventmenu.storeTransferDetail': { orderNo: string }
  }
}
