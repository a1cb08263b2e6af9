/*
 * Keeps the log of cloud print jobs. `queueCloudJobs` writes a row for each chosen printer, with
 * the commands and the facts that `taskFactsOf` can draw from a document or a client statement.
 * The endpoints list the jobs of the last day and clear the finished ones, and `cloudPaperSection`
 * shows the printed ones as paper. Facts are copied into the row as text, so a later change to the
 * document does not reach them.
 */
import { type PrintTask, TASK_STATUS } from '@/domain/printing/tasks/taskRules'
import type { CloudPrinter, DocumentRequest } from '@/domain/printing/types'
import { OrderType } from '@/foundation/core/constants/orderType'
import { sumBy, toFixed } from '@/foundation/core/numbers/exact'
import { findClient } from '../books/clients'
import { findDocument, readDocument } from '../books/documents'
import type { DocumentKind } from '../books/kinds'
import { DAY } from '../books/seed/fixed'
import { type Area, type Call, endpoint } from '../frame/area'
import type { Database } from '../frame/database'
import { wallClock } from '../frame/days'
import { ok, paging, refuse, rowsPage, sliceOf } from '../frame/replies'
import { cloudPaperSection } from './cloudPapers'

/**
 * The default status is printed, which is what a queued job gets, since `queueCloudJobs` names
 * none. The defaults of the last three columns serve jobs that come without facts.
 */
const schema = `
  CREATE TABLE cloudPrintJobs (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    printerName TEXT NOT NULL,
    orderType INTEGER NOT NULL,
    orderSn TEXT NOT NULL,
    cmdContent TEXT NOT NULL,
    createTime INTEGER NOT NULL,
    status INTEGER NOT NULL DEFAULT ${TASK_STATUS.printed},
    param1 TEXT NOT NULL DEFAULT '',
    param2 TEXT NOT NULL DEFAULT '',
    queryParam TEXT NOT NULL DEFAULT '{}'
  );
`

type TaskFacts = Partial<Pick<PrintTask, 'param1' | 'param2' | 'queryParam'>>

/**
 * Refuses rather than returning nothing, so callers can use the printer without a check.
 */
export const boundPrinter = (db: Database, deviceId: string) =>
  db.get<CloudPrinter>('SELECT * FROM cloudPrinters WHERE deviceId = ?', deviceId) ??
  refuse('云打印机不存在或已被删除')

/** Hands commands to each of the request's `printers`, which print at once. */
export function queueCloudJobs(
  { db, input }: Call,
  job: Pick<PrintTask, 'orderType' | 'orderSn'> & TaskFacts & { cmdContent: string },
) {
  const { printers } = input.json<{ printers?: CloudPrinter[] }>({
    printers: [{ deviceId: 'text', checkCode: 'text', name: 'text' }],
  })
  // A missing list and an empty one are both refused, so a request never succeeds without a job.
  for (const { deviceId } of printers?.length ? printers : refuse('请选择打印机')) {
    // The name comes from the stored printer and not from the request, as the list is later
    // filtered by it.
    const printerName = boundPrinter(db, deviceId).name
    db.insert('cloudPrintJobs', { ...job, printerName, createTime: Date.now() })
  }
  return ok()
}

/**
 * Tells of a statement by client and period, and keeps the request with the client's balance at
 * this moment.
 */
function statementFacts(db: Database, { clientRecordDTO }: Partial<DocumentRequest>): TaskFacts {
  const client = findClient(db, clientRecordDTO?.oppositeSideId)
  // `by` shifts the time in milliseconds. The end is given −1 because it is exclusive: a period up
  // to midnight of 1 May is shown as ending on 30 April.
  const dayOf = (time: Date | number = 0, by = 0) =>
    wallClock(new Date(time).getTime() + by).format('YYYY-MM-DD')
  return {
    param1: client?.clientName ?? '',
    param2: `${dayOf(clientRecordDTO?.createTimeBegin)}至${dayOf(clientRecordDTO?.createTimeEnd, -1)}`,
    queryParam: JSON.stringify({ clientRecordDTO, balance: client?.balance }),
  }
}

/** What the task list tells of a document. What the two texts mean depends on its kind. */
export function taskFactsOf(
  db: Database,
  request: Pick<DocumentRequest, 'orderSn'> & Partial<DocumentRequest>,
): TaskFacts {
  // Comes first, because a statement is known by its request and needs no document to be found.
  if (request.clientRecordDTO) return statementFacts(db, request)
  // Without a document there is nothing to tell, and the row falls back on the column defaults.
  if (!findDocument(db, request.orderSn)) return {}
  const document = readDocument(db, request.orderSn)
  const { lines, clientId } = document
  // `table` and `column` go into the SQL as they are, so pass only names written in the code. The
  // id is bound as a parameter, and a row that is not found gives an empty text.
  const nameIn = (table: string, id?: number | null, column = 'name') =>
    db.value<string>(`SELECT ${column} FROM ${table} WHERE id = ?`, id) ?? ''
  const client = findClient(db, clientId ?? undefined)?.clientName ?? ''
  const supplier = nameIn('suppliers', document.supplierId, 'supplierName')
  const storehouse = nameIn('storehouses', document.storehouseId)
  // A transfer's own storehouse is where goods leave; the destination stands on a line with a
  // positive direction.
  const arrival = lines.find(({ direction }) => direction > 0)?.lineStorehouseId
  const quantity = sumBy(lines, (line) => line.unitQuantity).toFixed()
  const amount = toFixed(document.realAmount, 2)

  // All entries are worked out before one is picked, so each must cope with a document of another
  // kind; hence the `?.` on the payment.
  const facts: Partial<Record<DocumentKind, TaskFacts>> = {
    sale: { param1: client, param2: storehouse },
    saleReturn: { param1: client, param2: storehouse },
    purchase: { param1: supplier, param2: storehouse },
    purchaseReturn: { param1: supplier, param2: storehouse },
    transfer: { param1: storehouse, param2: nameIn('storehouses', arrival) },
    storeIn: { param1: storehouse, param2: quantity },
    storeOut: { param1: storehouse, param2: quantity },
    quickReceipt: { param1: nameIn('accounts', document.payments[0]?.accountId), param2: amount },
  }
  const clientRecordDTO = { oppositeSideId: clientId, oppositeSideName: client }
  // For every kind without an entry above. It also keeps the client in `queryParam`, which those
  // entries do not.
  const receipt = {
    param1: client,
    param2: amount,
    queryParam: JSON.stringify({ clientRecordDTO }),
  }
  return facts[document.kind] ?? receipt
}

/** Two of the newest sales were sent to a printer that the shop no longer has. */
function seed(db: Database): void {
  // Needs the sales to be in place already; without any, no job is added.
  const sql = `SELECT ordersSn FROM documents WHERE kind = 'sale' AND state = 2 ORDER BY businessTime DESC LIMIT 2`
  // The newest sale becomes a waiting job from 5 minutes ago, the one before it a failed job from
  // 10 minutes ago. Both fall within the day that the list covers.
  db.all<{ ordersSn: string }>(sql).forEach(({ ordersSn: orderSn }, index) => {
    db.insert('cloudPrintJobs', {
      printerName: '门店云打印机',
      orderType: OrderType.saleOrder,
      orderSn,
      cmdContent: '',
      ...taskFactsOf(db, { orderSn }),
      status: index === 0 ? TASK_STATUS.waiting : TASK_STATUS.failed,
      createTime: Date.now() - (index + 1) * 300_000,
    })
  })
}

const LOG = '/cloudprint/cloudPrintLog/zel'

export const cloudJobArea: Area = {
  schema,
  seed,
  resets: [{ businessRecord: ['cloudPrintJobs'] }],
  outside: [cloudPaperSection],
  endpoints: [
    endpoint(`${LOG}/getCloudPrintLogList.ac`, ({ db, input }) => {
      // A filter that is null makes `coalesce` compare the column with itself, which leaves it
      // without effect. An empty printer name must therefore become null, or it would match only
      // jobs with an empty name. The id settles the order of jobs from the same millisecond.
      const tasks = db.all<PrintTask>(
        `SELECT id, orderType, orderSn, printerName, param1, param2, status, createTime, queryParam
        FROM cloudPrintJobs WHERE createTime > ? AND orderType = coalesce(?, orderType)
          AND status = coalesce(?, status) AND printerName = coalesce(?, printerName)
        ORDER BY createTime DESC, id DESC`,
        ...[
          Date.now() - DAY,
          input.number('orderType'),
          input.number('status'),
          input.text('printerName') || null,
        ],
      )
      // Paging happens after the query, so `tasks.length` is the total of all matches and not of
      // the page.
      const page = paging(input.number('page'), input.number('pageSize'))
      return ok(rowsPage(sliceOf(tasks, page), tasks.length, page))
    }),
    endpoint(`${LOG}/deleteCloudPrintLog.ac`, ({ db }) => {
      // Jobs still waiting or printing stay. There is no limit by time, so finished jobs too old
      // for the list go as well.
      db.run(
        'DELETE FROM cloudPrintJobs WHERE status NOT IN (?, ?)',
        TASK_STATUS.waiting,
        TASK_STATUS.printing,
      )
      return ok()
    }),
  ],
}
