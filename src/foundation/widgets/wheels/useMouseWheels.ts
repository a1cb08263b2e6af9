import { onScopeDispose } from 'vue'

export const ROW_HEIGHT = 44

export function wheelUnder({ target }: Event): number {
  const column = target instanceof Element ? target.closest('.van-picker-column') : null
  return column ? [...(column.parentElement?.children ?? [])].indexOf(column) : -1
}

/** Vant's wheels follow only a finger. These listeners let a mouse drag and scroll them. */
export function useMouseWheels(turn: (wheel: number, rows: number) => void) {
  let travelled = 0
  let dragged = -1
  let hasTurned = false

  function travel(wheel: number, pixels: number) {
    travelled += pixels
    const rows = Math.round(travelled / ROW_HEIGHT)
    if (wheel < 0 || rows === 0) return
    travelled -= rows * ROW_HEIGHT
    hasTurned = true
    turn(wheel, rows)
  }

  const drag = (event: MouseEvent) => travel(dragged, -event.movementY)
  function release() {
    window.removeEventListener('mousemove', drag)
    window.removeEventListener('mouseup', release)
  }
  onScopeDispose(release)

  return {
    onMousedown(event: MouseEvent) {
      dragged = wheelUnder(event)
      travelled = 0
      hasTurned = false
      window.addEventListener('mousemove', drag)
      window.addEventListener('mouseup', release)
    },
    // The click that ends a drag must not also choose the row under the pointer.
    onClickCapture: (event: MouseEvent) => hasTurned && event.stopPropagation(),
    onWheelPassive(event: WheelEvent) {
      travel(wheelUnder(event), Math.max(-ROW_HEIGHT, Math.min(ROW_HEIGHT, event.deltaY)))
    },
  }
}
