import type { Sent } from '@/foundation/core/http/sent'
import { isPicked, knownPrice, unitKeyOf } from '@/domain/lines/rules/lines'
import type { LinePricing, Offers } from '@/domain/lines/rules/policy'
import { lastPaid } from '@/domain/lines/rules/prices'
import type { GoodsUnitRow, OrderLine } from '@/domain/lines/rules/types'
import type { BoughtGoods, SupplierPriceRow, SupplierPrices } from '../saveTypes'

type BoughtLine = OrderLine &
  SupplierPrices & {
    /** Of a unit without a purchase price: what it cost before the supplier's last was chosen. */
    formerPrice?: number
    /** What it costs because a former supplier has last taken that. */
    formerSupplierPrice?: number
  }

/** Whether the price that the line has is a supplier's last one, and not the goods' or a typed one. */
const isSuppliers = (line: Partial<BoughtLine>) =>
  line.price !== undefined &&
  [line.supplierPrice, line.supplierTruePrice, line.formerSupplierPrice].includes(line.price)

/**
 * A former supplier's prices go. A purchase price that came with the goods themselves stays. To be
 * applied once for a supplier: what a line costs is told from the one before.
 */
export function supplierOffers(rows: readonly Sent<SupplierPriceRow>[]): Offers {
  const keyOf = ({ goodId, unitId }: Sent<SupplierPriceRow>) => `${goodId} ${unitKeyOf(unitId)}`
  const byUnit = new Map(rows.map((row) => [keyOf(row), row]))
  return (unit: GoodsUnitRow & Partial<BoughtLine>) => {
    const { thisFactoryPrice, supplierPrice, supplierTruePrice } = byUnit.get(keyOf(unit)) ?? {}
    return {
      ...(thisFactoryPrice != null && { thisFactoryPrice }),
      supplierPrice: supplierPrice ?? undefined,
      supplierTruePrice: supplierTruePrice ?? undefined,
      formerSupplierPrice: isSuppliers(unit) ? unit.price : undefined,
    }
  }
}

const recordPriceOf = (line: BoughtLine) => line.thisFactoryPrice ?? line.factoryPrice

/**
 * What a completed purchase may make the purchase price of its goods. A line that was charged at just
 * that price has none, though the price that stands before the supplier's discount is another. Nor has
 * one whose price nobody has told, nor goods that go back for what was once paid.
 */
export const pricesToSync = (lines: readonly OrderLine[]): BoughtGoods[] =>
  lines
    .filter((line) => line.paidPrice === undefined)
    .filter((line) => ![undefined, recordPriceOf(line)].includes(knownPrice(line)))
    .map(({ goodId, unitId, price }) => ({ goodId, unitId, price }))

interface Buyer {
  /** She is shown no purchase prices: goods without one do not cost 0, but what she is not told. */
  seesNoPrices?: boolean
}

const usualPrice = (line: BoughtLine, { seesNoPrices }: Buyer) =>
  recordPriceOf(line) ?? line.formerPrice ?? (seesNoPrices ? undefined : 0)

/** For lines that come from a sale, whose prices mean nothing here. */
export const recordPricing = (buyer: Buyer): LinePricing => ({
  quote: (line) => ({ price: usualPrice(line, buyer), discount: 100 }),
})

interface SupplierTerms extends Buyer {
  /** 0 makes his goods free. */
  discount: number
  usesLastPrice: boolean
  /** Goods go back to him for what the shop has paid, where that is known. */
  isReturn?: boolean
}

/** A picked line keeps the price that it was given, unless that was a former supplier's. */
export function supplierPricing(terms: SupplierTerms): LinePricing {
  return {
    quote(line: BoughtLine) {
      if (terms.isReturn && line.supplierTruePrice)
        return lastPaid(line.supplierPrice, line.supplierTruePrice)
      const lastPrice = terms.usesLastPrice ? line.supplierPrice : undefined
      const isHis = line.price === line.formerSupplierPrice
      const isGiven = isPicked(line) && !line.isUnpriced && !isHis
      const usual = isGiven ? line.price : usualPrice(line, terms)
      return { price: lastPrice || usual, discount: terms.discount }
    },
    usual(line: BoughtLine) {
      const price = recordPriceOf(line)
      return price === undefined
        ? []
        : [100, terms.discount].map((discount) => ({ price, discount }))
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
