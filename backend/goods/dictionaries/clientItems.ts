/*
 * Keeps the classes that clients are sorted into, each with a switch for its own price. Names go
 * through the shared name table helpers, which need the description in CLIENT_ITEMS. Entries with
 * a sysType other than 0 are built in: they keep their name and cannot be deleted, but their price
 * switch can change.
 */
import type { ClientItem } from '@/domain/goods/types'
import { endpoint } from '../../frame/area'
import { ok, refuse } from '../../frame/replies'
import { deleteEntry, findEntry, isNameFree, storeEntry, type NameTable } from '../../frame/names'
import type { Shape } from '../../frame/shapes'

const CLIENT_ITEMS: NameTable = {
  table: 'clientItems',
  noun: '客户分类',
  maxLength: 30,
  usedBy: 'SELECT 1 FROM clients WHERE clientItem = :id LIMIT 1',
}

const RIGHT = 'clientItemView'

const CLIENT_ITEM_SHAPE: Shape<ClientItem> = {
  id: 'number',
  name: 'text',
  priceStatus: 'number',
  sysType: 'number',
}

export const clientItemEndpoints = [
  endpoint('/admin/inner/client/item/getAllClientItems.ac', ({ db, input }) => {
    // With the flag off, NOT ? is true and every class is listed. With it on, only those with a
    // price are.
    const sql = 'SELECT * FROM clientItems WHERE priceStatus = 1 OR NOT ? ORDER BY showOrder, id'
    return db.all<ClientItem>(sql, input.flag('priceEnable'))
  }),
  endpoint('/admin/inner/client/item/itemNameIsUnique.ac', ({ db, input }) => {
    const naming = { id: input.number('clientItemId'), name: input.text('newName') }
    return { isValid: isNameFree(db, CLIENT_ITEMS, naming) }
  }),
  endpoint('/admin/inner/client/item/clientItemSaveOrUpdate.ac', RIGHT, ({ db, input }) => {
    const id = input.number('id')
    const stored = id ? findEntry<ClientItem>(db, CLIENT_ITEMS, id) : undefined
    // A new name for a built-in class is passed over without a refusal.
    const name = stored?.sysType ? stored.name : input.text('name')
    const priceStatus = Number(input.flag('priceStatus'))
    return ok(storeEntry<ClientItem>(db, CLIENT_ITEMS, { id, name }, { priceStatus }))
  }),
  endpoint('/admin/inner/client/item/clientItemDelete.ac', RIGHT, ({ db, input }) => {
    const { id, sysType } = findEntry<ClientItem>(db, CLIENT_ITEMS, input.requiredNumber('id'))
    if (sysType !== 0) refuse('系统内置的客户分类不能删除')
    deleteEntry(db, CLIENT_ITEMS, id)
    // Prices set for the class go with it, or they would point to an id that is gone.
    db.run('DELETE FROM goodsClientPrices WHERE clientItemId = ?', id)
    return ok()
  }),
  endpoint('/admin/inner/client/item/savePriceStatus.ac', RIGHT, ({ db, input }) => {
    for (const { id, priceStatus } of input.jsonList<ClientItem>(
      CLIENT_ITEM_SHAPE,
      'clientItems',
    )) {
      // Only the switch is written. The other members of each entry are ignored.
      db.update('clientItems', id, { priceStatus: priceStatus === 1 })
    }
    return ok()
  }),
]
