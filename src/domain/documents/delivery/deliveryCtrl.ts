/*
 * Runs the window in which a document's delivery is edited. All changes go through `fill` into one
 * reactive copy of the given delivery; changing its kind may put a company aside or bring it back,
 * load the client's address and then suggest a company. Confirming checks the result, makes a
 * plain copy, lets the host save it if it wants to, and only then answers. Companies changed
 * elsewhere are reloaded into the copy while the window is open.
 */
import { reactive } from 'vue'
import { loadAreas } from '@/foundation/core/places/areas'
import type { SaveTicket } from '@/foundation/core/http'
import { showConfirm, toastShow, useSave, useScreen, withSpinner } from '@/foundation/platform'
import { scanCode } from '@/foundation/services'
import { chooseOne, useUnsavedGuard } from '@/foundation/widgets'
import {
  addressFieldOf,
  decidedFields,
  type DeliveryPolicy,
  processAddress,
  recipientAreaIds,
  type StoredAddress,
  whyIncomplete,
  withCompany,
  withNetPoint,
} from '../rules/delivery'
import { useAddressee } from './addressee'
import {
  getAllDeliveryCompanies,
  getClientAddress,
  getClientDelivery,
  getDeliveryCompany,
  getLastEorderCompanyId,
} from './api'
import { issuesWaybills, pickDeliveryCompany } from './companies'
import { areasFor } from './deliveries'
import { type Delivery, DeliveryServiceType } from './types'

export interface DeliveryWindowProps {
  delivery: Delivery
  policy: DeliveryPolicy
  /** The client whose address can be taken. */
  clientId?: number
  /** Her own address, where the host has a newer one than is on file. */
  clientAddress?: StoredAddress
  /** For a host that stores the delivery at once. The window stays open until that is done. */
  save?: (delivery: Delivery, ticket: SaveTicket) => Promise<unknown>
}

const { selfPickUp, normal, cainiao } = DeliveryServiceType
const NO_AREA = { recipientProvincesId: '', recipientCityId: '', recipientCountyId: '' } as const

const companyOf = (delivery: Delivery): Partial<Delivery> => ({
  deliveryId: delivery.deliveryId,
  deliveryCompany: delivery.deliveryCompany,
  deliveryNetId: delivery.deliveryNetId,
  deliveryNet: delivery.deliveryNet,
  deliveryNetPhone: delivery.deliveryNetPhone,
})

/** The company of the latest electronic waybill, or else the first that issues any. */
async function usualWaybillCompany() {
  // The latest company may have been deleted or changed to another type since, so it is looked up
  // again and tested before use.
  const lastId = await getLastEorderCompanyId()
  const last = lastId ? await getDeliveryCompany(lastId) : undefined
  return issuesWaybills(last) ? last : (await getAllDeliveryCompanies()).find(issuesWaybills)
}

export function useDeliveryWindow(
  { delivery: given, policy, clientId, clientAddress, save }: DeliveryWindowProps,
  answer: (delivery: Delivery) => void,
) {
  // The copy is shallow: filling top-level fields leaves the host's delivery alone, but nested
  // records are still shared with it.
  const delivery = reactive({ ...given })
  const fill = (fields: Partial<Delivery>) => void Object.assign(delivery, fields)
  const addressee = useAddressee(() => delivery, {
    name: 'contact',
    phone: 'contactNumber',
    provinceId: 'recipientProvincesId',
    cityId: 'recipientCityId',
    countyId: 'recipientCountyId',
    street: 'toPoint',
  })
  const { saving, run } = useSave()
  // Watches only what `decidedFields` gives, not the raw delivery.
  useUnsavedGuard(() => decidedFields(delivery))

  /** Company and net point that had to make room for an electronic waybill. */
  let putAside: Partial<Delivery> | undefined

  const withCompanyAnew = async (held: Partial<Delivery>) =>
    withCompany(held, held.deliveryId ? await getDeliveryCompany(held.deliveryId) : undefined)

  async function reloadCompany() {
    const id = delivery.deliveryId
    const reloaded = await withCompanyAnew(delivery)
    // The user may choose another company while this one is loading; the late answer is then
    // dropped so that it cannot undo her choice.
    if (id === delivery.deliveryId) fill(reloaded)
    // The company put aside is refreshed as well, since switching back would otherwise restore its
    // old data. With nothing put aside, `&&=` skips the request.
    putAside &&= await withCompanyAnew(putAside)
  }
  useScreen().onStale('deliveryCompanies', reloadCompany)

  /** Her default delivery's address comes first, and may bring its company. */
  async function takeStoredAddress(id: number) {
    const usual = await getClientDelivery(id)
    const areaIds = usual ? recipientAreaIds(usual) : []
    // A default delivery without street and area ids holds no address. The next source is then the
    // host's newer address, and the client's record is requested only when that is missing too.
    const isUsable = usual && (usual.toPoint || areaIds.some(Boolean))
    const stored = isUsable
      ? { areaIds, street: usual.toPoint, name: usual.contact, phone: usual.contactNumber }
      : (clientAddress ?? (await getClientAddress(id)))
    const { filled, hasPlace } = processAddress(await loadAreas(), delivery, stored)
    fill(filled)
    // The usual company is taken only from an ordinary delivery and only into an empty place, so
    // it never replaces one already chosen.
    if (isUsable && usual.deliveryType === normal && usual.deliveryId && !delivery.deliveryId) {
      fill(withCompany(usual, await getDeliveryCompany(usual.deliveryId)))
    }
    return hasPlace
  }

  async function loadShipAddress() {
    // Ends here without a client, or once an address with a place was found. Otherwise the user
    // may clear the old address, which would belong to somebody else.
    if (!clientId || (await withSpinner(takeStoredAddress(clientId)))) return
    // Which field holds the address depends on the kind of delivery, so both the check and the
    // clearing ask `addressFieldOf`.
    const field = addressFieldOf(delivery)
    if (!delivery[field]) return toastShow('该客户暂无地址信息', { duration: 'short' })
    if (await showConfirm('客户地址为空，是否清空地址信息？', { buttons: ['取消', '清空'] })) {
      fill({ ...NO_AREA, [field]: '' })
    }
  }

  async function suggestCompany() {
    const { deliveryType, deliveryCompany } = delivery
    // Each branch acts only when no fitting company is set, so a suggestion does not override a
    // choice.
    if (deliveryType === cainiao && !issuesWaybills(deliveryCompany)) {
      fill(withCompany(delivery, await usualWaybillCompany()))
    } else if (deliveryType === normal && !deliveryCompany) {
      const [first] = await getAllDeliveryCompanies()
      fill({ ...withCompany(delivery, first), ...withNetPoint(first?.netPoints?.[0]) })
    }
  }

  async function changeKind(deliveryType: number) {
    // Tapping the current kind again must not clear the waybill number or put a company aside.
    if (deliveryType === delivery.deliveryType) return
    // With a company, this field holds the address as a save has spelled it, and no note.
    if (delivery.deliveryType >= normal && delivery.fixedPoint?.startsWith('送到')) {
      fill({ fixedPoint: '' })
    }
    fill({ deliveryType })
    if (deliveryType === selfPickUp) return
    // Switching back to ordinary logistics returns the earlier company once; clearing `putAside`
    // lets the next switch store a fresh one.
    if (deliveryType === normal && putAside) {
      fill(putAside)
      putAside = undefined
    }
    if (deliveryType === cainiao) {
      const dropsCompany = policy.clearsCompany || !issuesWaybills(delivery.deliveryCompany)
      // `??=` keeps the first company put aside. Going from ordinary logistics with A to a waybill
      // with B, then to pick-up and back to a waybill, still holds A for the return to ordinary
      // logistics.
      if (dropsCompany) putAside ??= companyOf(delivery)
      fill({ deliverySn: '', ...(dropsCompany && withCompany(delivery)) })
    }
    // The address comes before the suggestion because loading it may already bring the client's
    // usual company, which the suggestion then leaves in place.
    if (!delivery[addressFieldOf(delivery)]) await loadShipAddress()
    await withSpinner(suggestCompany())
  }

  async function chooseCompany() {
    const forWaybill = delivery.deliveryType === cainiao
    const company = await pickDeliveryCompany({ selected: delivery.deliveryId, forWaybill })
    // Choosing the same company again changes nothing, so the net point picked for it survives
    // instead of falling back to the first one.
    if (!company || company.id === delivery.deliveryId) return
    fill({ ...withCompany(delivery, company), ...withNetPoint(company.netPoints?.[0]) })
  }

  async function chooseNetPoint() {
    const point = await chooseOne({
      title: '网点',
      items: delivery.deliveryCompany?.netPoints ?? [],
      // A net point may have no id yet; its name then serves as the key.
      key: ({ id, name }) => id ?? name,
      text: ({ name }) => name,
      note: ({ phone, address }) => [phone, address].filter(Boolean).join(' '),
      selected: delivery.deliveryNetId,
    })
    if (point) fill(withNetPoint(point))
  }

  async function scanNumber() {
    const deliverySn = await scanCode()
    if (deliverySn) fill({ deliverySn })
  }

  const confirm = () =>
    run(async (ticket) => {
      // The area table is loaded only for a delivery by a company; for the others the check gets
      // an empty list.
      const problem = whyIncomplete(await areasFor(delivery), delivery, policy)
      if (problem) return toastShow(problem)
      // Turns the reactive object into plain data detached from the window. Fields that are
      // undefined disappear on the way.
      const changed = JSON.parse(JSON.stringify(delivery)) as Delivery
      // If the host's save fails, the rejection skips `answer`, so the host never receives a
      // delivery that was not stored.
      await save?.(changed, ticket)
      answer(changed)
    })

  return {
    delivery,
    addressee,
    changeKind,
    chooseCompany,
    chooseNetPoint,
    clearNetPoint: () => fill(withNetPoint()),
    scanNumber,
    loadShipAddress,
    saving,
    confirm,
  }
}
