/*
 * Applies one change to many goods items at once: putting them on or off sale, deleting them,
 * replacing their categories, or repricing them with a remark. Requests name SKUs, and `touch`
 * turns these into the ids of their goods items, stamps the items and raises the lock versions
 * before the change is made. From there on the work covers whole goods items, including SKUs that
 * were not listed. `handlers` ties the paths to these functions, and all of them ask for the right
 * `goodsManEdit`.
 */
import {
  type BatchGoods,
  type AdjustedPriceEntry,
  type BatchPriceRequest,
  type FixedPriceEntry,
  type CategoryChange,
  UNCLASSIFIED,
} from '@/domain/goods/types/list'
import { type Call, endpoint } from '../../frame/area'
import { ok, refuse } from '../../frame/replies'
import { changePrices } from './bulkPrices'
import { clearingLastPrices } from '../lastPrices'
import { raiseLockVersions, skuIdsOf } from '../../books/catalogue/read'
import { type Database, IN_LIST } from '../../frame/database'
import { needed, type Shape } from '../../frame/shapes'
import { deleteGoods } from './storeGoods'

/** Takes the goods items of these SKUs in hand: an editor that is open on one must start again. */
function touch(db: Database, goods: { id: number }[]): number[] {
  // Several listed SKUs can belong to one goods item, so DISTINCT keeps it from being handled
  // twice.
  const sql = `SELECT DISTINCT spuId FROM skus WHERE id ${IN_LIST}`
  const spuIds = db
    .all<{ spuId: number }>(sql, JSON.stringify(goods.map(({ id }) => id)))
    .map(({ spuId }) => spuId)
  // Refuses only if none of the SKUs is found. Unknown ids among known ones simply drop out.
  if (spuIds.length === 0) refuse('商品不存在')
  db.run(`UPDATE spus SET updateTime = ? WHERE id ${IN_LIST}`, Date.now(), JSON.stringify(spuIds))
  raiseLockVersions(db, skuIdsOf(db, spuIds))
  return spuIds
}

const touchListed = ({ db, input }: Call) =>
  touch(db, input.jsonList<BatchGoods>({ id: 'number', goodsSn: 'text' }, 'goodsList'))

const setOnSale = (isOnSale: boolean) => (call: Call) => {
  // The condition is on `spuId`, so listing one size of a shirt switches all its sizes.
  const sql = `UPDATE skus SET isOnSale = ? WHERE spuId ${IN_LIST}`
  call.db.run(sql, isOnSale, JSON.stringify(touchListed(call)))
  return ok()
}

function remove(call: Call) {
  // `touchListed` has collected every goods item before the first deletion, while the SKU rows it
  // searches are still there.
  for (const spuId of touchListed(call)) deleteGoods(call.db, spuId)
  return ok()
}

const CATEGORY_CHANGE_SHAPE: Shape<CategoryChange> = {
  id: 'number',
  categoryId: 'number',
  categoryIds: needed(['number']),
}

function replaceCategories({ db, input }: Call) {
  for (const change of input.jsonList<CategoryChange>(CATEGORY_CHANGE_SHAPE)) {
    // One change names one SKU, so `touch` returns exactly one goods item here or refuses.
    const [spuId] = touch(db, [change])
    db.run('DELETE FROM spuCategories WHERE spuId = ?', spuId)
    // Having no row in `spuCategories` stands for unclassified, so that id is dropped. Positions
    // are counted after the filter and run from 0 without a gap.
    const categoryIds = change.categoryIds.filter((id) => id !== UNCLASSIFIED)
    categoryIds.forEach((categoryId, position) => {
      if (!db.get('SELECT 1 FROM categories WHERE id = ?', categoryId)) refuse('分类不存在')
      db.insert('spuCategories', { spuId, categoryId, position })
    })
  }
  return ok()
}

/**
 * Describes fixed and adjusted entries in one shape, because both pricing paths share `reprice`.
 */
const BATCH_PRICE_REQUEST_SHAPE: Shape<BatchPriceRequest<FixedPriceEntry & AdjustedPriceEntry>> = {
  lstGoods: [{ id: 'number', goodsSn: 'text' }],
  remark: 'text',
  isCoverRemark: 'number',
  priceList: needed([
    {
      priceType: 'number',
      priceNew: 'number',
      oldPriceType: 'number',
      calculateType: 'value',
      adjustPrice: 'number',
      synUnitPrice: 'number',
    },
  ]),
}

function reprice(call: Call) {
  const { db, input } = call
  const request = input.jsonWith<BatchPriceRequest>(BATCH_PRICE_REQUEST_SHAPE, 'lstGoods')
  const spuIds = touch(db, request.lstGoods)
  clearingLastPrices(call, () => changePrices(call, skuIdsOf(db, spuIds), request))
  if (request.remark || request.isCoverRemark) {
    // Without the cover flag 'old' and 'new' become 'old new'; with it only 'new' remains.
    // Covering with no remark clears the field, and `trim` removes the joining space when one side
    // is empty.
    const sql = `UPDATE spus SET remark = trim(iif(?, '', remark) || ' ' || ?) WHERE id ${IN_LIST}`
    db.run(sql, request.isCoverRemark, request.remark ?? '', JSON.stringify(spuIds))
  }
  return ok()
}

const handlers = {
  '/admin/inner/goods/batchDisableGoods.ac': setOnSale(false),
  '/admin/inner/goods/batchEableGoods.ac': setOnSale(true),
  '/admin/inner/goods/batchDeleteGoods.ac': remove,
  '/admin/inner/goods/batchEditGoodsCategories.ac': replaceCategories,
  '/admin/inner/goods/batchEditGoodsFixPriceAndClientItem.ac': reprice,
  '/admin/inner/goods/batchEditGoodsAdjustPriceAndClientItem.ac': reprice,
}

export const batchEndpoints = Object.entries(handlers).map(([path, handle]) =>
  endpoint(path, 'goodsManEdit', handle),
)
