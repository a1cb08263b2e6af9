import { nextTick, onMounted, watch, type Ref } from 'vue'
import { wheelUnder } from './useMouseWheels'
import type { WheelSet } from './wheelSet'

const ROW = '.van-picker-column__item'
const CHOSEN = `${ROW}--selected`
const ROWS_OF_KEY = new Map([
  ['ArrowUp', -1],
  ['ArrowDown', 1],
])

/**
 * Vant makes each row of a wheel a stop of the Tab key, and a birthday has some hundred years. Here a
 * wheel is one stop, and the arrow keys turn it.
 */
export function useWheelKeys(
  frame: Readonly<Ref<HTMLElement | null>>,
  shown: Readonly<Ref<WheelSet>>,
  turn: (wheel: number, rows: number) => void,
) {
  function leaveOneStop() {
    frame.value?.querySelectorAll<HTMLElement>(ROW).forEach((row) => {
      row.tabIndex = row.matches(CHOSEN) ? 0 : -1
    })
  }
  onMounted(leaveOneStop)
  watch(shown, leaveOneStop, { flush: 'post' })

  return {
    async onKeydown(event: KeyboardEvent) {
      const [wheel, rows] = [wheelUnder(event), ROWS_OF_KEY.get(event.key)]
      if (wheel < 0 || !rows) return
      event.preventDefault()
      turn(wheel, rows)
      await nextTick()
      // Scrolling to the row would push the wheel off its line.
      frame.value?.querySelectorAll<HTMLElement>(CHOSEN)[wheel]?.focus({ preventScroll: true })
    },
  }
}
