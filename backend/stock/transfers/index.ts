/*
 * Serves the endpoints for moving goods between storehouses: listing, opening, revoking, deleting,
 * storing out and in, counting prints and handling pictures. A request for a single transfer reads
 * it through readTransfer, which also checks that the user may see it, and passes it to the shared
 * book functions when it is to be changed. Headers in the replies come from transferHeader, so the
 * status shown is worked out on reading. The list filter repeats that status rule in SQL, and the
 * two must agree.
 */
import type { Right } from '@/foundation/core/constants/rights'
import { deleteDraft, readDocument, revokeDocument } from '../../books/documents'
import { checkMayChange, stockWithin, within } from '../../books/scope'
import { storeIn, storeOut } from '../../books/stock'
import type { StoredDocument } from '../../books/types'
import { checkNoneLacking, checkSerialNosSound } from '../../documents/orderLines'
import { pictureEndpoints } from '../../documents/pictures'
import { type Area, type Call, endpoint, requireRight } from '../../frame/area'
import { readTime } from '../../frame/days'
import { ok, paging, rowsPage } from '../../frame/replies'
import { readTransfer, transferHeader, transferLines, transferSerialNos } from './read'
import { saveEndpoints } from './save'
import { seedTransfers } from './seed'

const BASE = '/admin/inner/storehouse/storeTransferOrder'
const IMAGES = '/admin/inner/storehouse/images'

/**
 * True when at least one incoming line of the transfer meets the test. It refers to the outer
 * query's alias `transfers`, so it works only inside a query that uses that name.
 */
const arriving = (test: string) =>
  `EXISTS (SELECT 1 FROM orderLines WHERE documentId = transfers.id AND direction > 0 AND ${test})`

function listTransfers({ db, input, user }: Call) {
  // "Moving" is not stored as a state: a booked, deferred transfer counts as 3 while an incoming
  // line still lacks goods. With quantity 48 and inNumber 0 it is 3; once inNumber reaches 48 it
  // is 2 again.
  const status = `iif(state = 2 AND isDeferred AND ${arriving('inNumber < quantity')}, 3, state)`
  // One text serves both the page and the count, so they cannot filter differently. An absent
  // filter compares a column with itself or is skipped by its IS NULL test. The beginning of the
  // period is included, its end is not.
  const from = `
    FROM documents AS transfers WHERE kind = 'transfer' AND instr(ordersSn, upper(:orderNo))
      AND (${within(user.scope.view)} OR ${arriving(stockWithin(user.scope.view, 'lineStorehouseId'))})
      AND storehouseId = coalesce(:outId, storehouseId) AND handlerId = coalesce(:maker, handlerId)
      AND (:inId IS NULL OR ${arriving('lineStorehouseId = :inId')})
      AND (:status IS NULL OR ${status} = :status)
      AND createTime >= coalesce(:begin, 0) AND (:end IS NULL OR createTime < :end)`
  const asked = {
    orderNo: input.text('orderNo'),
    status: input.number('status'),
    maker: input.number('submitUser'),
    outId: input.number('outStorehouseId'),
    inId: input.number('inStorehouseId'),
    begin: readTime(input, 'createTimeBegin'),
    end: readTime(input, 'createTimeEnd'),
  }
  const page = paging(input.number('page'))
  // The id settles the order of transfers created at the same moment, so that none is repeated or
  // skipped from one page to the next.
  const rows = db
    .all<{ id: number }>(
      `SELECT id ${from} ORDER BY createTime DESC, id DESC LIMIT :size OFFSET :offset`,
      { ...asked, size: page.size, offset: page.offset },
    )
    .map(({ id }) => {
      const { printCounts, ...header } = transferHeader(db, readDocument(db, id))
      return input.flag('isShowPrintCounts') ? { ...header, printCounts } : header
    })
  return rowsPage(rows, db.value<number>(`SELECT count(*) ${from}`, asked) ?? 0, page)
}

/** An action on the transfer that the field `key` names. */
const action = (
  name: string,
  right: Right,
  key: 'orderNo' | 'orderSn',
  act: (order: StoredDocument, call: Call) => unknown,
) =>
  endpoint(`${BASE}/${name}.ac`, right, (call) => {
    // What `act` returns is dropped, so a failure has to be thrown to reach the user. Reading
    // checks only that she may view the transfer; `right` guards the action itself.
    act(readTransfer(call, call.input.text(key)), call)
    return ok()
  })

const withLines = ({ db, user }: Call, order: StoredDocument) => ({
  order: transferHeader(db, order),
  orderGoods: transferLines(db, order, user),
})

/**
 * Checks the right itself, before it reads anything, because its callers do not come through an
 * endpoint declared here.
 */
export function printableTransfer(call: Call, orderNo: string) {
  requireRight(call.user, 'storeTransferOrderPrint')
  return withLines(call, readTransfer(call, orderNo))
}

/**
 * The table keeps the stock of both storehouses from before a transfer, one number for each goods
 * in each storehouse. transferLines reads it and falls back on present stock where a row is
 * missing. The rows vanish with their document.
 */
export const transfersArea: Area = {
  schema: `
    CREATE TABLE transferStockBefore (
      documentId INTEGER NOT NULL REFERENCES documents ON DELETE CASCADE,
      storehouseId INTEGER NOT NULL,
      goodsId INTEGER NOT NULL,
      number REAL NOT NULL,
      PRIMARY KEY (documentId, storehouseId, goodsId)
    );`,
  seed: seedTransfers,
  endpoints: [
    ...saveEndpoints,
    endpoint(`${BASE}/storeTransferOrderListJSON.ac`, 'storeTransferOrderView', listTransfers),
    endpoint(`${BASE}/storeTransferOrderGet.ac`, 'storeTransferOrderView', (call) => {
      const order = readTransfer(call, call.input.text('orderNo'))
      const goodsSerialnoList = transferSerialNos(call.db, order)
      return { ...ok(), ...withLines(call, order), goodsSerialnoList }
    }),

    // Whoever may take back her shop's transfer takes back what the other shop received by it.
    endpoint(`${BASE}/orderDestroy.ac`, 'storeTransferOrderConfirm', (call) => {
      const { db, input, user } = call
      // Read before the revocation and kept as it was: the steps below need the lines and the
      // figures that held until then.
      const order = readTransfer(call, input.text('orderNo'))
      checkMayChange(user, order)
      // The stock is put back first and judged afterwards, so the checks see the result. A refusal
      // below therefore depends on the whole call being undone, which the tests confirm by
      // comparing the stock.
      revokeDocument(db, order, { id: user.id })
      checkSerialNosSound(db, order)
      // Only goods that really came in can be lacking there. A deferred transfer of 48 that has
      // left but has not arrived has inNumber 0, so nothing of it is checked.
      const arrived = order.lines.filter(
        ({ direction, inNumber }) => direction > 0 && (!order.isDeferred || inNumber > 0),
      )
      checkNoneLacking(db, transferHeader(db, order).inStorehouseId, arrived)
      // Read again, since `order` still holds the time from before the revocation.
      return ok({ updateTime: readDocument(db, order.id).updateTime })
    }),
    action('orderDelete', 'storeTransferOrderDelete', 'orderNo', (order, { db, user }) =>
      deleteDraft(db, order, user),
    ),
    action('outStoreByOneTime', 'storeOutOrderApproval', 'orderSn', (order, { db, user }) =>
      storeOut(db, order, user),
    ),
    action('inStoreByOneTime', 'storeInOrderApproval', 'orderSn', (order, { db, user }) =>
      storeIn(db, order, user),
    ),
    action('addPrintCounts', 'storeTransferOrderPrint', 'orderSn', ({ id, printCounts }, { db }) =>
      db.update('documents', id, { printCounts: printCounts + 1 }),
    ),

    ...pictureEndpoints(
      {
        list: `${IMAGES}/storeTransferImgs.ac`,
        attach: `${IMAGES}/uploadStoreTransferImage.ac`,
        remove: `${IMAGES}/deleteStoreTransferImage.ac`,
      },
      {
        transfer: {
          view: 'storeTransferOrderView',
          edit: [
            'storeTransferOrderEdit',
            'storeTransferOrderSaveDraft',
            'storeTransferOrderConfirm',
          ],
        },
      },
      { read: (call) => readTransfer(call, call.input.text('orderNo')), listed: ok },
    ),
  ],
}
