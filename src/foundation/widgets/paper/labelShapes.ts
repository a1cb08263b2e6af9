import type { LabelMark, MarkBox } from '@/foundation/plugins/labelData'

/** The room under the bars for the code in figures. */
export const READABLE_LINE = 10

/** Lets a mark be drawn from the corner of its own box. */
export const markTransform = ({ left, top, width, height, angle }: MarkBox) =>
  `translate(${left} ${top}) rotate(${angle} ${width / 2} ${height / 2})`

export function textPlace(mark: LabelMark & { kind: 'text' }) {
  const x = { start: 0, middle: mark.width / 2, end: mark.width }[mark.anchor]
  return { x, y: mark.lineHeight / 2 + mark.fontSize * 0.36 }
}
