import type { BarCodeType } from '@/foundation/plugins/labelData'
import type { RowKey } from '@/foundation/widgets'

/** Positions and sizes are in millimetres, but a package label's QR code has its edge in pixels. */
export interface LabelElement {
  labelName: 'text' | 'image' | 'qrcode' | 'barcode'
  x: number
  y: number
  width?: number
  height?: number
  content?: string
  src?: string
  /** The data field that it prints, between `param_pre` and `param_suffix`. */
  param?: string
  fieldName?: string
  param_pre?: string
  param_suffix?: string
  /** Several data fields in one text. */
  paramList?: { param?: string; param_pre?: string; text?: string; param_suffix?: string }[]
  /** 1 to 5, on a package label. */
  textFontSize?: number
  /** "MUL_1", "MUL_2"… */
  xMultiplication?: string
  font?: string
  /** "ROTATION_0", "ROTATION_90"… */
  rotation?: string
  paperAlign?: string
  /** "DISABLE" leaves out the figures under the bars. */
  readabel?: string
}

/** How goods labels are printed. */
export interface LabelPrintObj {
  barCodeType: BarCodeType
  labelType: 'normal' | 'cloth' | '30*20' | 'diy'
  width?: number
  height?: number
  gap?: number
  times?: number
  /** As many labels as there is stock, in place of `times`. */
  printAsCurrentNum: boolean
  textAlign: 'left' | 'right' | 'center'
}

/** The basic template, which is the user's own. */
export interface LabelPrintSetting {
  printObj: LabelPrintObj
  checkColumns: string[]
}

export interface LabelContent {
  document: { width?: number; height?: number }
  content: LabelElement[]
  printObj?: LabelPrintObj
}

/** A template as the cloud print server keeps it. */
export interface LabelTemplateReply {
  id?: number
  name: string
  orderType: number
  /** What a print setting names it by. */
  templateType: string
  /** 0 for a system template. */
  cid?: number
  defaultTemplate?: boolean
  optimisticLockVersion?: number
  jsonContent: string
}

export interface LabelTemplate extends Omit<LabelTemplateReply, 'jsonContent'> {
  objectContent: LabelContent
}

export type EditorMode = 'add' | 'copy' | 'edit' | 'preview'

export interface LabelField {
  name: string
  value: string
}

export const LABEL_MODE = { basic: 1, custom: 2 } as const
export type LabelMode = (typeof LABEL_MODE)[keyof typeof LABEL_MODE]

/** The label kind of the basic template. That of a custom one is `OrderType.customLabel`. */
export const BASIC_LABEL = 201

/** One goods item, or one line of an order, to print labels for. */
export interface LabelGoods {
  /** Goods number, barcode and name together, where the back end names no id. */
  id: RowKey
  goodsSn: string
  name: string
  barCode: string
  unit: string
  imgUrl: string
  /** Its stock; of a line, its quantity. */
  currentNumber?: number
}

export interface GoodsInfo {
  goodsSn: string
  barCode: string
  /** How many labels. */
  quantity: number
}

/** What a job of goods labels prints. */
export interface GoodsLabels {
  labelKind: number
  goodsInfos: GoodsInfo[]
  orderInfo?: { ordersSn?: string; storehouseId?: number; needSerialNo: boolean }
}

/** A goods item of the micro-shop, as its list hands it over for a QR-code label. */
export interface QrCodeGoods {
  goodsSn: string
  skuMinTradePrice?: number
  skuMaxTradePrice?: number
}

export interface QrCodeEntry {
  goodsName: string
  goodsSn: string
  goodsPrice?: number
  goodsUrl: string
}
