/*
 * Shows the orders on which resellers earn commission, sums the commissions up per reseller and
 * pays them out. Everything starts from the view `resellerCommissions`, which gives one row for an
 * order and level; the lists filter and group these rows in memory. Both payout endpoints pick the
 * rows to pay and hand them to `pay`, which books one expense and adds a `resellerPayouts` row for
 * each. A commission has to be completed and unpaid before it can be paid.
 */
import { ACCOUNT_ITEM_ID } from '@/domain/accounts/types'
import type {
  DistributionLine,
  DistributionOrder,
  DistributorRow,
} from '@/features/marketing/resellers/types'
import { MEMBER_ORDER_STATE } from '@/features/shopOrders/types'
import { add, multiply, pricePrecisionOf } from '../../books/amounts'
import { bookDocument } from '../../books/documents'
import { DAY } from '../../books/seed/fixed'
import { usableAccountId } from '../../finance/charges'
import { type Call, endpoint } from '../../frame/area'
import type { Database } from '../../frame/database'
import { readTime } from '../../frame/days'
import { ok, paging, refuse, rowsPage, sliceOf } from '../../frame/replies'
import { holds } from '../../frame/words'
import { readOrderLines, readShopOrder, type ShopOrderRow, totalOf } from '../../shopOrders/read'
import { RESELLERS } from './rules'

const [VIEW, PAY] = ['shopOrderView', 'financeManChargeEdit'] as const

/** A row of the view `resellerCommissions`. */
interface Commission {
  /**
   * An order has up to one row per level, so `orderId` and `level` together name a commission;
   * payouts are stored under the same pair.
   */
  orderId: number
  level: 1 | 2
  /**
   * Without a reseller's id the row still shows in the order, but `listDistributors` leaves it
   * out.
   */
  resellerId: number | null
  resellerName: string
  amount: number
  isPaid: 0 | 1
  isCompleted: 0 | 1
}

const { toPay, toConfirm, toDeliver, toReceive, completed, cancelled } = MEMBER_ORDER_STATE

/** How this service calls the states. */
const STATUS: Record<number, string> = {
  [toPay]: 'orderToPay',
  [toConfirm]: 'orderToHandle',
  [toDeliver]: 'orderToDeliver',
  [toReceive]: 'orderToConfirm',
  [completed]: 'orderCompleted',
  [cancelled]: 'orderCancelled',
}

const [DAYS_TO_PAY, DAYS_TO_RECEIVE] = [1, 10]

/**
 * Spreads the two levels over separate fields. A level without a commission gets null as its
 * amount, which differs from 0, the amount of one that exists but earns nothing. Deadlines are set
 * just in the state they belong to: an order shipped on day 3 must be confirmed by day 13, and one
 * without a ship time counts from its creation.
 */
function toDistributionOrder(
  db: Database,
  order: ShopOrderRow,
  commissions: Commission[],
): DistributionOrder {
  const [one, two] = ([1, 2] as const).map((level) =>
    commissions.find((each) => each.orderId === order.id && each.level === level),
  )
  const { state, createTime, shipTime } = order
  return {
    orderId: order.id,
    ordersSn: order.ordersSn,
    originate: order.originate,
    state,
    orderStatus: STATUS[state] ?? '',
    createTime,
    clientName: order.clientName,
    orderAmount: totalOf(db, order),
    oneLevelMemberId: one?.resellerId ?? null,
    twoLevelMemberId: two?.resellerId ?? null,
    oneLevelClientName: one?.resellerName ?? '',
    twoLevelClientName: two?.resellerName ?? '',
    oneLevelInterestTotalAmount: one?.amount ?? null,
    twoLevelInterestTotalAmount: two?.amount ?? null,
    oneLevelIsTransferAccount: !!one?.isPaid,
    twoLevelIsTransferAccount: !!two?.isPaid,
    oneLevelTransferRoleType: one?.isPaid ? 'company' : null,
    twoLevelTransferRoleType: two?.isPaid ? 'company' : null,
    lastCancelOrderTime: state === toPay ? createTime + DAYS_TO_PAY * DAY : null,
    lastConfirmReceiveTime:
      state === toReceive ? (shipTime ?? createTime) + DAYS_TO_RECEIVE * DAY : null,
    completeTime: state === completed ? (shipTime ?? createTime) : null,
  }
}

/**
 * Read anew in each request, so a payout booked by the previous one already shows as paid.
 */
const allCommissions = (db: Database) => db.all<Commission>('SELECT * FROM resellerCommissions')

/**
 * Filters all orders in memory before cutting out the page, so the total counts the matches and
 * not the page. An order without commission rows has no entry in `ofOrder` and drops out.
 */
function listOrders({ db, input }: Call) {
  const [begin, end] = [readTime(input, 'beginTime'), readTime(input, 'endTime')]
  const commissions = allCommissions(db)
  const ofOrder = new Map<number, Commission[]>()
  for (const each of commissions) {
    ofOrder.set(each.orderId, [...(ofOrder.get(each.orderId) ?? []), each])
  }
  // An empty or missing search field lets every order through.
  const has = (text: string, name: string) => !input.text(name) || holds(text, input.text(name))
  const goodsKey = input.text('goodsSearchKey')
  // 'company' asks for orders with a paid commission, any other text for those with an unpaid one.
  // An order with one level paid and the other open matches both.
  const transfer = input.text('transferRoleType')
  const orders = db
    .all<ShopOrderRow>('SELECT * FROM memberOrderRows ORDER BY createTime DESC, id DESC')
    .filter((order) => {
      const earned = ofOrder.get(order.id)
      return (
        earned &&
        order.createTime >= (begin ?? 0) &&
        order.createTime <= (end ?? Infinity) &&
        has(order.ordersSn, 'orderSn') &&
        has(order.clientName + order.memberName, 'clientSearchKey') &&
        has(earned.map(({ resellerName }) => resellerName).join(), 'distributionClientSearchKey') &&
        (!input.text('orderStatus') || STATUS[order.state] === input.text('orderStatus')) &&
        (!input.number('salerId') || order.salerId === input.number('salerId')) &&
        (!input.number('clientId') || order.clientId === input.number('clientId')) &&
        (!transfer || earned.some(({ isPaid }) => !!isPaid === (transfer === 'company'))) &&
        (!goodsKey ||
          readOrderLines(db, [order.id]).some(
            ({ goodsName, goodsSn }) => holds(goodsName, goodsKey) || holds(goodsSn, goodsKey),
          ))
      )
    })
  // Conversion to the reply comes after the cut, so order totals are worked out for the visible
  // rows alone.
  const asked = paging(input.number('pageNo'), input.number('pageSize') ?? 18)
  const rows = sliceOf(orders, asked).map((order) => toDistributionOrder(db, order, commissions))
  return rowsPage(rows, orders.length, asked)
}

function orderDetail({ db, input }: Call) {
  const order = readShopOrder(db, input.text('orderSn'))
  const commissions = allCommissions(db).filter(({ orderId }) => orderId === order.id)
  if (commissions.length === 0) refuse('该订单没有分销佣金')
  const places = pricePrecisionOf(db)
  const orderDt = readOrderLines(db, [order.id]).map((line): DistributionLine => ({
    goodsSn: line.goodsSn,
    goodsName: line.goodsName,
    quantity: line.unitQuantity,
    trueAlreadyPaid: multiply(line.truePrice, line.unitQuantity, places),
  }))
  return ok({ order: toDistributionOrder(db, order, commissions), orderDt })
}

/** Books one expense for commissions that are due. Each can be paid once. */
function pay({ db, input, user }: Call, due: Commission[]) {
  // Commissions that earn nothing add up to 0 and are refused below, before any document is
  // booked. The payment is negative because the money leaves the account.
  const amount = add(...due.map((each) => each.amount))
  if (amount <= 0) refuse('没有可转账的佣金')
  const documentId = bookDocument(
    db,
    {
      kind: 'charge',
      accountItemId: ACCOUNT_ITEM_ID.commission,
      businessTime: readTime(input, 'createTime'),
      remark: input.text('remark'),
      payments: [{ accountId: usableAccountId(db, input.number('accountId')), amount: -amount }],
    },
    user,
  )
  // Ties each commission to the expense that paid it, so several rows can share one `documentId`.
  for (const { orderId, level } of due) db.insert('resellerPayouts', { orderId, level, documentId })
  return amount
}

function payOrder(call: Call) {
  const { db, input } = call
  const orderId = input.requiredNumber('orderId')
  const ofOrder = allCommissions(db).filter((each) => each.orderId === orderId)
  // Position gives the level: index 0 is level 1, index 1 level 2. The reseller named must be the
  // one who earned at that level in this order; a mismatch finds nothing and gets the same refusal
  // as an order not yet completed.
  const wanted = (['oneLevelMemberId', 'twoLevelMemberId'] as const).flatMap((name, index) => {
    const memberId = input.number(name)
    if (!memberId) return []
    const due = ofOrder.find((each) => each.level === index + 1 && each.resellerId === memberId)
    if (!due?.isCompleted) return refuse('订单完成后才能转账佣金')
    return due.isPaid ? refuse('该佣金已转账，请勿重复操作') : [due]
  })
  if (wanted.length === 0) refuse('请先选取分销！')
  const asked = input.requiredNumber('outAmount')
  // The sum is compared after booking, so the refusal has to undo the whole request. With
  // commissions of 5 and 2 and a sent amount of 5, `pay` returns 7 and no expense may remain.
  if (pay(call, wanted) !== asked) refuse('佣金金额已变动，请刷新后重试')
  return ok()
}

function payDistributor(call: Call) {
  const memberId = call.input.requiredNumber('memberId')
  // Zero amounts are left out, so a refunded order gets no payout row. When nothing remains, `pay`
  // refuses.
  const isDue = (each: Commission) =>
    each.resellerId === memberId && each.isCompleted && !each.isPaid && each.amount > 0
  pay(call, allCommissions(call.db).filter(isDue))
  return ok()
}

const FIGURES = [
  ...(['orderCount', 'orderAmount', 'interestAmount'] as const),
  ...(['transferredAmount', 'untransferredAmount'] as const),
]

/**
 * Adds the rows up per reseller. Commissions of 5 paid, 3 completed and 2 on an open order give
 * `interestAmount` 10, `transferredAmount` 5 and `untransferredAmount` 3: the open 2 appear in the
 * first figure alone.
 */
function listDistributors({ db, input }: Call) {
  const rows = new Map<number, Required<DistributorRow>>()
  for (const { orderId, resellerId, resellerName, amount, ...each } of allCommissions(db)) {
    if (!resellerId) continue
    const row = rows.get(resellerId) ?? {
      memberId: resellerId,
      clientName: resellerName,
      orderCount: 0,
      orderAmount: 0,
      interestAmount: 0,
      transferredAmount: 0,
      untransferredAmount: 0,
    }
    const order = db.get<ShopOrderRow>('SELECT * FROM memberOrderRows WHERE id = ?', orderId)
    row.orderCount++
    if (order) row.orderAmount = add(row.orderAmount, totalOf(db, order))
    row.interestAmount = add(row.interestAmount, amount)
    if (each.isPaid) row.transferredAmount = add(row.transferredAmount, amount)
    else if (each.isCompleted) row.untransferredAmount = add(row.untransferredAmount, amount)
    rows.set(resellerId, row)
  }
  // Sorting accepts just the names in `FIGURES`, all of them numbers, so the subtraction below
  // works; anything else sorts by `interestAmount`. Any direction but 'asc' means descending.
  const column = FIGURES.find((name) => name === input.text('sidx')) ?? 'interestAmount'
  const direction = input.text('sord') === 'asc' ? 1 : -1
  const found = [...rows.values()]
    .filter(
      ({ clientName }) => !input.text('searchKey') || holds(clientName, input.text('searchKey')),
    )
    .sort((a, b) => direction * (a[column] - b[column]))
  const asked = paging(input.number('pageNo'), 18)
  return rowsPage(sliceOf(found, asked), found.length, asked)
}

export const orderEndpoints = [
  endpoint(`${RESELLERS}/getDistributionOrdersInfo.ac`, VIEW, listOrders),
  endpoint(`${RESELLERS}/getDistributionOrderAllInfoBySn.ac`, VIEW, orderDetail),
  endpoint(`${RESELLERS}/getStatisticsByDistributor.ac`, VIEW, listDistributors),
  endpoint(`${RESELLERS}/mobile/transferAccount.ac`, PAY, payOrder),
  endpoint(`${RESELLERS}/bashTransferAccount.ac`, PAY, payDistributor),
]
