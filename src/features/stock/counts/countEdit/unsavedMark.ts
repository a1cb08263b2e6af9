import { companyKey, userKey } from '@/foundation/core/accountStore'
import { localStore } from '@/foundation/core/keyValueStore'

// The cloud lists a user's unsaved lines like her saved ones. After a killed page only the device can
// tell that some are not part of the count yet, and that she must be asked before she leaves.

const key = () => userKey(`${companyKey('unsavedSubOrder_')}_`)

export const isMarkedUnsaved = (subOrderId: number) => localStore.get(key()) === String(subOrderId)

export function markUnsaved(subOrderId: number, isUnsaved: boolean): void {
  if (isUnsaved) localStore.set(key(), String(subOrderId))
  else if (isMarkedUnsaved(subOrderId)) localStore.remove(key())
}
