/*
 * Tells which goods a coupon is limited to, counted by category or listed singly. The chosen SKU
 * ids come from a stored coupon or from the request and reach SQL as one JSON list. countsOf then
 * finds, for each category on the page, how many goods it has and how many of them are chosen.
 */
import type { CouponCategory } from '@/features/marketing/coupons/types'
import { getCategoryChildIds } from '@/foundation/core/collections/categories'
import { idsIn } from '../../books/catalogue/search'
import { type Call, endpoint } from '../../frame/area'
import type { Database } from '../../frame/database'
import { paging, rowsPage, sliceOf } from '../../frame/replies'
import { goodsOfCoupon } from '../../lines/coupons'

const SINGLE_ITEMS = 1
/**
 * Closes the list of categories. Its id is not a number, by which listCategories knows to count
 * goods that are in no category.
 */
const NO_CATEGORY = { id: '' as const, name: '未分类' }

/** Goods with specs count once, unless their SKUs are listed singly. */
function countsOf(db: Database, categoryIds: string | undefined, chosen: string, showType: number) {
  const isInCategory = categoryIds
    ? 'spuId IN (SELECT spuId FROM spuCategories WHERE categoryId IN (SELECT value FROM json_each(:categoryIds)))'
    : 'spuId NOT IN (SELECT spuId FROM spuCategories)'
  // The inner query makes one row per spuId or per SKU. min leaves isChosen at 1 if every SKU of
  // the group is chosen: with two of three chosen, the goods add 1 to goodsNum and 0 to
  // couponGoodsNum. total gives 0 where there are no rows, while sum would give NULL.
  const sql = `
    SELECT count(*) AS goodsNum, total(isChosen) AS couponGoodsNum FROM (
      SELECT min(id IN (SELECT value FROM json_each(:chosen))) AS isChosen FROM skus
      WHERE ${isInCategory} GROUP BY ${showType === SINGLE_ITEMS ? 'id' : 'spuId'})`
  return db.get<Pick<CouponCategory, 'goodsNum' | 'couponGoodsNum'>>(sql, {
    chosen,
    categoryIds: categoryIds ?? '',
  })
}

function listCategories({ db, input }: Call) {
  const all = db.all<{ id: number; pid: number; name: string }>(
    'SELECT id, pid, name FROM categories ORDER BY showOrder, id',
  )
  // Top-level categories get a row; those beneath them are counted in through getCategoryChildIds.
  const listed = [...all.filter(({ pid }) => pid === 0), NO_CATEGORY]
  const couponId = input.number('couponId')
  // A couponId outweighs the goodsIds sent with it. A coupon without a goods limit counts as
  // having none chosen.
  const chosen = JSON.stringify(
    couponId ? (goodsOfCoupon(db, couponId) ?? []) : input.list('goodsIds').map(Number),
  )
  const asked = paging(input.number('page'))
  const rows = sliceOf(listed, asked).map(({ id, name }) => {
    const ids = id === '' ? undefined : idsIn(getCategoryChildIds(all, id))
    return { id, name, ...countsOf(db, ids, chosen, input.number('showType') ?? 0) }
  })
  return rowsPage(rows, listed.length, asked)
}

export const couponGoodsEndpoints = [
  endpoint('/admin/coupon/getCouponCategoryList.ac', 'marketingManagementView', listCategories),
  endpoint('/admin/coupon/getApplyCouponGoods.ac', ({ db, input }) => {
    // A coupon without a goods limit gets an empty page, not all goods.
    const ids = goodsOfCoupon(db, input.requiredNumber('couponId')) ?? []
    const asked = paging(input.number('page'), input.number('pageSize'))
    const rows = db.all<{ goodsId: number; goodsSn: string }>(
      // Deleted goods still limit the coupon.
      `SELECT value AS goodsId, coalesce(goodsSn, '') AS goodsSn
       FROM json_each(?) LEFT JOIN skus ON skus.id = value ORDER BY value`,
      JSON.stringify(ids),
    )
    return rowsPage(sliceOf(rows, asked), rows.length, asked)
  }),
]
