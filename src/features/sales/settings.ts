import type { Right } from '@/foundation/core/constants/rights'
import { getUserAccResource } from '@/foundation/core/appContext'
import { isSwitchedOn } from '@/foundation/core/commonDataInterface'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { type LinePolicy, PLAIN_POLICY, type SalePriceLimitType } from '@/domain/lines/rules/policy'
import type { DatingRules } from './rules/businessTime'
import type { WipeZeroSetting } from './rules/wipeZero'

declare module '@/foundation/core/serverConfig' {
  interface CompanyConfigData {
    openGiftConfig?: number
    /** 1: a typed true price changes the discount. Otherwise it changes the price. */
    discountCalcType?: number
    salesLimitPricingMode?: number | ''
    salesLimitPricingType?: SalePriceLimitType
    /** The most lines that an order takes. */
    orderLimitNum?: number
    saleAutoWipeZeroEnable?: number
    saleAutoWipeZeroRule?: string
    saleAutoWipeZeroAccuracy?: string
    notUsePointsWithCoupons?: number
    /** Sales and purchases pass through store-out and store-in documents. */
    woutOrWinStore?: number
    storedNumberJudgeWay?: 'currentNumber' | 'availableNumber'
    /** 2: goods that are short of stock may not be sold. */
    saleNegativeStore?: number
    futureDateOrdersEnabled?: number
    editOrderTimeEarlerLimit?: number
    /** A draft that was saved takes today as its business date. */
    autoRefreshDateSwitch?: number
    salesDefaultCustomer?: 'nullClient' | 'lastClient' | 'unnamedClient' | 'firstClient'
    orderAllowAddCustomer?: number
    saleSelectClientBelongSaler?: number
    salePriceZeroTip?: number
    creditPeriodEnabled?: number
    /** 2: a client with overdue orders gets no new one. Otherwise the user is asked. */
    overdueOpenOrderType?: number
    isShowPickUpTime?: number
    saleShowCustomPictureEnable?: number
    saleShowCustomPictureUrl?: string
  }
  interface BusinessConfig {
    /** On: orders of named clients start with nothing paid. */
    zeroPaid?: number
  }
}

const DEFAULT_DAYS_BACK = 365

const LIMIT_PRICE_RIGHTS: Partial<Record<SalePriceLimitType, Right>> = {
  lowestTradePrice: 'generalAuthorityLowestTradePriceSaleOrder',
  lastFactoryPrice: 'purchaseOrderPurchasePrice',
  factoryPrice: 'goodsManPurchasePrice',
}

/** How a sale order treats its lines, by the company's settings and the user's rights. */
export function saleLinePolicy(): LinePolicy {
  const { companyConfigData: company, pricePrecision, quantityPrecision } = ServerConfig
  const limitType = company.salesLimitPricingMode ? company.salesLimitPricingType : undefined
  return {
    pricePrecision,
    quantityPrecision,
    limitNum: company.orderLimitNum ?? PLAIN_POLICY.limitNum,
    isSaleSetGift: isSwitchedOn(company.openGiftConfig),
    followsTruePrice: Number(company.discountCalcType) === 1 ? 'discount' : 'price',
    mayChangePrice: getUserAccResource('wholesaleOrderChangePriceByUnitPrice'),
    mayChangeDiscount: getUserAccResource('wholesaleOrderChangePriceByDiscountAndTruePrice'),
    mayDeleteDraftLines: getUserAccResource('wholesaleOrdersDeleteDraftGoods'),
    salePriceLimitType: limitType,
    maySeeLimitPrice: getUserAccResource(limitType && LIMIT_PRICE_RIGHTS[limitType]),
  }
}

/** What else the company and the user have settled for sale orders. */
export function saleSettings() {
  const company = ServerConfig.companyConfigData
  const usesStoreOut = isSwitchedOn(company.woutOrWinStore)
  const autoWipeZero: WipeZeroSetting | undefined = isSwitchedOn(company.saleAutoWipeZeroEnable)
    ? { rule: company.saleAutoWipeZeroRule, accuracy: company.saleAutoWipeZeroAccuracy }
    : undefined
  const dating: DatingRules = {
    daysBack: company.editOrderTimeEarlerLimit ?? DEFAULT_DAYS_BACK,
    mayBackdate: getUserAccResource('changeBusinessTime'),
    mayDateAhead:
      isSwitchedOn(company.futureDateOrdersEnabled) &&
      getUserAccResource('changeFutureBusinessTime'),
  }
  return {
    autoWipeZero,
    dating,
    autoRefreshesDate: isSwitchedOn(company.autoRefreshDateSwitch),
    usesStoreOut,
    /** Stock is judged by what is there, not by what is still available. */
    isCurrentNumber: !usesStoreOut || company.storedNumberJudgeWay !== 'availableNumber',
    allowsNegativeStock: Number(company.saleNegativeStore) !== 2,
    isShowPickUpTime:
      isSwitchedOn(company.isShowPickUpTime) && isSwitchedOn(company.goodsBatchEnable),
    onlyOneActivity: isSwitchedOn(company.notUsePointsWithCoupons),
    zeroPaid: isSwitchedOn(ServerConfig.businessConfigValue.zeroPaid),
  }
}
