/*
 * Lays out a stock transfer as a receipt with its own table, in which figures share a line with
 * the goods where there is room. The chosen columns turn each line into a row of texts, the widest
 * text in each column fixes where the columns start, and only then are rows written, so head and
 * rows line up. Totals come from the lines, and missing money is kept apart from zero.
 */
import {
  layOutFacts,
  layOutFigures,
  layOutReceipt,
  type PrintContext,
  printTime,
} from '@/domain/printing/layout/receipt'
import { getMakeUpSpace, getSeparatorLine, printable, wrap } from '@/domain/printing/layout/text'
import { STATE_NAMES } from '@/domain/documents/print/layOutLines'
import type { Sent } from '@/foundation/core/http/sent'
import { type Numeric, roundHalfUp, sumBy } from '@/foundation/core/numbers/exact'
import { lbCurrency } from '@/foundation/core/numbers/money'
import { getBytesLength } from '@/foundation/core/text/texts'
import { DATE_MINUTE } from '@/foundation/core/time/dates'
import type { PrintElement } from '@/foundation/plugins/printData'
import { withoutNoise } from '../rules/quantities'

type TransferLine = Sent<{
  goodsSn: string
  goodName: string
  specs: string
  transferNumber: number
  /** The stock of the two warehouses before the transfer. */
  outBeforeNumber: number
  inBeforeNumber: number
  /** Missing for a user who may not see costs, like `amount`. */
  price: number
  amount: number
}>

/** A transfer as the back end gives it for printing. */
export type PrintableTransfer = Sent<{
  order: {
    orderNo: string
    status: number
    businessTime: number
    outStorehouseName: string
    inStorehouseName: string
    submitUserName: string
    remark: string
  }
  orderGoods: TransferLine[]
}>

const quantityText = (quantity: Numeric) => String(withoutNoise(quantity))

/**
 * Rounds before formatting, so that the half-up rule decides the last place: 1.005 at three places
 * stays ¥1.005.
 */
const moneyText = ({ currencySymbol, pricePrecision }: PrintContext, amount: Numeric) =>
  lbCurrency(roundHalfUp(amount, pricePrecision), currencySymbol, pricePrecision)

/**
 * Number and name are trimmed, so ' 米 ' with specs 5kg gives 米/5kg and its width counts no
 * padding.
 */
function goodsTextOf({ prints }: PrintContext, { goodsSn, goodName, specs }: TransferLine) {
  return [
    ...(prints('goodsSn') ? [goodsSn?.trim() ?? ''] : []),
    ...(prints('goodsName') ? [goodName?.trim() ?? ''] : []),
    ...(prints('goodsSpec') && specs ? [specs] : []),
  ].join('/')
}

/**
 * The first entry is the name by which the template chooses a column; the order here is the order
 * on paper. A missing price prints as a bare 0 without currency sign.
 */
function columnsOf(context: PrintContext) {
  const columns: [field: string, head: string, cell: (line: TransferLine) => string][] = [
    ['outStoredCount', '出仓', (line) => quantityText(line.outBeforeNumber)],
    ['inStoredCount', '入仓', (line) => quantityText(line.inBeforeNumber)],
    ['transferNumber', '数量', (line) => quantityText(line.transferNumber)],
    ['transferPrice', '单价', ({ price }) => (price == null ? '0' : moneyText(context, price))],
  ]
  return columns.filter(([field]) => context.prints(field))
}

/** Figures start at their column, on the line of the goods where those end before the first one. */
function layOutRow(width: number, starts: number[], [goods = '', ...values]: string[]): string[] {
  const [firstStart] = starts
  // With no figure columns chosen there is nothing to align, and the goods may use the full width.
  if (firstStart === undefined) return wrap(width, goods)
  // Strictly less: goods that end exactly at the first column go on a line of their own.
  const sharesLine = getBytesLength(goods) < firstStart
  // Pads the line up to the column's start, then adds the figure between two spaces. Once earlier
  // figures have run past a start, those spaces still keep neighbours apart and give `wrap` a
  // place to break.
  const figures = values.reduce(
    (line, value, index) =>
      `${line}${getMakeUpSpace(starts[index] ?? 0, getBytesLength(line))} ${value} `,
    sharesLine ? printable(goods) : '',
  )
  // On narrow paper they may need a second line, and none may be broken.
  return [...(sharesLine ? [] : wrap(width, goods)), ...wrap(width, figures.trimEnd())]
}

/**
 * All rows must be built before any is laid out, since one wide figure moves the columns of the
 * whole table.
 */
function layOutTransferLines(context: PrintContext, lines: TransferLine[]): string[] {
  const { width } = context
  const columns = columnsOf(context)
  const head = ['商品', ...columns.map(([, name]) => name)]
  const rows = lines.map((line) => [
    goodsTextOf(context, line),
    ...columns.map(([, , cell]) => cell(line)),
  ])
  // Each column holds its widest figure with a space on either side, and the last ends the line.
  const widths = columns.map(
    (_, index) =>
      2 + Math.max(...[head, ...rows].map((row) => getBytesLength(row[index + 1] ?? ''))),
  )
  // Counts back from the right edge. The extra 1 lets the last column's closing space fall off the
  // paper, where `trimEnd` removes it: widths 6 and 6 on 32 start at 21 and 27. Columns too wide
  // for the paper would start below zero and are held at 0.
  const starts = widths.map((_, index) =>
    Math.max(
      0,
      widths.slice(index).reduce((start, taken) => start - taken, width + 1),
    ),
  )
  return [
    ...layOutRow(width, starts, head),
    getSeparatorLine(width),
    ...rows.flatMap((row) => layOutRow(width, starts, row)),
  ]
}

export function transferOrderPrintData(
  context: PrintContext,
  { order: header, orderGoods }: PrintableTransfer,
): PrintElement[] {
  // A missing header or list is laid out as empty, so the tests can pass a bare order.
  const order = header ?? {}
  const { width, prints } = context
  const lines = orderGoods ?? []
  const { businessTime } = order
  const totalQuantity = sumBy(lines, (line) => line.transferNumber)
  const totalAmount = sumBy(lines, (line) => line.amount)
  // One line with an amount is enough, and an amount of 0 counts. Without any, the total is left
  // out instead of showing a sum of zero.
  const hasAmounts = lines.some((line) => line.amount != null)
  return layOutReceipt(context, {
    kindName: '库存调拨单',
    content: [
      ...layOutFacts(width, [
        ['单号', order.orderNo],
        ['状态', STATE_NAMES[order.status ?? 0]],
        ['日期', !!businessTime && printTime(context, businessTime, DATE_MINUTE)],
        ['调出仓库', order.outStorehouseName],
        ['调入仓库', order.inStorehouseName],
        ['制单人', order.submitUserName],
      ]),
      getSeparatorLine(width),
      ...layOutTransferLines(context, lines),
    ],
    hasRule: true,
    total: layOutFigures(width, [
      ['合计数量', prints('transferNumber') && quantityText(totalQuantity)],
      ['合计金额', prints('transferPrice') && hasAmounts && moneyText(context, totalAmount)],
    ]),
    remark: order.remark,
  })
}
