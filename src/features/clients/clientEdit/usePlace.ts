/*
 * Holds a client's delivery routes and her map position while she is edited, and stores them after
 * she is saved. Both are loaded through their own requests, and either may be absent if its read
 * failed. Choices replace the held values with new ones, so that bind can compare them with the
 * loaded values and write only what was replaced. Before a write the stored state is read again
 * and merged with the user's changes.
 */
import { computed, shallowRef } from 'vue'
import { withOwnChanges } from '@/foundation/core/collections/records'
import { unlessFailed } from '@/foundation/core/http'
import { splitCellphone } from '@/foundation/core/places/diallingCodes'
import { pointOf } from '@/foundation/core/places/points'
import { isHidden, shownNumber } from '@/foundation/core/text/phoneNumbers'
import { keepBothTicks } from '@/foundation/platform'
import { showEditAddressPopup } from '@/foundation/services/address/editAddress'
import { openSelectRouteModal } from '../pickers/routes'
import {
  bindClientLogisticsRoute,
  getClientExtra,
  getClientLogisticsRouteList,
  saveClientExtra,
} from '../routes/api'
import type { ChosenRoute, ClientExtra } from '../routes/types'
import type { ClientVO } from '../types'

/** What could not be read is absent, and is then not written over unless the user chooses anew. */
interface Place {
  routes?: ChosenRoute[]
  extra?: ClientExtra
}

export async function getClientExtraAndRoute(clientId?: number): Promise<Place> {
  // A new client gets empty values rather than absent ones, as there is nothing that failed to be
  // read.
  if (!clientId) return { routes: [], extra: {} }
  const [routes, extra] = await Promise.all([
    unlessFailed(getClientLogisticsRouteList(clientId)),
    unlessFailed(getClientExtra(clientId)),
  ])
  return { routes, extra }
}

/**
 * A longitude belongs to its latitude, so the two are passed to the merge as one group; taken from
 * different edits they would mark a place nobody chose.
 */
const PIN = ['longitude', 'latitude'] as const
/**
 * The default lets routes that could not be read count as an empty list in the merge.
 */
const idsOf = (routes: readonly ChosenRoute[] = []) => routes.map(({ id }) => id)

/** Her pin on the map and her delivery routes, which have requests of their own. */
export function usePlace(
  client: ClientVO,
  mobile: ReturnType<typeof splitCellphone>,
  loaded: Place,
) {
  // bind tests identity with the loaded value, so changes have to assign a new array or object.
  // One altered in place would neither be noticed by the shallowRef nor be saved.
  const routes = shallowRef(loaded.routes)
  const extra = shallowRef(loaded.extra)
  const isPinned = computed(() => !!pointOf(extra.value?.longitude, extra.value?.latitude))

  async function chooseRoutes() {
    // Closing the picker without an answer keeps the present routes, including absent ones, which
    // then stay unwritten.
    routes.value = (await openSelectRouteModal(routes.value ?? [])) ?? routes.value
  }

  async function chooseOnMap() {
    const { address, provinceId, cityId, countyId, clientName } = client
    const { longitude, latitude } = extra.value ?? {}
    // The same text is given to the popup and compared with its answer, to tell whether the user
    // changed the number there.
    const shown = shownNumber(client.cellphone)
    const edited = await showEditAddressPopup({
      params: {
        address,
        provinceId,
        cityId,
        countyId,
        clientName,
        cellphone: shown,
        lng: longitude,
        lat: latitude,
      },
      isPhoneLocked: isHidden(client.cellphone),
    })
    if (!edited) return
    const { lng, lat, cellphone, ...fields } = edited
    Object.assign(client, fields)
    // The shared mobile is touched only for a changed number. Writing an unchanged one back would
    // run the watch on mobile and could replace a hidden number with its shown form.
    if (cellphone !== shown) Object.assign(mobile, splitCellphone(cellphone))
    // Without a valid point the earlier pin stays. The spread keeps the other fields of extra and
    // makes the new object that bind looks for.
    if (pointOf(lng, lat)) extra.value = { ...extra.value, longitude: lng, latitude: lat }
  }

  async function saveRoutes(clientId: number, chosen: ChosenRoute[]) {
    const stored = await getClientLogisticsRouteList(clientId)
    // Takes three lists of ids: those stored now, those loaded at the start and those chosen. The
    // loaded ones are the basis for telling the user's ticks from changes made by others
    // meanwhile.
    const ids = await keepBothTicks(loaded, idsOf(stored), idsOf(loaded.routes), idsOf(chosen))
    await bindClientLogisticsRoute(clientId, ids)
  }

  async function saveExtra(clientId: number, edited: ClientExtra) {
    const stored = await getClientExtra(clientId)
    // If the extra could not be read at the start, {} is the basis, so each field of the edited
    // one counts as the user's own.
    await saveClientExtra(clientId, withOwnChanges(stored, loaded.extra ?? {}, edited, [PIN]))
  }

  /** What she has not changed is left to a colleague. Tells whether all of it was taken. */
  const bind = (clientId: number) =>
    Promise.all([
      routes.value && routes.value !== loaded.routes && saveRoutes(clientId, routes.value),
      extra.value && extra.value !== loaded.extra && saveExtra(clientId, extra.value),
    ]).then(
      () => true,
      () => false,
    )

  // bind needs the id of a saved client, so it can be called for a new one only after her first
  // save.
  return { routes, extra, isPinned, chooseRoutes, chooseOnMap, bind }
}
