import { add, cut, product, roundHalfUp, toNumber } from '@/foundation/core/numbers/exact'
import { unitKeyOf } from '@/domain/lines/rules/lines'
import type { GoodsUnitRow, OrderLine } from '@/domain/lines/rules/types'
import { GOODS_TRADE_TYPE } from '@/domain/lines/rules/types'
import type { Quotation, QuotationLine, SentQuotationLine } from '../quotations/types'
import type { CopyOrder, OrderGood } from '../types'

const MOST_LINES = 500

const keyOf = ({ goodsSn, unitId }: { goodsSn: string; unitId: number | '' }) =>
  `${goodsSn}-${unitKeyOf(unitId)}`

type Quotable = Pick<OrderLine, 'goodsSn' | 'unitId' | 'quantity' | 'truePrice'>

/**
 * What a document's lines make in a quotation. Those of one goods item and unit become one, at the
 * highest of their prices; a gift counts with the price that it would have.
 */
export function quotedLines(lines: readonly Quotable[]): SentQuotationLine[] {
  const quoted = new Map<string, SentQuotationLine>()
  for (const { goodsSn, unitId, quantity, truePrice } of lines) {
    if (quantity <= 0) continue
    const key = keyOf({ goodsSn, unitId })
    const same = quoted.get(key)
    quoted.set(key, {
      goodsSn,
      quantity: same ? add(same.quantity, quantity) : quantity,
      price: Math.max(truePrice, same?.price ?? 0),
      unitId: unitKeyOf(unitId) || '',
    })
  }
  return [...quoted.values()]
}

type SoldLine = Pick<OrderGood, 'goodsSn' | 'unitId' | 'unitQuantity' | 'truePrice'>

/** The lines of a sold order. One that is too small for the precision is still one piece. */
export const quotedOrder = (lines: readonly SoldLine[], quantityPrecision: number) =>
  quotedLines(lines.map((line) => ({ ...line, quantity: line.unitQuantity }))).map((line) => ({
    ...line,
    quantity: cut(line.quantity, quantityPrecision) || 1,
  }))

/** Why these lines cannot be saved as a quotation, if so. */
export function quotationObjection(lines: readonly SentQuotationLine[]): string | undefined {
  if (lines.length === 0) return '请选择商品'
  return lines.length > MOST_LINES ? `选择的商品数量不能超过${MOST_LINES}` : undefined
}

/** An update names the stored lines whose price or quantity it changes. */
export function withChangedIds(
  lines: readonly SentQuotationLine[],
  stored: readonly QuotationLine[],
): SentQuotationLine[] {
  return lines.map((line) => {
    const before = stored.find((other) => keyOf(other) === keyOf(line))
    const isChanged = before && (before.price !== line.price || before.quantity !== line.quantity)
    return isChanged ? { ...line, id: before.id } : line
  })
}

export const quotationLineName = ({ name, spuPropertyValue }: QuotationLine) =>
  spuPropertyValue ? `${name}  ${spuPropertyValue}` : name

export const quotationLineAmount = (
  { price, quantity }: Pick<QuotationLine, 'price' | 'quantity'>,
  pricePrecision: number,
) => roundHalfUp(product(price, quantity), pricePrecision)

/**
 * The quoted lines as those of an order. A quotation does not say what its units hold, so these are
 * the units that its goods have today. A line whose unit is gone is left out; what was quoted without
 * a unit is meant in the main one.
 */
export function linesOfQuotation(
  lines: readonly QuotationLine[],
  units: readonly GoodsUnitRow[],
  pricePrecision: number,
): OrderGood[] {
  const mainUnits = units.filter((unit) => unit.main)
  const unitOf = new Map([
    ...mainUnits.map((unit) => [keyOf({ ...unit, unitId: '' }), unit] as const),
    ...units.map((unit) => [keyOf(unit), unit] as const),
  ])
  return lines.flatMap((line) => {
    const unit = unitOf.get(keyOf(line))
    if (!unit) return []
    const { id, price, quantity } = line
    return {
      ...unit,
      id,
      price,
      discount: 100,
      truePrice: price,
      name: quotationLineName(line),
      goodName: quotationLineName(line),
      imgUrl: unit.imagine,
      unit: unit.unitName,
      unitQuantity: quantity,
      quantity: toNumber(product(quantity, unit.rate)),
      trueAmount: quotationLineAmount(line, pricePrecision),
      type: GOODS_TRADE_TYPE.WHOLESALE,
      isGift: 0,
      goodsRemark: unit.remark,
      remark: '',
      outNumber: 0,
      outUnitNumber: 0,
    }
  })
}

/** A quotation that was made of an anonymous order bears one of these, by the kind of shop. */
export const isNobody = (clientName: string) => ['', '匿名客户', '散客'].includes(clientName)

/** The one hand-over that makes a sale of a quotation. Its client need not be on file. */
export const saleOfQuotation = (
  { clientId, clientName, remark }: Quotation,
  goodsGroup: OrderGood[],
): CopyOrder => ({
  orderType: 'quotation',
  order: clientId || !isNobody(clientName) ? { clientId, clientName, remark } : { remark },
  goodsGroup,
})
