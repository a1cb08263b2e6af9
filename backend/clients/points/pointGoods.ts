/*
 * Shows which goods earn points under a rule and lets the shop change that. Goods earn by default:
 * only the exceptions are stored, one row in goodsWithoutPoints for each rule and SKU. The
 * endpoints count by category, list the goods and edit the exceptions, and they share the SQL
 * conditions below, so a category means the same in each of them.
 */
import type { PointCategory, PointGoods } from '@/features/clients/types'
import { getCategoryChildIds } from '@/foundation/core/collections/categories'
import { endpoint } from '../../frame/area'
import type { Database } from '../../frame/database'
import { ok, paging, rowsPage, sliceOf } from '../../frame/replies'
import { idsIn } from '../../books/catalogue/search'
import { POINT_RIGHT, readRule } from './pointRules'

/**
 * The id -1 is what `IN_CATEGORIES` gives to goods without a category, so this entry can be
 * counted like a real one.
 */
const NO_CATEGORY = { id: -1, pid: 0, name: '未分类' }

/**
 * The LEFT JOIN keeps goods without a category. Goods in two of the categories asked for still
 * appear once, since IN only tests membership.
 */
const IN_CATEGORIES = `spuId IN (
  SELECT spus.id FROM spus LEFT JOIN spuCategories ON spuId = spus.id
  WHERE coalesce(categoryId, -1) IN (SELECT value FROM json_each(:categoryIds)))`

/**
 * The bare `id` is that of the row in the outer query, so this fits only queries whose `id` is a
 * SKU's.
 */
const IS_LEFT_OUT = 'id IN (SELECT goodsId FROM goodsWithoutPoints WHERE pointRuleId = :ruleId)'

/**
 * The chosen name goes into the SQL text, where a parameter can't stand, so only names from this
 * list may get there.
 */
const SORT_COLUMNS = ['name', 'tradePrice']

/** A goods item counts as earning points when all its SKUs do. */
function countsOf(db: Database, ruleId: number, categoryIdsStr: string) {
  // `max` is 1 as soon as one SKU is left out. Of two items, one with 3 SKUs that all earn and one
  // with 1 of its 2 left out, spuCount is 2 and spuClientPointGoodsNum is 1.
  const sql = `
    SELECT count(*) AS spuCount, total(NOT isLeftOut) AS spuClientPointGoodsNum
    FROM (SELECT max(${IS_LEFT_OUT}) AS isLeftOut FROM skus WHERE ${IN_CATEGORIES} GROUP BY spuId)`
  const params = { ruleId, categoryIds: idsIn(categoryIdsStr) }
  return db.get<Pick<PointCategory, 'spuCount' | 'spuClientPointGoodsNum'>>(sql, params)
}

export const pointGoodsEndpoints = [
  endpoint('/admin/consumerpoint/goods/getClientPointCategory.ac', POINT_RIGHT, ({ db, input }) => {
    const ruleId = input.requiredNumber('pointRuleId')
    const all = db.all<typeof NO_CATEGORY>(
      'SELECT id, pid, name FROM categories ORDER BY showOrder, id',
    )
    const topLevel = [...all.filter(({ pid }) => pid === 0), NO_CATEGORY]
    const asked = paging(input.number('page'))
    // Only top-level categories are listed, but the counts take in their child categories, which
    // are looked up in the full list.
    const rows = sliceOf(topLevel, asked).map(({ id, name }) => ({
      id,
      name,
      ...countsOf(db, ruleId, getCategoryChildIds(all, id)),
    }))
    return ok(rowsPage(rows, topLevel.length, asked))
  }),

  endpoint('/admin/consumerpoint/goods/getClientPointGoods.ac', POINT_RIGHT, ({ db, input }) => {
    // Anything else sorts by id. The id also breaks ties, so goods with the same price don't
    // change pages between requests.
    const column = SORT_COLUMNS.find((name) => name === input.text('sidx')) ?? 'id'
    const goods = db.all<PointGoods>(
      `SELECT id AS goodId, name, goodsSn, imgUrl, tradePrice, NOT ${IS_LEFT_OUT} AS clientPointState
       FROM goods WHERE ${IN_CATEGORIES}
       ORDER BY ${column} ${input.text('sord') === 'desc' ? 'DESC' : 'ASC'}, id`,
      {
        ruleId: input.requiredNumber('pointRuleId'),
        categoryIds: idsIn(input.text('categoryIdsStr')),
      },
    )
    const asked = paging(input.number('page'))
    return rowsPage(sliceOf(goods, asked), goods.length, asked)
  }),

  endpoint('/admin/inner/goods/getAllQueryIds.ac', ({ db, input }) => {
    const categoryIds = idsIn(input.text('categoryIdsStr'))
    return ok(db.all(`SELECT id FROM skus WHERE ${IN_CATEGORIES}`, { categoryIds }))
  }),

  endpoint('/admin/consumerpoint/goods/updateClientPointGoods.ac', POINT_RIGHT, ({ db, input }) => {
    const { id: ruleId } = readRule(db, input.requiredNumber('ruleId'))
    // Applying points means deleting the exception, so doing it twice does no harm.
    const apply = 'DELETE FROM goodsWithoutPoints WHERE pointRuleId = ? AND goodsId = ?'
    // Selecting from skus means that an unknown id inserts nothing.
    const unapply = 'INSERT OR IGNORE INTO goodsWithoutPoints SELECT ?, id FROM skus WHERE id = ?'
    for (const id of input.list('applyGoodsIds')) db.run(apply, ruleId, Number(id))
    // Runs after the deletions, so an id sent in both lists ends up without points.
    for (const id of input.list('unapplyGoodsIds')) db.run(unapply, ruleId, Number(id))
    return ok()
  }),
]
