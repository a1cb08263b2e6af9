import { isPicked } from '@/domain/lines/rules/lines'
import type { LinePolicy, LinePricing } from '@/domain/lines/rules/policy'
import type { OrderLine } from '@/domain/lines/rules/types'
import { calcDetailTruePrice } from '@/foundation/core/numbers/decimal'
import { cut } from '@/foundation/core/numbers/exact'
import type { SupplierPrices } from '../saveTypes'

type BoughtLine = OrderLine & SupplierPrices

const recordPriceOf = (line: BoughtLine) => line.thisFactoryPrice ?? line.factoryPrice

/** For lines that come from a sale, whose prices mean nothing here. */
export const RECORD_PRICING: LinePricing = {
  quote: (line) => ({ price: recordPriceOf(line) ?? 0, discount: 100 }),
}

/** A supplier's discount of 0 makes his goods free. A picked line keeps the price that it was given. */
export function supplierPricing(terms: { discount: number; usesLastPrice: boolean }): LinePricing {
  return {
    quote(line: BoughtLine) {
      const lastPrice = terms.usesLastPrice ? line.supplierPrice : undefined
      const usual = isPicked(line) ? line.price : (recordPriceOf(line) ?? 0)
      return { price: lastPrice || usual, discount: terms.discount }
    },
    choices(line: BoughtLine, figure) {
      if (figure === 'truePrice') return [{ text: '上次折后价', value: line.supplierTruePrice }]
      if (figure !== 'price') return []
      return [
        { text: '采购价', value: recordPriceOf(line) },
        { text: '上次采购价', value: line.supplierPrice || undefined },
      ]
    },
  }
}

export type CommonPrice = Partial<Pick<OrderLine, 'price' | 'discount'>>

/** One price and one discount for all units of a SKU. What is left empty is 0. */
export function withCommonPrice(
  lines: readonly OrderLine[],
  typed: CommonPrice,
  policy: LinePolicy,
): OrderLine[] {
  return lines.map((line) => {
    const price = policy.mayChangePrice ? cut(typed.price, policy.pricePrecision) : line.price
    const discount = policy.mayChangeDiscount ? cut(typed.discount, 2) : line.discount
    const truePrice = calcDetailTruePrice(price, discount, policy.pricePrecision)
    return { ...line, price, discount, truePrice }
  })
}
