const LEAST_PIXELS = 70

/**
 * Listeners for `v-on` that hear a clearly sideways stroke. Scrolling is left alone, and so is what
 * follows the finger by itself, such as a banner: its moves do not come this far.
 */
export function onSwipe(direction: 'left' | 'right', handle: () => unknown) {
  let start: Touch | undefined
  let end: Touch | undefined
  return {
    touchstartPassive({ touches }: TouchEvent) {
      start = touches.length === 1 ? touches[0] : undefined
      end = undefined
    },
    touchmovePassive({ touches }: TouchEvent) {
      end = touches[0]
    },
    touchend() {
      if (!start || !end) return
      const along = (end.clientX - start.clientX) * (direction === 'right' ? 1 : -1)
      const across = Math.abs(end.clientY - start.clientY)
      if (along >= LEAST_PIXELS && along > 2 * across) return handle()
    },
  }
}
