/*
 * Lists the pending or completed documents of a door, with the status of each worked out in SQL so
 * that it can be filtered and paged there. findRows selects ids and reads the documents, and
 * listEndpoint turns them into rows through storeHeader. That function works out the status once
 * more in read.ts, so statusSql and statusOf have to agree, or a filter would return rows that
 * show another status.
 */
import { STORE_STATUS } from '@/features/stock/storeDocuments/types'
import { findDocument } from '../../books/documents'
import { within } from '../../books/scope'
import { type Call, endpoint, requireRight } from '../../frame/area'
import { readTime } from '../../frame/days'
import { paging, rowsPage } from '../../frame/replies'
import { askedConditions, askedOrder, LIST_CONDITIONS, orderFacts } from '../picking/orders'
import { type Door, OUT, type Stage } from './doors'
import { sourceOf, storeHeader } from './read'

const { pending, partly, done, revoked, open } = STORE_STATUS

/** The status of the document `own`, which serves the order `source`. */
function statusSql(door: Door, stage: Stage): string {
  // The state itself serves as status here, and the filter compares it with the numbers of
  // STORE_STATUS, so the two scales must match for completed and revoked documents.
  if (stage === 'done') return 'own.state'
  const handed = `${door.quantities.done}Number`
  // A line that comes from another line is due for what has left, not for what was ordered: with
  // 10 ordered, 6 out and 6 in, it is done. In the CASE below, `total` counts the lines that fall
  // short. Two lines of 5, with 5 and 0 handed over, leave one short and something moved, which
  // makes partly.
  const due = 'coalesce((SELECT outNumber FROM orderLines WHERE id = line.sourceLineId), quantity)'
  return `iif(own.state = ${revoked}, ${revoked}, (
    SELECT CASE WHEN NOT total(${handed} < ${due}) THEN ${done}
      WHEN total(${handed}) THEN ${partly} ELSE ${pending} END
    FROM orderLines AS line WHERE documentId = source.id AND direction = ${door.direction}))`
}

function findRows({ db, input, user }: Call, door: Door, stage: Stage) {
  const status = statusSql(door, stage)
  // SQLite takes the first row of a subquery used as a value, so one line gives the warehouse for
  // the whole order.
  const storehouseId = `(SELECT lineStorehouseId FROM documentLines
    WHERE documentId = source.id AND direction = ${door.direction})`
  // Clients and suppliers are numbered apart: goods leave for the one, and come from the other.
  const party = door.direction < 0 ? 'clientId' : 'supplierId'
  // The conditions of the picking list concern goods that leave, so the other door passes an empty
  // set.
  const ofPickList = askedConditions(input, door === OUT ? LIST_CONDITIONS : {})
  // Shared by the page and the count, so both see the same filters. An order number may be that of
  // the order, of the document or of its counterpart in the other stage. An oppositeId of 0 finds
  // orders without a party, and the end time is exclusive. The open status means pending or partly
  // in one stage and done in the other.
  const from = `
    FROM documents AS own JOIN documents AS source ON source.id = own.sourceId
    WHERE own.kind = '${door[stage]}' AND ${within(user.scope.view, 'own.storeId')}
      AND (:orderNo = '' OR instr(source.ordersSn, :orderNo) OR instr(own.ordersSn, :orderNo) OR EXISTS (
        SELECT 1 FROM documents WHERE sourceId = source.id AND instr(ordersSn, :orderNo)
          AND +kind = '${door[stage === 'done' ? 'pending' : 'done']}'))
      AND (:status IS NULL OR iif(:status = ${open},
        ${status} IN (${stage === 'done' ? done : [pending, partly].join()}), ${status} = :status))
      AND (:storehouseId IS NULL OR ${storehouseId} = :storehouseId)
      AND (:oppositeId IS NULL OR coalesce(source.${party}, 0) = :oppositeId)
      AND own.storeId = coalesce(:storeId, own.storeId)
      AND (:businessUserId IS NULL OR source.salerId = :businessUserId)
      AND own.handlerId = coalesce(:handlerId, own.handlerId)
      AND (:distributionUserId IS NULL OR own.salerId = :distributionUserId)
      AND own.createTime >= coalesce(:begin, 0) AND (:end IS NULL OR own.createTime < :end)
      AND ${ofPickList.where}`
  const numbers = [
    ...['status', 'storehouseId', 'oppositeId', 'storeId'],
    ...['businessUserId', 'handlerId', 'distributionUserId'],
  ]
  // `instr` tells upper from lower case, so the number that is searched for is put in capitals
  // first.
  const asked = {
    ...ofPickList.values,
    ...Object.fromEntries(numbers.map((name) => [name, input.number(name)])),
    orderNo: input.text('orderNo').trim().toUpperCase(),
    begin: readTime(input, 'createTimeBegin'),
    end: readTime(input, 'createTimeEnd'),
  }
  const page = paging(input.number('page'))
  // The id closes the order, so documents of the same moment cannot swap places between pages.
  const rows = db.all<{ id: number }>(
    `SELECT own.id ${from}
    ORDER BY ${askedOrder(input, 'waiting')} own.createTime DESC, own.id DESC LIMIT :size OFFSET :offset`,
    { ...asked, size: page.size, offset: page.offset },
  )
  const records = db.value<number>(`SELECT count(*) ${from}`, asked) ?? 0
  return { documents: rows.flatMap(({ id }) => findDocument(db, id) ?? []), records, page }
}

/** Whoever may store goods out or in must find what waits. */
export function requireRightToSee({ user }: Call, door: Door, stage: Stage): void {
  // The right to approve is enough for pending documents. Completed ones need the right to view,
  // even from someone who may approve.
  if (stage === 'done' || !user.can(door.rights.approve)) requireRight(user, door.rights.view)
}

export const listEndpoint = (door: Door, stage: Stage) =>
  endpoint(`${door.base}/${door.actions[stage]}ListJSON.ac`, (call) => {
    requireRightToSee(call, door, stage)
    const { documents, records, page } = findRows(call, door, stage)
    const rows = documents.map((document) => {
      // Takes the lock version and the other cost out of the list's rows, and printCounts too
      // unless the request asks for it.
      const { printCounts, ...whole } = storeHeader(call, door, document)
      const {
        optimisticLockVersion,
        otherCost,
        otherAccountItemId,
        otherAccountItemName,
        ...header
      } = whole
      // For goods that come in this is false, and spreading false adds nothing to the row.
      const facts = door === OUT && orderFacts(call, sourceOf(call.db, document), 'waiting')
      const row = { ...header, ...facts }
      return call.input.flag('isShowPrintCounts') ? { ...row, printCounts } : row
    })
    return { ...rowsPage(rows, records, page), records }
  })
