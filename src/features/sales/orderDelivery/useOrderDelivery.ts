import { computed, shallowRef, watch } from 'vue'
import {
  areasFor,
  getClientDeliveryInfo,
  keepBothDeliveries,
  openDeliveryWindow,
  reloadDeliveryCompany,
} from '@/domain/documents/delivery/deliveries'
import type { Delivery } from '@/domain/documents/delivery/types'
import type { EditedDocument } from '@/domain/documents/editor/types'
import {
  decidedFields,
  getDeliveryText,
  getSaleOrderDeliveryParams,
  goesByCompany,
  isSubscribed,
  SELF_PICK_UP,
  whyIncomplete,
} from '@/domain/documents/rules/delivery'
import type { Area } from '@/foundation/core/places/areas'
import { isEqual } from '@/foundation/core/collections/records'
import { reportFailure, toastShow, useScreen, withSpinner } from '@/foundation/platform'
import { getStoredOrder } from '../api'
import { isNew, type OrderClient } from '../orderClient/useOrderClient'
import type { SaleOpening } from '../saleEdit/types'
import { isFromShop } from '../rules/savedOrders'
import type { SaleClient } from '../types'
import SyncAddressSwitch from './SyncAddressSwitch.vue'

const SALE_WINDOW = {
  policy: { logName: 'SaleEditCtrl', needsCompany: true, limitsNumber: true },
  below: SyncAddressSwitch,
  canTrace: true,
}
const RETURN_WINDOW = { policy: { logName: 'SaleReturnEditCtrl', needsCompany: true } }

/**
 * How the order's goods travel. A sale follows its client there. A return starts anew with a new client
 * alone, and a shop order with nobody: its buyer has said where she wants her parcel.
 */
export function useOrderDelivery(
  { opening, saved }: EditedDocument<SaleOpening>,
  { saleClient, takeTypedName }: OrderClient,
  { isReturn = false } = {},
) {
  const followsClient = (client: SaleClient) =>
    isReturn ? isNew(client) : !isFromShop(opening.saved)
  const record = shallowRef(opening.delivery ?? SELF_PICK_UP)
  /** As the back end has it, as far as is known here. */
  let stored = opening.storedDelivery
  /**
   * That of a saved order, with what others have changed of it. It stays out of the record: if the
   * save fails, the next one would take her changes for this user's own.
   */
  let merged: Delivery | undefined
  const toStore = () => merged ?? record.value
  let areas: Area[] = []
  let loading: Promise<void> | undefined
  /** The record is a client's default, and the user has not touched it. */
  let isClientsOwn = false

  /** The order's delivery stays the same one to the back end, whatever it holds. */
  function replace(delivery: Delivery) {
    const { id, optimisticLockVersion } = record.value
    record.value = { ...delivery, id, optimisticLockVersion }
  }

  /** Only the latest counts: a late default of the client before changes nothing. */
  function take(request: Promise<Delivery>) {
    const own: Promise<void> = request
      .then((delivery) => void (loading === own && replace(delivery)), reportFailure)
      .finally(() => loading === own && (loading = undefined))
    loading = own
  }

  function followClient(clientId: number) {
    // The parcel has its waybill, and only a cancel frees it for another receiver.
    if (isSubscribed(record.value)) return
    loading = undefined
    isClientsOwn = clientId > 0
    replace(SELF_PICK_UP)
    if (clientId > 0) take(getClientDeliveryInfo(clientId))
  }

  function reloadCompany() {
    if (!loading && goesByCompany(record.value)) take(reloadDeliveryCompany(record.value))
  }

  if (opening.delivery) reloadCompany()
  else if (followsClient(saleClient.value)) followClient(saleClient.value.val)
  useScreen().onStale('deliveryCompanies', reloadCompany)

  watch(
    saleClient,
    (client, before) => {
      const { val, text } = client
      const isSame = val === before.val && (val > 0 || text === before.text)
      const wasPutOnFile = saved.value && before.val === 0 && text === before.text
      const isCleared = val === 0 && text === ''
      if (!followsClient(client) || isSame || wasPutOnFile || (isCleared && !isClientsOwn)) return
      followClient(val)
    },
    { flush: 'sync' },
  )

  async function arrived() {
    if (loading) await withSpinner(loading)
    // A look-up that failed at first is tried once more.
    if (record.value.deliveryId && !record.value.deliveryCompany) reloadCompany()
    if (loading) await withSpinner(loading)
  }

  /** A sale's may have been changed since, by a colleague or on the page of the parcel. */
  async function keepBoth(): Promise<Delivery | undefined> {
    const ordersSn = saved.value?.ordersSn
    if (isReturn || !stored || !ordersSn) return undefined
    const now = (await withSpinner(getStoredOrder(ordersSn)))?.orderDelivery
    if (!now || isEqual(now, stored)) return undefined
    return keepBothDeliveries(now, stored, record.value)
  }

  async function edit() {
    if (!(await takeTypedName())) return
    await arrived()
    const changed = await openDeliveryWindow({
      ...(isReturn ? RETURN_WINDOW : SALE_WINDOW),
      delivery: record.value,
      clientId: saleClient.value.val,
    })
    if (!changed) return
    loading = undefined
    isClientsOwn = false
    replace(changed)
  }

  return {
    record,
    text: computed(() => getDeliveryText(record.value)),
    decided: computed(() => decidedFields(record.value)),
    edit,
    /** Comes before the checks of a save. */
    async prepare() {
      await arrived()
      merged = await keepBoth()
      areas = await areasFor(toStore())
    },
    async checkDeliveryIsEmpty() {
      const problem = whyIncomplete(areas, toStore())
      if (problem) toastShow('请完善「发货方式」收件信息！')
      return !problem
    },
    toStore,
    toSent: () =>
      getSaleOrderDeliveryParams(areas, { ...toStore(), clientId: saleClient.value.val }),
    takeSaved(given?: Pick<Delivery, 'id' | 'optimisticLockVersion'>) {
      record.value = { ...toStore(), ...given }
      stored = record.value
    },
  }
}

export type OrderDelivery = ReturnType<typeof useOrderDelivery>
