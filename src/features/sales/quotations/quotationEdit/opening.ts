import { tellOfFinerFigures } from '@/domain/documents/editor/openingSteps'
import { askerOf, getUnitsOf } from '@/domain/lines/goodsDetails'
import { CLASSIC, CLIENT_PARTY, type LinePolicy } from '@/domain/lines/rules/policy'
import { LineStore } from '@/domain/lines/store/lineStore'
import { saleLinePolicy } from '../../linePolicy'
import { ANONYMOUS_CLIENT } from '../../orderClient/clientFacts'
import type { QuotationEditParams } from '../../additions'
import { linesOfCopy } from '../../rules/orderLines'
import { linesOfQuotation } from '../../rules/quotations'
import type { SaleClient } from '../../types'
import { getQuotation } from '../api'
import { tellOfLostLines } from '../toSale'
import type { Quotation } from '../types'
import { PRICE_WAY, quotationPricing } from './pricing'

const MOST_LINES = 500

/**
 * A quotation moves nothing, so neither stock nor batches nor promotions matter to its lines. It is
 * there to be priced, also by who sells at fixed prices.
 */
const quotationPolicy = (): LinePolicy => ({
  ...saleLinePolicy(),
  ...CLASSIC,
  limitNum: MOST_LINES,
  isOnlyQuoted: true,
  scan: {},
  followsTruePrice: 'price',
  mayChangePrice: true,
  mayChangeDiscount: true,
  source: { party: CLIENT_PARTY },
})

export interface QuotationOpening {
  store: LineStore
  saleClient: SaleClient
  remark: string
  /** The quotation that is being changed. */
  saved?: Quotation
}

export async function openQuotation({
  priceOrderId,
  isCopy = false,
}: QuotationEditParams): Promise<QuotationOpening> {
  const stored = priceOrderId ? await getQuotation(priceOrderId) : undefined
  // One who is not on file is known by her name alone.
  const saleClient = stored
    ? { val: stored.clientId ?? 0, text: stored.clientName }
    : ANONYMOUS_CLIENT
  const store = new LineStore(quotationPolicy())
  store.setPricing(quotationPricing(PRICE_WAY.clientItem, saleClient.val))
  if (stored) {
    const lines = stored.responsePriceOrderDts
    const goods = lines.map(({ goodsId, goodsSn }) => ({
      goodId: goodsId,
      goodsSn,
      storageLocationName: '',
    }))
    const units = await getUnitsOf(goods, askerOf({ store, context: { partyId: saleClient.val } }))
    const quoted = linesOfQuotation(lines, units, store.policy.pricePrecision)
    await tellOfLostLines(stored, quoted)
    tellOfFinerFigures(quoted, store.policy)
    store.load(linesOfCopy(quoted, store.policy))
    store.addGoods(units)
  }
  return { store, saleClient, remark: stored?.remark ?? '', saved: isCopy ? undefined : stored }
}
