/*
 * Reports profit on sales and returns, grouped by goods, shop, order, client, category, brand or
 * saler. The endpoints differ only in the group handed to profitBy. For each call askedProfit
 * turns the input into one line query, with conditionsOf adding the name searches, and that query
 * feeds both the page of rows and the summary.
 */
import {
  askedOrder,
  groupLines,
  type LineFilters,
  type LineQuery,
  sumLines,
  TABLE_GROUPS,
} from '../books/lineReport'
import { type Call, endpoint } from '../frame/area'
import { readTime } from '../frame/days'
import { readPage } from '../frame/pages'
import { ok } from '../frame/replies'
import { chosenGoods, GOODS_TIMES, listOfIds, searchedGoods, untilEnd } from './goods/goodsFilters'

const MEASURES = ['quantity', 'trueAmount', 'cost', 'grossProfit', 'grossProfitRate'] as const

const clientsWhere = (condition: string) =>
  `clientId IN (SELECT id FROM clients WHERE ${condition})`

/** Conditions on what a row stands for, which each tab brings in members of its own. */
function conditionsOf({ input }: Call) {
  // Each key is at once the request member and the name of the SQL parameter, so renaming one
  // means changing its condition too. The shop with id 0 is searched under the label 公共 instead of
  // its stored name.
  const named = {
    storeName: `documents.storeId IN (SELECT id FROM stores
      WHERE instr(iif(id = 0, '公共', name), :storeName))`,
    salerName: 'salerId IN (SELECT id FROM staff WHERE instr(lower(name), lower(:salerName)))',
    categoryName: `spus.id IN (SELECT spuId FROM spuCategories
      JOIN categories ON categories.id = categoryId WHERE instr(lower(name), lower(:categoryName)))`,
    blandName:
      'spus.blandId IN (SELECT id FROM brands WHERE instr(lower(name), lower(:blandName)))',
    clientSearchKey: clientsWhere(`instr(lower(clientName || ' ' || cellphone || ' ' ||
      serialCardNumber), lower(:clientSearchKey))`),
    clientItemId: clientsWhere('clientItem = :clientItemId'),
    clientUserId: clientsWhere('userId = :clientUserId'),
    clientTagId: 'clientId IN (SELECT clientId FROM clientTagRelations WHERE tagId = :clientTagId)',
  }
  // Only members that were filled in add a condition and a value. The SQL joined in is fixed text,
  // and what the user typed is passed as bound values.
  const asked = Object.entries(named).filter(([name]) => input.text(name))
  const from = readTime(input, 'clientCreateTimeBegin')
  const until = untilEnd(readTime(input, 'clientCreateTimeEnd'))
  const created = [
    ...(from ? [clientsWhere('createTime >= :clientsFrom')] : []),
    ...(until ? [clientsWhere('createTime < :clientsUntil')] : []),
  ]
  // The leading 1 keeps the condition valid when nothing was asked: the result is then just 1,
  // which is true for every row.
  return {
    where: ['1', ...asked.map(([, sql]) => sql), ...created].join(' AND '),
    values: {
      ...Object.fromEntries(asked.map(([name]) => [name, input.text(name)])),
      clientsFrom: from,
      clientsUntil: until,
    },
  }
}

/**
 * The spreads at the end of the filters come last on purpose of order: a key they share with the
 * ones above would take the later value.
 */
function askedProfit(call: Call): LineQuery {
  const { input, user } = call
  const itemType = input.number('itemType')
  const filters: LineFilters = {
    begin: readTime(input, 'beginTime'),
    end: untilEnd(readTime(input, 'endTime')),
    storeId: input.number('storeId'),
    clientId: input.number('clientId'),
    salerId: input.number('salerId'),
    handlerId: input.number('handlerId'),
    ordersSn: input.text('orderSn'),
    categoryIds: listOfIds(input, 'categoryIds'),
    goodsRemark: input.text('goodsRemark'),
    ...chosenGoods(input, GOODS_TIMES),
    ...searchedGoods(input),
  }
  const all = ['sale', 'saleReturn'] as const
  // itemType 1 keeps sales alone and 2 returns alone; any other value, or none, takes both.
  return {
    kinds: itemType === 1 ? ['sale'] : itemType === 2 ? ['saleReturn'] : all,
    counts: 'out',
    user,
    filters,
    ...conditionsOf(call),
    withUnmoved: input.flag('noSales'),
  }
}

/**
 * The group is fixed once, when the endpoint is registered, and the returned function then runs
 * for each call.
 */
const profitBy = (group: Parameters<typeof groupLines>[1]) => (call: Call) => {
  const query = askedProfit(call)
  const { sql, values } = groupLines(query, group, MEASURES, askedOrder(call.input))
  // The sums are taken from the query itself, not from the rows of the page, so the summary stays
  // the same while the user turns pages.
  const sums = sumLines(call.db, query, ...MEASURES)
  return ok({
    ...readPage(call, sql, values),
    summary: {
      totalTrueAmount: sums.trueAmount,
      totalPurchaseAmount: sums.cost,
      totalGrossProfit: sums.grossProfit,
      totalGrossProfitRate: sums.grossProfitRate,
    },
  })
}

const PROFIT = '/admin/inner/report/profit/getProfitReportBy'
const RIGHT = 'saleReportView'

export const profitEndpoints = [
  endpoint(`${PROFIT}Goods.ac`, RIGHT, profitBy(TABLE_GROUPS.goods)),
  endpoint(`${PROFIT}Store.ac`, RIGHT, profitBy('store')),
  endpoint(`${PROFIT}OrdersSn.ac`, RIGHT, profitBy('order')),
  endpoint(`${PROFIT}Client.ac`, RIGHT, profitBy('client')),
  endpoint(`${PROFIT}GoodsCategory.ac`, RIGHT, profitBy('category')),
  endpoint(`${PROFIT}GoodsBland.ac`, RIGHT, profitBy('brand')),
  endpoint(`${PROFIT}Saler.ac`, RIGHT, profitBy('saler')),
]
