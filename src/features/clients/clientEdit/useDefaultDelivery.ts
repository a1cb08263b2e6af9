import { computed, shallowRef } from 'vue'
import { saveClientDelivery } from '@/domain/documents/delivery/api'
import { areasFor, openDeliveryWindow } from '@/domain/documents/delivery/deliveries'
import type { Delivery } from '@/domain/documents/delivery/types'
import {
  decidedFields,
  getDeliveryText,
  getSaleOrderDeliveryParams,
  SELF_PICK_UP,
} from '@/domain/documents/rules/delivery'

/** How her orders start. One that could not be read is absent, and stays as it is unless chosen anew. */
export function useDefaultDelivery(clientId: number | undefined, loaded: Delivery | undefined) {
  const delivery = shallowRef(loaded)

  async function edit() {
    const changed = await openDeliveryWindow({
      delivery: delivery.value ?? SELF_PICK_UP,
      policy: { logName: 'ClientEditCtrl', clearsCompany: true },
      clientId,
      isDefault: true,
    })
    if (changed) delivery.value = changed
  }

  /** Tells whether all went well. */
  async function save(savedId: number): Promise<boolean> {
    const chosen = delivery.value
    if (!chosen || chosen === loaded) return true
    const record = { ...chosen, clientId: savedId }
    return areasFor(record)
      .then((areas) => saveClientDelivery(savedId, getSaleOrderDeliveryParams(areas, record)))
      .then(
        () => true,
        () => false,
      )
  }

  return {
    text: computed(() => delivery.value && getDeliveryText(delivery.value)),
    decided: computed(() => delivery.value && decidedFields(delivery.value)),
    edit,
    save,
  }
}
