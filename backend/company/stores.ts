/*
 * Lists, saves, deletes and reads the shops of the company. A shop is a row with its name and sort
 * value as columns and the rest as JSON, and `toStore` turns it into the form that is sent.
 * Changes pass through `checkMayKeep`, while the lists are narrowed by the scope in `findStores`.
 * A new shop gets a warehouse at once, and deleting a shop takes its warehouses along.
 */
import type { ComStore, ComStoreOption } from '@/domain/company/types'
import { askedScope, isWithin, within } from '../books/scope'
import { type Call, endpoint } from '../frame/area'
import { findEntry, isNameFree, type NameTable, storeEntry } from '../frame/names'
import { ok, optionListPage, paging, refuse, rowsPage, sliceOf } from '../frame/replies'

const STORES: NameTable = {
  table: 'stores',
  noun: '门店',
  maxLength: 30,
  usedBy: 'SELECT 1 FROM staff WHERE homeStoreId = :id',
}

/**
 * `details` holds contact and place as JSON, so these cannot be searched or sorted like the
 * columns.
 */
interface StoreRow {
  id: number
  name: string
  sortValue: number
  details: string
}

/**
 * The order of the spread matters: the default 0 gives way to a stored value, and the columns come
 * last so that nothing in `details` can override them.
 */
const toStore = ({ id, name, sortValue, details }: StoreRow): ComStore => ({
  phoneShowInWechatShop: 0,
  ...JSON.parse(details),
  id,
  storeName: name,
  showOrder: sortValue,
})

function findStores(call: Call) {
  // `id > 0` is 0 for the public store and 1 for the others, which puts it first whatever its sort
  // value.
  const sql = `SELECT * FROM stores WHERE instr(name, ?) AND ${within(askedScope(call), 'id')}
    ORDER BY id > 0, sortValue, id`
  const found = call.db.all<StoreRow>(sql, call.input.text('searchKey'))
  const { input } = call
  // `queryAll` makes the page as long as the result, so everything fits on one.
  const asked = paging(input.number('page'), input.flag('queryAll') ? found.length : undefined)
  return { rows: sliceOf(found, asked), count: found.length, asked }
}

/**
 * Gives back the id of a shop that the user may change. Shop 0 is refused even to those whose
 * scope covers it.
 */
function checkMayKeep({ db, user }: Call, id: number): number {
  if (id === 0) refuse('公共门店不能修改或删除')
  if (!isWithin(user.scope.edit, id)) refuse('没有修改其他门店的权限')
  return findEntry<StoreRow>(db, STORES, id).id
}

function saveStore(call: Call) {
  const { db, input } = call
  const sent = input.json<Partial<ComStore>>(
    {
      id: 'number',
      storeName: 'text',
      showOrder: 'number',
      phone: 'text',
      address: 'text',
      provinceId: 'number',
      cityId: 'number',
      countyId: 'number',
      longitude: 'number',
      latitude: 'number',
      phoneShowInWechatShop: 'number',
    },
    'strComStoreVO',
  )
  // `details` is written as a whole, and `JSON.stringify` leaves out undefined members. A phone
  // that is not sent is therefore removed from a stored shop, not kept.
  const { phone, phoneShowInWechatShop, provinceId, cityId, countyId, address } = sent
  const place = {
    provinceId,
    cityId,
    countyId,
    address,
    longitude: sent.longitude,
    latitude: sent.latitude,
  }
  // Compares with null so that an id of 0 reaches `checkMayKeep` and is refused. A plain test for
  // truth would take it for a new shop.
  const id = sent.id == null ? undefined : checkMayKeep(call, Number(sent.id))
  const saved = storeEntry<StoreRow>(
    db,
    STORES,
    { id, name: sent.storeName ?? '' },
    {
      sortValue: Number(sent.showOrder) || refuse('排序值须为正整数'),
      details: JSON.stringify({ phone, phoneShowInWechatShop, ...place }),
    },
  )
  // Without a warehouse, a new store could not sell.
  const openWarehouse =
    'INSERT OR IGNORE INTO storehouses (name, storeId, administratorId) VALUES (?, ?, ?)'
  // A new shop named 城东 gets the warehouse 城东仓库, with the user who saved it as administrator.
  if (!id) db.run(openWarehouse, `${saved.name}仓库`, saved.id, call.user.id)
  return ok(toStore(saved))
}

function deleteStore(call: Call) {
  const { db } = call
  const id = checkMayKeep(call, call.input.requiredNumber('id'))
  // The steps stop at the first that fails, so a shop that still has staff keeps its warehouses.
  // These go before the shop because they refer to it.
  const isDeleted =
    !db.value(STORES.usedBy, { id }) &&
    db.deleteUnlessUsed('storehouses', 'storeId', id) &&
    db.deleteUnlessUsed('stores', 'id', id)
  return isDeleted ? ok(undefined, '删除成功') : refuse('删除失败，不能删除已被使用的门店！')
}

function readStore({ db, input, user }: Call) {
  const store = findEntry<StoreRow>(db, STORES, input.requiredNumber('id'))
  if (!isWithin(user.scope.view, store.id)) refuse('没有查看其他门店的权限')
  // Both arguments become part of the SQL text and must be names written in code; only the shop's
  // id is bound.
  const listOf = (table: string, name = 'name') =>
    db.all(
      `SELECT id, name AS ${name} FROM ${table} WHERE storeId = ? ORDER BY showOrder, id`,
      store.id,
    )
  return ok({
    comStore: toStore(store),
    accountList: listOf('accounts'),
    storeHouseList: listOf('storehouses', 'storehouseName'),
    storeUserList: db.all('SELECT id, name AS realName FROM staff WHERE homeStoreId = ?', store.id),
  })
}

/**
 * Asked for by the calls on a single shop and its name. The two lists go without it.
 */
const RIGHT = 'companyConfigView'

export const storeEndpoints = [
  endpoint('/admin/comstore/comStoreListJSON.ac', (call) => {
    const { rows, count, asked } = findStores(call)
    return rowsPage(rows.map(toStore), count, asked)
  }),
  endpoint('/admin/comstore/comStoreSelectListJSON.ac', (call) => {
    const { rows, count, asked } = findStores(call)
    const options = rows.map(({ id, name }): ComStoreOption => ({ val: id, text: name }))
    // `currentPage` is set after the spread, so it holds the page asked for whatever
    // `optionListPage` returns.
    return { ...optionListPage(options, count, asked), currentPage: asked.page }
  }),
  endpoint('/admin/comstore/storeNameIsUnique.ac', RIGHT, ({ db, input }) => ({
    isValid: isNameFree(db, STORES, {
      id: input.number('storeId') ?? -1,
      name: input.text('storeName'),
    }),
  })),
  endpoint('/admin/comstore/comStoreSaveOrUpdate.ac', RIGHT, saveStore),
  endpoint('/admin/comstore/comStoreDelete.ac', RIGHT, deleteStore),
  endpoint('/admin/comstore/getComStoreDetail.ac', RIGHT, readStore),
]
