import type { OrderState } from '@/domain/documents/types'
import type { SavedLine } from '@/domain/lines/rules/savedLines'
import type { Sent } from '@/foundation/core/http/sent'
import type { LineSerialNo } from '@/domain/lines/rules/types'

/** `moving`: it is committed, and goods still wait to be stored out or in. */
export const TRANSFER_STATUS = { draft: 1, done: 2, moving: 3, revoked: 9 } as const

/** The header as the cloud keeps it. */
export interface TransferHeader {
  id: number
  orderNo: string
  status: number
  optimisticLockVersion?: number
  businessTime?: number
  createTime?: number
  updateTime?: number
  outStorehouseId: number
  outStorehouseName: string
  inStorehouseId: number
  inStorehouseName: string
  submitUserName: string
  remark: string
  printCounts?: number
  /** Of all its lines, in main units: to move, stored out so far, and stored in so far. */
  transferNumber?: number
  outNumber?: number
  inNumber?: number
}

export interface TransferOrder extends TransferHeader {
  state: OrderState
  /** Pending out and pending in; missing where the reply tells of no quantity at all. */
  woutNumber?: number
  winNumber?: number
}

/** The stock of the two warehouses before the transfer, in main units. */
export type StockBefore = Partial<Record<'outBeforeNumber' | 'inBeforeNumber', number>>

type Facts =
  | 'id'
  | 'goodId'
  | 'spuId'
  | 'goodsSn'
  | 'goodName'
  | 'specs'
  | 'skuProperty'
  | 'imgUrl'
  | 'categoryIds'
  | 'batchEnable'
  | 'serialnoEnable'
  | 'unitId'
  | 'unit'
  | 'main'
  | 'rate'
  | 'mainUnitName'
  | 'batchId'
  | 'batchSn'
  | 'batchStored'
  | 'produceDate'
  | 'expireDate'

/** A saved line as it arrives. Both quantities and the price are of main units. */
export interface WireTransferLine extends Pick<SavedLine, Facts>, StockBefore {
  quantity: number
  transferNumber: number
  /** Missing where the company or the user's rights show no prices. */
  price?: number
  amount?: number
}

export type TransferLine = SavedLine & StockBefore

export type TransferSerialNo = LineSerialNo & { goodsSn: string; storehouseId: number }

export interface Transfer {
  order: TransferOrder
  /** The header as the cloud gave it, whose members all go back with the next save. */
  stored: Sent<TransferHeader>
  goodsGroup: TransferLine[]
  serialNos: TransferSerialNo[]
  hasPrices: boolean
}

/** A line as a save sends it. `quantity` and `truePrice` are of its own unit. */
export interface SentTransferLine {
  goodId: number
  goodsSn: string
  unitId: number
  rate: number
  quantity: number
  trueQuantity: number
  truePrice?: number
  batchId?: number
}

/** What a new transfer is filled from: another transfer, a sale or a purchase. */
export interface TransferCopy {
  order: Partial<Pick<TransferHeader, 'outStorehouseId' | 'inStorehouseId'>>
  goodsGroup: readonly SavedLine[]
}

export interface TransferEditParams {
  /** A saved draft. */
  orderNo?: string
  copyOrder?: TransferCopy
}
