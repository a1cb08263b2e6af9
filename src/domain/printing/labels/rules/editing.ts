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

/** An element's corner stays this far inside the paper, so that it can still be tapped. */
const EDGE = 2

export const lastPosition = ({ width = 0, height = 0 }: Paper, axis: Axis) =>
  (axis === 'x' ? width : height) - EDGE

const MOVES = {
  top: { axis: 'y', by: -1, message: '已经是最上了' },
  bottom: { axis: 'y', by: 1, message: '已经是最下了' },
  left: { axis: 'x', by: -1, message: '已经是最左了' },
  right: { axis: 'x', by: 1, message: '已经是最右了' },
} as const

export type Direction = keyof typeof MOVES

export function move(element: LabelElement, paper: Paper, direction: Direction): Change {
  const { axis, by, message } = MOVES[direction]
  const position = Number(element[axis])
  if (by < 0 && position <= 0) return { change: { [axis]: 0 }, message }
  if (by > 0 && position >= lastPosition(paper, axis)) return { message }
  return { change: { [axis]: position + by } }
}

export function moveTo(paper: Paper, axis: Axis, position = -1): Change {
  const isInside = position >= 0 && position <= lastPosition(paper, axis)
  return isInside ? { change: { [axis]: position } } : { message: '已超出模板范围，请重新输入！' }
}

/** The nearest whole millimetres at which an element may stand. */
export function allowedPosition(paper: Paper, position: Position): Position {
  const along = (axis: Axis) =>
    clampSide(Math.round(position[axis]), [0, lastPosition(paper, axis)])
  return { x: along('x'), y: along('y') }
}

/** The nearest position at which all of the element is printed. A code that is cut off is useless. */
export function ontoPaper(kind: LabelKind, paper: Paper, element: LabelElement): Position {
  const { left, top, width, height, angle } = markOf(kind, element)
  const [across, down] = angle % 180 ? [height, width] : [width, height]
  const shift = (centre: number, length: number, side = 0) => {
    const [start, end] = [(centre - length / 2) / LEVEL, (centre + length / 2) / LEVEL]
    return Math.max(Math.ceil(-start), Math.min(0, Math.floor(side - end)))
  }
  return allowedPosition(paper, {
    x: Number(element.x) + shift(left + width / 2, across, paper.width),
    y: Number(element.y) + shift(top + height / 2, down, paper.height),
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
export const clampSide = (length: number | undefined, [min, max]: readonly [number, number]) =>
  Math.min(max, Math.max(min, length ?? min))
