/*
 * Counts member orders and adds up their amounts over a period, once as totals and once day by
 * day. Both figures start from the same read, which leaves out cancelled orders, and do the rest
 * in memory. The two endpoints at the end hand a request to one or the other.
 */
import { MEMBER_ORDER_STATE } from '@/features/shopOrders/types'
import type { DayOfOrders } from '@/features/shop/settingsTypes'
import { add } from '../books/amounts'
import { type Call, endpoint, requireRight } from '../frame/area'
import type { Database } from '../frame/database'
import { readTime, wallClock } from '../frame/days'
import { ok } from '../frame/replies'
import { type ShopOrderRow, toShopOrders } from './read'

const { toConfirm, toDeliver, cancelled } = MEMBER_ORDER_STATE

/**
 * The begin is included and the end is not, so an order made exactly at the border of two
 * adjoining periods counts in the later one alone.
 */
function ordersBetween(db: Database, begin: number, end: number) {
  const sql = `
    SELECT * FROM memberOrderRows WHERE createTime >= ? AND createTime < ? AND state != ${cancelled}`
  return toShopOrders(db, db.all<ShopOrderRow>(sql, begin, end))
}

/**
 * A missing beginTime reads from time 0, a missing endTime up to now.
 */
const askedOrders = ({ db, input }: Call) =>
  ordersBetween(db, readTime(input, 'beginTime') ?? 0, readTime(input, 'endTime') ?? Date.now())

type Orders = ReturnType<typeof askedOrders>

const amountOf = (orders: Orders) => add(...orders.map((order) => order.totalAmount))

function overview(call: Call) {
  const orders = askedOrders(call)
  const count = (asked: number) => orders.filter(({ state }) => state === asked).length
  return ok({
    unConfirmedOrderNumber: count(toConfirm),
    unSaleOrderNumber: count(toDeliver),
    orderAmount: amountOf(orders),
    orderNumber: orders.length,
  })
}

/** Each day of the period, also one without orders. The shop's home and the sales tab both ask. */
function ordersByDay(call: Call) {
  // Either right is enough: shopInfoView is demanded just of users who lack shopOrderView. The
  // endpoint below names no right, so this check must stay ahead of the read.
  if (!call.user.can('shopOrderView')) requireRight(call.user, 'shopInfoView')
  const orders = askedOrders(call)
  const last = wallClock(readTime(call.input, 'endTime') ?? Date.now())
  const days: DayOfOrders[] = []
  // Without a beginTime the walk starts today, unlike the read above. The cap ends it after 366
  // entries, so a longer period loses its latest days.
  for (
    let day = wallClock(readTime(call.input, 'beginTime') ?? Date.now());
    !day.isAfter(last, 'day') && days.length < 366;
    day = day.add(1, 'day')
  ) {
    // Matches by calendar day, not by spans of 24 hours from the begin.
    const own = orders.filter((order) => wallClock(order.createTime).isSame(day, 'day'))
    days.push({ number: own.length, amount: amountOf(own) })
  }
  return ok(days)
}

/** What home, the sales tab and the micro-shop's own home show of the orders. */
export const figureEndpoints = [
  endpoint('/admin/inner/report/overview/microMallOverview.ac', 'shop', overview),
  endpoint('/admin/shop/wechat/memberOrders/getMemberOrdersNumberByDate.ac', ordersByDay),
]
