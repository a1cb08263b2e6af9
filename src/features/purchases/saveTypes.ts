import type { SaveType } from '@/domain/documents/types'
import type { LineSerialNo } from '@/domain/lines/rules/types'
import type { PurchaseLine, PurchaseOrder } from './types'

/** Without its three prices, a line keeps those that its draft has, or is bought at those of the record. */
export interface SentPurchaseLine
  extends
    Partial<LinePrices>,
    Pick<
      PurchaseLine,
      | 'goodId'
      | 'unitId'
      | 'unitQuantity'
      | 'remark'
      | 'batchId'
      | 'batchSn'
      | 'produceDate'
      | 'expireDate'
    > {
  serialNos: LineSerialNo[]
}

export type LinePrices = Pick<PurchaseLine, 'price' | 'discount' | 'truePrice'>

/** What becomes of a purchase's goods: published in the cloud album, put on sale in the micro-shop. */
export type GoodsExtra = Record<'isPost' | 'isWechatOnsale', boolean>

export interface SavePurchaseRequest {
  saveType: SaveType
  order: Partial<Pick<PurchaseOrder, 'purchaseSn' | 'optimisticLockVersion' | 'sourceSn'>> &
    Pick<
      PurchaseOrder,
      | 'supplierId'
      | 'depotId'
      | 'remark'
      | 'otherCost'
      | 'otherAccountItemId'
      | 'wipeZero'
      | 'accountId'
    > &
    Required<Pick<PurchaseOrder, 'businessTime'>> & {
      /** Without it a draft keeps the payment that it has. */
      alreadyPaid?: number
    }
  orderGood: SentPurchaseLine[]
  goodsExtra?: GoodsExtra
}

export type BoughtGoods = Pick<PurchaseLine, 'goodId' | 'unitId' | 'price'>

/** Goods that were bought at another price than their record's. All prices are for the named unit. */
export interface PriceSyncRow {
  goodId: number
  goodName: string
  unitId: number
  unitName: string
  factoryPrice: number
  currentMinFactoryPrice: number
  currentMaxFactoryPrice: number
  /** Units that take what was paid for them, also where the goods' other units stay as they are. */
  paidUnitIds: number[]
}

export interface PriceSyncOffer {
  rows: PriceSyncRow[]
  /** Goods that have one purchase price were bought at several. */
  existSkusFactoryPrice: boolean
}

/** What a unit costs by the goods' record, and what it cost from one supplier the last time. */
export interface SupplierPrices {
  thisFactoryPrice?: number
  supplierPrice?: number
  supplierTruePrice?: number
}

export type SupplierPriceRow = SupplierPrices & Pick<PurchaseLine, 'goodId' | 'unitId'>
