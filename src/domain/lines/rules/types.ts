import type { LineBatch } from '@/domain/goods/types/batches'

export type Flag = 0 | 1

/** The goods leave, or they come in. A document may hold both: a return can sell in exchange. */
export const GOODS_TRADE_TYPE = { WHOLESALE: 1, REJECT: 2 } as const
export type TradeType = (typeof GOODS_TRADE_TYPE)[keyof typeof GOODS_TRADE_TYPE]

export type Figure = 'price' | 'discount' | 'truePrice' | 'trueAmount'

/** A SKU's stock in the document's warehouse, in main units, as far as it is known. */
export interface StockFigures {
  number?: number
  availableNumber?: number
}

/** What all units and lines of one SKU share. */
export interface GoodsFacts extends StockFigures {
  goodId: number
  spuId: number
  goodsSn: string
  name: string
  specs: string
  /** JSON text of `{ pid, pname, vid, vname }` records. Only goods with specs have it. */
  skuProperty?: string
  imagine: string
  categoryIds: number[]
  mainUnitName: string
  batchEnable: Flag
  serialnoEnable: Flag
  storageLocationName: string
}

/**
 * One unit of a SKU as the back end offers it to a document. What else a kind of document knows of
 * it, such as a client's prices, rides along as optional members that only that kind names.
 */
export interface GoodsUnitRow extends GoodsFacts {
  /** 0 for goods that name no unit. */
  unitId: number
  unitName: string
  main: Flag
  /** Main units in one of this unit. */
  rate: number
  barCode: string
  /** Of goods in batches: in hours, and the unit in which it was entered. */
  shelfLife?: number
  shelfLifeType?: number
  /** The catalogue's sale price and, for those who may see it, its purchase price. */
  tradePrice: number
  factoryPrice?: number
  /** Of one main unit in the document's warehouse, where it was asked for. */
  storeCostPrice?: number
  /** The goods' own remark. */
  remark: string
}

export type { LineBatch }

export interface LineSerialNo {
  serialNo: string
  remark?: string
}

/** Finds a line in a store, however often the line was changed since. */
export interface LineKey {
  goodsSn: string
  timeStamp: number
}

/** What the scale's labels on a line say together. */
export interface ScaleLabels {
  amount: number
  /** What they add to the line. */
  quantity: number
  /** What was on the scale, which weighs finer. */
  weight: number
  /** What one of the line's unit costs without a label. */
  goodsPrice: number
}

/** Never changed in place: every change makes a new record. Its amount is `lineAmount`. */
export interface OrderLine extends GoodsUnitRow, LineKey {
  type: TradeType
  /** In the line's own unit. A line at 0 is only on offer and takes part in nothing. */
  quantity: number
  price: number
  /** The percentage paid: 100 is no discount. */
  discount: number
  truePrice: number
  isGift: Flag
  /** The line's remark in this document. */
  remark: string
  goodsRemark: string
  /** Only the document that they were scanned into knows them: they are never sent. */
  labels?: ScaleLabels
  batch?: LineBatch
  saleSerialNos?: LineSerialNo[]
  rejectSerialNos?: LineSerialNo[]
  /** Those that it had under its other type, for when it is switched back. They are never sent. */
  formerSerialNos?: LineSerialNo[]
  /**
   * Nobody has told this user what it costs, and none was typed: price and true price stand at 0, are
   * never sent, and are shown as unknown.
   */
  isUnpriced?: boolean
  /** The price came with a saved or copied order. */
  notRefreshPrice?: boolean
  /** That of its goods, so that a backup keeps it. */
  paidPrice?: number
  isDraftSave?: boolean
  /** The line's id in the saved order that is being edited. */
  orderGoodsId?: number
  /** Of goods that come back: the id of the sale's line that they were copied from. */
  copyTimeStamp?: number
  /** What has left the warehouse already, in the line's unit. */
  outUnitNumber?: number
}

/** A SKU with its lines: at least one for each unit, the main unit first. */
export interface GoodsEntry extends GoodsFacts {
  unitList: readonly OrderLine[]
  /**
   * Of goods that a saved or copied document gives back: what one main unit has cost. Every other
   * unit starts at that, also once the lines that told it were taken out.
   */
  paidPrice?: number
  /** Each line counts in its own unit. */
  totalQuantity: number
  /** Each line counts with its sign. */
  totalPrice: number
}

/** Why a change was not made. */
export interface Refusal {
  message: string
  /** A passing hint is enough; otherwise the user must acknowledge it. */
  isToast?: boolean
}

export const isRefusal = (outcome: object): outcome is Refusal => 'message' in outcome
