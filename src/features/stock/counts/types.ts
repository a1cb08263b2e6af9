import type { LineBatch } from '@/domain/goods/types/batches'
import type { Flag, GoodsFacts } from '@/domain/lines/rules/types'

export const COUNT_STATUS = { neverSaved: 0, draft: 1, committed: 2, revoked: 9 } as const

/** A count's header. It goes back to the cloud whole, with the members that are not named here. */
export interface CountHeader {
  orderNo: string
  orderType: number
  storehouseId: number
  storehouseName?: string
  remark: string
  status?: number
  submitUserName?: string
  createTime?: number
  updateTime?: number
  /** Only in the reply that starts a count: the sub-order of the user who started it. */
  currentAffiliation?: WireSubOrder
  /** Only on a header that is handed over for copying. */
  orderFrom?: string
}

/** One person's share of a count. */
export interface WireSubOrder {
  id: number
  handlerId: number
  createTime: number
  updateTime: number
  /** Its total in main units, and in the units as they were entered. */
  number: number
  unitNumber: number
}

export interface SubOrder extends WireSubOrder {
  handlerName: string
}

/** A line as it is saved. It sets the quantity of its goods, unit and batch. */
export interface SavedCountLine {
  goodsSn: string
  categoryId?: number | ''
  unitId: number
  unit: string
  unitName: string
  rate: number
  unitNumber: number
  /** The counted quantity in main units. */
  number: number
  beforeNumber: number
  batchId: number | ''
  batchSn: string
}

export interface WireCountUnit {
  unitId: number
  /** Its name comes in either. */
  unit?: string
  unitName?: string
  rate: number
  main: Flag
  /** The counted quantity in main units; empty while the unit is not counted. */
  number?: number | ''
}

/** A goods item in the editor's lists and its picker. */
export interface WireCountGoods {
  id: number
  spuId: number
  goodsSn: string
  name?: string
  /** The list of goods that are not counted calls the name so. */
  goodName?: string
  specs: string
  imagine: string
  skuProperty?: string
  categoryId?: number
  categoryIds: number[]
  batchEnable: Flag
  serialnoEnable: Flag
  /** The book stock. */
  number: number
  availableNumber: number
  unitList: WireCountUnit[]
  batch?: Partial<LineBatch>
  /** In place of `batch`. */
  batchId?: number
  batchSn?: string
}

/** A goods item with one of its counted units and batches, as some clouds list them. */
export interface WireCountLine
  extends
    Omit<WireCountGoods, 'unitList'>,
    Pick<SavedCountLine, 'unitId' | 'unit' | 'unitName' | 'rate' | 'unitNumber' | 'beforeNumber'> {
  main?: Flag
  /** What was counted, in main units. */
  number: number
}

/** A row of the load for counting offline: one unit of a SKU. */
export interface WireOfflineRow extends Omit<WireCountGoods, 'unitList' | 'batch'> {
  isOnSale: Flag
  barCode: string
  unitBarCode: string
  unitId: number
  unit?: string
  unitName: string
  rate: number
  main: Flag
}

export interface CategoryTotal {
  /** 0 for goods without a category. */
  categoryId: number
  totalNum: number
  totalUnitNum: number
}

export interface CountSerialNo {
  goodsSn: string
  serialNo: string
  remark: string
}

/** A row of a saved count's detail: one unit and batch of a SKU. */
export interface DetailRow {
  goodsSn: string
  goodsName: string
  specs: string
  unit: string
  unitNumber: number
  mainUnitName: string
  batchSn: string
  /** In main units: what was counted in this row, and all the stock that the SKU's count replaced. */
  quantity: number
  number: number
  /** Only for those who may see purchase prices. */
  factoryPrice?: number
}

export interface CountedUnit {
  unitId: number
  unitName: string
  rate: number
  main: Flag
  /** Nothing while it is not counted, which is not the same as 0. It may be below 0. */
  quantity: number | undefined
}

/** What is counted of one batch of a SKU, or without any. */
export interface CountedBatch {
  /** The main unit first. */
  unitList: readonly CountedUnit[]
  batch?: LineBatch
}

/** A SKU with what a sub-order has counted of it. Never changed in place. */
export interface CountedGoods extends GoodsFacts, CountedBatch {
  categoryId?: number
  /** The warehouse whose stock `number` is. A count can move to another. */
  stockOf: number
  /** Counted elsewhere, such as on a computer. It stays as it is while her own batch is counted. */
  otherBatches?: readonly CountedBatch[]
}

/** A SKU as the device keeps it until the cloud has it for good. */
export interface KeptGoods {
  goods: CountedGoods
  /**
   * The units with what the cloud held of them, as it was last known, and then as it may be since a
   * save whose answer has not come. Records of earlier versions lack it.
   */
  held?: readonly (readonly CountedUnit[])[]
}

/** In the units as they were entered, and in main units. */
export interface CountTotals {
  unitNumber: number
  number: number
}
