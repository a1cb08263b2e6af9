import { LEVEL } from '@/foundation/plugins/labelData'
import type { LabelContent, LabelElement } from '../types'
import { angleOf, type LabelKind, markOf } from './geometry'

/** The members that change, and what the user is told at a limit. */
export interface Change {
  change?: Partial<LabelElement>
  message?: string
}

type Paper = LabelContent['document']
export type Axis = 'x' | 'y'
export type Position = Record<Axis, number>

type Range = readonly [first: number, last: number]

/** An element's corner stays this far inside the paper, so that it can still be tapped. */
const EDGE = 2

export const lastPosition = ({ width = 0, height = 0 }: Paper, axis: Axis) =>
  (axis === 'x' ? width : height) - EDGE

/** From where to where an element is drawn, in millimetres, turned as it is. */
export function extentOf(kind: LabelKind, element: LabelElement): Record<Axis, Range> {
  const { left, top, width, height, angle } = markOf(kind, element)
  const [across, down] = angle % 180 ? [height, width] : [width, height]
  const around = (middle: number, length: number): Range => [
    (middle - length / 2) / LEVEL,
    (middle + length / 2) / LEVEL,
  ]
  return { x: around(left + width / 2, across), y: around(top + height / 2, down) }
}

/** Where an element may stand. A turned one is drawn beside its position, and that part counts. */
export function positionsOf(
  kind: LabelKind,
  paper: Paper,
  element: LabelElement,
  axis: Axis,
): Range {
  const beside = Math.round(extentOf(kind, element)[axis][0] - Number(element[axis]))
  const first = 0 - beside
  // Of what is longer than the paper, the beginning is seen.
  return [first, Math.max(first, lastPosition(paper, axis) - Math.max(0, beside))]
}

const MOVES = {
  top: { axis: 'y', by: -1, message: '已经是最上了' },
  bottom: { axis: 'y', by: 1, message: '已经是最下了' },
  left: { axis: 'x', by: -1, message: '已经是最左了' },
  right: { axis: 'x', by: 1, message: '已经是最右了' },
} as const

export type Direction = keyof typeof MOVES

export function move(
  kind: LabelKind,
  paper: Paper,
  element: LabelElement,
  direction: Direction,
): Change {
  const { axis, by, message } = MOVES[direction]
  const position = Number(element[axis])
  const [first, last] = positionsOf(kind, paper, element, axis)
  if (by < 0 && position <= first) return { change: { [axis]: first }, message }
  if (by > 0 && position >= last) return { message }
  return { change: { [axis]: position + by } }
}

export function moveTo([first, last]: Range, axis: Axis, position = NaN): Change {
  const isInside = position >= first && position <= last
  return isInside ? { change: { [axis]: position } } : { message: '已超出模板范围，请重新输入！' }
}

/** The nearest position at which an element may stand. */
export function allowedPosition(kind: LabelKind, paper: Paper, element: LabelElement): Position {
  const along = (axis: Axis) =>
    clampSide(Number(element[axis]), positionsOf(kind, paper, element, axis))
  return { x: along('x'), y: along('y') }
}

/** The nearest position at which all of the element is printed. A code that is cut off is useless. */
export function ontoPaper(kind: LabelKind, paper: Paper, element: LabelElement): Position {
  const extent = extentOf(kind, element)
  const shift = ([start, end]: Range, side = 0) =>
    Math.max(Math.ceil(-start), Math.min(0, Math.floor(side - end)))
  return allowedPosition(kind, paper, {
    ...element,
    x: Number(element.x) + shift(extent.x, paper.width),
    y: Number(element.y) + shift(extent.y, paper.height),
  })
}

/** A quarter turn. A barcode turns about its corner, which would swing it off the paper. */
export function turn(kind: LabelKind, paper: Paper, element: LabelElement): Change {
  const rotation = `ROTATION_${(angleOf(element) + 90) % 360}`
  return { change: { rotation, ...ontoPaper(kind, paper, { ...element, rotation }) } }
}

/** The − and + beside a figure. */
export function step(value: number, by: 1 | -1, min: number, max: number) {
  const whole = Math.trunc(value)
  if (by > 0 && whole >= max) return { value: max, message: '已经是最大值' }
  if (by < 0 && whole <= min) return { value: min, message: '已经是最小值' }
  return { value: whole + by }
}

/** In pixels on a package label, and the same length in millimetres on a goods label. */
const QR_STEP = { package: 12, goods: 3 }

export function resize(kind: LabelKind, element: LabelElement, way: 'large' | 'small'): Change {
  const [width, height] = [Number(element.width) || 0, Number(element.height) || 0]
  if (element.labelName !== 'qrcode') {
    // From 0, doubling would never lead back.
    const scaled = (length: number) =>
      Math.max(1, Math.trunc(way === 'large' ? length * 2 : length / 2))
    return { change: { width: scaled(width), height: scaled(height) } }
  }
  const by = QR_STEP[kind]
  if (way === 'large' && width > 9 * by) return { message: '已经是最大值！' }
  if (way === 'small' && width < 2 * by) return { message: '已经最小值！' }
  const edge = way === 'large' ? width + by : width - by
  return { change: { width: edge, height: edge } }
}

/** An empty field takes the least. */
export const clampSide = (length: number | undefined, [min, max]: Range) =>
  Math.min(max, Math.max(min, length ?? min))
