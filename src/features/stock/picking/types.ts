import type { FieldSetting } from '@/domain/reporting/rules/fieldSettings'
import type { Address } from '@/foundation/core/places/addressTexts'
import type { Coordinate } from '@/foundation/core/places/points'
import type { PhoneNumber } from '@/foundation/core/text/phoneNumbers'

export interface PickListParams {
  orderNo?: string
  /** With `orderNo`, any status opens the done tab. */
  status?: number | string
  clientObj?: { id: number; clientName: string }
}

export type PickStage = 'pending' | 'done'

/** How far an order has been picked. The list by sale order asks for its done tab with `picked`. */
export const PICKING_STATUS = { untouched: 0, begun: 1, picked: 2 } as const

export interface Located {
  longitude?: Coordinate
  latitude?: Coordinate
}

/** What both pick lists tell of the order behind a row. */
export interface OrderFacts extends Address, Located {
  phoneDesensitizeFlag?: boolean
  salerName?: string
  logisticsRouteNames?: string
  pendingQuantityTotal?: number
}

/** A pending or done store-out document, or a sale order. */
export interface WirePickOrder extends OrderFacts {
  /** Ticks, goods and print jobs name the row by it. */
  businessSn: string
  /** A store document's own number: pending, or done. */
  woutSn?: string
  outSn?: string
  orderSn: string
  /** Of a sale order's row on the done tab: it is listed once for each time it was picked. */
  pickingOrderId?: number
  /** A store document has a `status` and an `orderType`, a sale order a `state`. */
  status?: number
  orderType?: number
  state?: number
  oppositeId?: number
  clientName?: string
  supplierName?: string
  otherStorehouseName?: string
  cellphone?: PhoneNumber
  businessTime?: number
  storehouseName?: string
  handlerName?: string
  distributionUserName?: string
  remark?: string
  printCounts?: number
  saleCombinedPays?: { payType?: string; tradeStatus?: string }[]
}

export interface PickOrder extends Omit<WirePickOrder, 'phoneDesensitizeFlag'> {
  key: string
  /** The number by which the document is shown, opened and stored out. */
  sn: string
  clientAddress: string
}

/** One SKU in one unit, and of one batch. */
export interface PickedSku {
  goodsSn: string
  /** The values of its specs. */
  skuProperty?: string
  unitId?: number
  unitName?: string
  batchId?: number
  batchSn?: string
}

/** Quantities are in the line's unit. */
export interface OrderLine extends PickedSku {
  id: number
  /** Of a store document's line: the order's line that it comes from. */
  relatedDtId?: number
  pendingUnitQuantity: number
  pickedUnitQuantity: number
}

export interface OrderGoods {
  spuId?: number
  goodId?: number
  goodsName: string
  imgUrl?: string
  /** Only goods with specs have one. */
  skuProperty?: string
  /** How many lines it adds to a task. */
  goodsNum: number
  skuList: OrderLine[]
}

export interface NewTaskLine {
  orderSn: string
  goodsSn: string
  unitId: number | ''
  batchId: number | null
  relatedDtId: number | null
  pendingQuantity: number
}

/** One line of one order, as far as it was taken into the task. */
export interface TaskLine extends PickedSku, Located {
  id: number
  orderSn: string
  /** Empty for an anonymous client. */
  clientName: string
  relatedDtId?: number
  spuId: number
  goodsName: string
  imgUrl?: string
  storageLocationNames: string[]
  pendingQuantity: number
  pickedQuantity: number
}

export interface SavedPick {
  orderSn: string
  goodsSn: string
  unitId?: number | null
  batchId?: number | null
  relatedDtId?: number
  quantity: number
}

export interface PickingRequest {
  pickingOrder: { pickingTaskId: number }
  pickingOrderDts: SavedPick[]
}

/** What a choice comes to. */
export interface PickTotals {
  orderNum: number
  goodsCategoryNum: number
  goodsTotal: number
}

/** Whether none, some or all of what lies below a box is ticked. */
export type Ticked = boolean | 'part'

export type DisplayKind = 'storeOutListFilter' | 'storeOutListAttrs'
export type DisplayFields = Record<DisplayKind, FieldSetting[]>
