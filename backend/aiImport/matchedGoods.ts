/*
 * Finds goods by name, goods number or barcode and builds the records an import links its rows to.
 * Each list of texts becomes a query for goods ids, the ids are merged, and readMatchedGoods turns
 * them into full records. The same reader also answers after goods were stored, but there the
 * units keep the fields that a query's reply drops.
 */
import type { SentGoods } from '@/features/aiImport/recordTypes'
import type { Flag } from '@/domain/goods/types'
import type { SkuOption } from '@/domain/goods/types/list'
import type { UnitRelation } from '@/domain/goods/types/units'
import type { Call } from '../frame/area'
import { IN_LIST } from '../frame/database'
import { refuse } from '../frame/replies'
import { readSkuOptions } from '../goods/skuOptions'

interface SpuRow {
  id: number
  name: string
  skuEnable: Flag
  serialnoEnable: Flag
  skuPriceEnable: Flag
  imgUrl: string
}

/** Goods items with all their units, as an import links its rows to them. */
export function readMatchedGoods({ db, user }: Pick<Call, 'db' | 'user'>, spuIds: number[]) {
  const ids = JSON.stringify(spuIds)
  const optionsOf = readSkuOptions(db, user, spuIds)
  // The unit relations of the first SKU by position stand for the whole goods item.
  const relationsOf = (spuId: number) =>
    db.all<UnitRelation>(
      `SELECT unitId AS unitFrom, unitTo, switchRate AS rate, goodsSn
       FROM goodsUnits JOIN skus ON skus.id = goodsId
       WHERE unitTo IS NOT NULL
         AND goodsId = (SELECT id FROM skus WHERE spuId = ? ORDER BY position LIMIT 1)
       ORDER BY goodsUnits.position`,
      spuId,
    )
  const sql = `
    SELECT id, name, skuEnable, serialnoEnable, skuPriceEnable,
      (SELECT imgUrl FROM goods WHERE spuId = spus.id ORDER BY position LIMIT 1) AS imgUrl
    FROM spus WHERE id ${IN_LIST}`
  return db.all<SpuRow>(sql, ids).map(({ id: spuId, ...spu }): SentGoods => {
    // One option on sale is enough: states 0 and 1 give 1, and a goods item without options gives
    // 0.
    const optionList = optionsOf(spuId)
    return {
      spuId,
      ...spu,
      optionList,
      goodsUnitRelatedList: relationsOf(spuId),
      isOnSale: optionList.some(({ isOnSale }) => isOnSale) ? 1 : 0,
    }
  })
}

/**
 * The keys are the request's field names, and each text stops right before the IN list that
 * findMatchedGoods appends. Barcodes are sought on units and on the goods item itself.
 */
const LISTS = {
  names: 'SELECT id FROM spus WHERE name',
  goodsSns: 'SELECT spuId FROM skus WHERE goodsSn',
  barCodes: `SELECT spuId FROM (
    SELECT spuId, barCode FROM goodsUnits JOIN skus ON skus.id = goodsId
    UNION ALL SELECT id, spuBarCode FROM spus) WHERE barCode`,
}

/** What the query says of a unit is less than what the goods item's own record does. */
function toFoundUnit(option: SkuOption) {
  // The underscored names serve only to keep these four fields out of the rest.
  const { goodId: _sku, unitName: _name, rate: _rate, isOnSale: _state, ...unit } = option
  return unit
}

/** Goods that any of the texts names, stopped ones too. It does not say which one did. */
export function findMatchedGoods(call: Call) {
  const { db, input } = call
  const sought = Object.entries(LISTS).map(([name, sql]) => ({ texts: input.list(name), sql }))
  const found = sought
    .filter(({ texts }) => texts.length > 0)
    .map(({ texts, sql }) =>
      db.all<{ id: number }>(
        `SELECT id FROM spus WHERE id IN (${sql} ${IN_LIST})`,
        JSON.stringify(texts),
      ),
    )
  // Empty lists were dropped before, so names with two empty lists count as one way of matching.
  // Two filled lists need orQuery.
  if (found.length > 1 && !input.flag('orQuery')) refuse('只能按一种方式匹配商品')
  // Goods found both by name and by barcode appear once.
  const ids = new Set(found.flat().map(({ id }) => id))
  return readMatchedGoods(call, [...ids]).map(({ optionList, ...goods }) => ({
    ...goods,
    optionList: optionList.map(toFoundUnit),
  }))
}
