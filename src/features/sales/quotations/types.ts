/** A row of the list. Only the id and the number are sure to come. */
export interface ListedQuotation {
  id: number
  priceOrderSn: string
  /** Missing for one that is made out for nobody on file. */
  clientId?: number
  clientName: string
  remark: string
  priceTotal?: number
  createTime?: number | string
}

export interface QuotationLine {
  id: number
  goodsSn: string
  goodsId: number
  spuId: number
  /** Without the spec values. */
  name: string
  spuPropertyValue: string
  /** In the line's unit. */
  quantity: number
  price: number
  /** 0 for goods without units. */
  unitId: number
  unit: string
  imgUrl: string
  spuImgUrl: string
}

export interface Quotation extends ListedQuotation {
  /** The `value` of one of the common configuration's currencies; empty for none. */
  currencySymbol: string
  templateId?: number
  quantityTotal?: number
  responsePriceOrderDts: QuotationLine[]
  optimisticLockVersion?: number
}

export interface SentQuotationLine {
  /** Of a stored line whose price or quantity has changed. */
  id?: number
  goodsSn: string
  quantity: number
  price: number
  /** Empty for goods without units. */
  unitId: number | ''
  timeStamp?: number
}

export interface SentQuotation {
  /** Of the stored quotation that is being changed, with the version that was read. */
  id?: number
  optimisticLockVersion?: number
  /** Both are empty without a client. */
  clientId: number | ''
  clientName: string
  remark: string
  requestPriceOrderDts: SentQuotationLine[]
}

export interface TemplateField {
  /** Which fact it shows. Of a goods column, the name of the line's field. */
  val: string
  text: string
  checked: boolean
  disabled?: boolean
  /** The column shows one of the company's own goods attributes. */
  goodsAttribute?: boolean
  index?: number | ''
}

/** Says what a quotation's workbook shows. */
export interface ExportTemplate {
  fieldConfig: Record<'client' | 'other' | 'goods', TemplateField[]>
}
