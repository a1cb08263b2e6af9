import { type Area, endpoint } from '../../frame/area'
import { commitCount, revokeCount } from './commit'
import * as counting from './counting'
import * as goods from './goodsRows'
import { insertSku } from './quickAdd'
import { countsSchema } from './records'
import { getCount, getLastCount, listCounts, listDetailRows } from './results'
import { seedCounts } from './seed'

const path = (action: string) => `/admin/inner/storehouse/${action}.ac`

const FOR_ALL_WHO_COUNT = {
  storeOrderListJSON: listCounts,
  storeOrderGet: getCount,
  storeOrderDetailListJSON: listDetailRows,
  getLastStoredOrder: getLastCount,

  storeOrderSaveInit: counting.startCount,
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

  storeOrderDetailGetMore: goods.listCountedLines,
  storeOrderCategoryTotals: goods.listCategoryTotals,
  queryNotStoredGoodsCount: goods.countNotCounted,
  queryNotStoredGoodsList: goods.listNotCounted,
}

/** A count is a draft in the books, with its sub-orders beside it, until its commit gives it lines. */
export const countsArea: Area = {
  schema: countsSchema,
  seed: seedCounts,
  endpoints: [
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
