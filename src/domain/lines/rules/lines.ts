import { cut, product, roundHalfUp, sumBy, toNumber } from '@/foundation/core/numbers/exact'
import type { LinePolicy } from './policy'
import {
  GOODS_TRADE_TYPE,
  type GoodsFacts,
  type GoodsUnitRow,
  type LineSerialNo,
  type OrderLine,
  type StockFigures,
  type TradeType,
} from './types'

/** Goods without units are named with unit -1, 0, none or an empty text, even within one reply. */
export const unitKeyOf = (unitId: number | '' | null | undefined): number =>
  Math.max(Number(unitId ?? 0), 0)

export const isPicked = (line: OrderLine): boolean => line.quantity > 0

export const isFreeGift = (line: OrderLine, policy: LinePolicy): boolean =>
  policy.isSaleSetGift && line.isGift === 1

/** The places of a line's amount, and of all that a document adds to it or takes off. */
export const amountPlaces = ({ hasCents, pricePrecision }: LinePolicy): number =>
  pricePrecision || (hasCents ? 2 : 0)

/** What one unit costs after discount, as far as the user is told. */
export const knownPrice = ({ isUnpriced, truePrice }: OrderLine) =>
  isUnpriced ? undefined : truePrice

/** The one place where a line's amount is rounded. */
export function lineAmount(line: OrderLine, policy: LinePolicy): number {
  if (isFreeGift(line, policy)) return 0
  return roundHalfUp(product(line.truePrice, line.quantity), amountPlaces(policy))
}

export const knownAmount = (line: OrderLine, policy: LinePolicy) =>
  line.isUnpriced ? undefined : lineAmount(line, policy)

/** Each line counts with its sign. */
export function totalAmountOf(lines: readonly OrderLine[], policy: LinePolicy): number {
  return toNumber(sumBy(lines, (line) => policy.signOf(line) * lineAmount(line, policy)))
}

/** Each line counts in its own unit. */
export function totalQuantityOf(lines: readonly OrderLine[]): number {
  return toNumber(sumBy(lines, (line) => line.quantity))
}

/** The lines of one goods item in main units, as the line windows show it. */
export function totalNumberOf(lines: readonly OrderLine[], policy: LinePolicy): number {
  return toNumber(
    sumBy(lines, (line) => cut(product(line.quantity, line.rate), policy.quantityPrecision)),
  )
}

export function serialNosOf(
  line: Pick<OrderLine, 'saleSerialNos' | 'rejectSerialNos'>,
): LineSerialNo[] {
  return line.saleSerialNos ?? line.rejectSerialNos ?? []
}

/** Sold and returned lines keep their serial numbers under different names. */
export function withSerialNos(line: OrderLine, serialNos: LineSerialNo[] | undefined): OrderLine {
  const isSold = line.type === GOODS_TRADE_TYPE.WHOLESALE
  return {
    ...line,
    saleSerialNos: isSold ? serialNos : undefined,
    rejectSerialNos: isSold ? undefined : serialNos,
  }
}

/**
 * Serial numbers that leave are not those that come back, so each type has its own. Nor can goods
 * leave from a batch that does not exist yet.
 */
export function withType(line: OrderLine, type: TradeType): OrderLine {
  const keepsBatch = type !== GOODS_TRADE_TYPE.WHOLESALE || line.batch?.batchId
  const batch = keepsBatch ? line.batch : undefined
  const formerSerialNos = serialNosOf(line)
  return withSerialNos({ ...line, type, batch, formerSerialNos }, line.formerSerialNos)
}

/** The line without what ties it to a saved order, to its former pieces or to a scale's labels. */
export function asNewLine(line: OrderLine): OrderLine {
  const { orderGoodsId, outUnitNumber, isDraftSave, formerSerialNos, labels, ...rest } = line
  return rest
}

export function cutStock(stock: StockFigures, policy: LinePolicy): StockFigures {
  const cutFigure = (figure?: number) => figure && cut(figure, policy.quantityPrecision)
  return { number: cutFigure(stock.number), availableNumber: cutFigure(stock.availableNumber) }
}

/** A unit on offer, with no price and nothing picked yet. */
export function lineOfRow(row: GoodsUnitRow, timeStamp: number, type: TradeType): OrderLine {
  const figures = { quantity: 0, price: 0, discount: 100, truePrice: 0 }
  return { ...row, ...figures, timeStamp, type, isGift: 0, remark: '', goodsRemark: row.remark }
}

export function factsOf(goods: GoodsFacts): GoodsFacts {
  return {
    goodId: goods.goodId,
    spuId: goods.spuId,
    goodsSn: goods.goodsSn,
    name: goods.name,
    specs: goods.specs,
    skuProperty: goods.skuProperty,
    imagine: goods.imagine,
    categoryIds: goods.categoryIds,
    mainUnitName: goods.mainUnitName,
    batchEnable: goods.batchEnable,
    serialnoEnable: goods.serialnoEnable,
    storageLocationName: goods.storageLocationName,
    number: goods.number,
    availableNumber: goods.availableNumber,
  }
}

/** Stock moves all the time, and the other members mean something else on a line. */
const NOT_CATALOGUE = new Set<string>([
  'number',
  'availableNumber',
  'storageLocationName',
  'quantity',
  'price',
  'discount',
  'truePrice',
  'timeStamp',
  'type',
  'isGift',
  'remark',
] satisfies (keyof OrderLine)[])

/** Whether the line is still what the row offers: the same unit, facts and prices on offer. */
export function isOfferOf(row: GoodsUnitRow, line: OrderLine): boolean {
  const isSame = (a: unknown, b: unknown) => a === b || JSON.stringify(a) === JSON.stringify(b)
  return Object.entries(row).every(
    ([name, value]) => NOT_CATALOGUE.has(name) || isSame(value, Reflect.get(line, name)),
  )
}

/** Whether these lines are still all that the rows offer. */
export const isStillOffered = (lines: readonly OrderLine[], rows: readonly GoodsUnitRow[]) =>
  lines.length === rows.length &&
  lines.every((line) => rows.some((row) => row.unitId === line.unitId && isOfferOf(row, line)))

/** Tells one of a SKU's lines from the others: "2箱", "1瓶（赠品）". */
export function lineLabel(line: Pick<OrderLine, 'quantity' | 'unitName' | 'isGift'>): string {
  return `${line.quantity}${line.unitName}${line.isGift ? '（赠品）' : ''}`
}
