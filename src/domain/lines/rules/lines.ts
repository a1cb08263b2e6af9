import { cut, product, roundHalfUp, sumBy, toNumber } from '@/foundation/core/numbers/exact'
import type { LinePolicy } from './policy'
import {
  GOODS_TRADE_TYPE,
  GOODSPOINTSTATUS,
  type GoodsFacts,
  type GoodsUnitRow,
  type LineSerialNo,
  type OrderLine,
  type StockFigures,
} from './types'

export const isPicked = (line: OrderLine): boolean => line.quantity > 0

export const isFreeGift = (line: OrderLine, policy: LinePolicy): boolean =>
  policy.isSaleSetGift && line.isGift === 1

/** The one place where a line's amount is rounded. */
export function lineAmount(line: OrderLine, policy: LinePolicy): number {
  if (isFreeGift(line, policy)) return 0
  return roundHalfUp(product(line.truePrice, line.quantity), policy.pricePrecision)
}

export function totalAmountOf(lines: readonly OrderLine[], policy: LinePolicy): number {
  return toNumber(sumBy(lines, (line) => lineAmount(line, policy)))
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

/** Goods under a limited-time discount neither earn points nor can be paid with them. */
export function takesPoints(line: OrderLine): boolean {
  return line.clientPointState === GOODSPOINTSTATUS.ON && line.activityDiscount === undefined
}

export function serialNosOf(line: OrderLine): LineSerialNo[] {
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

/** The line without what ties it to a saved order. */
export function asNewLine(line: OrderLine): OrderLine {
  const { orderGoodsId, outUnitNumber, isDraftSave, ...rest } = line
  return rest
}

export function cutStock(stock: StockFigures, policy: LinePolicy): StockFigures {
  return {
    number: cut(stock.number, policy.quantityPrecision),
    availableNumber: cut(stock.availableNumber, policy.quantityPrecision),
  }
}

/** A unit on offer at its sale price, with nothing picked yet. */
export function lineOfRow(row: GoodsUnitRow, timeStamp: number): OrderLine {
  return {
    ...row,
    timeStamp,
    type: GOODS_TRADE_TYPE.WHOLESALE,
    quantity: 0,
    price: row.tradePrice,
    discount: 100,
    truePrice: row.tradePrice,
    isGift: 0,
    remark: '',
    goodsRemark: row.remark,
  }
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

const CATALOGUE_FIELDS: (keyof GoodsUnitRow)[] = [
  'name',
  'specs',
  'imagine',
  'categoryIds',
  'batchEnable',
  'serialnoEnable',
  'unitName',
  'rate',
  'tradePrice',
  'lowestTradePrice',
  'activityDiscount',
]

/** Changes whenever a SKU was edited in a way that matters to its lines. */
export const catalogueText = (units: readonly GoodsUnitRow[]): string =>
  JSON.stringify(units.map((unit) => CATALOGUE_FIELDS.map((field) => unit[field])))

/** Tells one of a SKU's lines from the others: "2箱", "1瓶（赠品）". */
export function lineLabel(line: Pick<OrderLine, 'quantity' | 'unitName' | 'isGift'>): string {
  return `${line.quantity}${line.unitName}${line.isGift ? '（赠品）' : ''}`
}
