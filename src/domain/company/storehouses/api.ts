/*
 * Reads, saves and deletes warehouses over HTTP. Both reads use the same list endpoint and fill
 * gaps in the rows with defaults, while both changes pass through one wrapper that drops cached
 * lists and marks the warehouses stale.
 */
import {
  diraServices,
  type Envelope,
  HttpActionConstant,
  pageOf,
  type RowsPage,
  type SaveTicket,
  unlessRefused,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { markStale } from '@/foundation/platform'
import type { StorehouseRecord } from '../types'

const BASE = '/admin/inner/storehouse/storehouse'

type Stored = StorehouseRecord & { id: number }
type Reply = Sent<RowsPage<Stored>>

const toPage = (reply: Reply) =>
  pageOf(unlessRefused(reply), (sent) =>
    filled<Stored>({ id: 0, storehouseName: '', status: 1, storeId: null }, sent),
  )

export async function getStorehousePage(
  page: number,
  query: { status: number; storehouseName: string },
) {
  return toPage(await diraServices.postEncode<Reply>(`${BASE}ListJSON.ac`, { page, ...query }))
}

export async function getStorehouse(id: number): Promise<Stored | undefined> {
  // The id travels as a request parameter with no body, and the first row of the answer is taken.
  // An empty page therefore gives undefined, which callers read as a deleted warehouse.
  const options = { params: { id } }
  return toPage(await diraServices.post<Reply>(`${BASE}ListJSON.ac`, undefined, options)).rows[0]
}

/** A request whose answer is lost may have changed the warehouses too. */
async function changing(request: Promise<Envelope<unknown>>) {
  try {
    // The `await` matters: without it the cleanup would run while the request is still under way,
    // and a list read in between could be cached with the old data.
    return await request
  } finally {
    // With them go the lists that only add a query.
    diraServices.httpCacheGet.remove(HttpActionConstant.STOREHOUSELIST)
    diraServices.httpCacheGet.remove(HttpActionConstant.STOREHOUSECHECKCONFIG)
    markStale('storehouses')
  }
}

export function saveStorehouse(record: StorehouseRecord, ticket: SaveTicket) {
  // The flag is derived from `status`: 1 sends true, any other number sends false.
  const body = { ...record, statusSetting: record.status === 1 }
  return changing(diraServices.post(`${BASE}AddorUpdate.ac`, body, { ticket }))
}

export const deleteStorehouse = (id: number, ticket: SaveTicket) =>
  changing(diraServices.post(`${BASE}Delete.ac`, undefined, { params: { id }, ticket }))
