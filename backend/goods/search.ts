/*
 * Turns the fields of a list request into one SQL condition on `spus`, together with the values
 * for its marks. Small builders give a condition for a field, or false or nothing where it was not
 * sent, and `goodsCondition` joins what is left with AND. The words of the request travel as
 * values and not in the SQL text, so each piece must have as many `?` as values, in the same
 * order.
 */
import type { User } from '../frame/area'
import type { SqlValue } from '../frame/database'
import type { Input } from '../frame/input'
import { IN_LIST, maySeePurchasePrices } from './read'

/** A condition on a row of `spus`, with the values of its marks. */
export type Condition = [sql: string, ...values: SqlValue[]]

/**
 * With no conditions the result is `(1)`, which holds for each row; an empty pair of brackets
 * would not be valid SQL. `a = ?` with 1 and `b = ?` with 2 become `(a = ? OR b = ?)` with 1, 2.
 */
export const joinConditions = (conditions: Condition[], word: 'AND' | 'OR'): Condition => [
  `(${conditions.map(([sql]) => sql).join(` ${word} `) || '1'})`,
  ...conditions.flatMap(([, ...values]) => values),
]

/**
 * Unlike LIKE, `instr` takes `%` and `_` in the searched words as plain characters.
 */
const contains = (column: string) => `instr(lower(${column}), lower(?))`

const someSku = (condition: string) => `spus.id IN (SELECT spuId FROM skus WHERE ${condition})`

const someUnit = (condition: string) =>
  `spus.id IN (SELECT spuId FROM goodsUnits JOIN skus ON skus.id = goodsId WHERE ${condition})`

/**
 * `goodsSn` and `skuSn` search the same column. Whether the goods item has `skuEnable` decides
 * which of the two fields can find it.
 */
const SEARCHED_FIELDS = {
  name: contains('spus.name'),
  goodsSn: `NOT spus.skuEnable AND ${someSku(contains('goodsSn'))}`,
  skuSn: `spus.skuEnable AND ${someSku(contains('goodsSn'))}`,
  barCode: contains('spus.spuBarCode'),
  skuBarCode: someUnit(contains('barCode')),
}

/**
 * "3,7" becomes "[3,7]". An empty text would become "[0]", so `goodsCondition` checks for one
 * before it comes here.
 */
export const idsIn = (text: string) => JSON.stringify(text.split(',').map(Number))

export const inCategories = (categoryIdsStr: string): Condition => [
  `spus.id IN (SELECT spuId FROM spuCategories WHERE categoryId ${IN_LIST})`,
  idsIn(categoryIdsStr),
]

function textConditions(input: Input, sqlByField: Record<string, string>): Condition[] {
  return Object.entries(sqlByField)
    .filter(([field]) => input.text(field))
    .map(([field, sql]) => [sql, input.text(field)])
}

function priceCondition(input: Input, field: string, column: string): Condition | false {
  const [begin, end] = [input.number(`${field}Begin`), input.number(`${field}End`)]
  // A missing bound falls back to the column itself, so that side is always met: a begin of 10
  // alone asks for prices from 10 up.
  const sql = `main AND ${column} BETWEEN coalesce(?, ${column}) AND coalesce(?, ${column})`
  // Comparing with undefined lets 0 count as a bound.
  return (begin ?? end) !== undefined && [someUnit(sql), begin, end]
}

function yesOrNo(input: Input, field: string, sql: string): Condition | false {
  // An empty field asks for neither. For `isOnSale`, "no" means that no SKU of the goods item is
  // on sale, not that one of them is off sale.
  return input.text(field) !== '' && [input.flag(field) ? sql : `NOT ${sql}`]
}

/** The goods items that a list's request asks for. Its words may be in any of the searched fields. */
export function goodsCondition(input: Input, user: User): Condition {
  const categoryIds = input.text('categoryIdsStr')
  const blandIds = input.text('blandIdsStr') || input.text('blandId')
  const conditions: (Condition | false)[] = [
    joinConditions(textConditions(input, SEARCHED_FIELDS), 'OR'),
    ...textConditions(input, { specs: contains('spus.specs'), remark: contains('spus.remark') }),
    ...textConditions(input, { spuId: 'spus.id = ?' }),
    categoryIds !== '' && inCategories(categoryIds),
    blandIds !== '' && [`spus.blandId ${IN_LIST}`, idsIn(blandIds)],
    yesOrNo(input, 'skuEnable', 'spus.skuEnable'),
    yesOrNo(input, 'isOnSale', someSku('isOnSale')),
    yesOrNo(input, 'hasPic', 'spus.id IN (SELECT spuId FROM goodsMedia WHERE videoId IS NULL)'),
    priceCondition(input, 'tradePrice', 'salePrice'),
    // Narrowing the bounds would give the price away.
    maySeePurchasePrices(user) && priceCondition(input, 'factoryPrice', 'factoryPrice'),
  ]
  return joinConditions(
    conditions.filter((condition) => condition !== false),
    'AND',
  )
}
