import type { QrCodePrintSetting } from './labels/rules/labelSettings'
import type { GoodsLabels, QrCodeGoods } from './labels/types'

export type PaperSize = '58mm' | '80mm' | '110mm' | 'ep-basic'

/** How a dot-matrix sheet is divided. */
export type HalvingType = 'halving' | 'trisection' | 'all'

/** What is to be printed. Several numbers make a batch. */
export interface PrintJob {
  orderType: number
  sn: string | string[]
  /** Only these lines: one list for all orders, or a list for each order number. */
  orderDetailIds?: number[] | Record<string, number[]>
  clientRecordDTO?: ClientRecordDTO
  /** Whose receipt it is. */
  oppositeSideId?: number
  /** Prints each order so many times over, for this job only. */
  copies?: number
  /** A job of goods labels has no number, and one of these two. */
  goodsLabels?: GoodsLabels
  /** Goods of the micro-shop, for QR-code labels. The printer list adds `qrCodeSetting`. */
  labelArray?: QrCodeGoods[]
  qrCodeSetting?: QrCodePrintSetting
}

/** A statement is no stored document: it is named by its client and period. */
export interface ClientRecordDTO {
  oppositeSideId: number
  oppositeSideName: string
  /** The start of the first day, and of the day after the last. */
  createTimeBegin: Date
  createTimeEnd: Date
  sidx: string
  sord: string
}

/** One for each company and order type. */
export interface PrintTemplate {
  id?: number
  orderType: number
  /** A roll's width, or "ep-basic", a blank and the halving type. */
  templateType?: string
  /** The title on the paper. */
  templateName?: string
  headerText?: string
  footerText?: string
  /** The fields to print, joined with commas. */
  selectColumnNames?: string
  printTimes?: number
  /** 1 draws the lines of the table, where the server builds the commands. */
  border?: number
  /** How a store-out document arranges its lines; of a label, the template in use. */
  printType?: string
  optimisticLockVersion?: number
}

/** A field that a kind of document can print. */
export interface PrintField {
  name: string
  cnName: string
  /** One of the company's own, which the app adds to the maker's list. */
  isGoodsAttribute?: boolean
}

export interface QrCodeSetting {
  text: string[]
  /** The caption of the code at the same position. */
  qrCodedescrip: string[]
  slogan: string
  enable: boolean
  imgUrl: string | null
  isColumn: boolean
}

/** The back end keeps one of these for each code. */
export interface QrcodeShop {
  type: number
  qrcodeText: string
  description: string
  slogan: string
  imgUrl: string | null
  /** 1 on, 2 off. */
  enable: number
  orderEnable: number
  isColumn: number
}

/** The codes as the cloud takes them: an empty record for none. */
export interface OrderQrcode {
  isColumn?: number
  slogan?: string
  codeList?: { qrcodeText: string; description: string }[]
}

/** A Bluetooth printer as the app connects to it. */
export interface ChosenPrinter {
  id: string
  name: string
  /** 1 Bluetooth Low Energy; 2, or nothing, classic. */
  bleType?: 1 | 2
  /** HarmonyOS tells the address only in its lists. */
  mac?: string
}

/** What the cloud needs to know of a Bluetooth printer to build its commands. */
export interface PrinterIdentity {
  macAddress?: string
  brand?: string
  commandType: string
}

/** A user's note on a printer. */
export interface UserBluetoothInfo {
  /** The printer's Bluetooth name. */
  bluetoothId: string
  remark?: string
  lastConnectTime?: number
  lastPairTime?: number
}

export const CloudPrintState = { normal: 1, offLine: 2, breakdown: 3 } as const

export interface CloudPrinter {
  deviceId: string
  checkCode?: string
  name: string
  brand?: string
  statusCode?: number
  statusMsg?: string
}

/** Whether an account prints an order type on a cloud printer. */
export interface CloudPrinterStatus {
  deviceId: string
  orderType: number
  status: 0 | 1
}

/** What every request for a document's commands carries. */
export interface DocumentRequest {
  orderType: number
  orderSn: string
  orderQrcode: OrderQrcode
  /** The order of the goods, as a remote request names it. */
  printSortConfig?: string
  orderDetailIds?: number[]
  clientRecordDTO?: ClientRecordDTO
}

export interface PrintKindConfig {
  typeId: number | string
  name: string
  /** With 1 the server builds the printer commands. */
  printMode?: number | string
}

/** The maker's print configuration: the kinds of document, and the fields of each. */
export interface PrintConfigs {
  'mobilePrintTemplate.ConfigList'?: PrintKindConfig[]
  [fieldsOfKind: `mobilePrintTemplate.${number}`]: PrintField[] | undefined
}
