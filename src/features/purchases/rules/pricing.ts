import type { Sent } from '@/foundation/core/http/sent'
import { isPicked, unitKeyOf } from '@/domain/lines/rules/lines'
import type { LinePricing, Offers } from '@/domain/lines/rules/policy'
import { lastPaid } from '@/domain/lines/rules/prices'
import type { OrderLine } from '@/domain/lines/rules/types'
import type { BoughtGoods, SupplierPriceRow, SupplierPrices } from '../saveTypes'

type BoughtLine = OrderLine &
  SupplierPrices & {
    /** Of a unit without a purchase price: what it cost before the supplier's last was chosen. */
    formerPrice?: number
  }

/** A former supplier's prices go. A purchase price that came with the goods themselves stays. */
export function supplierOffers(rows: readonly Sent<SupplierPriceRow>[]): Offers {
  const keyOf = ({ goodId, unitId }: Sent<SupplierPriceRow>) => `${goodId} ${unitKeyOf(unitId)}`
  const byUnit = new Map(rows.map((row) => [keyOf(row), row]))
  return (unit): SupplierPrices => {
    const { thisFactoryPrice, supplierPrice, supplierTruePrice } = byUnit.get(keyOf(unit)) ?? {}
    return {
      ...(thisFactoryPrice != null && { thisFactoryPrice }),
      supplierPrice: supplierPrice ?? undefined,
      supplierTruePrice: supplierTruePrice ?? undefined,
    }
  }
}

const recordPriceOf = (line: BoughtLine) => line.thisFactoryPrice ?? line.factoryPrice

/**
 * What a completed purchase may make the purchase price of its goods. A line that was charged at just
 * that price has none, though the price that stands before the supplier's discount is another.
 */
export const pricesToSync = (lines: readonly OrderLine[]): BoughtGoods[] =>
  lines
    .filter((line) => line.truePrice !== recordPriceOf(line))
    .map(({ goodId, unitId, price }) => ({ goodId, unitId, price }))

/** For lines that come from a sale, whose prices mean nothing here. */
export const RECORD_PRICING: LinePricing = {
  quote: (line) => ({ price: recordPriceOf(line) ?? 0, discount: 100 }),
}

interface SupplierTerms {
  /** 0 makes his goods free. */
  discount: number
  usesLastPrice: boolean
  /** Goods go back to him for what the shop has paid, where that is known. */
  isReturn?: boolean
}

/** A picked line keeps the price that it was given. */
export function supplierPricing(terms: SupplierTerms): LinePricing {
  return {
    quote(line: BoughtLine) {
      if (terms.isReturn && line.supplierTruePrice)
        return lastPaid(line.supplierPrice, line.supplierTruePrice)
      const lastPrice = terms.usesLastPrice ? line.supplierPrice : undefined
      const usual = isPicked(line) ? line.price : (recordPriceOf(line) ?? 0)
      return { price: lastPrice || usual, discount: terms.discount }
    },
    choices(line: BoughtLine, figure) {
      if (figure === 'truePrice') return [{ text: '上次折后价', value: line.supplierTruePrice }]
      if (figure !== 'price') return []
      const usual = recordPriceOf(line) ?? line.formerPrice
      const notes = usual === undefined ? { formerPrice: line.price } : undefined
      return [
        { text: '采购价', value: usual },
        { text: '上次采购价', value: line.supplierPrice || undefined, notes },
      ]
    },
  }
}
