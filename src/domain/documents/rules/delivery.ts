import { filled, type Sent } from '@/foundation/core/http/sent'
import { getObject } from '@/foundation/core/collections/collections'
import type { Area } from '@/foundation/core/places/areas'
import { getBytesLength } from '@/foundation/core/text/texts'
import {
  type AreaId,
  type Delivery,
  type DeliveryCompany,
  DeliveryServiceType,
  type NetPoint,
} from '../delivery/types'

const { selfPickUp, fixedPoint, songche, normal, cainiao } = DeliveryServiceType

export const SELF_PICK_UP: Delivery = { deliveryType: selfPickUp }

export const DELIVERY_KINDS = [
  { value: selfPickUp, text: '自提' },
  { value: fixedPoint, text: '送到指定地点' },
  { value: songche, text: '送车' },
  { value: normal, text: '物流' },
  { value: cainiao, text: '电子面单' },
] as { value: number; text: string }[]

export const kindText = ({ deliveryType }: Delivery) =>
  DELIVERY_KINDS.find(({ value }) => value === deliveryType)?.text ?? '自提'

export const goesByCompany = ({ deliveryType }: Delivery) =>
  deliveryType === normal || deliveryType === cainiao

export const isSubscribed = ({ deliveryType, deliverySn }: Delivery) =>
  deliveryType === cainiao && !!deliverySn

/** The delivery of a loaded document. One that does not say how the goods go says nothing. */
export const loadedDelivery = (sent: Sent<Delivery> | null | undefined) =>
  sent?.deliveryType ? filled<Delivery>({ deliveryType: sent.deliveryType }, sent) : undefined

/** One line for a row that opens the delivery. */
export function getDeliveryText(delivery: Delivery): string {
  const company = goesByCompany(delivery) && delivery.deliveryCompany?.name
  const receiver = delivery.deliveryType !== selfPickUp && delivery.contact
  return [company || kindText(delivery), receiver].filter(Boolean).join(' · ')
}

export const withNetPoint = (point?: NetPoint) => ({
  deliveryNet: point,
  deliveryNetId: point?.id,
  deliveryNetPhone: point?.phone ?? '',
})

/** The members for this company, or for none. A net point stays if it is one of the company's. */
export function withCompany(delivery: Partial<Delivery>, company?: DeliveryCompany) {
  const point = company?.netPoints?.find(({ id }) => id === delivery.deliveryNetId)
  return {
    deliveryCompany: company,
    deliveryId: company?.id,
    ...withNetPoint(point),
    ...(point && { deliveryNetPhone: delivery.deliveryNetPhone ?? point.phone ?? '' }),
  }
}

type AreaIds = readonly (AreaId | undefined)[]

export const recipientAreaIds = (delivery: Partial<Delivery>): AreaIds => [
  delivery.recipientProvincesId,
  delivery.recipientCityId,
  delivery.recipientCountyId,
]

/** Province, city and county, as far as each is found below the one before. */
function findAreas(areas: readonly Area[], ids: AreaIds): Area[] {
  const [id, ...below] = ids
  const area = id ? getObject(areas, 'id', id) : undefined
  return area ? [area, ...findAreas(area.children, below)] : []
}

/** An address that is on file for a client: that of her default delivery, or her own. */
export interface StoredAddress {
  areaIds: AreaIds
  street?: string | null
  name?: string | null
  phone?: string | null
}

/**
 * What is not given stays, except below a level that has changed. A street on file without any area
 * does not join that of the street whose place it takes.
 */
function mergedArea(delivery: Delivery, found: readonly Area[], street?: string | null) {
  const before = recipientAreaIds(delivery)
  const given = found.map(({ id }) => Number(id))
  const streetBefore = delivery[addressFieldOf(delivery)]
  const isElsewhere = !!street && !!streetBefore && street !== streetBefore
  const hasChanged =
    given.length > 0 ? given.some((id, level) => id !== Number(before[level])) : isElsewhere
  const at = (level: number) => given[level] ?? (hasChanged ? '' : before[level])
  return { recipientProvincesId: at(0), recipientCityId: at(1), recipientCountyId: at(2) }
}

/** The delivery with a stored address, and whether that names any place at all. */
export function processAddress(areas: readonly Area[], delivery: Delivery, stored: StoredAddress) {
  const found = findAreas(areas, stored.areaIds)
  const hasPlace = found.length > 0 || !!stored.street
  const filled: Delivery = {
    ...delivery,
    ...mergedArea(delivery, found, stored.street),
    contact: delivery.contact || (stored.name ?? ''),
    contactNumber: delivery.contactNumber || (stored.phone ?? ''),
    ...(hasPlace && { [addressFieldOf(delivery)]: stored.street ?? '' }),
  }
  return { filled, hasPlace }
}

export const addressFieldOf = ({ deliveryType }: Delivery) =>
  deliveryType === fixedPoint ? 'fixedPoint' : 'toPoint'

/** How the hosts of the delivery window differ. */
export interface DeliveryPolicy {
  /** The page under which a paste is written into the step log. */
  logName: string
  /** A delivery by logistics must name its company. */
  needsCompany?: boolean
  /** The length of a typed waybill number is checked. */
  limitsNumber?: boolean
  /** Its phone numbers may hold only digits and what is dialled with them. */
  checksPhones?: boolean
  /** A change to the electronic waybill starts from the usual company, whichever was chosen. */
  clearsCompany?: boolean
  /** Its own words for what an electronic waybill lacks. */
  texts?: Partial<typeof MISSING>
}

const NO_COMPANY = '需要选择物流公司'
const MISSING = {
  company: NO_COMPANY,
  contact: '收件人不能为空',
  phone: '联系电话不能为空',
  area: '地区不能为空',
}
const MAX_NUMBER_LENGTH = 32

function whyAreaIncomplete(areas: readonly Area[], delivery: Delivery) {
  const [province, city] = findAreas(areas, recipientAreaIds(delivery))
  if (!province) return '地区省份不能为空'
  if (province.children.length > 0 && !delivery.recipientCityId) return '地区城市不能为空'
  return city?.children.length && !delivery.recipientCountyId ? '地区区县不能为空' : undefined
}

function whyPhoneWrong({ deliveryType, contactNumber, deliveryNetPhone, driverPhone }: Delivery) {
  const isWrong = (phone?: string | null) => !/^[\d,*;+#-]*$/.test(phone ?? '')
  if (deliveryType !== selfPickUp && isWrong(contactNumber)) return '请填写正确的联系电话'
  if (deliveryType === normal && isWrong(deliveryNetPhone)) return '请填写正确的网点电话'
  return deliveryType === songche && isWrong(driverPhone) ? '请填写正确的司机电话' : undefined
}

/** The first thing that keeps the delivery from being taken. */
export function whyIncomplete(
  areas: readonly Area[],
  delivery: Delivery,
  policy: Omit<DeliveryPolicy, 'logName'> = {},
): string | undefined {
  const { deliveryType, deliveryCompany: company, deliverySn } = delivery
  const wrongPhone = policy.checksPhones && whyPhoneWrong(delivery)
  if (wrongPhone) return wrongPhone
  if (deliveryType === normal) {
    if (policy.needsCompany && !company?.id) return NO_COMPANY
    const isTooLong = getBytesLength(deliverySn ?? '') > MAX_NUMBER_LENGTH
    return policy.limitsNumber && isTooLong ? '物流单号过长！' : undefined
  }
  if (deliveryType !== cainiao) return undefined
  const texts = { ...MISSING, ...policy.texts }
  if (!company?.id || !company.name) return texts.company
  if (!delivery.contact?.trim()) return texts.contact
  if (!delivery.contactNumber?.trim()) return texts.phone
  if (!delivery.recipientProvincesId) return texts.area
  return (
    whyAreaIncomplete(areas, delivery) ?? (delivery.toPoint?.trim() ? undefined : '请完善地址信息')
  )
}

function addressNote(areas: readonly Area[], delivery: Delivery) {
  const { toPoint, contact, contactNumber } = delivery
  const found = findAreas(areas, recipientAreaIds(delivery))
  // A province without cities is an area by itself. The note would else go on naming the last one.
  const isWhole = !!delivery.recipientCityId || found[0]?.children.length === 0
  const area = isWhole && found.map(({ areaName }) => areaName).join('')
  if (!area) return delivery.fixedPoint
  const receiver = [contact && `收件人：${contact}`, contactNumber && `联系电话：${contactNumber}`]
  return [`送到${area}`, toPoint, ...receiver].filter(Boolean).join(',')
}

const FIELDS_OF_KIND: Record<number, (keyof Delivery)[]> = {
  [fixedPoint]: ['contact', 'contactNumber', 'fixedPoint'],
  [songche]: [
    ...(['carNumber', 'driverName', 'driverPhone', 'beginPoint'] as const),
    ...(['recipientProvincesId', 'recipientCityId', 'recipientCountyId', 'toPoint'] as const),
    ...(['contact', 'contactNumber'] as const),
  ],
}

/** What a save sends: the fields of its kind, or with a company the whole record. */
export function getSaleOrderDeliveryParams(areas: readonly Area[], delivery: Delivery): Delivery {
  if (goesByCompany(delivery)) return { ...delivery, fixedPoint: addressNote(areas, delivery) }
  const { deliveryType, clientId, id } = delivery
  const fields = (FIELDS_OF_KIND[deliveryType] ?? []).map((field) => [field, delivery[field]])
  return { deliveryType, clientId, id, ...Object.fromEntries(fields) }
}

/** What the user has decided, without what was looked up or given by the back end. */
export function decidedFields(delivery: Delivery) {
  const { id, optimisticLockVersion, clientId, deliveryCompany, deliveryNet, ...sent } =
    getSaleOrderDeliveryParams([], delivery)
  return Object.entries(sent)
    .filter(([, value]) => value)
    .sort()
}
