/*
 * Sets up picking: its tables, its sample data and its endpoints. A client builds a task from
 * order lines, reads it back, then saves picks against it, and a save adds one row to
 * pickingOrders and one to picks for each line sent. Progress is not kept as a counter: the view
 * pickableLines works it out from picks and from outNumber. Which of the two save endpoints
 * accepts a call depends on whether the shop uses store-out.
 */
import { usesStoreOut } from '../../books/stock'
import { type Area, type Call, endpoint, requireRight } from '../../frame/area'
import { ok, refuse } from '../../frame/replies'
import { readOrderGoods } from './lines'
import { listSalesToPick } from './saleList'
import { seedPicking } from './seed'
import {
  buildTask,
  LINE_LIMIT,
  matchingLineIds,
  savePicks,
  storePicksOut,
  taskLines,
} from './tasks'

export { printablePickList } from './lines'

const PICKING = '/admin/inner/picking'

/**
 * In pickableLines, unpicked is the line's quantity less the picks of all tasks, held at 0 or
 * above, and 0 in state 9. waiting counts only for deferred orders in state 2: with quantity 48,
 * outNumber 24 and rate 24 it is 1. Rounding to six places removes floating-point residue, so 1 -
 * 0.9 gives 0.1 and not 0.09999999999999998.
 */
const schema = `
  CREATE TABLE pickingTasks (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    userId INTEGER NOT NULL REFERENCES staff ON DELETE CASCADE
  );
  -- lineId is the order's line, which keeps its id when the order is edited. Quantities are in its unit.
  CREATE TABLE pickingTaskLines (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    taskId INTEGER NOT NULL REFERENCES pickingTasks ON DELETE CASCADE,
    documentId INTEGER NOT NULL REFERENCES documents ON DELETE CASCADE,
    lineId INTEGER NOT NULL,
    quantity REAL NOT NULL
  );
  CREATE INDEX pickingTaskLinesByTask ON pickingTaskLines (taskId);
  -- One for each save.
  CREATE TABLE pickingOrders (id INTEGER PRIMARY KEY AUTOINCREMENT, taskId INTEGER NOT NULL);
  CREATE TABLE picks (
    pickingOrderId INTEGER NOT NULL,
    taskLineId INTEGER NOT NULL,
    documentId INTEGER NOT NULL REFERENCES documents ON DELETE CASCADE,
    lineId INTEGER NOT NULL,
    userId INTEGER NOT NULL,
    quantity REAL NOT NULL
  );
  CREATE INDEX picksByDocument ON picks (documentId);
  CREATE INDEX picksByLine ON picks (lineId);
  CREATE INDEX picksByTaskLine ON picks (taskLineId);

  -- The lines that leave a warehouse, with their progress in their own unit.
  CREATE VIEW pickableLines AS
  SELECT *, iif(state = 9, 0, max(0, round(unitQuantity - picked, 6))) AS unpicked
  FROM (
    SELECT line.*, state, round(outNumber / rate, 6) AS storedOut,
      iif(isDeferred AND state = 2, round((line.quantity - outNumber) / rate, 6), 0) AS waiting,
      (SELECT round(total(quantity), 6) FROM picks WHERE lineId = line.id) AS picked
    FROM orderLines AS line CROSS JOIN documents ON documents.id = documentId WHERE direction < 0);`

/** Picking from sale orders needs no right. Store documents are for those who may see them. */
function picking(action: string, answer: (call: Call) => unknown) {
  // The right is checked before the answer runs, so a refused user causes no write.
  return endpoint(`${PICKING}/${action}.ac`, (call) => {
    if (usesStoreOut(call.db)) requireRight(call.user, 'storeOutOrderView')
    return ok(answer(call))
  })
}

export const pickingArea: Area = {
  schema,
  seed: seedPicking,
  resets: [{ businessRecord: ['pickingTasks', 'pickingOrders'] }],
  endpoints: [
    picking('getPickingTaskDtSizeLimit', () => LINE_LIMIT),
    picking('queryWholesaleOrdersPickingList', listSalesToPick),
    picking('queryOrderGoodsList', readOrderGoods),
    picking('buildPickingTask', (call) => ({ pickingTask: { id: buildTask(call) } })),
    picking('queryDtListByPickingTaskId', taskLines),
    picking('queryDtIdListByPickingTaskId', (call) => matchingLineIds(call, false)),
    picking('queryDtIdListByPickingTaskIdForWout', (call) => matchingLineIds(call, true)),
    picking('savePickingOrder', (call) => {
      // A client still in the other mode would record picks here while the goods stayed in stock.
      if (usesStoreOut(call.db)) refuse('已开启出入库功能，请重新登录后再拣货')
      savePicks(call)
    }),
    picking('savePickingOrderAndOut', (call) => {
      if (!usesStoreOut(call.db)) refuse('已关闭出入库功能，请重新登录后再拣货')
      requireRight(call.user, 'storeOutOrderApproval')
      // savePicks runs first, as the argument. A refusal in it fails the call, while one from
      // storing out is returned under its order.
      const errorWoutSn = storePicksOut(call, savePicks(call, { storesOut: true }))
      return { storeWoutOrdersResult: { errorWoutSn } }
    }),
  ],
}
