/*
 * Puts together the tables, seed data, endpoints and print readers for goods going out of and into
 * warehouses. Listing, reading, approving and revoking are built once per door, while batch
 * approval, reading for a return and counting prints are written out singly. Approval leads to
 * storeSome or storeWhole, and revoking to takeBack, which relies on the serial numbers noted in a
 * table declared here.
 */
import { divide } from '../../books/amounts'
import { findClient } from '../../books/clients'
import { readAsked } from '../../books/documents'
import { STATE } from '../../books/types'
import { savedLines } from '../../documents/savedLines'
import { type Area, type Call, endpoint } from '../../frame/area'
import { ok, refuse } from '../../frame/replies'
import { takeBack } from './book'
import { type Door, IN, OUT } from './doors'
import { listEndpoint, requireRightToSee } from './lists'
import { printable, sourceOf, storeDocument } from './read'
import { storeSome, storeWhole } from './save'
import { seedStoreDocuments } from './seed'

/**
 * Each door gets a list and a reader for both stages, but one approval and one revocation. The
 * paths come from the door's record: OUT with the pending stage ends in `storeWoutOrdersGet.ac`.
 */
const doorEndpoints = (door: Door) => [
  ...(['pending', 'done'] as const).flatMap((stage) => [
    listEndpoint(door, stage),
    endpoint(`${door.base}/${door.actions[stage]}Get.ac`, (call) => {
      // The right depends on the stage and may be either of two, so it is checked here and not
      // given to `endpoint` as a fixed name.
      requireRightToSee(call, door, stage)
      return storeDocument(call, door, stage, call.input.text('ordersSn'))
    }),
  ]),
  endpoint(`${door.base}/approvalConfirm.ac`, door.rights.approve, (call) => storeSome(call, door)),
  endpoint(`${door.base}/destroyOrder.ac`, door.rights.revoke, (call) => {
    // The lookup names the done kind, as what is taken back is a booked movement and not a pending
    // document.
    takeBack(call, door, readAsked(call, call.input.text('ordersSn'), door.done))
    return ok({ status: STATE.revoked })
  }),
]

/** What a sale's store-out has handed over, at the sale's prices. A line's `id` is its goods'. */
function readForReturn(call: Call) {
  const { db, input, user } = call
  const done = readAsked(call, input.text('ordersSn'), 'storeOut')
  const sale = sourceOf(db, done)
  if (sale.kind !== 'sale') refuse('只有销售出库单可以退货')
  if (done.state === STATE.revoked) refuse('单据已撤销')
  // Each sale line is copied with the quantity of this store-out in place of the one sold. With 24
  // main units handed over at a rate of 12, unitQuantity is 2. A stored line that matches no line
  // of the sale is left out.
  const lines = done.lines.flatMap(({ sourceLineId, quantity }) => {
    const line = sale.lines.find(({ id }) => id === sourceLineId)
    return line ? { ...line, quantity, unitQuantity: divide(quantity, line.rate) } : []
  })
  // Party, warehouse and order number are the sale's, not the store-out's.
  const { ordersSn: orderSn, clientId, storehouseId } = sale
  const clientName = findClient(db, clientId ?? undefined)?.clientName
  return {
    order: { orderSn, oppositeId: clientId, clientName, storehouseId },
    orderGoods: savedLines(db, { ...sale, lines }, user).map(
      ({ goodId, trueAmount, ...line }, index) => ({
        ...line,
        id: goodId,
        isGift: lines[index]?.isGift,
      }),
    ),
  }
}

export const storePrintReaders = {
  storeIn: printable(IN, 'done'),
  storeOut: printable(OUT, 'done'),
  pendingOut: printable(OUT, 'pending'),
}

/**
 * In the schema, the primary keys allow a line one owner and a return one store-out, while a
 * store-out may have several returns. The rows go when the line or document they belong to is
 * deleted.
 */
export const storeDocumentsArea: Area = {
  schema: `
    -- A line that goes with another: its matching goods, or an accessory.
    CREATE TABLE additionalLines (
      lineId INTEGER PRIMARY KEY REFERENCES documentLines ON DELETE CASCADE,
      ownerId INTEGER NOT NULL,
      list TEXT NOT NULL
    );
    -- The serial numbers that a store-out or store-in has written onto its order's lines.
    CREATE TABLE serialNosBoundAtDoor (
      documentId INTEGER NOT NULL REFERENCES documents ON DELETE CASCADE,
      lineId INTEGER NOT NULL,
      serialNo TEXT NOT NULL
    );
    -- The store-out that a return was made from.
    CREATE TABLE returnedStoreOuts (
      returnId INTEGER PRIMARY KEY REFERENCES documents ON DELETE CASCADE,
      storeOutId INTEGER NOT NULL REFERENCES documents ON DELETE CASCADE
    );`,
  seed: seedStoreDocuments,
  endpoints: [
    ...doorEndpoints(OUT),
    ...doorEndpoints(IN),

    endpoint(`${IN.base}/batchApprovalConfirm.ac`, IN.rights.approve, (call) => {
      // `failed` holds pairs of order number and message. This reply turns them into an object
      // keyed by number.
      const failed = storeWhole(call, IN, call.input.list('lstWinSn'))
      return ok({ errorWinSn: Object.fromEntries(failed) })
    }),
    endpoint(`${OUT.base}/batchApprovalConfirm.ac`, OUT.rights.approve, (call) => {
      // Here the same pairs become a list of objects, so the two batch replies differ in shape.
      const failed = storeWhole(call, OUT, call.input.list('lstWoutSn'))
      const errorWoutSn = failed.map(([orderSn, tipsMessage]) => ({ orderSn, tipsMessage }))
      return ok({ storeWoutOrdersResult: { errorWoutSn } })
    }),

    endpoint(
      `${OUT.base}/storeOutOrdersGetForReject.ac`,
      'wholesaleRejectOrderEdit',
      readForReturn,
    ),
    endpoint(`${OUT.base}/addPrintCounts.ac`, OUT.rights.view, (call) => {
      const sn = call.input.text('orderSn')
      // Both kinds are accepted, because a pending store-out can be printed as well as a completed
      // one.
      const { id, printCounts } = readAsked(call, sn, 'storeOut', 'pendingOut')
      call.db.update('documents', id, { printCounts: printCounts + 1 })
      return ok()
    }),
  ],
}
