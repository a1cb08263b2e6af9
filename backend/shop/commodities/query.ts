/*
 * Finds the shop's goods for its list, for batch choices and for a count, all through the one
 * condition MATCHING. conditionsOf turns the request into the named parameters of MATCHING, so the
 * two must be kept in step. listGoods counts the goods items, reads one page of their ids, then
 * fetches the SKUs and categories of that page and folds them into rows with rowOf. Other search
 * modes go to listSkus, which gives a row for each SKU, and listIds gives just one SKU id for each
 * goods item.
 */
import type { ShopGoodsRow } from '@/features/shop/types'
import { groupBy } from '@/foundation/core/collections/collections'
import { stockWithin } from '../../books/scope'
import { type Call, endpoint } from '../../frame/area'
import { IN_LIST } from '../../frame/database'
import { readTime } from '../../frame/days'
import type { Input } from '../../frame/input'
import { ok, paging, rowsPage, sliceOf } from '../../frame/replies'

/**
 * An empty list, sent as [], switches the condition off instead of matching nothing. The name is
 * that of the parameter, which appears twice but is bound once.
 */
const listed = (name: string, column: string) =>
  `(:${name} = '[]' OR ${column} IN (SELECT value FROM json_each(:${name})))`

const WEIGHS = '(SELECT id FROM deliveryFeeTemplets WHERE templateType = 2)'

/** The goods items that fit, each once. What concerns a SKU must be true of one and the same. */
const MATCHING = `
  FROM spus WHERE ${listed('spuIds', 'spus.id')}
    AND (:text = '' OR instr(lower(spus.name), :text) OR instr(spuBarCode, :text) OR spus.id IN (
      SELECT spuId FROM skus JOIN goodsUnits ON goodsUnits.goodsId = skus.id
      LEFT JOIN commodities ON commodities.goodsId = skus.id
      WHERE instr(lower(goodsSn), :text) OR instr(barCode, :text)
        OR instr(lower(commodities.name), :text)))
    AND (:categoryIds = '[]' OR spus.id IN (SELECT spuId FROM spuCategories
      WHERE categoryId IN (SELECT value FROM json_each(:categoryIds))))
    AND (NOT :isUnclassified OR spus.id NOT IN (SELECT spuId FROM spuCategories))
    AND (:blandId IS NULL OR blandId = :blandId)
    AND createTime >= coalesce(:addBeginTime, createTime)
    AND createTime <= coalesce(:addEndTime, createTime)
    AND (:isOnSale IS NULL OR :isOnSale = EXISTS (
      SELECT 1 FROM skus WHERE spuId = spus.id AND wechatShopOnsaleStatus))
    AND EXISTS (SELECT 1 FROM shopSkus WHERE spuId = spus.id AND ${listed('goodsSns', 'goodsSn')}
      AND (:goodsIsOnSale IS NULL OR goodsIsOnSale = :goodsIsOnSale)
      AND (:isVirtual IS NULL OR isVirtual = :isVirtual)
      AND (:visibleLevel IS NULL OR visibleLevel = :visibleLevel)
      AND isBest >= :isBest AND isHot >= :isHot AND isNew >= :isNew
      AND (:templetId IS NULL OR coalesce(deliveryFeeTempletId, 0) = :templetId)
      AND (NOT :weighs OR deliveryFeeTempletId IN ${WEIGHS})
      AND (NOT :weightIsNull OR weight = 0)
      AND weight >= coalesce(:minWeight, weight) AND weight <= coalesce(:maxWeight, weight)
      AND price >= coalesce(:lowPrice, price) AND price <= coalesce(:highPrice, price)
      AND (:hasVideo IS NULL OR :hasVideo = EXISTS (
        SELECT 1 FROM goodsMedia WHERE goodsId = shopSkus.goodsId AND videoId IS NOT NULL)))
    AND (NOT :isFlashSale OR (:isFlashSale = 1) = (spus.id IN (SELECT spuId FROM flashSaleSpus)))`

/**
 * Numbers are needed here, since SQLite does not generally treat the text "5" from json_each as
 * equal to the integer 5.
 */
const idsText = (values: string[]) => JSON.stringify(values.map(Number))

/** 1 is for goods that can be sold, 2 for those that were stopped, and 0 for all. */
const goodsState = (sent: number | undefined) => (sent ? Number(sent === 1) : undefined)

/**
 * MATCHING skips a condition whose parameter is NULL, so an optional number that was not sent does
 * not narrow the search. Flags such as isBest are compared with >=, so an unset flag admits both
 * labelled and unlabelled goods.
 */
function conditionsOf(input: Input) {
  // The word none asks for goods without any category and leaves the category list empty; anything
  // else is a list of ids parted by commas.
  const categories = input.text('categoryIdsStr')
  // Only the first of these that is filled is used, and it is looked for in names, numbers and bar
  // codes alike. It is lowered because MATCHING lowers the names and goods numbers it compares.
  const texts = ['commodityName', 'goodsSn', 'barCode'].map((name) => input.text(name))
  return {
    spuIds: idsText(input.list('spuIds')),
    goodsSns: JSON.stringify(input.list('goodsSns')),
    text: (texts.find(Boolean) ?? '').trim().toLowerCase(),
    categoryIds: idsText(categories === 'none' ? [] : categories.split(',').filter(Boolean)),
    isUnclassified: categories === 'none',
    blandId: input.number('blandId'),
    isOnSale: input.number('isOnSale'),
    goodsIsOnSale: goodsState(input.number('goodsIsOnSale')),
    isVirtual: input.number('isVirtual'),
    visibleLevel: input.number('visibleLevel'),
    isBest: input.flag('isBest'),
    isHot: input.flag('isHot'),
    isNew: input.flag('isNew'),
    templetId: input.number('deliveryFeeTempletId'),
    weighs: input.flag('setDeliveryTemplateStatus'),
    weightIsNull: input.flag('weightIsNull'),
    minWeight: input.number('minWeight'),
    maxWeight: input.number('maxWeight'),
    lowPrice: input.number('tradePriceLowRange'),
    highPrice: input.number('tradePriceHighRange'),
    hasVideo: input.number('isBindVideo'),
    isFlashSale: input.number('isFlashSaleGoods') ?? 0,
    addBeginTime: readTime(input, 'addBeginTime'),
    addEndTime: readTime(input, 'addEndTime'),
  }
}

/**
 * One SKU of the page, as the second query of listGoods gives it. The goods item's row is folded
 * from all of its SKUs.
 */
interface SkuOfRow {
  spuId: number
  goodsId: number
  /**
   * Null for a SKU that was never registered in the shop.
   */
  commodityId: number | null
  goodsSn: string
  price: number
  isOnSale: 0 | 1
  isBest: 0 | 1
  isHot: 0 | 1
  isNew: 0 | 1
  visibleLevel: number
  name: string
  skuEnable: 0 | 1
  /**
   * The commodity's default picture, or the SKU's usual one if none is set.
   */
  imgUrl: string
  /**
   * The usual picture even where a default is set; rowOf hands it out as that of the SKU or of the
   * goods item, depending on skuEnable.
   */
  ownImgUrl: string
  deliveryFeeTempletId: number | null
  /**
   * Stock within the scope of the user who asks, so two users may see different figures.
   */
  number: number
}

function rowOf(skus: SkuOfRow[], categoryIds: number[]): ShopGoodsRow | [] {
  // The commodity that customers see first stands for its goods item.
  const first = skus.find((sku) => sku.isOnSale) ?? skus.find((sku) => sku.commodityId) ?? skus[0]
  // An item without SKUs gives an empty array, which the flatMap in listGoods drops from the page.
  if (!first) return []
  const { spuId, goodsId, commodityId, goodsSn, name, skuEnable, isBest, isHot, isNew } = first
  return {
    goodsId,
    spuId,
    goodsSn,
    defaultGoodsSn: goodsSn,
    goodsName: name,
    skuEnable,
    commodityId: commodityId ?? undefined,
    isOnSale: skus.some((sku) => sku.isOnSale) ? 1 : 0,
    isBest,
    isHot,
    isNew,
    visibleLevel: first.visibleLevel,
    defaultPic: first.imgUrl,
    number: skus.reduce((sum, sku) => sum + sku.number, 0),
    commoditySkuList: skus.map(({ price }) => ({ price })),
    imgUrl: skuEnable ? '' : first.ownImgUrl,
    spuImgUrl: skuEnable ? first.ownImgUrl : '',
    categoryId: categoryIds[0] ?? -1,
    categoryIds,
    deliveryFeeTempletId: first.deliveryFeeTempletId ?? 0,
  }
}

/**
 * The page size when all SKUs are asked for, so that is still an upper bound.
 */
const ALL = 100_000

/**
 * The sort column goes into the SQL as text, so only these names are let through.
 */
const DATES = ['updateTime', 'createTime']

/**
 * A sidx of updateTime with sord asc gives "updateTime ASC" followed by the usual order; an
 * unknown column gives the usual order alone. That order ends in the unique id, so goods with
 * equal dates do not shift between pages.
 */
function orderAsked(input: Input): string {
  const column = DATES.find((date) => date === input.text('sidx'))
  const usual = 'showOrder, createTime DESC, spus.id DESC'
  return column ? `${column} ${input.text('sord') === 'asc' ? 'ASC' : 'DESC'}, ${usual}` : usual
}

/** Without the search mode 1, each SKU has a row of its own. */
function listSkus({ db, input }: Call) {
  const page = paging(input.number('page'), input.flag('isAll') ? ALL : undefined)
  // The goods numbers are checked twice: MATCHING finds whole goods items, and the outer condition
  // keeps just the SKUs asked for. The other conditions select items, so siblings of a SKU that
  // fits are listed too.
  const rows = db.all<Pick<ShopGoodsRow, 'goodsId' | 'spuId' | 'goodsSn' | 'goodsName'>>(
    `SELECT goodsId, shopSkus.spuId, shopSkus.goodsSn, goods.name AS goodsName, price, imgUrl AS defaultPic
     FROM shopSkus JOIN goods ON goods.id = goodsId
     WHERE shopSkus.spuId IN (SELECT spus.id ${MATCHING}) AND ${listed('goodsSns', 'shopSkus.goodsSn')}
     ORDER BY shopSkus.spuId DESC, shopSkus.position`,
    conditionsOf(input),
  )
  // All rows are read and the page is cut from them here, so rows.length is the full total.
  const shown = sliceOf(rows, page)
  return { ...rowsPage(shown, rows.length, page), records: rows.length }
}

function listGoods(call: Call) {
  if (call.input.text('searchMode') !== '1') return listSkus(call)
  const { db, input, user } = call
  const page = paging(input.number('page'))
  // The count and the page share these conditions, so the total fits the rows shown.
  const conditions = conditionsOf(input)
  const records = db.value<number>(`SELECT count(*) ${MATCHING}`, conditions) ?? 0
  const found = db.all<{ id: number }>(
    `SELECT spus.id ${MATCHING} ORDER BY ${orderAsked(input)} LIMIT :size OFFSET :offset`,
    { ...conditions, size: page.size, offset: page.offset },
  )
  // The order by position matters to rowOf, which lets the first suitable SKU stand for the item.
  // total gives 0 rather than NULL for a SKU without stock moves, so the sum in rowOf stays a
  // number.
  const skus = db.all<SkuOfRow>(
    `SELECT shopSkus.*, skuEnable, coalesce(commodities.name, originalName) AS name,
       coalesce(commodities.defaultPic, imgUrl) AS imgUrl, imgUrl AS ownImgUrl, (
         SELECT round(total(number), 6) FROM stockMoves
         WHERE stockMoves.goodsId = shopSkus.goodsId AND ${stockWithin(user.scope.stock)}) AS number
     FROM shopSkus JOIN goods ON goods.id = shopSkus.goodsId
     LEFT JOIN commodities ON commodities.id = commodityId
     WHERE shopSkus.spuId ${IN_LIST} ORDER BY shopSkus.position`,
    JSON.stringify(found.map(({ id }) => id)),
  )
  // The categories come by position, and rowOf takes the first as the item's main category; an
  // item without any gets -1.
  const categoriesOf = groupBy(
    db.all<{ spuId: number; categoryId: number }>(
      `SELECT spuId, categoryId FROM spuCategories WHERE spuId ${IN_LIST} ORDER BY position`,
      JSON.stringify(found.map(({ id }) => id)),
    ),
    ({ spuId }) => spuId,
  )
  // Going through found keeps the order of the first query, which the SKU query does not follow.
  const rows = found.flatMap(({ id }) =>
    rowOf(
      skus.filter((sku) => sku.spuId === id),
      (categoriesOf.get(id) ?? []).map(({ categoryId }) => categoryId),
    ),
  )
  return { ...rowsPage(rows, records, page), records }
}

/** One SKU for each goods item. Goods that were stopped are not put on sale. */
function listIds({ db, input }: Call) {
  const isOnSale = input.number('isOnSale')
  // The keys after the spread win, so a goodsIsOnSale in the request has no effect here. Asking
  // for goods that are off sale (0) narrows to those that can be sold.
  const conditions = {
    ...conditionsOf(input),
    isOnSale,
    goodsIsOnSale: isOnSale === 0 ? 1 : undefined,
  }
  // If no sale status is asked for, only SKUs with a commodity count; otherwise unregistered ones
  // count too, so goods new to the shop can be chosen. From SKUs 12 and 13 of one item, min gives
  // 12.
  const isKnown = isOnSale === undefined ? 'commodityId IS NOT NULL' : '1'
  const rows = db.all<{ goodsId: number }>(
    `SELECT min(goodsId) AS goodsId FROM shopSkus
     WHERE ${isKnown} AND spuId IN (SELECT spus.id ${MATCHING}) GROUP BY spuId`,
    conditions,
  )
  return ok({ goodsId: rows.map(({ goodsId }) => goodsId) })
}

const PATH = '/admin/shop/wechat/commodity'

export const queryEndpoints = [
  endpoint(`${PATH}/commodityListJSON.ac`, 'commodityManView', listGoods),
  endpoint(`${PATH}/getAllQueryIdList.ac`, 'commodityManView', listIds),
  endpoint(`${PATH}/getRelationDeliveryCommodityCount.ac`, ({ db, input }) =>
    ok(db.value<number>(`SELECT count(*) ${MATCHING}`, conditionsOf(input)) ?? 0),
  ),
]
