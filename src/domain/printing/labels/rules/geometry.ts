/*
 * Turns label elements, measured in millimetres, into marks in pixels. placeLabel hands each
 * element to markOf, which chooses the kind of mark and leaves texts to placeText and goods
 * barcodes to mmToPxByBarCode. The optional values function is passed down the whole way: with it
 * the fields carry data, without it they show their names or a sample code.
 */
import { cut, quotient } from '@/foundation/core/numbers/exact'
import { getBytesLength } from '@/foundation/core/text/texts'
import {
  type LabelMark,
  LEVEL,
  type MarkBox,
  type PlacedLabel,
  type TextAnchor,
} from '@/foundation/plugins/labelData'
import { READABLE_LINE } from '@/foundation/widgets/paper/labelShapes'
import type { LabelContent, LabelElement } from '../types'

export type LabelKind = 'package' | 'goods'

/** Gives the value of a data field. Without it a label is drawn as its design. */
type Values = (param: string) => string

const SAMPLE_CODE = '6901234567892'
const PACKAGE_TEXT = { fontSize: 12, lineHeight: 16 }
/** Pixels, by text level. */
const TEXT_SIZES = [0, 9, 12, 16, 24, 30, 36, 42, 48, 60]

/**
 * "MUL_2" gives 2. A missing, unreadable or zero part gives undefined instead of 0, so that the ??
 * in the callers can fall back.
 */
export const magnificationOf = ({ xMultiplication }: LabelElement) =>
  Number(xMultiplication?.split('_')[1]) || undefined

/**
 * "ROTATION_" has nine characters, so "ROTATION_90" leaves "90". A missing or unreadable angle
 * counts as 0.
 */
export const angleOf = ({ rotation }: LabelElement) => Number(rotation?.slice(9)) || 0

export function getTextLevel(element: LabelElement): number {
  const isChinese = element.font === 'SIMPLIFIED_CHINESE'
  const levels = isChinese ? [2, 4, 6, 8] : [1, 3, 4, 5]
  // MUL_2 reads index 1: level 4 for Chinese, 3 otherwise. No magnification reads index -1 and
  // MUL_5 reads index 4, both outside the list, so they get 9 or 7.
  return levels[(magnificationOf(element) ?? 0) - 1] ?? (isChinese ? 9 : 7)
}

export function textOf(element: LabelElement, values?: Values): string {
  const { param, paramList, fieldName, content = '' } = element
  // A paramList wins over a param. A single param becomes a list of one with the element's own
  // param_pre and param_suffix, so both cases share the mapping below.
  const fields = paramList?.length
    ? paramList
    : param && [{ ...element, text: fieldName || content }]
  // A fixed text that is empty shows a prompt in the design but stays empty on paper.
  if (!fields) return content || (values ? '' : '请输入文本内容')
  return fields
    .map((field) => {
      const value = values ? values(field.param ?? '') : `<${field.text ?? ''}>`
      return `${field.param_pre ?? ''}${value}${field.param_suffix ?? ''}`
    })
    .join('')
}

const pixels = (millimetres?: number) => (Number(millimetres) || 0) * LEVEL

/** A printer turns a barcode about its corner, a drawing about its centre. */
export function mmToPxByBarCode(element: LabelElement): MarkBox {
  const [x, y, width] = [pixels(element.x), pixels(element.y), pixels(element.width)]
  const bars = pixels(element.height)
  const turned = bars + (element.readabel === 'DISABLE' ? 0 : READABLE_LINE)
  const angle = angleOf(element)
  // With x and y at 40, a width of 160 and a depth of 50, 90 degrees gives left 40 - 80 - 25 = -65
  // and top 40 + 80 - 25 = 95. Turned about its centre, that box covers -10 to 40 across and 40 to
  // 200 down, so one corner stays at 40, 40.
  const places: Record<number, [left: number, top: number]> = {
    90: [x - width / 2 - turned / 2, y + width / 2 - turned / 2],
    180: [x - width, y - turned],
    270: [x - width / 2 + turned / 2, y - width / 2 - turned / 2],
  }
  const [left, top] = places[angle] ?? [x, y]
  return { left, top, width, height: bars + READABLE_LINE, angle }
}

function anchorOf({ paperAlign = 'LEFT' }: LabelElement): TextAnchor {
  if (paperAlign === 'LEFT') return 'start'
  return paperAlign === 'RIGHT' ? 'end' : 'middle'
}

function placeText(
  kind: LabelKind,
  element: LabelElement,
  box: MarkBox,
  values?: Values,
): LabelMark {
  const factor = element.textFontSize ?? magnificationOf(element) ?? 1
  const isGoods = kind === 'goods'
  // Goods texts take a fixed size by level: level 4 is 24 pixels, with a line height of 30.
  // Package texts multiply their base, so a factor of 2 gives 24 and 32.
  const fontSize = isGoods
    ? (TEXT_SIZES[getTextLevel(element)] ?? 0)
    : PACKAGE_TEXT.fontSize * factor
  const lineHeight = isGoods ? fontSize * 1.25 : PACKAGE_TEXT.lineHeight * factor
  return {
    ...box,
    kind: 'text',
    text: textOf(element, values),
    fontSize,
    lineHeight,
    // A turned text turns about its middle. Measured by each value, it would print elsewhere each time.
    width: (isGoods && box.width) || (getBytesLength(textOf(element)) * fontSize) / 2,
    height: Math.max(isGoods ? box.height : 0, lineHeight),
    anchor: isGoods && box.width ? anchorOf(element) : 'start',
  }
}

export function markOf(
  kind: LabelKind,
  element: LabelElement,
  label?: LabelContent,
  values?: Values,
) {
  const { labelName, param, content, src } = element
  const box: MarkBox = {
    left: pixels(element.x),
    top: pixels(element.y),
    width: pixels(element.width),
    height: pixels(element.height),
    angle: kind === 'goods' ? angleOf(element) : 0,
  }
  // Only null and undefined give way to the sample, so an empty value from the data stays empty.
  const code = (param ? values?.(param) : content) ?? SAMPLE_CODE
  // The edge of a package QR code is stored in pixels, so this undoes the conversion made for the
  // box: 120 comes out as 120 again.
  const edge = kind === 'package' ? box.width / LEVEL : box.width
  // A package barcode shows its stored picture only in the design. Once there are values, the bars
  // are drawn from the code itself.
  const isPictured = labelName === 'barcode' && kind === 'package' && !values && !!src

  if (labelName === 'text') return placeText(kind, element, box, values)
  if (labelName === 'qrcode')
    return { ...box, kind: 'qrcode', text: code, width: edge, height: edge } satisfies LabelMark
  if (labelName !== 'barcode' || isPictured)
    return { ...box, kind: 'image', src: src ?? '' } satisfies LabelMark
  return {
    ...(kind === 'goods' ? mmToPxByBarCode(element) : box),
    kind: 'barcode',
    text: code,
    type: label?.printObj?.barCodeType ?? '128',
    isReadable: element.readabel !== 'DISABLE',
  } satisfies LabelMark
}

/** What card, preview, editor and paper all show. Each element gives one mark. */
export function placeLabel(kind: LabelKind, label: LabelContent, values?: Values): PlacedLabel {
  return {
    width: pixels(label.document.width),
    height: pixels(label.document.height),
    marks: label.content.map((element) => markOf(kind, element, label, values)),
  }
}

type Size = Record<'width' | 'height', number>

/** The scale at which a label fills an area, cut down so that it never overflows. */
export function fitScale(label: Size, area: Size): number {
  // A label of 397 by 200 in 300 by 300 gives 0.755… and 1.5. The smaller is cut to 0.75, as 0.76
  // would make it about 302 wide. A result of 0 becomes 1.
  const ratios = [quotient(area.width, label.width), quotient(area.height, label.height)]
  return Math.min(...ratios.map((ratio) => cut(ratio, 2))) || 1
}

/** Nothing for a template that was stored without its size. */
export const sizeText = ({ document: { width, height } }: LabelContent) =>
  width && height ? `${width}mm*${height}mm` : ''
