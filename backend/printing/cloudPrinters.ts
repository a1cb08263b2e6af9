import {
  type CloudPrinter,
  type CloudPrinterStatus,
  CloudPrintState,
} from '@/domain/printing/types'
import { type Call, endpoint, requireRight } from '../frame/area'
import type { Database } from '../frame/database'
import { ok, refuse } from '../frame/replies'
import { buildCommands } from './commands'
import type { Print } from './prints'

const boundPrinter = (db: Database, deviceId: string) =>
  db.get<CloudPrinter>('SELECT * FROM cloudPrinters WHERE deviceId = ?', deviceId) ??
  refuse('云打印机不存在或已被删除')

function listPrinters({ db }: Call) {
  const printers = db.all<CloudPrinter>('SELECT * FROM cloudPrinters ORDER BY rowid')
  return ok(
    printers.map((row) => ({ ...row, statusCode: CloudPrintState.normal, statusMsg: '在线' })),
  )
}

/** There is no real printer to ask, so the check code is made from the number. */
function savePrinter({ db, input }: Call) {
  const [deviceId, checkCode] = [input.text('deviceId'), input.text('checkCode')]
  if (deviceId.length < 4 || checkCode !== deviceId.slice(-4)) {
    refuse('校验码不正确（试用环境中，校验码是制造编号的后4位）')
  }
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
  db.run('DELETE FROM cloudPrinters WHERE deviceId = ?', input.text('deviceId'))
  return ok()
}

const OPERATIONS = new Map<string, (call: Call) => object>([
  ['list', listPrinters],
  ['save', savePrinter],
  ['remove', removePrinter],
])

/** One job for each printer that the request names. */
export function sendToCloudPrinters({ db, input }: Call, cmdContent: string): void {
  const { printers = [] } = input.json<{ printers?: CloudPrinter[] }>({
    printers: [{ deviceId: 'text', checkCode: 'text', name: 'text' }],
  })
  if (printers.length === 0) refuse('请选择打印机')
  for (const { deviceId } of printers) {
    db.insert('cloudPrintJobs', {
      printerName: boundPrinter(db, deviceId).name,
      orderType: input.requiredNumber('orderType'),
      orderSn: input.text('orderSn'),
      cmdContent,
      createTime: Date.now(),
    })
  }
}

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
    sendToCloudPrinters(call, buildCommands(prints, call).cmdContent)
    return ok()
  }),
]
