/*
 * Builds the rules by which a purchase or a return treats its lines, from the company's settings,
 * the user's rights and the kind of document. The pricing part is made separately, so that it can
 * also be built for a chosen supplier. It joins the shared supplier rules with a request for his
 * prices, and that request may change what the rules work with when it fails.
 */
import { companyPolicy } from '@/domain/lines/companyPolicy'
import {
  CLASSIC,
  type GoodsKey,
  type LinePolicy,
  type LinePricing,
  PURCHASE_TEXTS,
  SUPPLIER_PARTY,
} from '@/domain/lines/rules/policy'
import { GOODS_TRADE_TYPE } from '@/domain/lines/rules/types'
import type { SupplierChoice } from '@/features/suppliers/types'
import { getUserAccResource } from '@/foundation/core/appContext'
import { isSwitchedOn } from '@/foundation/core/commonDataInterface'
import { getOrderType } from '@/foundation/core/constants/goodsPicker'
import { isRequestFailure } from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { defineWindow, toastShow } from '@/foundation/platform'
import { PRICE_RIGHTS, type PurchaseKind } from './kinds'
import { supplierOffers, supplierPricing } from './rules/pricing'
import { getSupplierPrices } from './saveApi'
import { seesPrices } from './seesPrices'

const REMARK_LENGTH = 20

const typeSerialNos = defineWindow(() => import('./serialNumbers/NewSerialNumbers.vue'))

/**
 * purchaseLinePolicy calls this without a supplier, which gives a discount of 100 and asks for
 * prices under the id 0. The company's setting is read at the call, so a later change of it needs
 * a new call.
 */
export function pricingFor({ isReturn }: PurchaseKind, supplier?: SupplierChoice) {
  const usesLastPrice = isSwitchedOn(ServerConfig.businessConfigValue.defaultSupplierLastPrice)

  // getOffers changes this same object after supplierPricing has received it. A copy handed over
  // instead would miss that change.
  const terms = {
    discount: supplier?.discount ?? 100,
    usesLastPrice,
    isReturn,
    seesNoPrices: !seesPrices(),
  }

  /** Without his prices she buys at the goods' own, and is told so only if she counts on his. */
  async function getOffers(goods: readonly GoodsKey[]) {
    const rows = await getSupplierPrices(supplier?.id ?? 0, goods).catch((error: unknown) => {
      // Only a failed request is turned into an empty list of prices; another error is thrown on,
      // so that a mistake in the code does not pass for missing prices.
      if (!isRequestFailure(error)) throw error
      if (supplier && (usesLastPrice || isReturn))
        toastShow('没有取到供应商的上次采购价，请核对价格')
      // Who has prices from purchases alone is told none then.
      terms.seesNoPrices = !getUserAccResource('goodsManPurchasePrice')
      return []
    })
    return supplierOffers(rows)
  }

  return {
    ...supplierPricing(terms),
    getOffers,
  } satisfies LinePricing
}

/** How a purchase or its return treats its lines, by the company's settings and the user's rights. */
export function purchaseLinePolicy(document: PurchaseKind): LinePolicy {
  const { isReturn, states } = document
  const rights = PRICE_RIGHTS[isReturn ? 'purchaseReturn' : 'purchase']
  // Later entries win: CLASSIC overrides the company's policy, and the fields written out below
  // override both.
  return {
    ...companyPolicy(),
    ...CLASSIC,
    hasCents: true,
    newLineType: isReturn ? GOODS_TRADE_TYPE.WHOLESALE : GOODS_TRADE_TYPE.REJECT,
    incoming: 'purchase',
    pricing: pricingFor(document),
    mayChangePrice: getUserAccResource(rights.price),
    mayChangeDiscount: getUserAccResource(rights.discount),
    formPage: 'PURCHASE_EDIT',
    scan: { takesSerialNos: isReturn },
    details: {
      pickSerialNos: isReturn ? undefined : typeSerialNos,
      remarkLength: REMARK_LENGTH,
    },
    source: {
      party: SUPPLIER_PARTY,
      orderType: getOrderType(states.editor()),
    },
    texts: PURCHASE_TEXTS,
  }
}
