const LEAST_PIXELS = 70

/** Listeners for `v-on` that hear a clearly sideways stroke. Scrolling is left alone. */
export function onSwipe(direction: 'left' | 'right', handle: () => unknown) {
  let start: Touch | undefined
  return {
    touchstartPassive({ touches }: TouchEvent) {
      start = touches.length === 1 ? touches[0] : undefined
    },
    touchend({ changedTouches }: TouchEvent) {
      const end = changedTouches[0]
      if (!start || !end) return
      const along = (end.clientX - start.clientX) * (direction === 'right' ? 1 : -1)
      const across = Math.abs(end.clientY - start.clientY)
      if (along >= LEAST_PIXELS && along > 2 * across) return handle()
    },
  }
}
