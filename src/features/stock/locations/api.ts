/*
 * Reads and changes storage locations and the goods that they hold, and searches goods to put
 * there. Location lists pass through toPage and goods through toGoods, so callers get rows with
 * defaults in place of absent fields. Every write goes through change, which takes the save ticket
 * and marks goods stale.
 */
import { offeredName } from '@/domain/goods/rules/offeredGoods'
import {
  accepted,
  diraServices,
  type Envelope,
  type OptionListPage,
  pageOf,
  type RowsPage,
  type SaveTicket,
  unlessRefused,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { markGoodsStale } from '@/domain/goods/staleMarks'
import type { LocatedGoods, StorageLocation } from './types'

const BASE = '/admin/inner/storageLocation'

type Page = RowsPage<StorageLocation>

/**
 * A row sent without an id or storehouse gets 0, which the location list treats as missing.
 */
const toPage = (reply: Sent<Page>) =>
  pageOf(unlessRefused(reply), (sent) => filled({ id: 0, name: '', storehouseId: 0 }, sent))

export async function getLocationPage(page: number, storehouseId: number, name: string) {
  // An empty name is left out: page 1 of storehouse 5 then sends only page and storehouseId.
  const query = { page, storehouseId, ...(name && { name }) }
  return toPage(await diraServices.post<Page>(`${BASE}/queryStorageLocationList.ac`, query))
}

/** Among those of all warehouses. */
export async function searchLocations(page: number, storageLocationName: string) {
  const params = { storehouseId: -1, page, storageLocationName }
  const path = `${BASE}/queryStorageLocations.ac`
  return toPage(await diraServices.postEncode<Page>(path, {}, { params }))
}

/** Goods show their locations' names, also when the answer is lost. */
async function change(action: string, body: object, ticket: SaveTicket) {
  // There is no catch, so an error still reaches the caller once the mark is set.
  try {
    accepted(await diraServices.post<Envelope>(`${BASE}/${action}.ac`, body, { ticket }))
  } finally {
    markGoodsStale()
  }
}

export const saveLocation = (
  location: Omit<StorageLocation, 'id'> & { id?: number },
  ticket: SaveTicket,
) => change('saveStorageLocation', location, ticket)

export const copyLocations = (storehouseId: number, names: string[], ticket: SaveTicket) =>
  change('copyStorageLocation', { storehouseId, storageLocationNames: names }, ticket)

export const deleteLocations = (storageLocationIds: number[], ticket: SaveTicket) =>
  change('batchDelete', { storageLocationIds }, ticket)

/** `goodsSns` is all that the location is to hold. */
export const saveLocationGoods = (id: number, goodsSns: string[], ticket: SaveTicket) =>
  change('saveStorageLocationGoods', { id, goodsSns }, ticket)

const toGoods = (sent: Sent<LocatedGoods>): LocatedGoods => ({
  goodsSn: sent.goodsSn ?? '',
  name: offeredName(sent),
})

export async function getLocationGoods(id: number) {
  type Reply = Envelope<LocatedGoods[]>
  const reply = await diraServices.post<Reply>(`${BASE}/getStorageLocationGoods.ac`, { id })
  // A reply without a list counts as a location that holds no goods.
  return (accepted(reply) ?? []).map(toGoods)
}

/**
 * The page is spread last, so a page inside the query cannot override it.
 */
export async function searchGoods(page: number, query: object) {
  const reply = await diraServices.postEncode<OptionListPage<LocatedGoods>>(
    '/admin/inner/goods/es/searchGoods.ac',
    { ...query, page },
  )
  return pageOf(unlessRefused(reply), toGoods)
}
