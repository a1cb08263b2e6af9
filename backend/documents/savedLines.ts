/*
 * Joins the stored lines of a document with the present facts of their goods, units and batches,
 * in the order of the lines. Amounts, prices and the rate come from the line as it was saved,
 * while names, pictures and stock are read anew.
 */
import type { SavedLine } from '@/domain/lines/rules/savedLines'
import { readBatchStock } from '../books/stock'
import type { StoredDocument, StoredLine } from '../books/types'
import type { User } from '../frame/area'
import type { Database } from '../frame/database'
import { refuse } from '../frame/replies'
import { goodsUnitRows, unitKey } from '../lines/offers'

function batchOf(db: Database, { batchId, lineStorehouseId, ...draft }: StoredLine) {
  if (!batchId) return undefined
  // A date kept on the line wins over the batch's own, which only fills in where the line has
  // none.
  const sql = `
    SELECT batchSn, coalesce(:produceDate, produceDate) AS produceDate,
      coalesce(:expireDate, expireDate) AS expireDate
    FROM batches WHERE id = :batchId`
  const { produceDate, expireDate } = draft
  const batch = db.get<Pick<SavedLine, 'batchSn' | 'produceDate' | 'expireDate'>>(sql, {
    batchId,
    produceDate,
    expireDate,
  })
  return { ...batch, batchId, batchStored: readBatchStock(db, batchId, lineStorehouseId).number }
}

/** A document's lines with the facts of their goods. */
export function savedLines(db: Database, order: StoredDocument, user: User) {
  const goodsIds = order.lines.map((line) => line.goodsId)
  const rows = goodsUnitRows(db, goodsIds, { user, storehouseId: order.storehouseId ?? undefined })
  // Keyed by goods and unit together, since the same goods may be on the order in several units.
  const byUnit = new Map(rows.map((row) => [unitKey(row.goodId, row.unitId), row]))
  return order.lines.map((line) => {
    const { id, rate, unitQuantity, quantity, price, discount, truePrice, trueAmount, remark } =
      line
    // One line whose goods or unit is gone refuses the whole document.
    const row = byUnit.get(unitKey(line.goodsId, line.unitId)) ?? refuse('单据中有商品已被删除')
    const { goodId, spuId, goodsSn, specs, skuProperty, categoryIds, number } = row
    const { unitId, main, mainUnitName, batchEnable, serialnoEnable } = row
    // A line without a batch spreads `undefined` at the end, which adds no batch fields at all.
    return {
      id,
      rate,
      unitQuantity,
      quantity,
      price,
      discount,
      truePrice,
      trueAmount,
      remark,
      goodId,
      spuId,
      goodsSn,
      specs,
      skuProperty,
      categoryIds,
      number,
      unitId,
      main,
      mainUnitName,
      batchEnable,
      serialnoEnable,
      goodName: row.name,
      imgUrl: row.imagine,
      unit: row.unitName,
      ...batchOf(db, line),
    }
  })
}
