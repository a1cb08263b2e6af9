import { inject, onScopeDispose, provide, ref, type InjectionKey, type Ref } from 'vue'

/** Pixels in a millisecond. Above it, rows pass too quickly to be looked at. */
const RACING_SPEED = 1.5
/** Two scroll events that lie further apart belong to different movements. */
const REST_MS = 120
const CHECK_MS = 80

const racingKey: InjectionKey<Readonly<Ref<boolean>>> = Symbol('racing')

/** Lets the rows of a list know when it is being flung. Gives what to call on every scroll. */
export function provideRacing() {
  const isRacing = ref(false)
  provide(racingKey, isRacing)

  let last = { top: 0, time: -Infinity }
  let timer: number | undefined
  onScopeDispose(() => clearTimeout(timer))

  // Setting a timer anew on every scroll event would cost more than this.
  let wasFast = false
  function watchForRest() {
    isRacing.value = wasFast
    if (wasFast) timer = window.setTimeout(watchForRest, CHECK_MS)
    wasFast = false
  }

  return (top: number, time: number) => {
    const elapsed = time - last.time
    const isFast = elapsed < REST_MS && Math.abs(top - last.top) > RACING_SPEED * elapsed
    last = { top, time }
    if (!isFast) return
    wasFast = true
    if (!isRacing.value) watchForRest()
  }
}

/** Whether the list around the component is being flung, so that costly work had better wait. */
export const useRacing = () => inject(racingKey, () => ref(false), true)
