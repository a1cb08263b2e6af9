/*
 * Holds a client's default delivery while she is edited and stores it after she is saved. Only a
 * delivery chosen in the delivery window is written; one that was merely loaded or refreshed is
 * not. For an existing client whose delivery could be read, the choice is merged with what the
 * back end holds at the time of saving.
 */
import { computed, shallowRef } from 'vue'
import { saveClientDelivery } from '@/domain/documents/delivery/api'
import {
  areasFor,
  getClientDeliveryInfo,
  keepBothDeliveries,
  openDeliveryWindow,
  reloadDeliveryCompany,
} from '@/domain/documents/delivery/deliveries'
import type { Delivery } from '@/domain/documents/delivery/types'
import {
  decidedFields,
  getDeliveryText,
  getSaleOrderDeliveryParams,
  SELF_PICK_UP,
} from '@/domain/documents/rules/delivery'
import { areaIdsOf } from '@/foundation/core/places/areaFields'
import { isDropped } from '@/foundation/core/http'
import { usableNumber } from '@/foundation/core/text/phoneNumbers'
import { useScreen } from '@/foundation/platform'
import type { ClientDraft } from './loadClientEditor'

/** How her orders start. One that could not be read is absent, and stays as it is unless chosen anew. */
export function useDefaultDelivery(client: ClientDraft, loaded: Delivery | undefined) {
  const delivery = shallowRef(loaded)
  // Set only by edit. A refresh of the company also replaces the delivery, so the value alone
  // could not tell whether the user chose it.
  let isChosen = false
  // A colleague may have taken it away, or set up another: its id does not matter.
  const opened = client.id && loaded ? { ...loaded, id: undefined } : undefined

  useScreen().onStale('deliveryCompanies', async () => {
    // The user may choose another delivery while the company reloads. The comparison with before
    // then fails, and the newer choice is not overwritten.
    const before = delivery.value
    const now = before && (await reloadDeliveryCompany(before))
    if (delivery.value === before) delivery.value = now
  })

  async function edit() {
    // A delivery that could not be read opens as self pick-up. That is only a starting point:
    // closing the window without an answer leaves it absent, and nothing is saved.
    const changed = await openDeliveryWindow({
      delivery: delivery.value ?? SELF_PICK_UP,
      policy: { logName: 'ClientEditCtrl', clearsCompany: true },
      clientId: client.id,
      clientAddress: {
        areaIds: areaIdsOf(client),
        street: client.address,
        name: client.clientName,
        phone: usableNumber(client.cellphone),
      },
      isDefault: true,
    })
    if (!changed) return
    delivery.value = changed
    isChosen = true
  }

  async function store(clientId: number, chosen: Delivery) {
    // Without an opened delivery, for a new client or after a failed read, there is no basis for a
    // merge and the choice is stored whole.
    const whole = opened
      ? await keepBothDeliveries(await getClientDeliveryInfo(clientId), opened, chosen)
      : chosen
    const record = { ...whole, clientId }
    const areas = await areasFor(record)
    await saveClientDelivery(clientId, getSaleOrderDeliveryParams(areas, record))
  }

  /** Tells whether all went well. */
  async function save(savedId: number): Promise<boolean> {
    const chosen = delivery.value
    if (!chosen || !isChosen) return true
    // The id is removed from the choice just as it is from opened, so the two do not differ by it.
    // A rejection does not pass through as an error: isDropped takes it and gives the answer
    // instead.
    return store(savedId, { ...chosen, id: undefined }).then(() => true, isDropped)
  }

  // Both are undefined while the delivery is absent. The editor compares decided, not the whole
  // delivery, to find unsaved changes.
  return {
    text: computed(() => delivery.value && getDeliveryText(delivery.value)),
    decided: computed(() => delivery.value && decidedFields(delivery.value)),
    edit,
    save,
  }
}
