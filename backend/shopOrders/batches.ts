/*
 * Turns shop orders that wait for confirmation into sale orders, many in one request. One endpoint
 * pages through the buyers who have such orders; the others take chosen orders and leave the
 * conversion itself to toSaleOrder. Selling them one by one catches the refusal of each order and
 * answers with a tally, while merging by buyer lets a refusal end the request.
 */
import { MEMBER_ORDER_STATE, type TransferredOrder } from '@/features/shopOrders/types'
import type { ConvertedOrder, SoldBatch, TransInfo } from '@/features/shopOrders/conversionTypes'
import { type Call, endpoint } from '../frame/area'
import { readTime } from '../frame/days'
import { readPage } from '../frame/pages'
import { ok, refuse } from '../frame/replies'
import { readSaleOrder } from '../sales/readOrder'
import { attempt, NEEDS_SETTINGS, toSaleOrder } from './convert'
import { readShopOrder } from './read'

/**
 * Grouping gives a buyer with several waiting orders a single row, placed by her latest order. The
 * memberId breaks ties, so that two buyers with the same time keep their places from page to page.
 */
const MEMBERS = `
  SELECT memberId FROM memberOrderRows
  WHERE state = ${MEMBER_ORDER_STATE.toConfirm} AND createTime BETWEEN :begin AND :end
    AND (instr(upper(clientName), upper(:name)) OR instr(upper(memberName), upper(:name)))
  GROUP BY memberId ORDER BY max(createTime) DESC, memberId`

/** The buyers who have orders waiting. The end of the period belongs to it. */
function listMembers(call: Call) {
  // A bound that is not given leaves the period open on that side: 0 lies before any order, and
  // the largest safe integer after all of them.
  const { rows, ...page } = readPage<{ memberId: number }>(
    call,
    MEMBERS,
    {
      name: call.input.text('clientName'),
      begin: readTime(call.input, 'beginTime') ?? 0,
      end: readTime(call.input, 'endTime') ?? Number.MAX_SAFE_INTEGER,
    },
    { size: 10 },
  )
  return ok({ ...page, rows: rows.map(({ memberId }) => memberId) })
}

function sellEach({ db, input, user }: Call) {
  const orders = input.jsonList<TransferredOrder>({
    ordersSn: 'text',
    clientId: 'number',
    salerId: 'number',
  })
  if (orders.length === 0) refuse('请选择订单')
  const sold: Required<SoldBatch> = {
    successNum: 0,
    understockNum: 0,
    understockMap: {},
    failNum: 0,
    failMap: {},
  }
  for (const { ordersSn, ...conversion } of orders) {
    // Each order has a transaction of its own, so one that is refused takes nothing from those
    // before it. An order listed twice sells the first time and is refused the second, as it no
    // longer waits: successNum 1, failNum 1.
    const { done, problem, statusCode } = attempt(db, () =>
      toSaleOrder(db, { ordersSns: [ordersSn], ...conversion }, user, { sells: true }),
    )
    // Without its settings, none of them can be sold.
    if (statusCode === NEEDS_SETTINGS) refuse(problem ?? '', { statusCode })
    if (problem !== undefined) {
      sold.failNum++
      sold.failMap[ordersSn] = problem
    } else if (done?.problem) {
      // Short stock is no refusal: the order has its sale order already, as a draft, and cannot be
      // converted again.
      sold.understockNum++
      sold.understockMap[ordersSn] = done.problem
    } else {
      sold.successNum++
    }
  }
  return ok(sold)
}

/** One sale order for each buyer, or none at all when one of them cannot be made. */
const merge =
  (sells: boolean) =>
  ({ db, input, user }: Call) => {
    const { transInfos } = input.jsonWith<{ transInfos: TransInfo[] }>(
      {
        transInfos: [
          {
            clientId: 'number',
            clientName: 'text',
            memberId: 'number',
            memberName: 'text',
            salerId: 'number',
            ordersSns: ['text'],
            deliveryOrdersSn: 'text',
            deliveryType: 'number',
          },
        ],
      },
      'transInfos',
    )
    if (transInfos.length === 0) refuse('请选择订单')
    return ok(
      transInfos.map((info): ConvertedOrder => {
        const { memberId, clientId, salerId, deliveryOrdersSn } = info
        // An order named twice would add its freight twice to the merged sale.
        const ordersSns = [...new Set(info.ordersSns)]
        const isHers = (ordersSn: string) => readShopOrder(db, ordersSn).memberId === memberId
        // An empty list passes this check, and toSaleOrder then refuses it.
        if (!ordersSns.every(isHers)) refuse('只能合并同一买家的订单')
        const conversion = { ordersSns, clientId, salerId, deliveryOrdersSn }
        const { sale } = toSaleOrder(db, conversion, user, { sells })
        // Read again for the answer, whose state tells a sale that was booked from one that stayed
        // a draft.
        const { id, ordersSn, clientName, state } = readSaleOrder(db, sale.id)
        return { orderSn: ordersSn, order: { id, ordersSn, clientName, state } }
      }),
    )
  }

const PATH = '/admin/shop/wechat/memberOrders'

/** Shop orders become sale orders many at a time. */
export const batchEndpoints = [
  endpoint(`${PATH}/queryMemberIdList.ac`, 'shopOrderView', listMembers),
  endpoint(`${PATH}/batchTransToWoutOrder.ac`, 'shopOrderEdit', sellEach),
  endpoint(`${PATH}/batchTransToWholesaleOrderMergeByClient.ac`, 'shopOrderEdit', merge(false)),
  endpoint(`${PATH}/batchTransToWoutOrderMergeByClient.ac`, 'shopOrderEdit', merge(true)),
]
