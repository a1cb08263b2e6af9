import { inject, provide, ref, type InjectionKey, type Ref } from 'vue'

/** Pixels in a millisecond. Above it, rows pass too quickly to be looked at. */
const RACING_SPEED = 1.5
/** Two scroll events that lie further apart belong to different movements. */
const REST_MS = 120
/** A fling is over when the list moves fewer pixels than this from one frame to the next. */
const SETTLING_PIXELS = 24
const CHECK_MS = 60

const racingKey: InjectionKey<Readonly<Ref<boolean>>> = Symbol('racing')

/**
 * Lets the rows of a list know when it is being flung. Gives what to call on every scroll.
 * The end of a fling is judged by frames and not by the clock: a slow phone would take its own
 * stall for the end, start on the pictures, and stall again.
 */
export function provideRacing() {
  const isRacing = ref(false)
  provide(racingKey, isRacing)

  let last = { top: 0, time: -Infinity }
  let wasFast = false

  // A frame delivers its scroll event before its callbacks.
  function watchForRest() {
    isRacing.value = wasFast
    if (wasFast) setTimeout(() => requestAnimationFrame(watchForRest), CHECK_MS)
    wasFast = false
  }

  return (top: number, time: number) => {
    const distance = Math.abs(top - last.top)
    const elapsed = time - last.time
    last = { top, time }
    if (isRacing.value) {
      wasFast ||= distance > SETTLING_PIXELS
    } else if (elapsed < REST_MS && distance > RACING_SPEED * elapsed) {
      wasFast = true
      watchForRest()
    }
  }
}

/** Whether the list around the component is being flung, so that costly work had better wait. */
export const useRacing = () => inject(racingKey, () => ref(false), true)
