import type { CodeList } from '../../rules/sharing/orderPictureTexts'
import type { PrintedOrderReply } from '../../print/printableOrder'

/** The company's template for printed sales. Without `selectColumnNames` every field is shown. */
export interface PictureTemplate {
  templateName?: string
  headerText?: string
  footerText?: string
  selectColumnNames?: string[]
  /** Whether the picture ends with the user's codes. */
  isHasCode?: boolean
}

/** The texts of the picture that the order itself does not hold. */
export interface PictureTexts {
  logo: string
  templateName: string
  headerText: string
  footerText: string
  promotion?: string
  codeList?: CodeList
}

/** Asks the framed page to draw an order. */
export interface InvoiceRequest {
  type: 'DOWNLOAD_INVOICE'
  payload: {
    androidChannel: string
    orderDetail: PrintedOrderReply
    printData: PictureTexts
    printConfig: PictureTemplate
    industryConfig: object
    companyConfigData: { quantityPrecision: number; pricePrecision: number; saleDescribe: string }
  }
}

export const INVOICE_REQUEST = 'DOWNLOAD_INVOICE'
export const INVOICE_IMAGE = 'invoiceImage'
