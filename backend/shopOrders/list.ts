/*
 * Answers the paged, filtered list of member orders and the number of orders in each state. The
 * list turns request fields into pairs of an SQL condition and its value, drops the pairs without
 * a value, and uses what is left for both the count and the page.
 */
import { ORDERSTATUS } from '@/features/shopOrders/types'
import type { Call } from '../frame/area'
import type { Database } from '../frame/database'
import { readTime } from '../frame/days'
import { paging, rowsPage } from '../frame/replies'
import { type ShopOrderRow, toShopOrders } from './read'

const PAGE_SIZE = 20

/** Requests that wait for the shop, the buyer or the payment service. */
const OPEN_AFTER_SALES = 'afterSalesState BETWEEN 1 AND 5'

/**
 * The brackets make this one expression that yields 1 when true, so it can be compared with a
 * bound value like the other conditions.
 */
const HAS_AFTER_SALES = `(refundedAmount > 0 OR id IN (SELECT orderId FROM memberOrderAfterSales))`

/** The page of orders that a request asks for, newest first. */
export function listShopOrders({ db, input }: Call) {
  // An empty field becomes undefined, which switches its filter off.
  const text = (name: string) => input.text(name) || undefined
  // Packs a list into one bound value for json_each: '3,5' becomes '[3,5]'.
  const ids = (name: string) =>
    text(name) && JSON.stringify(input.text(name).split(',').map(Number))
  const state = input.number('state')
  // Each condition holds exactly one placeholder, which keeps the values in step with the SQL.
  // After-sales is asked for as a state but is looked up from refunds and requests.
  const conditions = [
    state === ORDERSTATUS.toAfterSales
      ? ([`${HAS_AFTER_SALES} = ?`, 1] as const)
      : (['state = ?', state] as const),
    ['instr(upper(ordersSn), upper(?))', text('ordersSn')] as const,
    ['createTime >= ?', readTime(input, 'beginTime')] as const,
    ['createTime < ?', readTime(input, 'endTime')] as const,
    ['salerId = ?', input.number('salerId')] as const,
    [
      `id IN (SELECT orderId FROM memberOrderLines JOIN skus ON skus.id = goodsId WHERE goodsSn = ?)`,
      text('goodsSn'),
    ] as const,
    ['paymentType = ?', text('paymentType')] as const,
    ['clientId = ?', input.number('clientId')] as const,
    ['clientId IN (SELECT value FROM json_each(?))', ids('clientIdStr')] as const,
    ['memberId IN (SELECT value FROM json_each(?))', ids('memberIdStr')] as const,
    ['deliveryType = ?', input.number('deliveryType')] as const,
    ['instr(consigneeAddress, ?)', text('consigneeAddress')] as const,
  ].filter(([, value]) => value !== undefined)
  // The leading '1' keeps the clause valid when no filter is left.
  const where = ['1', ...conditions.map(([sql]) => sql)].join(' AND ')
  const values = conditions.map(([, value]) => value)
  const from = `FROM memberOrderRows WHERE ${where}`
  const page = paging(input.number('page'), input.number('pageSize') ?? PAGE_SIZE)
  const count = db.value<number>(`SELECT count(*) ${from}`, ...values) ?? 0
  // The id settles the order of rows with the same createTime, so that they don't move between
  // pages.
  const rows = db.all<ShopOrderRow>(
    `SELECT * ${from} ORDER BY createTime DESC, id DESC LIMIT ${page.size} OFFSET ${page.offset}`,
    ...values,
  )
  return { ...rowsPage(toShopOrders(db, rows), count, page), records: count }
}

/**
 * States without orders are absent from the grouped part. The extra last entry counts open
 * requests, not orders, so one order can add more than one to it.
 */
export function countByState(db: Database) {
  const sql = `SELECT state, count(*) AS totalOrdersCount FROM memberOrderRows GROUP BY state`
  const requests = `SELECT count(*) FROM memberOrderAfterSales WHERE ${OPEN_AFTER_SALES}`
  return [
    ...db.all<{ state: number; totalOrdersCount: number }>(sql),
    { state: ORDERSTATUS.brdListAfterSales, totalOrdersCount: db.value<number>(requests) ?? 0 },
  ]
}
