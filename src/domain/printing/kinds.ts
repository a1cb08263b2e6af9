import { OrderType } from '@/foundation/core/constants/orderType'
import type { Right } from '@/foundation/core/constants/rights'
import { offered } from '@/foundation/platform/rooms'
import type { LayOut } from './layout/receipt'
import type { SheetReceiver } from './parcels/types'
import type { PrintJob } from './types'

/** What a room tells printing of one of its documents. Its functions load their code on demand. */
export interface PrintKind {
  orderType: number
  /** Reads one document of a job. Missing where the server builds every print. */
  loadDocument?(sn: string, job: PrintJob): Promise<LayOut>
  /** For a kind of express sheet: whom the orders of a job go to. */
  loadReceivers?(job: PrintJob): Promise<SheetReceiver[]>
  /** For a kind of express sheet that is not counted with the sales: records who has had hers. */
  countSheets?(orderSns: string[]): Promise<void>
  /** A made-up document, for the preview of a template. */
  loadSample?(): Promise<LayOut>
  /** Where one more print is recorded. */
  countPath?: string
  /** It can be sent to a colleague's station, whose user needs this right. */
  remotePrintRight?: Right
  /** Its editor prints after saving, when the user wants that. */
  hasAutoPrint?: boolean
  /** The company's own goods attributes are among its fields. */
  hasGoodsAttributes?: boolean
}

export const printKindOf = (orderType: number) =>
  offered('prints').find((kind) => kind.orderType === orderType)

export const isPackageLabel = (orderType: number) =>
  orderType === OrderType.packeLabelOrder || orderType === OrderType.packeLabelWoutOrWinStoreOrder

export const isExpressSheet = (orderType: number) =>
  orderType === OrderType.logisticsOrder || orderType === OrderType.ehsopLogisticsOrder
