/*
 * Turns the request of a goods list into one SQL condition on `spus`, with the values for its
 * marks. Each filter gives a clause, or `false` when the request leaves it out; `goodsClause`
 * drops the `false` ones and joins the rest with AND. SQL and values travel together in a
 * `Clause`, so the values stay in the order of the marks. Facts about SKUs, units, categories and
 * pictures are asked through subqueries, so a goods item with several SKUs is not listed twice.
 */
import { UNCLASSIFIED } from '@/domain/goods/types/list'
import type { User } from '../../frame/area'
import type { Input } from '../../frame/input'
import { maySeePurchasePrices } from './read'
import { type SqlValue, IN_LIST } from '../../frame/database'

/** A piece of SQL with the values of its marks. */
export type Clause = [sql: string, ...values: SqlValue[]]

/**
 * Without clauses the condition is `(1)`, which lets everything through. The single clauses get no
 * brackets of their own, so one with a bare OR inside has to come through here first.
 */
const joinClauses = (clauses: Clause[], word: 'AND' | 'OR'): Clause => [
  `(${clauses.map(([sql]) => sql).join(` ${word} `) || '1'})`,
  ...clauses.flatMap(([, ...values]) => values),
]

/**
 * The `!` is doubled first; done later, it would also double the marks put before `%` and `_`.
 * `5%!` becomes `5!%!!`, so a typed `%` finds only itself.
 */
const ANY_TEXT_AROUND = `'%' || replace(replace(replace(?, '!', '!!'), '%', '!%'), '_', '!_') || '%'`

/** Capital and small letters are alike. `instr(lower(…), lower(…))` takes three times as long. */
export const holds = (column: string) => `${column} LIKE ${ANY_TEXT_AROUND} ESCAPE '!'`

const someSku = (condition: string) => `spus.id IN (SELECT spuId FROM skus WHERE ${condition})`

const someUnit = (condition: string) =>
  `spus.id IN (SELECT spuId FROM goodsUnits JOIN skus ON skus.id = goodsId WHERE ${condition})`

/**
 * One mark in each, since `textClauses` gives each exactly one value. `goodsSn` and `skuSn` search
 * the same column: the first for goods without variants, the second for goods with them.
 */
const SEARCHED_FIELDS = {
  name: holds('spus.name'),
  goodsSn: `NOT spus.skuEnable AND ${someSku(holds('goodsSn'))}`,
  skuSn: `spus.skuEnable AND ${someSku(holds('goodsSn'))}`,
  barCode: holds('spus.spuBarCode'),
  skuBarCode: someUnit(holds('barCode')),
}

/**
 * '3,5' becomes '[3,5]', one value for the one mark of the list. A part that is no number becomes
 * null.
 */
export const idsIn = (text: string) => JSON.stringify(text.split(',').map(Number))

export function categoryClause(idsText: string): Clause {
  // Holds only when the text is that one id: a list such as '3,5' is NaN as a number and goes on
  // to the ordinary lookup.
  if (Number(idsText) === UNCLASSIFIED || idsText === 'none')
    return ['spus.id NOT IN (SELECT spuId FROM spuCategories)']
  return [
    `spus.id IN (SELECT spuId FROM spuCategories WHERE categoryId ${IN_LIST})`,
    idsIn(idsText),
  ]
}

function textClauses(input: Input, sqlByField: Record<string, string>): Clause[] {
  return Object.entries(sqlByField)
    .filter(([field]) => input.text(field))
    .map(([field, sql]) => [sql, input.text(field)])
}

function priceClause(input: Input, field: string, column: string): Clause | false {
  const [begin, end] = [input.number(`${field}Begin`), input.number(`${field}End`)]
  // An absent bound falls back to the column itself and so shuts nothing out: from 10 with no end
  // reads as BETWEEN 10 AND the price. Only main units count, and one unit must meet both bounds.
  const sql = `main AND ${column} BETWEEN coalesce(?, ${column}) AND coalesce(?, ${column})`
  // Tested against undefined, so that a bound of 0 still filters.
  return (begin ?? end) !== undefined && [someUnit(sql), begin, end]
}

function yesOrNo(input: Input, field: string, sql: string): Clause | false {
  // NOT has to cover the whole of `sql`, so pass a single test, not two joined by AND. For
  // `isOnSale`, no means that not one SKU is on sale.
  return input.text(field) !== '' && [input.flag(field) ? sql : `NOT ${sql}`]
}

/** The goods items that a list's request asks for. Its words may be in any of the searched fields. */
export function goodsClause(input: Input, user: User): Clause {
  const categoryIds = input.text('categoryIdsStr')
  const blandIds = input.text('blandIdsStr') || input.text('blandId')
  const clauses: (Clause | false)[] = [
    joinClauses(textClauses(input, SEARCHED_FIELDS), 'OR'),
    ...textClauses(input, { specs: holds('spus.specs'), remark: holds('spus.remark') }),
    categoryIds !== '' && categoryClause(categoryIds),
    blandIds !== '' && [`spus.blandId ${IN_LIST}`, idsIn(blandIds)],
    yesOrNo(input, 'skuEnable', 'spus.skuEnable'),
    yesOrNo(input, 'isOnSale', someSku('isOnSale')),
    yesOrNo(input, 'hasPic', 'spus.id IN (SELECT spuId FROM goodsMedia WHERE videoId IS NULL)'),
    yesOrNo(input, 'postStatus', 'spus.postStatus'),
    yesOrNo(input, 'wechatShopOnsaleStatus', someSku('wechatShopOnsaleStatus')),
    priceClause(input, 'tradePrice', 'salePrice'),
    // Narrowing the bounds would give the price away.
    maySeePurchasePrices(user) && priceClause(input, 'factoryPrice', 'factoryPrice'),
  ]
  return joinClauses(
    clauses.filter((clause) => clause !== false),
    'AND',
  )
}
