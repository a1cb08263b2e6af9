/*
 * Lists, saves and deletes warehouses, each within the shops that the user may edit. Saving and
 * deleting pass through `keptStorehouse` for a stored warehouse, and both ask `checkNoShopPayment`
 * before one is disabled or removed. After either change, `checkOneIsLeft` makes sure that an
 * enabled warehouse remains.
 */
import type { StorehouseRecord } from '@/domain/company/types'
import { isWithin, within } from '../books/scope'
import { type Area, type Call, endpoint } from '../frame/area'
import type { Database } from '../frame/database'
import { findEntry, isNameFree, type NameTable, storeEntry } from '../frame/names'
import { readPage } from '../frame/pages'
import { ok, refuse } from '../frame/replies'
import { checkNoShopPayment } from './shopPayments'

const STOREHOUSES: NameTable = {
  table: 'storehouses',
  noun: '仓库',
  maxLength: 40,
  usedBy: 'SELECT 1 FROM documentLines WHERE lineStorehouseId = :id',
}

const NAME_TAKEN = 2

// One that belongs to no shop lies in the public store.
const RECORDS = `
  SELECT storehouses.id, storehouses.name AS storehouseName, administratorId,
    staff.name AS administratorName, showOrder, storehouses.status, nullif(storeId, 0) AS storeId,
    iif(storeId, stores.name, NULL) AS storeName
  FROM storehouses JOIN stores ON stores.id = storeId LEFT JOIN staff ON staff.id = administratorId`

function listStorehouses(call: Call) {
  const { input, user } = call
  // A filter that is not given compares the column with itself and so lets the row through, while
  // an id of 5 leaves only warehouse 5.
  const sql = `${RECORDS}
    WHERE storehouses.id = coalesce(:id, storehouses.id) AND instr(storehouses.name, :name)
      AND storehouses.status = coalesce(:status, storehouses.status) AND ${within(user.scope.edit)}
    ORDER BY showOrder, storehouses.id`
  const [id, status] = [input.number('id'), input.number('status')]
  return readPage<StorehouseRecord>(call, sql, { id, status, name: input.text('storehouseName') })
}

function checkMayKeep({ user }: Call, storeId: number): void {
  if (!isWithin(user.scope.edit, storeId)) refuse('没有修改其他门店仓库的权限')
}

/** Gives back the id of a warehouse that the user may change. */
export function keptStorehouse(call: Call, id: number): number {
  checkMayKeep(call, findEntry<{ storeId: number }>(call.db, STOREHOUSES, id).storeId)
  return id
}

/**
 * Must run after the write, as only then does the table show whether the change took the last
 * enabled one.
 */
function checkOneIsLeft(db: Database): void {
  if (!db.value('SELECT 1 FROM storehouses WHERE status = 1')) refuse('至少需要一个启用的仓库')
}

function saveStorehouse(call: Call) {
  const { db, input } = call
  const sent = input.json<Partial<StorehouseRecord>>({
    id: 'number',
    storehouseName: 'text',
    administratorId: 'number',
    showOrder: 'number',
    status: 'number',
    storeId: 'number',
  })
  // No id, or 0, means a new warehouse, which has no shop to check yet.
  const id = sent.id ? keptStorehouse(call, sent.id) : undefined
  if (id && sent.status === 0) checkNoShopPayment(db, 'storehouseId', id)
  const naming = { id, name: sent.storehouseName ?? '' }
  if (!isNameFree(db, STOREHOUSES, naming)) refuse('仓库名称重复', { statusCode: NAME_TAKEN })
  // Gives the id back if the table has it. Callers must use `??` and not `||`, because 0 is the
  // valid id of the public store.
  const known = (table: string, wanted?: number) =>
    db.value<number>(`SELECT id FROM ${table} WHERE id = ?`, wanted)
  const storeId = known('stores', sent.storeId ?? 0) ?? refuse('该门店已被删除')
  // The first check covered the shop where the warehouse lies now; this one covers the shop it
  // moves to.
  checkMayKeep(call, storeId)
  // The sort value is cut to a whole number, so 2.7 is stored as 2, while 0.5 becomes 0 and is
  // refused like text that is no number.
  const saved = storeEntry<{ id: number }>(db, STOREHOUSES, naming, {
    storeId,
    administratorId: known('staff', sent.administratorId) ?? refuse('需要选择仓库负责人'),
    showOrder: Math.trunc(Number(sent.showOrder)) || refuse('请在排序栏输入整数'),
    status: sent.status === 0 ? 0 : 1,
  })
  checkOneIsLeft(db)
  // Read again through `RECORDS`, so the reply has the same form as a row of the list.
  return ok(db.get<StorehouseRecord>(`${RECORDS} WHERE storehouses.id = ?`, saved.id))
}

function deleteStorehouse(call: Call) {
  const { db, input } = call
  const id = keptStorehouse(call, input.requiredNumber('id'))
  checkNoShopPayment(db, 'storehouseId', id)
  const locations = 'FROM storageLocations WHERE storehouseId = ?'
  // Goes from the inside out: the places of goods refer to locations, and those to the warehouse,
  // so the locations' ids must still be there for this query.
  db.run(`DELETE FROM goodsStorageLocations WHERE locationId IN (SELECT id ${locations})`, id)
  db.run(`DELETE ${locations}`, id)
  if (!db.deleteUnlessUsed('storehouses', 'id', id)) refuse('删除失败，不能删除已被使用的仓库！')
  checkOneIsLeft(db)
  return ok()
}

/**
 * Makes the staff member with the lowest id the administrator of every warehouse.
 */
const giveToFirstMember = (db: Database) =>
  void db.run('UPDATE storehouses SET administratorId = (SELECT min(id) FROM staff)')

export const storehousesArea: Area = {
  furnish: giveToFirstMember,
  seed: giveToFirstMember,
  endpoints: [
    endpoint('/admin/inner/storehouse/storehouseListJSON.ac', 'storehouseMan', listStorehouses),
    endpoint('/admin/inner/storehouse/storehouseAddorUpdate.ac', 'storehouseMan', saveStorehouse),
    endpoint('/admin/inner/storehouse/storehouseDelete.ac', 'storehouseMan', deleteStorehouse),
  ],
}
