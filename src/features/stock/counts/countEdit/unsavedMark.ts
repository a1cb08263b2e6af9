import { remembered } from '@/foundation/core/remembered'

// The cloud lists a user's unsaved lines like her saved ones. After a killed page only the device can
// tell that some are not part of the count yet, and that she must be asked before she leaves.

const unsaved = remembered('unsavedSubOrder_', { for: 'userInCompany' })

export const isMarkedUnsaved = (subOrderId: number) => unsaved.value === String(subOrderId)

export function markUnsaved(subOrderId: number, isUnsaved: boolean): void {
  if (isUnsaved) unsaved.value = String(subOrderId)
  else if (isMarkedUnsaved(subOrderId)) unsaved.value = undefined
}
