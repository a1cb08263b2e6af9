/*
 * Turns an order's lines into the goods table and the quantity totals of a printed receipt. The
 * context's `prints` switches choose the columns, title parts and notes. `layOutLines` hands
 * `layOutTable` one function each for titles, cells and notes, and `quantitiesOf` makes the
 * totals. Both reach unit conversion through `printConverted`, so a line's note and the total are
 * worded alike.
 */
import { groupBy } from '@/foundation/core/collections/collections'
import { sumBy, toBig } from '@/foundation/core/numbers/exact'
import { getBytesLength } from '@/foundation/core/text/texts'
import { splitIntoUnits, type UnitCount } from '@/foundation/core/numbers/units'
import {
  type Entry,
  printAmount,
  type PrintContext,
  printMoney,
} from '@/domain/printing/layout/receipt'
import { type Column, layOutTable } from '@/domain/printing/layout/table'
import { ORDER_STATE } from '../types'
import type { PrintableLine } from './printableLines'

export const STATE_NAMES: Record<number, string> = {
  [ORDER_STATE.draft]: '草稿',
  [ORDER_STATE.revoked]: '已撤销',
}

/**
 * Plain decimals at any size: 0.0000001 would otherwise turn into "1e-7" when made a string.
 */
const printNumber = (value: number) => toBig(value).toFixed()

/** Counts added up by the name of their unit: "3箱12瓶". */
function printCounts(counts: UnitCount[]): string {
  // Counts without a unit name go last. In front, a bare 3 before "12瓶" would read as "312瓶".
  return [...groupBy(counts, ({ unitName }) => unitName)]
    .sort(([one], [other]) => Number(!one) - Number(!other))
    .map(([unitName, same]) => sumBy(same, ({ count }) => count).toFixed() + unitName)
    .join('')
}

/**
 * What the lines come to in main units, or else in the largest units that they fill. Where the main
 * unit has no name, a line is counted in its own.
 */
function printConverted({ prints }: PrintContext, lines: PrintableLine[]): string {
  // Each line is split by itself before the counts are added, so nothing is carried over between
  // lines: where 12瓶 fill a 箱, two lines of 7瓶 come to "14瓶", not "1箱2瓶".
  return printCounts(
    lines.flatMap(({ quantity, mainUnitName, units, unit, unitQuantity }) =>
      mainUnitName
        ? splitIntoUnits(quantity, mainUnitName, prints('unitConvertToMainUnit') ? [] : units)
        : [{ count: unitQuantity, unitName: unit }],
    ),
  )
}

function columnsOf({ prints }: PrintContext): Column<PrintableLine>[] {
  const hasUnitColumn = prints('unit') && prints('unitInSingleColumn')
  // A unit is shown once at most: 12 of 瓶 prints as "12瓶", or as "12" with "瓶" in its own column,
  // or as "12" alone when units are off.
  const unitBeside = (line: PrintableLine) => (prints('unit') && !hasUnitColumn ? line.unit : '')
  // Beside an original price or a discount, the true price is headed as the reduced one. Alone it
  // is simply the unit price.
  const showsReduction = prints('price') || prints('discount')
  const columns: [isChosen: boolean, name: string, cell: Column<PrintableLine>['cell']][] = [
    [prints('quantity'), '数量', (line) => printNumber(line.unitQuantity) + unitBeside(line)],
    [hasUnitColumn, '单位', (line) => line.unit],
    [prints('price'), '原价', (line) => printAmount(line.price)],
    [
      prints('discount'),
      '折扣%',
      (line) => (line.truePrice === undefined ? '—' : printNumber(line.discount)),
    ],
    [
      prints('truePrice'),
      showsReduction ? '折后价' : '单价',
      (line) => printAmount(line.truePrice),
    ],
    [prints('trueAmount'), '金额', (line) => printAmount(line.trueAmount)],
  ]
  return columns.filter(([isChosen]) => isChosen).map(([, name, cell]) => ({ name, cell }))
}

function titleOf({ prints }: PrintContext, line: PrintableLine): string {
  // A name such as "可乐500ml" already tells the specs "500ml", so they are not repeated. This holds
  // only while the name itself is printed.
  const isInName = prints('goodsName') && line.goodName.includes(line.specs)
  const specs = prints('goodsSpec') && !isInName && line.specs
  const isSpecBelow = specs && prints('isNeedSpecInfoToNewLine')
  const name = [
    prints('goodsSn') && line.goodsSn,
    prints('goodsName') && line.goodName,
    !isSpecBelow && specs,
  ]
  // Parts that are switched off or empty are dropped before joining, so no stray "/" is left.
  const title = (line.isGift ? '[赠]' : '') + name.filter(Boolean).join('/')
  return isSpecBelow ? `${title}\n  ${specs}` : title
}

/** What only repeats the line itself, such as the main unit of a line in that unit, is left out. */
function unitNotesOf(context: PrintContext, line: PrintableLine) {
  const { prints } = context
  const converted = prints('unitConvert') && printConverted(context, [line])
  const isOtherUnit = line.unit !== line.mainUnitName
  // A value of `false` or an empty one means no note, and `notesOf` filters these out. The price
  // is compared with `undefined` rather than tested for truth, so a price of 0 still reaches
  // `printMoney`.
  return {
    换算: converted !== printNumber(line.unitQuantity) + line.unit && converted,
    主单位: prints('mainUnit') && isOtherUnit && line.mainUnitName,
    主单位售价:
      prints('mainUnitPrice') &&
      isOtherUnit &&
      line.mainUnitPrice !== undefined &&
      printMoney(context, line.mainUnitPrice),
  }
}

function notesOf(context: PrintContext, line: PrintableLine): string[] {
  const { prints, fields } = context
  // An attribute is printed when the switch of the same name is on, under its `cnName` as label.
  const attributes = fields
    .filter(({ name, isGoodsAttribute }) => isGoodsAttribute && prints(name))
    .map(({ name, cnName }) => [cnName, line.attributes[name]] as const)
  const labelled = (notes: (readonly [string, unknown])[]) =>
    notes.filter(([, value]) => value).map(([label, value]) => `${label}：${value}`)
  const unitNotes = labelled(Object.entries(unitNotesOf(context, line)))
  const unitLine = unitNotes.join(' ')
  // The unit notes share one line if it stays more than two bytes short of the width, and take a
  // line each otherwise. At width 32, 29 bytes still fit together and 30 do not.
  return [
    ...(getBytesLength(unitLine) < context.width - 2 ? [unitLine] : unitNotes),
    ...labelled([
      ['条码', prints('barCode') && line.barCode],
      ...attributes,
      ['批次', prints('batchSn') && line.batchSn],
      ['序列号', prints('serialNo') && line.serialNos.join('、')],
      ['备注', prints('goodsRemark') && line.remark],
    ]),
  ]
}

/** The table of an order's goods. `markOf` gives what stands before a line's name. */
export function layOutLines(
  context: PrintContext,
  lines: PrintableLine[],
  markOf: (line: PrintableLine) => string = () => '',
): string[] {
  return layOutTable(
    context.width,
    {
      name: '商品',
      title: (line) => markOf(line) + titleOf(context, line),
      columns: columnsOf(context),
      notes: (line) => notesOf(context, line),
      isRuled: context.hasBorder,
    },
    lines,
  )
}

export function quantitiesOf(context: PrintContext, lines: PrintableLine[]): Entry[] {
  const { prints } = context
  const converted = printConverted(context, lines)
  // The plain total adds the lines' own quantities whatever their units: 2箱 and 3瓶 give 5.
  const total = prints('totalQuantityUnitConvert')
    ? converted
    : sumBy(lines, ({ unitQuantity }) => unitQuantity).toFixed()
  // This is `false` when the total is switched off. The converted total is then printed if chosen,
  // and is left out only where the shown total already reads the same.
  const shownTotal = prints('totalQuantity') && total
  return [
    ['合计数量', shownTotal],
    ['换算合计', prints('unitConvertToMainUnitShowTotal') && converted !== shownTotal && converted],
  ]
}
