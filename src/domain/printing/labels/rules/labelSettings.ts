/*
 * Turns stored JSON into complete print settings and label templates, names the first problem in a
 * setting, and prepares QR-code labels, barcode checks and printer models. Stored text is read
 * through recordOf, where anything that is no record counts as nothing stored, and the callers
 * then fill in the usual values. The problem functions return a message to show, or undefined when
 * the setting can be used.
 */
import { isRecord } from '@/foundation/core/keyValueStore'
import { parseJson } from '@/foundation/core/text/texts'
import type { QrCodeLabel, QrCodeLabelSetting } from '@/foundation/plugins/labelData'
import { printable } from '../../layout/text'
import type { LabelContent, LabelField, LabelPrintObj, LabelPrintSetting } from '../types'

export const GOODS_FIELDS: LabelField[] = Object.entries({
  goodsName: '名称',
  goodsSn: '货号',
  blandName: '品牌',
  spec: '规格',
  color: '颜色',
  size: '尺码',
  unit: '单位',
  price: '售价',
  barCode: '条码',
}).map(([value, name]) => ({ name, value }))

/** What the label screen prints for a user who has stored nothing. */
export const USUAL_COLUMNS = [
  'goodsName',
  'goodsSn',
  'blandName',
  'spec',
  'unit',
  'price',
  'barCode',
]

export function toPrintObj(stored?: Partial<LabelPrintObj>): LabelPrintObj {
  // Going through a string lets 2 and "2" read alike. A missing gap becomes NaN, which fails the
  // comparison below and gives 3, while 0 is kept.
  const gap = parseFloat(String(stored?.gap))
  // The order matters: stored members replace the first three defaults, but the cleaned gap, times
  // and textAlign must come after them to win.
  return {
    barCodeType: '128',
    labelType: 'normal',
    printAsCurrentNum: false,
    ...stored,
    gap: gap >= 0 ? gap : 3,
    times: parseInt(String(stored?.times)) || 1,
    textAlign: stored?.textAlign || 'left',
  }
}

/**
 * The cast checks no member, so callers still have to deal with missing ones.
 */
function recordOf<Stored>(text?: string | null): Partial<Stored> {
  const parsed = parseJson(text)
  return isRecord(parsed) ? (parsed as Partial<Stored>) : {}
}

/**
 * An empty stored list is kept, since it means that nothing was chosen. The usual list is copied,
 * so changing a setting cannot change the defaults.
 */
const listOf = <Item>(stored: Item[] | undefined, usual: Item[]) =>
  Array.isArray(stored) ? stored : [...usual]

export function toLabelSetting(
  text: string | undefined,
  usualColumns: string[],
): LabelPrintSetting {
  const { printObj, checkColumns } = recordOf<LabelPrintSetting>(text)
  return { printObj: toPrintObj(printObj), checkColumns: listOf(checkColumns, usualColumns) }
}

/** All that the text holds stays, so that a save keeps what the editor does not know. */
export function toLabelContent(jsonContent?: string | null): LabelContent {
  const stored = recordOf<LabelContent>(jsonContent)
  // Entries such as null are dropped here, because markOf and its helpers destructure each element
  // and would throw on them.
  const content = listOf(stored.content, []).filter((element) => isRecord(element))
  return { ...stored, document: stored.document ?? {}, content }
}

function sizeProblem({ width = 0, height = 0 }: { width?: number; height?: number }) {
  // Both limits are allowed. The negated form also catches NaN, and a missing size counts as 0 and
  // fails.
  if (!(width >= 5 && width <= 110)) return '标签宽度需要大于等于5小于等于110的整数'
  if (!(height >= 5 && height <= 150)) return '标签高度度需要大于等于5小于等于150的整数'
  return undefined
}

export function printObjProblem(printObj: LabelPrintObj): string | undefined {
  // A gap of 0 passes, so a plain falsy test would be wrong here.
  if (printObj.gap == null || printObj.gap < 0) return '请检查 标签间隙'
  if (!printObj.times) return '请检查 打印份数'
  return printObj.labelType === 'diy' ? sizeProblem(printObj) : undefined
}

export interface QrCodePrintSetting {
  printObj: QrCodeLabelSetting
  checkColumns: string[]
}

export function toQrCodeSetting(text?: string): QrCodePrintSetting {
  const { printObj, checkColumns } = recordOf<QrCodePrintSetting>(text)
  // The gap follows the spread so that a stored 0 or unreadable value becomes 3, in line with
  // qrCodeProblem, which refuses 0.
  return {
    printObj: { qrCodeType: 'normal', times: 1, ...printObj, gap: Number(printObj?.gap) || 3 },
    checkColumns: listOf(checkColumns, ['goodsName', 'goodsSn', 'price']),
  }
}

export function qrCodeProblem(printObj: QrCodeLabelSetting): string | undefined {
  if (!((printObj.gap ?? 0) > 0)) return '请检查标签间隙'
  if (!printObj.times) return '请检查打印份数'
  return printObj.qrCodeType === 'diy' ? sizeProblem(printObj) : undefined
}

export function goodsQRCodeConfiguration(
  entries: Record<'goodsName' | 'goodsSn' | 'goodsPrice' | 'goodsUrl', string>[],
  checkColumns: string[],
): QrCodeLabel[] {
  // Spreading false adds nothing, so a column that is not chosen leaves no key at all.
  return entries.map(({ goodsName, goodsSn, goodsPrice, goodsUrl }) => ({
    ...(checkColumns.includes('goodsName') && { title: printable(goodsName) }),
    ...(checkColumns.includes('goodsSn') && { str1: printable(goodsSn) }),
    ...(checkColumns.includes('price') && { str2: goodsPrice }),
    goodsUrl,
  }))
}

export function isEan13(code: string): boolean {
  // Digits weigh 1 and 3 in turn. For 6901234567892 that is 28 + 3 * 34 = 130, which ends in 0 as
  // it must.
  const weighed = [...code].reduce(
    (sum, digit, place) => sum + Number(digit) * (place % 2 ? 3 : 1),
    0,
  )
  // The pattern is needed beside the sum, since a code of another length can also add up to a
  // multiple of 10.
  return /^\d{13}$/.test(code) && weighed % 10 === 0
}

/** An entry of the maker's table of label printers. */
export type LabelPrinterType = Partial<
  Record<`${'name' | 'modelStr'}For${Platform}`, string> &
    Record<`isNameEqualFor${Platform}`, boolean>
>
type Platform = 'Android' | 'IOS'

export function modelOf(
  types: LabelPrinterType[],
  platform: Platform,
  printerName: string,
): string {
  // The first match in the table wins, so the order of the entries counts.
  const matching = types.find((type) => {
    const name = type[`nameFor${platform}`]
    // Every name includes an empty string, so an entry without a name for this platform has to be
    // passed over first.
    if (!name) return false
    return type[`isNameEqualFor${platform}`] ? printerName === name : printerName.includes(name)
  })
  return matching?.[`modelStrFor${platform}`] ?? ''
}
