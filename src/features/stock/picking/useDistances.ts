import { shallowRef } from 'vue'
import { roundHalfUp } from '@/foundation/core/numbers/exact'
import { distanceBetween, type Point, pointOf } from '@/foundation/core/places/points'
import { useScreen } from '@/foundation/platform'
import { usePositioning } from '@/foundation/services/map/position'
import type { Located } from './types'

/** Picking goes on without distances, so each start of the app asks for the location only once. */
let hasAsked = false

/** Looks for the phone each time the screen is shown, until it is found. */
export function useDistances() {
  const { isLocating, getCurrentPosition } = usePositioning()
  const position = shallowRef<Point>()

  useScreen().onEnter(async () => {
    if (position.value || isLocating.value) return
    const mayAsk = !hasAsked
    hasAsked = true
    position.value = await getCurrentPosition({ mayAsk })
  })

  /** In kilometres, to two places. Nothing while either end is unknown. */
  function distanceTo({ longitude, latitude }: Located): number | undefined {
    const point = pointOf(longitude, latitude)
    return point && position.value && roundHalfUp(distanceBetween(position.value, point) / 1000, 2)
  }

  return { isLocating, distanceTo }
}
