/** In m/s², between two readings of one axis. Walking and putting the phone down stay far below. */
const JOLT = 22
const JOLTS_OF_A_SHAKE = 3
const WITHIN_MS = 800
const PAUSE_MS = 2000

/** Tells a shake from a single knock: it takes several jolts in quick succession. */
export function onShake(hear: () => unknown): void {
  let before: number[] | undefined
  let jolts: number[] = []
  let restsUntil = 0

  window.addEventListener('devicemotion', ({ accelerationIncludingGravity: force }) => {
    const now = Date.now()
    const axes = [force?.x ?? 0, force?.y ?? 0, force?.z ?? 0]
    const isJolt = before?.some((former, axis) => Math.abs(former - (axes[axis] ?? 0)) > JOLT)
    before = axes
    if (!isJolt || now < restsUntil) return
    jolts = [...jolts.filter((time) => now - time < WITHIN_MS), now]
    if (jolts.length < JOLTS_OF_A_SHAKE) return
    restsUntil = now + PAUSE_MS
    hear()
  })
}
