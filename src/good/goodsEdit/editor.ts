import type { GoodsDraft } from '../rules/goodsDraft'
import type { BarcodeInfo, CustomAttribute, Flag } from '../types'
import type { StepLog } from './stepLog'

declare module '@/core/serverConfig' {
  interface CompanyConfigData {
    skuEnable?: Flag
    goodsBatchEnable?: Flag
    allowSameSkuBarcode?: Flag
    unitNumberLimitObjEnable?: Flag | ''
    unitNumberLimitObjConfigValue?: number | ''
    freestyleCustomizedOrdering?: Flag
  }
}

/** What all parts of the editor share. It is reactive, and they change `draft` in place. */
export interface GoodsEditor {
  draft: GoodsDraft
  /** The goods item as the back end holds it. Absent for a new one, and for a copy. */
  stored?: GoodsDraft
  isCopyAdd: boolean
  /** The client categories that have prices of their own. */
  clientItems: { id: number; name: string }[]
  attrList: CustomAttribute[]
  /** A price typed for one unit is converted to the others. */
  isAutoGetPrice: boolean
  logStep: StepLog
}

/** How a part that keeps more than its fields in the draft joins loading and saving. */
export interface EditorPart {
  /** Adds its data to the draft of a stored goods item. If it fails, the editor does not open. */
  load?(draft: GoodsDraft): Promise<void>
  /** May ask or tell the user. Answers whether the save goes on. */
  beforeSave?(editor: GoodsEditor): boolean | Promise<boolean>
  /** Takes over its share of a record of the public barcode base. */
  importBarcodeInfo?(editor: GoodsEditor, info: Partial<BarcodeInfo>): Promise<void>
}
