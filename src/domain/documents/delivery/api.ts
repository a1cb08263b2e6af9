/*
 * Talks to the server about logistics companies, net points, deliveries, parcel traces and client
 * addresses. Replies may lack fields, so they are filled with defaults or reduced to undefined
 * before they leave this module. Changes to companies go through one wrapper that drops the cached
 * lists and marks them stale, which tells open windows to reload. Saving a client's or a
 * document's delivery touches no company and skips that wrapper.
 */
import {
  accepted,
  diraServices,
  type Envelope,
  HttpActionConstant,
  listOf,
  pageOf,
  RequestError,
  type RowsPage,
  type SaveTicket,
  unlessRefused,
} from '@/foundation/core/http'
import { isStored } from '@/foundation/core/http/identified'
import { filled, type Sent, withIdsInOneForm } from '@/foundation/core/http/sent'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { parseJson } from '@/foundation/core/text/texts'
import { phoneNumber, usableNumber } from '@/foundation/core/text/phoneNumbers'
import { markStale } from '@/foundation/platform'
import type { StoredAddress } from '../rules/delivery'
import type {
  AreaId,
  CompanyDocument,
  Delivery,
  DeliveryCompany,
  ExpressCompany,
  NetPoint,
  Trace,
  TraceStep,
} from './types'

const { ALLDELIVERY, DELIVERYCOMPANYS, LogisticsCompany } = HttpActionConstant
const PATH = '/admin/inner/delivery'

const toNetPoint = (sent: Sent<NetPoint>) => filled<NetPoint>({ name: '' }, sent)

/**
 * Net points are taken out first because each needs defaults of its own. A company sent without
 * them keeps `netPoints` undefined, not an empty list.
 */
const toCompany = ({ netPoints, ...sent }: Sent<DeliveryCompany>): DeliveryCompany => ({
  ...filled<DeliveryCompany>({ id: 0, name: '' }, sent),
  netPoints: netPoints?.map(toNetPoint),
})

export async function getAllDeliveryCompanies() {
  const reply = await diraServices.httpCacheGet.get<DeliveryCompany[]>(ALLDELIVERY)
  // Filling has to come before the filter, which then sees id 0 on an entry that was sent without
  // one.
  return listOf(reply).map(toCompany).filter(isStored)
}

type CompanyPage = RowsPage<DeliveryCompany>

export async function getDeliveryCompanyPage(page: number, searchKey = '') {
  const reply = await diraServices.postEncode<CompanyPage>(DELIVERYCOMPANYS, { page, searchKey })
  return pageOf(unlessRefused(reply), toCompany)
}

/** Nothing when it has been deleted. */
export async function getDeliveryCompany(id: number): Promise<DeliveryCompany | undefined> {
  const reply = await diraServices.post<CompanyPage>(DELIVERYCOMPANYS, undefined, {
    params: { id },
  })
  const [found] = pageOf(unlessRefused(reply), toCompany).rows
  // The reply may leave the id out, and filling would then make it 0. Laying the requested id over
  // it repairs that: asked for 7, a row with only a name becomes id 7.
  return found && { ...found, id }
}

export async function getExpressCompanies() {
  const reply = await diraServices.httpCacheGet.get<ExpressCompany[]>(LogisticsCompany)
  return listOf(reply)
    .map((sent) => filled<ExpressCompany>({ id: 0, name: '' }, sent))
    .filter(isStored)
}

/** Also a request whose answer was lost may have changed them. */
async function changingCompanies<Reply>(request: Promise<Reply>): Promise<Reply> {
  try {
    // Awaited here so that the caches are dropped after the request has settled, whether it
    // succeeded or failed.
    return await request
  } finally {
    diraServices.httpCacheGet.remove(ALLDELIVERY)
    diraServices.httpCacheGet.remove(DELIVERYCOMPANYS)
    markStale('deliveryCompanies')
  }
}

export async function getCompanyDocument(id: number): Promise<CompanyDocument> {
  const path = `${PATH}/deliveryCompanyGet.ac`
  const reply = await diraServices.post<CompanyDocument>(path, undefined, { params: { id } })
  const { deliveryCompany, netPoints, ...rest } = unlessRefused(reply)
  // An editor opened on an empty company could save blanks over the real one, so a reply without
  // it counts as an error.
  if (!deliveryCompany) throw new RequestError('badReply')
  return {
    ...rest,
    deliveryCompany: filled<CompanyDocument['deliveryCompany']>({ name: '' }, deliveryCompany),
    netPoints: netPoints?.map(toNetPoint),
  }
}

/** Gives the company's id, where the reply names it. */
export async function saveCompanyDocument(document: CompanyDocument, ticket?: SaveTicket) {
  const path = `${PATH}/saveDeliveryCompany.ac`
  const request = diraServices.post<Envelope<{ id: number }>>(path, document, { ticket })
  // Undefined when the reply names no id, so a caller must not take a missing id for a failed
  // save.
  return accepted(await changingCompanies(request))?.id ?? undefined
}

export function deleteDeliveryCompany(id: number) {
  const path = `${PATH}/deliveryCompanyDelete.ac`
  return changingCompanies(diraServices.post<Envelope>(path, undefined, { params: { id } }))
}

/** The company of the shop's latest electronic waybill. It is only a suggestion, and fails quietly. */
export async function getLastEorderCompanyId(): Promise<number | undefined> {
  type Reply = Envelope<Pick<Delivery, 'deliveryId'>>
  // Both guards serve the quiet failure: the option is passed for the request itself, and the
  // catch turns a rejection into undefined, so the caller can fall back to another company.
  const reply = await diraServices
    .post<Reply>(`${PATH}/lastEorderDeliveryGet.ac`, undefined, { ignoreError: true })
    .catch(() => undefined)
  return reply?.object?.deliveryId ?? undefined
}

/** Nothing when she has no default delivery: the reply's body is then empty. */
export async function getClientDelivery(clientId: number): Promise<Partial<Delivery> | undefined> {
  const text = await diraServices.post<string>(`${PATH}/clientDeliveryGet.ac`, undefined, {
    params: { clientId },
    responseType: 'text',
  })
  // Read as text because an empty body is a valid answer. Blank text stays '' here, passes the
  // check below and ends as undefined, while text that parses to undefined is reported as a bad
  // reply.
  const reply: unknown = text.trim() && parseJson(withIdsInOneForm(text))
  if (reply === undefined) throw new RequestError('badReply')
  // Anything that is not an object, such as null or a bare number, also counts as no default
  // delivery.
  return reply && typeof reply === 'object' ? unlessRefused(reply) : undefined
}

export async function saveClientDelivery(clientId: number, delivery: Delivery) {
  const path = `${PATH}/clientDeliverySave.ac`
  accepted(await diraServices.post<Envelope>(path, delivery, { params: { clientId } }))
}

/** Changes the delivery of a document that is booked already. */
export async function saveOrderDelivery(ordersSn: string, delivery: Delivery, ticket: SaveTicket) {
  const options = { params: { ordersSn }, ticket }
  accepted(await diraServices.post<Envelope>(`${PATH}/orderDeliverySave.ac`, delivery, options))
}

/** These carriers tell a parcel's way only to whoever knows the receiver's phone. */
const ASKS_FOR_PHONE = ['SF', 'ZTO']

/** Without a `receiver`, no phone is sent at all. */
export async function getTrace(expCode: string, expNo: string, receiver?: { phone?: string }) {
  // Three cases: for 'SF' with a receiver the phone is sent; for a carrier outside the list an
  // empty `cellphone` is sent; with no receiver the spread below leaves the field out entirely.
  const cellphone = (ASKS_FOR_PHONE.includes(expCode) && receiver?.phone) || ''
  const { object, content } = await diraServices.fullPathPostEncode<Envelope<Trace>>(
    `${ServerConfig.cloudServer}/ths/zel/getLogisticsInfo.ac`,
    { expCode, expNo, ...(receiver && { cellphone }) },
  )
  const blank = { acceptTime: '', acceptStation: '' }
  // Steps without a station text are dropped, as they would show as blank lines.
  const traces = (object?.traces ?? [])
    .map((sent) => filled<TraceStep>(blank, sent))
    .filter((step) => step.acceptStation)
  // No `object` in the reply gives undefined, which differs from a parcel that is known but has no
  // steps yet; `content` is passed on in both cases.
  return { object: object ? { traces } : undefined, content: content ?? undefined }
}

interface ClientReply {
  objClient: Record<'provinceId' | 'cityId' | 'countyId', AreaId> &
    Record<'address' | 'clientName' | 'cellphone', string>
}

/** The address in the client's own record. A number that is hidden from this user is left out. */
export async function getClientAddress(id: number): Promise<StoredAddress> {
  const path = '/admin/inner/client/clientGet.ac'
  const reply = await diraServices.post<ClientReply>(path, undefined, { params: { id } })
  // A reply without `objClient` gives an address whose fields are undefined instead of failing
  // here.
  const { provinceId, cityId, countyId, address, clientName, cellphone } = reply.objClient ?? {}
  return {
    areaIds: [provinceId, cityId, countyId],
    street: address,
    name: clientName,
    phone: usableNumber(phoneNumber(cellphone)),
  }
}
