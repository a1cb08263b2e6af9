import { setting } from '@/domain/company/settings'
import { companyPolicy } from '@/domain/lines/companyPolicy'
import { CLIENT_PARTY, type LinePolicy, type LinePricing } from '@/domain/lines/rules/policy'
import { priceAmong } from '@/domain/lines/rules/prices'
import { GOODS_TRADE_TYPE } from '@/domain/lines/rules/types'
import { isSold } from './rules/exchange'
import type { FreshPrice, LineStore } from '@/domain/lines/store/lineStore'
import { AppContext, getUserAccResource } from '@/foundation/core/appContext'
import { isSwitchedOn } from '@/foundation/core/commonDataInterface'
import { BoughtInfo } from '@/foundation/core/constants/goodsPicker'
import type { Right } from '@/foundation/core/constants/rights'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { type ClientOffers, getClientOffers, withoutClient } from './pricingApi'
import {
  ANONYMOUS_TERMS,
  clientPricing,
  type ClientTerms,
  type PriceLimit,
  type SaleLine,
  type SalePriceLimitType,
  type ShownCosts,
} from './rules/pricing'

const LIMIT_PRICE_RIGHTS: Partial<Record<SalePriceLimitType, Right>> = {
  lowestTradePrice: 'generalAuthorityLowestTradePriceSaleOrder',
  lastFactoryPrice: 'purchaseOrderPurchasePrice',
  factoryPrice: 'goodsManPurchasePrice',
}

export function salePriceLimit(): PriceLimit {
  const type = (setting('salesLimitPricingMode') && setting('salesLimitPricingType')) || undefined
  return { type, maySee: getUserAccResource(type && LIMIT_PRICE_RIGHTS[type]) }
}

const shownCosts = (): ShownCosts => ({
  purchasePrice:
    setting('saleOrderShowPurchasePrice') && getUserAccResource('goodsManPurchasePrice'),
  lastPurchasePrice:
    setting('saleOrderShowLastPurchasePrice') && getUserAccResource('purchaseOrderPurchasePrice'),
})

const usesLastPrice = () => isSwitchedOn(ServerConfig.businessConfigValue.defaultLastPrice)

const pricingFor = (terms: ClientTerms): LinePricing => ({
  ...clientPricing(
    { ...terms, ignoresLastPrice: !usesLastPrice() },
    salePriceLimit(),
    shownCosts(),
  ),
  getOffers: (goods) => getClientOffers(terms, goods),
})

/** How a sale order treats its lines, by the company's settings and the user's rights. */
export function saleLinePolicy(): LinePolicy {
  return {
    ...companyPolicy(),
    pricing: pricingFor(ANONYMOUS_TERMS),
    scan: {
      takesSerialNos: true,
      asksAtFirst:
        !AppContext.isRetailAttributeType &&
        isSwitchedOn(ServerConfig.businessConfigValue.scanOrderSetQuantityPrice),
    },
    isSaleSetGift: setting('openGiftConfig'),
    followsTruePrice: setting('discountCalcType') === 1 ? 'discount' : 'price',
    mayChangePrice: getUserAccResource('wholesaleOrderChangePriceByUnitPrice'),
    mayChangeDiscount: getUserAccResource('wholesaleOrderChangePriceByDiscountAndTruePrice'),
    mayDeleteDraftLines: getUserAccResource('wholesaleOrdersDeleteDraftGoods'),
    picker: { picturePath: 'saleEdit' },
    source: {
      party: CLIENT_PARTY,
      isNetOfDrafts: true,
    },
    texts: {
      price: '销售价',
      bought: BoughtInfo.text,
      nothingBought: '客户没有买过商品',
      lastBought: '上次购买',
    },
  }
}

/** Tells the lines that cost what the store's present party is asked for them. Nobody has priced those by hand. */
export function isAsQuoted(store: LineStore) {
  const { policy, pricing } = store
  return (line: SaleLine): boolean => {
    const alike = store.entryOf(line.goodsSn)?.unitList ?? []
    const quoted = priceAmong(line, alike, { policy, pricing })
    return !line.notRefreshPrice && quoted.truePrice === line.truePrice
  }
}

/**
 * From now on the store's goods are priced for this client; its picked lines only where
 * `freshPrice` says so. Without `offers` she has no prices of her own.
 */
export function setClient(
  store: LineStore,
  terms: ClientTerms,
  offers: ClientOffers = withoutClient,
  freshPrice: FreshPrice = false,
): void {
  store.setPricing(pricingFor(terms), offers, freshPrice)
}

/**
 * The same client, as all about her is now. Picked lines keep their prices, also those of a
 * limited-time discount that has ended since. What nobody has priced by hand follows one that has begun.
 */
export function refreshClient(store: LineStore, terms: ClientTerms, offers: ClientOffers): void {
  const wasAsQuoted = isAsQuoted(store)
  store.setPricing(
    pricingFor(terms),
    offers,
    (line: SaleLine, offered: SaleLine) =>
      offered.activityDiscount !== undefined &&
      line.activityDiscount !== offered.activityDiscount &&
      wasAsQuoted(line),
  )
}

/** A return's lines come back, unless they are switched to go in exchange and count against it. */
export function returnLinePolicy(): LinePolicy {
  const policy = saleLinePolicy()
  return {
    ...policy,
    source: { ...policy.source, takesStopped: true },
    newLineType: GOODS_TRADE_TYPE.REJECT,
    signOf: (line) => (isSold(line) ? -1 : 1),
    incoming: 'return',
    scan: { ...policy.scan, ignoresScaleLabels: true },
    discountsAllUnits: true,
    showsStockInOwnUnit: true,
    picker: { picturePath: 'saleReturnEdit', stockSwitchPage: 2 },
    formPage: 'SALE_RETURN_EDIT',
    isSaleSetGift: false,
    mayChangePrice: getUserAccResource('wholesaleRejectOrderChangePriceByUnitPrice'),
    mayChangeDiscount: getUserAccResource('wholesaleRejectOrderChangePriceByDiscountAndTruePrice'),
  }
}
