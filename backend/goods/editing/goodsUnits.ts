/*
 * Answers questions the goods editor asks about units before a change: which units and conversions
 * exist, and whether a unit or the whole goods item is already in use. Two of the checks start
 * from a goodsUnits record id, which reachOfUnit widens to the unit and the ids of the item's
 * SKUs; the check for unfinished business starts from a goods number. The handlers then test those
 * SKUs one by one and stop at the first hit. Nothing is written here, so a check only describes
 * the moment of the call.
 */
import { readUnitRecords } from './readSpu'
import type { UnitRelation } from '@/domain/goods/types/units'
import { hasBusinessData, hasStock } from '../../books/stock'
import { STATE } from '../../books/types'
import { endpoint } from '../../frame/area'
import type { Database } from '../../frame/database'
import { ok, refuse } from '../../frame/replies'
import { findGoodsBySn, skuIdsOf } from '../../books/catalogue/read'

/** All SKUs of a goods item have the same units, so a change of one concerns them all. */
function reachOfUnit(db: Database, recordId: number) {
  const sql =
    'SELECT spuId, unitId FROM goodsUnits JOIN skus ON skus.id = goodsId WHERE goodsUnits.id = ?'
  // The join finds the goods item through the SKU that owns the record. An unknown id ends in a
  // refusal, so the next line can rely on both fields.
  const unit = db.get<{ spuId: number; unitId: number }>(sql, recordId) ?? refuse('单位不存在')
  return { unitId: unit.unitId, goodsIds: skuIdsOf(db, [unit.spuId]) }
}

/** A draft or an open count names it, or a sale that still waits for its store-out. */
function hasUnfinishedBusiness(db: Database, goodsId: number): boolean {
  // A booked line counts only if it is deferred and not fully settled. With quantity 10, outNumber
  // 4 and inNumber 0 the sum 4 is below 10 and the SKU is held; at 10 it is free. In SQLite, CROSS
  // JOIN also fixes the order of the loops, so the lines of the SKU are read before their
  // documents.
  const sql = `
    SELECT 1 FROM orderLines CROSS JOIN documents ON documents.id = documentId
    WHERE goodsId = ? AND (state = ? OR (state = ? AND isDeferred AND outNumber + inNumber < quantity))
    UNION ALL SELECT 1 FROM openCountLines WHERE goodsId = ?`
  return db.get(sql, goodsId, STATE.draft, STATE.booked, goodsId) !== undefined
}

export const goodsUnitEndpoints = [
  endpoint('/admin/inner/goods/unit/mianDeputy/getGoodsUnit.ac', ({ db, input, user }) => {
    return ok(readUnitRecords(db, user, input.requiredNumber('goodsId')))
  }),

  endpoint('/admin/inner/goods/unit/related/getAllGoodsUnitRelated.ac', ({ db, input }) => {
    // The names are swapped on purpose: rate in the reply is the step to unitTo, while the
    // record's own rate goes out as mainRate. Units without a next unit are left out.
    const sql = `
      SELECT unitId AS unitFrom, unitTo, switchRate AS rate, rate AS mainRate, goodsSn
      FROM goodsUnits JOIN skus ON skus.id = goodsId
      WHERE goodsSn = ? AND unitTo IS NOT NULL ORDER BY goodsUnits.position`
    return ok(db.all<UnitRelation>(sql, input.text('goodsSn')))
  }),

  endpoint('/admin/inner/goods/unit/mianDeputy/checkIsDeleteGoodsUnit.ac', ({ db, input }) => {
    const { unitId, goodsIds } = reachOfUnit(db, input.requiredNumber('id'))
    // Passing unitId narrows the question to this unit; the next endpoint leaves it out and asks
    // about the SKU as a whole.
    const isUsed = goodsIds.some((goodsId) => hasBusinessData(db, goodsId, unitId))
    return isUsed ? refuse('该单位已发生业务数据') : ok()
  }),

  endpoint('/admin/inner/goods/unit/mianDeputy/checkGoodsUnit.ac', ({ db, input }) => {
    const { goodsIds } = reachOfUnit(db, input.requiredNumber('id'))
    return ok({
      hasBusinessDataForAnyGoodsSns: goodsIds.some((goodsId) => hasBusinessData(db, goodsId)),
      hasStoredData: goodsIds.some((goodsId) => hasStock(db, goodsId)),
    })
  }),

  endpoint(
    '/admin/inner/goods/unit/mianDeputy/checkUnfinishedBusinessForMainUnit.ac',
    ({ db, input }) => {
      const { spuId } = findGoodsBySn(db, input.text('goodsSn')) ?? refuse('商品不存在')
      const isHeld = skuIdsOf(db, [spuId]).some((goodsId) => hasUnfinishedBusiness(db, goodsId))
      return isHeld ? refuse('该商品存在未完成的单据') : ok()
    },
  ),
]
