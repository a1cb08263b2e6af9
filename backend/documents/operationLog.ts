/*
 * Answers one page of the operations recorded on orders, searched by a part of the order number.
 * The user's rights become a list of order prefixes, and the view scope limits the warehouses,
 * both inside the query. The page and its total share one condition, so they count the same rows.
 */
import type { Right } from '@/foundation/core/constants/rights'
import { endpoint, type User } from '../frame/area'
import { ok, paging, rowsPage } from '../frame/replies'
import { type DocumentKind, KINDS } from '../books/kinds'
import { within } from '../books/scope'

/** The right to see each kind of order. What was done with other documents is not listed. */
export const VIEW_RIGHTS: [DocumentKind, Right][] = [
  ['sale', 'wholesaleOrderView'],
  ['saleReturn', 'wholesaleRejectOrderView'],
  ['purchase', 'purchase'],
  ['purchaseReturn', 'purchaseRejectOrderView'],
  ['storeOut', 'storeOutOrderView'],
  ['storeIn', 'storeInOrderView'],
  ['count', 'storeOrderEdit'],
  ['transfer', 'storeTransferOrderView'],
  ['receipt', 'clientFinanceManView'],
]

/**
 * A null `operateId` or `end` makes its column be compared with itself, and a null `start` becomes
 * 0, so one query serves with or without these filters.
 */
const foundFor = ({ scope }: User) => `
  FROM operationRecords JOIN staff ON staff.id = userId
  WHERE instr(orderSn, upper(:orderSn)) AND operateId = coalesce(:operateId, operateId)
    AND operateTime BETWEEN coalesce(:start, 0) AND coalesce(:end, operateTime)
    AND substr(orderSn, 1, 2) IN (SELECT value FROM json_each(:prefixes))
    AND ${within(scope.view, '(SELECT storeId FROM documents WHERE ordersSn = orderSn)')}`

export const operationLogEndpoint = endpoint(
  '/admin/inner/log/queryOrdersOperationLogs.ac',
  ({ db, input, user }) => {
    // A user with none of these rights gets an empty prefix list, which matches no record: an
    // empty page, not a refusal.
    const visible = VIEW_RIGHTS.filter(([, right]) => user.can(right))
    const asked = {
      orderSn: input.text('orderSn'),
      operateId: input.number('operateId'),
      start: input.number('startOperateTime'),
      end: input.number('endOperateTime'),
      prefixes: JSON.stringify(visible.map(([kind]) => KINDS[kind].prefix)),
    }
    const page = paging(input.number('page'))
    // The direction is put into the SQL as text, so it may only be one of these two words.
    const direction = input.text('sord') === 'asc' ? 'ASC' : 'DESC'
    // The id settles the order of records with the same time. Without it, such records could
    // repeat or go missing between pages.
    const rows = db.all(
      `SELECT operationRecords.id, orderSn, operateText, name AS operateName, operateTime
      ${foundFor(user)} ORDER BY operateTime ${direction}, operationRecords.id ${direction}
      LIMIT :size OFFSET :offset`,
      { ...asked, size: page.size, offset: page.offset },
    )
    return ok(
      rowsPage(rows, db.value<number>(`SELECT count(*) ${foundFor(user)}`, asked) ?? 0, page),
    )
  },
)
