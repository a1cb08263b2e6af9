/** Whom an express sheet is addressed to. The room of the order works this out. */
export interface SheetReceiver {
  /** The number under which the print is counted. A sheet without an order has none. */
  orderSn?: string
  name: string
  phone: string
  /** With province, city and county spelled out. */
  address: string
  remark: string
  /** In place of the template's. */
  sender?: SheetSender
}

export interface SheetSender {
  name?: string
  address?: string
  phone?: string
}

/** What the cloud needs to know of a printer to build a waybill for it. */
export interface WaybillPrinter {
  brand?: string
  macAddress?: string
  modelNumber?: string
  deviceNumber?: string
}

export interface WaybillCommands {
  /** CPCL. */
  cmdContent?: string
  errorCode?: string | number
  errorMsg?: string
}
