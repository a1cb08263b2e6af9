/*
 * Binds the handlers for stock counts to their addresses and to the right each address asks for,
 * and passes them on with the tables and sample data as one area. The two maps below become
 * endpoints by their keys, while commit, revoke and the goods lookups are listed by hand.
 * Beginning and reading a count is open to either of two rights, working on one takes
 * storeOrderEdit, and committing or revoking takes storeOrderConfirm.
 */
import { type Area, endpoint } from '../../frame/area'
import { commitCount, revokeCount } from './commit'
import * as counting from './counting'
import * as goods from './goodsRows'
import { insertSku } from './quickAdd'
import { countsSchema } from './records'
import { getCount, getLastCount, listCounts, listDetailRows } from './results'
import { seedCounts } from './seed'

/**
 * A map's key becomes the last part of the address, so storeOrderGet answers at
 * /admin/inner/storehouse/storeOrderGet.ac. Renaming a key changes what clients must call.
 */
const path = (action: string) => `/admin/inner/storehouse/${action}.ac`

/** Also for who may only commit. A count that is begun is empty. */
const FOR_ALL = {
  storeOrderListJSON: listCounts,
  storeOrderGet: getCount,
  storeOrderDetailListJSON: listDetailRows,
  getLastStoredOrder: getLastCount,
  storeOrderSaveInit: counting.startCount,
  storeOrderDetailGetMore: goods.listCountedLines,
  queryNotStoredGoodsCount: goods.countNotCounted,
}

/**
 * Mapped with storeOrderEdit alone, so a user who holds just storeOrderConfirm is kept out. Moving
 * a row to FOR_ALL opens it to that user too.
 */
const FOR_ALL_WHO_COUNT = {
  copyStoreOrder: counting.copyCount,
  storeOrderTmpSaveDraft: counting.saveDraft,
  orderDelete: counting.deleteCount,
  createStoreOrderAffiliation: counting.createSubOrder,
  deleteStoreOrderAffiliation: counting.deleteSubOrder,

  storeOrderDetailSave: counting.saveLines,
  storeOrderDetailDelete: counting.deleteLines,
  storeOrderDetailGoodsDelete: counting.deleteGoods,
  storeOrderGoodsSnSave: counting.saveSerialNos,
  storeGoods: counting.countTheRest,
  deletePresentOrderDetailTmp: counting.discardChanges,

  storeOrderCategoryTotals: goods.listCategoryTotals,
  queryNotStoredGoodsList: goods.listNotCounted,
}

/** A count is a draft in the books, with its sub-orders beside it, until its commit gives it lines. */
export const countsArea: Area = {
  schema: countsSchema,
  seed: seedCounts,
  endpoints: [
    ...Object.entries(FOR_ALL).map(([action, handle]) =>
      endpoint(path(action), ['storeOrderEdit', 'storeOrderConfirm'], handle),
    ),
    ...Object.entries(FOR_ALL_WHO_COUNT).map(([action, handle]) =>
      endpoint(path(action), 'storeOrderEdit', handle),
    ),
    endpoint(path('confirmStoreOrder'), 'storeOrderConfirm', commitCount),
    endpoint(path('destroyStoreOrder'), 'storeOrderConfirm', revokeCount),
    endpoint(
      '/admin/inner/goods/goodsListWithOrderDetailCount.ac',
      'storeOrderEdit',
      goods.listPickerGoods,
    ),
    endpoint(
      '/admin/inner/goods/unit/mianDeputy/getGoodsUnitByGoodsSn.ac',
      'storeOrderEdit',
      goods.listUnitsOfGoods,
    ),
    endpoint('/admin/inner/goods/getAllGoodsSkus.ac', 'storeOrderEdit', goods.listAllUnits),
    endpoint('/admin/inner/goods/goodsSkuInsert.ac', 'goodsManEdit', insertSku),
  ],
}
