/*
 * Lists, saves, copies and deletes the storage locations of warehouses, and sets which goods lie
 * in them. A location is a row of `storageLocations` that belongs to one warehouse;
 * `goodsStorageLocations` links it to goods and holds its position among the locations of each.
 * Whatever changes data first passes the warehouse through `keptStorehouse`, by way of `targetOf`
 * or `keptLocation`, while the lists filter by the user's stock scope in SQL.
 */
import {
  type LocatedGoods,
  LOCATION_NAME_LENGTH,
  type StorageLocation,
} from '@/features/stock/locations/types'
import { findGoodsBySn } from '../../books/catalogue/read'
import { stockWithin } from '../../books/scope'
import { keptStorehouse } from '../../company/storehouses'
import { type Call, endpoint } from '../../frame/area'
import { IN_LIST } from '../../frame/database'
import { findEntry, isNameFree, type NameTable, storeEntry } from '../../frame/names'
import { readPage } from '../../frame/pages'
import { ok, refuse } from '../../frame/replies'
import { namedStorehouse } from './stockList'

const LOCATIONS: NameTable = {
  table: 'storageLocations',
  noun: '库位',
  maxLength: LOCATION_NAME_LENGTH,
  within: 'storehouseId',
  usedBy: 'SELECT 1 FROM goodsStorageLocations WHERE locationId = :id',
}

const listBy = (nameField: string) => (call: Call) => {
  // Without a warehouse the column is compared with itself, so all warehouses pass; an empty name
  // passes too, since `instr` finds it at 1. The `id` settles the order of equal names across
  // pages.
  const sql = `
    SELECT id, name, storehouseId FROM storageLocations
    WHERE storehouseId = coalesce(:storehouseId, storehouseId) AND instr(lower(name), lower(:name))
      AND ${stockWithin(call.user.scope.stock)} ORDER BY name, id`
  const values = { storehouseId: namedStorehouse(call), name: call.input.text(nameField) }
  return readPage<StorageLocation>(call, sql, values)
}

/**
 * The result of `keptStorehouse` is not needed here; the call is made for its check.
 */
function keptLocation(call: Call, id = call.input.requiredNumber('id')): StorageLocation {
  const location = findEntry<StorageLocation>(call.db, LOCATIONS, id)
  keptStorehouse(call, location.storehouseId)
  return location
}

const targetOf = (call: Call) => keptStorehouse(call, call.input.requiredNumber('storehouseId'))

function saveLocation(call: Call) {
  const id = call.input.number('id')
  // A location stays in its warehouse.
  const parentId = id ? keptLocation(call).storehouseId : targetOf(call)
  storeEntry(call.db, LOCATIONS, { id, name: call.input.text('name'), parentId })
  return ok()
}

function copyLocations(call: Call) {
  const { db, input } = call
  const parentId = targetOf(call)
  // Duplicates must go first: every name is checked before the first is stored, so a name sent
  // twice would pass as free twice. With B already there, A, A, B leaves only A to store.
  const lacking = [...new Set(input.list('storageLocationNames'))]
    .map((name) => ({ name, parentId }))
    .filter((naming) => isNameFree(db, LOCATIONS, naming))
  if (lacking.length === 0) refuse('该仓库已有同名库位')
  for (const naming of lacking) storeEntry(db, LOCATIONS, naming)
  return ok()
}

function deleteLocations(call: Call) {
  const sql = `SELECT id FROM storageLocations WHERE id ${IN_LIST}`
  const asked = JSON.stringify(call.input.list('storageLocationIds').map(Number))
  // Ids that no longer exist are not selected and pass without an error.
  for (const { id } of call.db.all<{ id: number }>(sql, asked)) {
    keptLocation(call, id)
    call.db.run('DELETE FROM goodsStorageLocations WHERE locationId = ?', id)
    call.db.run('DELETE FROM storageLocations WHERE id = ?', id)
  }
  return ok()
}

function readGoods({ db, input }: Call) {
  const sql = `
    SELECT goodsSn, name FROM goodsStorageLocations JOIN goods ON goods.id = goodsId
    WHERE locationId = ? ORDER BY goodsId`
  return ok(
    db.all<LocatedGoods>(
      sql,
      findEntry<StorageLocation>(db, LOCATIONS, input.requiredNumber('id')).id,
    ),
  )
}

/** Goods that stay keep the order of their locations; for the others this one comes last. */
function replaceGoods(call: Call) {
  const { db, input } = call
  const { id } = keptLocation(call)
  // Unknown goods numbers are dropped. If none is left, the list is empty and `NOT IN` removes
  // every link of the location.
  const goodsIds = input.list('goodsSns').flatMap((goodsSn) => findGoodsBySn(db, goodsSn)?.id ?? [])
  const unlink = `DELETE FROM goodsStorageLocations WHERE locationId = ? AND goodsId NOT ${IN_LIST}`
  db.run(unlink, id, JSON.stringify(goodsIds))
  // For goods without a location `max` is null, so the position becomes 0; with positions 0 and 1
  // it becomes 2. Links that exist are ignored and so keep theirs.
  const link = `
    INSERT OR IGNORE INTO goodsStorageLocations (goodsId, locationId, position)
    SELECT :goodsId, :id, coalesce(max(position) + 1, 0) FROM goodsStorageLocations WHERE goodsId = :goodsId`
  for (const goodsId of goodsIds) db.run(link, { goodsId, id })
  return ok()
}

const BASE = '/admin/inner/storageLocation'
const RIGHT = 'storehouseMan'

export const locationEndpoints = [
  endpoint(`${BASE}/queryStorageLocations.ac`, listBy('storageLocationName')),
  endpoint(`${BASE}/queryStorageLocationList.ac`, listBy('name')),
  endpoint(`${BASE}/saveStorageLocation.ac`, RIGHT, saveLocation),
  endpoint(`${BASE}/copyStorageLocation.ac`, RIGHT, copyLocations),
  endpoint(`${BASE}/batchDelete.ac`, RIGHT, deleteLocations),
  endpoint(`${BASE}/getStorageLocationGoods.ac`, RIGHT, readGoods),
  endpoint(`${BASE}/saveStorageLocationGoods.ac`, RIGHT, replaceGoods),
]
