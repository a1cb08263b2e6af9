/*
 * Talks to the back end about logistics routes, the routes bound to a client and her extra record.
 * Each function posts, checks the reply's envelope and gives back plain data or nothing. Missing
 * fields are filled in or their rows dropped here, so that callers need not check for them.
 */
import {
  accepted,
  diraServices,
  ifAccepted,
  pageOf,
  unlessRefused,
  type Envelope,
  type RowsPage,
  type SaveTicket,
} from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import type { ChosenRoute, ClientExtra, ClientRoute, LogisticsRoute } from './types'

/**
 * Shared by the requests that turn off `ignoreError`'s counterpart, the usual error handling of
 * the HTTP layer.
 */
const QUIETLY = { ignoreError: true }

export async function queryLogisticsRouteList(query: {
  page: number
  pageSize: number
  name: string
}) {
  const reply = await diraServices.post<RowsPage<LogisticsRoute>>(
    '/admin/inner/client/logisticsRoute/queryLogisticsRouteList.ac',
    query,
  )
  // A row without an id is dropped, since it could be neither updated nor deleted; one without a
  // name gets an empty one.
  return pageOf(unlessRefused(reply), ({ id, ...row }) =>
    id ? filled<LogisticsRoute>({ id, name: '' }, row) : [],
  )
}

/** When it cannot be asked, the save goes ahead and the back end decides. */
export async function checkLogisticsRouteExists(name: string): Promise<boolean> {
  // A failed request becomes undefined here, and so ends as false, the same answer as for a name
  // not yet taken.
  const reply = await diraServices
    .post<Envelope<boolean>>(
      '/admin/inner/client/logisticsRoute/checkLogisticsRouteExists.ac',
      { name },
      QUIETLY,
    )
    .catch(() => undefined)
  return !!ifAccepted(reply)
}

/**
 * The ticket goes in the options, apart from the body. There is no id yet.
 */
export async function saveLogisticsRoute(
  { name, status }: Omit<LogisticsRoute, 'id'>,
  ticket: SaveTicket,
) {
  const path = '/admin/inner/client/logisticsRoute/saveLogisticsRoute.ac'
  accepted(await diraServices.post<Envelope>(path, { name, status }, { ticket }))
}

export async function updateLogisticsRoute(
  { id, name, status, optimisticLockVersion }: LogisticsRoute,
  ticket: SaveTicket,
) {
  const path = '/admin/inner/client/logisticsRoute/updateLogisticsRoute.ac'
  // Names its fields, so nothing else on the route is sent. The version goes along for the back
  // end's optimistic locking.
  const body = { id, name, status, optimisticLockVersion }
  accepted(await diraServices.post<Envelope>(path, body, { ticket }))
}

export async function deleteLogisticsRouteById(id: number) {
  const path = '/admin/inner/client/logisticsRoute/deleteLogisticsRouteById.ac'
  accepted(await diraServices.post<Envelope>(path, { id }))
}

export async function getClientLogisticsRouteList(clientId: number): Promise<ChosenRoute[]> {
  const reply = await diraServices.post<Envelope<ClientRoute[]>>(
    '/admin/inner/client/logisticsRoute/getClientLogisticsRouteList.ac',
    { clientId },
    QUIETLY,
  )
  accepted(reply)
  // No list at all gives an empty one. An entry without a route id is dropped, while an id of 0
  // stays.
  return (reply.object ?? []).flatMap(({ logisticsRouteId: id, logisticsRouteName }) =>
    id == null ? [] : { id, name: logisticsRouteName ?? '' },
  )
}

export async function bindClientLogisticsRoute(clientId: number, logisticsRouteIds: number[]) {
  const reply = await diraServices.post<Envelope>(
    '/admin/inner/client/logisticsRoute/bindClientLogisticsRoute.ac',
    { clientId, logisticsRouteIds },
    QUIETLY,
  )
  // Called for its check alone; the result is not used.
  unlessRefused(reply)
}

export async function getClientExtra(clientId: number): Promise<ClientExtra> {
  const reply = await diraServices.post<Envelope<ClientExtra>>(
    '/admin/inner/client/extra/getClientExtraByClientId.ac',
    { clientId },
    QUIETLY,
  )
  accepted(reply)
  // A client with no extra record yet gives an empty one rather than null.
  return filled<ClientExtra>({}, reply.object)
}

/** The record goes back whole, also what the app does not know of it. */
export async function saveClientExtra(clientId: number, extra: ClientExtra) {
  // `clientId` comes after the spread, so it wins over one held in the record.
  const reply = await diraServices.post<Envelope>(
    '/admin/inner/client/extra/saveClientExtra.ac',
    { ...extra, clientId },
    QUIETLY,
  )
  unlessRefused(reply)
}
