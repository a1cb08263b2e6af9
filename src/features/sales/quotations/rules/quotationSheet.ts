import { ExportExcelTitleCellStyle, fittingWidths, toSheet } from '@/foundation/core/export/sheet'
import type { SheetCell } from '@/foundation/core/export/sheet'
import { type CellStyle, PICTURE_KEY, type Pictures } from '@/foundation/core/export/types'
import { toFixed } from '@/foundation/core/numbers/exact'
import { placesOfPrice } from '@/foundation/core/numbers/money'
import { dateFormat } from '@/foundation/core/time/dates'
import { quotationLineAmount } from '../../rules/quotations'
import type { ExportTemplate, Quotation, QuotationLine, TemplateField } from '../types'

export interface Currency {
  value: string | number
  title: string
}

/** The entry that a quotation's currency code names. A blank code means none, though it has one too. */
const currencyOf = (code: string, options: readonly Currency[] | undefined) =>
  code.trim() ? options?.find(({ value }) => String(value) === code) : undefined

/** The name of a quotation's currency, which holds only its code. */
export function currencyTitle(code: string, options: readonly Currency[] | undefined): string {
  if (code.trim() === '') return ''
  if (!options?.length) return '人民币(￥)'
  return currencyOf(code, options)?.title ?? code
}

export const hasFieldInTempFieldConfigGoods = (fields: readonly TemplateField[], key: string) =>
  fields.some(({ val, checked }) => checked && val === key)

/** Whether the workbook shows stock, and so has to know of which warehouse. */
export const getIsSelectStore = (fields: readonly TemplateField[], woutOrWinStore: boolean) =>
  hasFieldInTempFieldConfigGoods(fields, 'currentNumber') ||
  (woutOrWinStore && hasFieldInTempFieldConfigGoods(fields, 'availableNumber'))

/** All that a quotation's workbook is made from. */
export interface ExportedQuotation {
  quotation: Quotation
  template: ExportTemplate
  /** The company's own goods attributes that are in use. */
  goodsAttributeList: readonly { name: string; columnName: string }[]
  woutOrWinStore: boolean
  comName: string
  currencies?: readonly Currency[]
  pricePrecision: number
}

/** These have rows of their own. */
const OWN_ROWS = ['currencySymbol', 'remark', 'summary']

/** Up to this many columns make a sheet of twice their number. */
const FEW_COLUMNS = 4

export function getSheetSettingOptions({
  template: { fieldConfig },
  goodsAttributeList,
  woutOrWinStore,
}: Pick<ExportedQuotation, 'template' | 'goodsAttributeList' | 'woutOrWinStore'>) {
  const shown = fieldConfig.goods.filter(
    ({ checked, val }) => checked && (woutOrWinStore || val !== 'availableNumber'),
  )
  const attributes = goodsAttributeList.flatMap(({ name, columnName }) => {
    const field = shown.find(({ val }) => val === columnName)
    return field ? { ...field, text: name } : []
  })
  const goods = [...shown.filter((field) => !field.goodsAttribute), ...attributes].sort(
    (a, b) => Number(a.index ?? 0) - Number(b.index ?? 0),
  )
  return {
    client: fieldConfig.client.filter(({ checked }) => checked),
    other: fieldConfig.other.filter(({ checked, val }) => checked && !OWN_ROWS.includes(val)),
    goods,
    maxCellNumber: goods.length <= FEW_COLUMNS ? goods.length * 2 : goods.length,
  }
}

const KEY: CellStyle = { font: { bold: true } }
const VALUE: CellStyle = { alignment: { horizontal: 'left' } }
const GOODS_TITLE: CellStyle = { ...KEY, fill: '#f2f2f2' }

type Value = SheetCell['value']
type Fact = [label: string, value: Value]

const cell = (value: Value, style: CellStyle, colSpan = 1): SheetCell => ({
  value,
  style,
  colSpan,
  hasBorder: true,
})

const factLine = ([label, value]: Fact, width: number) => [
  cell(label, KEY),
  cell(value, VALUE, width - 1),
]

/** Facts side by side in halves of the sheet, or below each other where that is too narrow. */
function factLines(facts: readonly Fact[], width: number): SheetCell[][] {
  const half = Math.floor(width / 2)
  if (half < 2) return facts.map((fact) => factLine(fact, width))
  const lines: SheetCell[][] = []
  for (let index = 0; index < facts.length; index += 2) {
    const [first, second] = facts.slice(index, index + 2)
    if (first && second) lines.push([...factLine(first, half), ...factLine(second, width - half)])
    else if (first) lines.push(factLine(first, width))
  }
  return lines
}

/** In thirds of the sheet; a narrow one has no room for the word before both sums. */
function totalLines(quantity: Fact, amount: Fact, width: number): SheetCell[][] {
  const third = Math.floor(width / 3)
  if (width < 5) return factLines([quantity, amount], width)
  if (third < 2) return [[cell('合计', KEY), ...factLine(quantity, 2), ...factLine(amount, 2)]]
  return [
    [
      ...factLine(['合计', ''], third),
      ...factLine(quantity, third),
      ...factLine(amount, width - 2 * third),
    ],
  ]
}

function goodsCell(
  line: QuotationLine,
  { val }: TemplateField,
  { pricePrecision }: ExportedQuotation,
  pictures: Pictures,
): SheetCell {
  if (val === PICTURE_KEY)
    return { ...cell('', {}), picture: pictures.get(line.imgUrl || line.spuImgUrl) }
  if (val === 'price')
    return cell(toFixed(line.price, placesOfPrice(line.price, pricePrecision)), {})
  if (val === 'totalPrice')
    return cell(toFixed(quotationLineAmount(line, pricePrecision), pricePrecision), {})
  // The template may name any member of the line, also the company's own attributes.
  const value: unknown = Reflect.get(line, val)
  return cell(typeof value === 'number' ? value : String(value ?? ''), {})
}

/** The sheet that the quotation's template describes, as wide as its goods table needs. */
export function layOutQuotation(data: ExportedQuotation, pictures: Pictures) {
  const { quotation, template, comName, currencies, pricePrecision } = data
  const { client, other, goods, maxCellNumber } = getSheetSettingOptions(data)
  const width = Math.max(2, maxCellNumber)
  const isOn = (key: string) =>
    template.fieldConfig.other.some(({ val, checked }) => checked && val === key)
  const factOf = ({ val, text }: TemplateField): Fact => {
    const value: unknown = Reflect.get(quotation, val)
    return [text, String(value ?? '')]
  }

  const { createTime, currencySymbol, quantityTotal, priceTotal } = quotation
  const date: Fact = ['报价日期', createTime ? dateFormat(createTime, 'yyyy-MM-dd hh:mm:ss') : '']
  const hasSums = isOn('summary') && goods.some(({ val }) => val === 'quantity')
  const lines: SheetCell[][] = [
    [cell(`${comName}产品报价单`, ExportExcelTitleCellStyle, width)],
    ...factLines(
      isOn('currencySymbol')
        ? [date, ['货币符号', currencyOf(currencySymbol, currencies)?.title ?? '']]
        : [date],
      width,
    ),
    ...factLines([...client, ...other].map(factOf), width),
    ...(goods.length > 0 ? [goods.map(({ text }) => cell(text, GOODS_TITLE))] : []),
    ...quotation.responsePriceOrderDts.map((line) =>
      goods.map((field) => goodsCell(line, field, data, pictures)),
    ),
    ...(hasSums
      ? totalLines(
          ['数量合计', quantityTotal ?? ''],
          ['金额合计', toFixed(priceTotal, pricePrecision)],
          width,
        )
      : []),
    ...(isOn('remark') ? [factLine(['备注', quotation.remark], width)] : []),
  ]
  return toSheet(lines, fittingWidths(lines))
}
