import type { Delivery } from '@/domain/documents/delivery/types'
import type { LineSerialNo } from '@/domain/lines/rules/types'
import type { PhoneNumber } from '@/foundation/core/text/phoneNumbers'

/** A done document is only ever `done` or `revoked`. `open` is asked for, never answered. */
export const STORE_STATUS = { pending: 0, partly: 1, done: 2, revoked: 9, open: 12 } as const

/** What a store document serves. */
export const SOURCE_TYPE = { sale: 1, purchase: 2, transfer: 3 } as const

/** A list's row and a document's header. Of the four numbers it has those of its own door. */
export interface StoreHeader {
  /** The number of the sale, purchase or transfer. */
  orderSn: string
  orderType: number
  woutSn?: string
  outSn?: string
  winSn?: string
  inSn?: string
  /** Its own number: the pending one, or the done one. */
  businessSn: string
  status: number
  optimisticLockVersion: number
  businessTime: number
  createTime: number
  storehouseId: number
  storehouseName: string
  /** The client or the supplier. */
  oppositeId?: number
  clientName?: string
  supplierName?: string
  cellphone?: PhoneNumber
  /** Of a transfer: the warehouse at its other end. */
  otherStorehouseName?: string
  handlerId: number
  handlerName: string
  distributionUserId?: number
  distributionUserName?: string
  otherCost: number
  otherAccountItemId?: number
  otherAccountItemName?: string
  remark: string
  printCounts?: number
}

type PassedQuantity = `${'wout' | 'out' | 'win' | 'in'}${'' | 'Unit'}Number`

/**
 * What waits and what has passed, in the line's unit: a store-out tells that as `…UnitNumber`, beside
 * a plain number in main units, and a store-in as a plain number alone.
 */
export interface WireStoreLine extends Partial<Record<PassedQuantity, number>> {
  id: number
  goodsId: number
  goodsSn: string
  goodName: string
  barCode: string
  specs: string
  imgUrl: string
  /** Other names under which name and picture may come. */
  name?: string
  goodsImgUrl?: string
  unit: string
  unitId: number
  rate: number
  mainUnitName: string
  /** The stock. Only of goods that leave. */
  number?: number
  truePrice?: number
  trueAmount?: number
  remark: string
  dtRemark: string
  serialnoEnable: number
  /** The names, joined by commas. */
  storageLocations: string
  matchingGoodsList?: WireStoreLine[]
  accessoryList?: WireStoreLine[]
}

export interface StoreSerialNo {
  /** The line's id, where it has one. */
  ordersDtId?: number
  goodsSn: string
  serialNo: string
  remark: string
}

export interface WireStoreDocument {
  order: StoreHeader
  orderGoods: WireStoreLine[]
  goodsSerialnoList: StoreSerialNo[]
  orderDelivery?: Delivery
  expressInfo?: { printCounts: number | string }
}

/**
 * How a line is told from the others: by its `id`, or where the cloud gives none by its goods in their
 * unit. An accessory without one goes by its goods within its line, which `ordersDtId` names.
 */
export type LineRef = Partial<
  Pick<WireStoreLine, 'id' | 'goodsSn' | 'unitId' | 'rate'> & Pick<StoreSerialNo, 'ordersDtId'>
>

/** What stores some of a pending document's goods out or in. */
export interface StoreRequest {
  ordersSn: string
  optimisticLockVersion?: number
  businessTime: number
  distributionUserId?: number
  otherCost?: number
  otherAccountItemId?: number
  remark?: string
  /** Matching goods and accessories stand among the lines. Quantities are in the line's unit. */
  orderGoods: (LineRef & { unitQuantity: number; dtRemark?: string })[]
  goodsSerialnoList: StoreSerialNo[]
  orderDelivery?: Delivery
}

/** A header in the words that both doors share. */
export interface StoreOrder extends Partial<StoreHeader> {
  orderSn: string
  pendingSn: string
  /** Empty on a pending document. */
  doneSn: string
  status: number
  /** Its party, or the way of a transfer's goods. */
  title: string
}

export interface StoreLine {
  ref: LineRef
  /** Its `ref` as a text. */
  key: string
  goodsId: number
  goodsSn: string
  name: string
  barCode: string
  specs: string
  imgUrl: string
  unit: string
  unitId: number
  rate: number
  mainUnitName: string
  /** In main units, where it is known. */
  stock?: number
  /** What waits, and what this document moves, in the line's unit. Either may be below 0. */
  pending: number
  quantity: number
  truePrice?: number
  /** The order's remark on the line, and the keeper's. */
  remark: string
  dtRemark: string
  serialnoEnable: boolean
  serialNos: LineSerialNo[]
  storageLocations: string[]
  /** Its matching goods and accessories. */
  additions: StoreLine[]
  role?: '配套' | '配件'
}
