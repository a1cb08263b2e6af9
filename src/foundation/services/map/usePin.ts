import { shallowRef } from 'vue'
import type { Sent } from '@/foundation/core/http/sent'
import type { Point } from '@/foundation/core/places/points'
import { getDetailLocation } from './mapService'
import type { PlaceDetails } from './places'

/** A map's pin with what lies there. The details always belong to the present point. */
export function usePin() {
  const point = shallowRef<Point>()
  const details = shallowRef<Sent<PlaceDetails>>()

  /** Gives the details, unless the service failed or the pin has moved on meanwhile. */
  async function moveTo(target: Point) {
    point.value = target
    details.value = undefined
    const found = await getDetailLocation(target).catch((error: unknown) => console.warn(error))
    if (!found || point.value !== target) return undefined
    return (details.value = found)
  }

  return { point, details, moveTo }
}
