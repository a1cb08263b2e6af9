/*
 * Keeps the register of cloud printers, each user's status for a printer and order type, and the
 * sending of documents to those printers. One endpoint picks list, save or remove by the request's
 * action and refuses other actions. Sending builds the printer commands first and only then hands
 * them to the job queue, so a request refused while building queues nothing. Printer rows carry no
 * user and are shared, while the status rows belong to the user who sent them.
 */
import {
  type CloudPrinter,
  type CloudPrinterStatus,
  CloudPrintState,
  type DocumentRequest,
} from '@/domain/printing/types'
import { type Call, endpoint, requireRight } from '../frame/area'
import { ok, refuse } from '../frame/replies'
import { boundPrinter, queueCloudJobs, taskFactsOf } from './cloudJobs'
import { buildCommands } from './commands'
import type { Print } from './prints'

function listPrinters({ db }: Call) {
  const printers = db.all<CloudPrinter>('SELECT * FROM cloudPrinters ORDER BY rowid')
  // The table holds no state, so each row gets the same normal status on its way out.
  return ok(
    printers.map((row) => ({ ...row, statusCode: CloudPrintState.normal, statusMsg: '在线' })),
  )
}

/** There is no real printer to ask, so the check code is made from the number. */
function savePrinter({ db, input }: Call) {
  const [deviceId, checkCode] = [input.text('deviceId'), input.text('checkCode')]
  // slice(-4) returns a shorter number whole, hence the separate length check. For AB12345 the
  // code must be 2345.
  if (deviceId.length < 4 || checkCode !== deviceId.slice(-4)) {
    refuse('校验码不正确（试用环境中，校验码是制造编号的后4位）')
  }
  // Saving a known deviceId again only renames it. The arguments are evaluated before the
  // statement runs, so an empty name is refused with nothing written.
  db.run(
    'INSERT INTO cloudPrinters VALUES (?, ?, ?) ON CONFLICT DO UPDATE SET name = excluded.name',
    deviceId,
    checkCode,
    input.text('name') || refuse('请填写打印机名称'),
  )
  return ok()
}

function removePrinter({ db, input, user }: Call) {
  requireRight(user, 'cloudPrinterUnbinding')
  // The printer's status rows are left to the ON DELETE CASCADE in the schema.
  db.run('DELETE FROM cloudPrinters WHERE deviceId = ?', input.text('deviceId'))
  return ok()
}

const OPERATIONS = new Map<string, (call: Call) => object>([
  ['list', listPrinters],
  ['save', savePrinter],
  ['remove', removePrinter],
])

export const cloudEndpoints = (prints: Print[]) => [
  endpoint('/cloudprint/printer/zel/operatePrinter.ac', (call) => {
    const operate = OPERATIONS.get(call.input.text('action')) ?? refuse('不支持的操作')
    return operate(call)
  }),

  endpoint('/cloudprint/printerStatus/zel/list.ac', ({ db, input, user }) => {
    const sql = `
      SELECT deviceId, orderType, status FROM cloudPrinterStatuses WHERE userId = ? AND orderType = ?`
    return ok(db.all(sql, user.id, input.requiredNumber('orderType')))
  }),
  endpoint('/cloudprint/printerStatus/zel/batchSaveOrUpdate.ac', ({ db, input, user }) => {
    for (const { deviceId, orderType, status } of input.jsonList<CloudPrinterStatus>({
      deviceId: 'text',
      orderType: 'number',
      status: 'number',
    })) {
      const sql = 'REPLACE INTO cloudPrinterStatuses VALUES (?, ?, ?, ?)'
      // User, printer and order type form the primary key, so a later entry of the list replaces
      // an earlier one with the same three.
      db.run(sql, user.id, boundPrinter(db, deviceId).deviceId, orderType, status)
    }
    return ok()
  }),
  endpoint('/cloudprint/printerStatus/zel/delete.ac', ({ db, input, user }) => {
    const sql = 'DELETE FROM cloudPrinterStatuses WHERE userId = ? AND deviceId = ?'
    db.run(sql, user.id, input.text('deviceId'))
    return ok()
  }),

  endpoint('/cloudprint/order/zel/sendToPrinter.ac', (call) => {
    // Only the command text goes on to the queue here; printCopy and paper from the same result
    // are not passed.
    const { cmdContent } = buildCommands(prints, call)
    const request = call.input.json<DocumentRequest>({})
    const { orderType, orderSn } = request
    return queueCloudJobs(call, {
      orderType,
      orderSn,
      cmdContent,
      ...taskFactsOf(call.db, request),
    })
  }),
]
