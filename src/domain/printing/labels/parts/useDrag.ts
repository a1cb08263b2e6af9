import type { Position } from '../rules/editing'

interface Dragging {
  /** Where the element lies that this part of the drawing stands for, if it can be dragged. */
  positionOf(index: number): Position | undefined
  pixelsPerMillimetre(): number
  dragTo(index: number, position: Position): void
}

/** A finger that moves less than this has tapped. */
const SLOP = 4

/** One finger or the held mouse button. iOS 12 has no pointer events. */
function pointOf(event: TouchEvent | MouseEvent) {
  if ('touches' in event) return event.touches.length === 1 ? event.touches.item(0) : null
  return event.buttons === 1 ? event : null
}

/** The listeners with which an element is dragged. Beside the elements a finger still scrolls. */
export function useDrag({ positionOf, pixelsPerMillimetre, dragTo }: Dragging) {
  let held: { index: number; from: Position; clientX: number; clientY: number } | undefined
  let isMoving = false

  function start(event: TouchEvent | MouseEvent) {
    const index = Number((event.target as Element).getAttribute('data-mark') ?? NaN)
    const [point, from] = [pointOf(event), positionOf(index)]
    held =
      point && from ? { index, from, clientX: point.clientX, clientY: point.clientY } : undefined
    isMoving = false
  }

  function follow(event: TouchEvent | MouseEvent) {
    const point = pointOf(event)
    if (!point) held = undefined
    if (!point || !held) return
    const [right, down] = [point.clientX - held.clientX, point.clientY - held.clientY]
    isMoving ||= Math.hypot(right, down) >= SLOP
    if (!isMoving) return
    if (event.cancelable) event.preventDefault()
    const scale = pixelsPerMillimetre()
    dragTo(held.index, { x: held.from.x + right / scale, y: held.from.y + down / scale })
  }

  return { touchstart: start, mousedown: start, touchmove: follow, mousemove: follow }
}
