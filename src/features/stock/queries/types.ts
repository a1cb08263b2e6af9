import type { ListedBatch } from '@/domain/goods/types/batches'

/** One SKU's stock in one warehouse, or in all. Quantities are in its main unit. */
export interface StockRow {
  goodsId: number
  goodsSn: string
  goodsName: string
  specs: string
  imgUrl: string
  unit: string
  /** Absent where the warehouses are merged. */
  storehouseId?: number
  number?: number
  availableNumber?: number
  storageLocationNames: string[]
  serialnoEnable: number
  batchEnable: number
  warnNumberLow?: number
  warnNumberTop?: number
  /** Only for a user who may see costs. */
  totalCost?: number
}

/** A batch in one warehouse, whose stock may not be told. */
export type BatchStockRow = Omit<ListedBatch, 'number'> & Partial<Pick<ListedBatch, 'number'>>

export interface StockSummary {
  totalQuantity: number
  /** What that stock has cost. */
  totalPurchaseAmount?: number
  storehouseInfoDetail: { storehouseId: number }[]
}

/** What moves stock. The keys are the kinds of document. */
export const BUSINESS_ITEMS = {
  openingStock: { value: 1, text: '期初库存' },
  purchase: { value: 2, text: '采购' },
  purchaseReturn: { value: 3, text: '采购退货' },
  sale: { value: 4, text: '销售' },
  saleReturn: { value: 5, text: '销售退货' },
  count: { value: 6, text: '盘点' },
  transfer: { value: 7, text: '调拨' },
  storeIn: { value: 8, text: '入库' },
  storeOut: { value: 9, text: '出库' },
  assembly: { value: 10, text: '组装拆卸' },
}

/** What the journal, the batch flow and the serial numbers tell of a document's line. */
export interface Movement {
  createTime?: number
  /** Empty where there is no document to open. */
  ordersSn: string
  businessItemName: string
  goodsName: string
  goodsSn: string
  storehouseName: string
}

/** `number` is below 0 for what left, and `numberStored` is the stock after it. */
export interface CountedMovement extends Movement {
  number?: number
  numberStored?: number
  unit: string
}

export type BatchMovement = CountedMovement & { batchSn: string }

export type SerialMovement = Movement & { serialNo: string; direction?: number }

export interface Named {
  id: number
  name: string
}

/** The stock search hands its filters on. The two switches are not taken: each screen has its own. */
export interface StockSearchParams {
  /** Null for all warehouses. When it is missing, the one chosen last holds. */
  saleDepot?: Named | null
}

export interface StockWarningParams extends StockSearchParams {
  category?: Named | null
  bland?: Named | null
  existsNumber?: boolean | number
  zeroNumber?: boolean | number
  minNumber?: number
  maxNumber?: number
  searchKey?: string
}
