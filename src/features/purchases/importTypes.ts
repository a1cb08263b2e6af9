/** The company's own goods that a supplier's goods matches, or is linked to. */
export interface CompanyGoods {
  goodsSn: string
  /** Missing where the order names it by its number alone. */
  name?: string
  barCode: string
  tradePrice?: number
  /** Missing for a user who may not see purchase prices. */
  factoryPrice?: number
}

/** One unit of a supplier's goods, as it stands on his order. */
export interface UpstreamSku {
  goodsSn: string
  unitId: number
  barCode: string
  main: number
  unitName: string
  mainUnitName: string
  rate: number
  skuQuantity: number
  skuFactoryPrice: number
  skuSalePrice: number
  /** The company's goods that carries the same barcode. */
  skuBarCodeRepeatSku?: { barCode: string; goodsSn: string; goodsName: string }
}

/** How a supplier's goods match the company's, in the order in which they are listed. */
export const IMPORT_GROUPS = [
  'addGoods',
  'repeatedGoods',
  'relatedGoods',
  'disabledRelatedGoods',
  'disabledUnRelatedGoods',
] as const
export type ImportGroup = (typeof IMPORT_GROUPS)[number]

interface SoldGoods {
  goodsSn: string
  goodsName: string
  imgUrl?: string
  goodsSkus: UpstreamSku[]
  totalSkuQuantity: number
  totalSkuTrueAmount: number
}

export interface UpstreamGoods extends SoldGoods {
  group: ImportGroup
  /** What it is linked to, or has its number or barcode from. */
  companyGoods?: CompanyGoods
}

/** A goods item as the order's reply gives it, in the list of its group. */
export interface ImportGoodsReply extends SoldGoods {
  relatedGoodsSn?: string
  relatedGoodsTradePrice?: number
  relatedGoodsUnitFactoryPrice?: number
  /** When matching by barcode, that of the company's goods. */
  relationGoodsSn?: string
}

/** The header of a sale order of a supplier who keeps his books in the same cloud. */
interface UpstreamHeader {
  supplierCid: number
  orderSn: string
  /** Set when one of the company's suppliers is bound to that merchant. */
  supplierId?: number
  supplierName?: string
  isAnonymousClient?: number
  otherCost?: number
  otherCostAccountItem?: number
  discountPrice?: number
  discount?: number
  /** The purchase that an earlier import made of it. */
  purchaseSn?: string
}

export interface UpstreamOrder extends UpstreamHeader {
  goodsList: UpstreamGoods[]
}

export type UpstreamOrderReply = UpstreamHeader & Record<ImportGroup, ImportGoodsReply[]>

export const SYNC_FLAGS = {
  isSyncImg: '商品图片',
  isSyncCategory: '商品分类',
  isSyncBland: '品牌',
  isSyncSpecs: '型号规格',
  isSyncShelfLife: '保质期',
  isSyncOriginAddress: '产地',
  isSyncSuitableAge: '适用年龄',
}

/** What of the supplier's goods data the company takes over: 1 or 0 each. */
export type SyncSettings = Record<keyof typeof SYNC_FLAGS, number>

export const BARCODE_RULE = { leaveOut: 1, clearCompanyGoods: 2 } as const

export interface GoodsToImport {
  goodsSn: string
  goodsName: string
  importType: number
  /** The number of a new goods item, or of the company's goods that is linked or enabled. */
  relationGoodsSn: string
  /** A price is sent only where the user has changed it. */
  skus: {
    unitId: number
    barCode: string
    updateSkuFactoryPrice?: number
    updateSkuSalePrice?: number
  }[]
}

export interface ImportRequest extends SyncSettings {
  sourceCid: number
  ordersSn: string
  bindSupplierId: number
  bindSupplierName: string
  isBindSupplier: number
  storehouseId?: number
  purchaseOtherCost?: number
  purchaseOtherAccountItem?: number
  purchaseDiscountPrice?: number
  purchaseDiscount?: number
  purchaseTotalAmount: number
  purchaseTrueTotalAmount: number
  importGoods: GoodsToImport[]
  isGeneratePurchaseOrder: 1
  barcodeProcessingRule: number
}
