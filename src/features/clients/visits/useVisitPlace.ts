/*
 * Holds the kind of a visit and the wish to record its position, and finds the place. Both
 * settings start from a record kept per user and are written back on each change. `hasPlace`
 * follows from them and starts or stops the positioning; a fix moves the pin, from which
 * `fields()` takes the coordinates and the address.
 */
import { computed, ref, watch } from 'vue'
import { isRecord } from '@/foundation/core/keyValueStore'
import { remembered } from '@/foundation/core/remembered'
import { usePositioning } from '@/foundation/services/map/position'
import { usePin } from '@/foundation/services/map/usePin'

const lastVisit = remembered('addReturnRecord_', { for: 'user', as: isRecord })

/** The kind of a visit and whether it records the position. */
export function useVisitPlace() {
  const visitType = ref(lastVisit.value?.visitType === 2 ? 2 : 1)
  const isUploadPosition = ref(lastVisit.value?.isUploadPosition === 1)
  watch([visitType, isUploadPosition], ([kind, isOn]) => {
    // The switch is stored as 1 or 0 because it is read back with `=== 1`, which `true` would not
    // pass.
    lastVisit.value = { isUploadPosition: Number(isOn), visitType: kind }
  })

  const { isLocating, getCurrentPosition, stop } = usePositioning()
  const { point, details, moveTo } = usePin()
  const address = computed(() => details.value?.formatted_address ?? '')
  const hasPlace = computed(() => visitType.value === 1 && isUploadPosition.value)

  async function locate() {
    const found = await getCurrentPosition()
    // Without a fix the pin stays where it was.
    if (found) await moveTo(found)
  }
  watch(hasPlace, (isWanted) => (isWanted ? locate() : stop()), { immediate: true })

  /** What the visit is saved with. Before the first fix it has no position. */
  const fields = () => ({
    visitType: visitType.value,
    ...(hasPlace.value &&
      point.value && {
        latitude: point.value.lat,
        longitude: point.value.lng,
        address: address.value,
      }),
  })

  return { visitType, isUploadPosition, hasPlace, point, address, isLocating, locate, fields }
}
