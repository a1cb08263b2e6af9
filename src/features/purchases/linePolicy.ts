import { setting } from '@/domain/company/settings'
import {
  CLASSIC,
  type LinePolicy,
  type LinePricing,
  PLAIN_POLICY,
  PURCHASE_TEXTS,
  SUPPLIER_PARTY,
} from '@/domain/lines/rules/policy'
import { GOODS_TRADE_TYPE } from '@/domain/lines/rules/types'
import type { SupplierChoice } from '@/features/suppliers/types'
import { getUserAccResource } from '@/foundation/core/appContext'
import { isSwitchedOn } from '@/foundation/core/commonDataInterface'
import { getOrderType } from '@/foundation/core/constants/goodsPicker'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { defineWindow } from '@/foundation/platform'
import { PRICE_RIGHTS, type PurchaseKind } from './kinds'
import { supplierPricing } from './rules/pricing'
import { getSupplierPrices } from './saveApi'

declare module '@/foundation/core/serverConfig' {
  interface BusinessConfig {
    /** A purchase's line starts at what its supplier asked the last time. */
    defaultSupplierLastPrice?: number
  }
}

const REMARK_LENGTH = 20

const typeSerialNos = defineWindow(() => import('./serialNumbers/NewSerialNumbers.vue'))

export function pricingFor(supplier?: SupplierChoice) {
  const usesLastPrice = isSwitchedOn(ServerConfig.businessConfigValue.defaultSupplierLastPrice)
  return {
    ...supplierPricing({ discount: supplier?.discount ?? 100, usesLastPrice }),
    getOffers: (goods) => getSupplierPrices(supplier?.id ?? 0, goods),
  } satisfies LinePricing
}

/** How a purchase or its return treats its lines, by the company's settings and the user's rights. */
export function purchaseLinePolicy({ isReturn, states }: PurchaseKind): LinePolicy {
  const { pricePrecision, quantityPrecision } = ServerConfig
  const rights = PRICE_RIGHTS[isReturn ? 'purchaseReturn' : 'purchase']
  return {
    ...PLAIN_POLICY,
    ...CLASSIC,
    pricePrecision,
    quantityPrecision,
    limitNum: setting('orderLimitNum'),
    newLineType: isReturn ? GOODS_TRADE_TYPE.WHOLESALE : GOODS_TRADE_TYPE.REJECT,
    incoming: 'purchase',
    pricing: pricingFor(),
    mayChangePrice: getUserAccResource(rights.price),
    mayChangeDiscount: getUserAccResource(rights.discount),
    formPage: 'PURCHASE_EDIT',
    pickSerialNos: isReturn ? undefined : typeSerialNos,
    remarkLength: REMARK_LENGTH,
    source: {
      party: SUPPLIER_PARTY,
      orderType: getOrderType(states.editor()),
    },
    texts: PURCHASE_TEXTS,
  }
}
