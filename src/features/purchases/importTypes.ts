/** The company's own goods that a supplier's goods matches, or is linked to. */
export interface CompanyGoods {
  goodsSn: string
  name: string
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

export interface UpstreamGoods {
  goodsSn: string
  goodsName: string
  imgUrl?: string
  goodsSkus: UpstreamSku[]
  totalSkuQuantity: number
  totalSkuTrueAmount: number
  /** Without `isRelated` it only has the same number or barcode. */
  companyGoods?: CompanyGoods & { isOnSale: number; isRelated: number }
}

/** A sale order of a supplier who keeps his books in the same cloud. */
export interface UpstreamOrder {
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
  goodsList: UpstreamGoods[]
}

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
