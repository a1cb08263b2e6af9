/*
 * Keeps the print templates of the shop, and the QR codes and Bluetooth printer notes of each
 * user. Templates are stored as JSON beside a lock version, which guards them against outdated
 * saves; the lists of a user have no such guard.
 */
import type { PrintTemplate, QrcodeShop, UserBluetoothInfo } from '@/domain/printing/types'
import { endpoint } from '../frame/area'
import type { Database } from '../frame/database'
import { checkLockVersion, ok, paging, refuse, rowsPage } from '../frame/replies'
import type { Print } from './prints'

export function findTemplate(db: Database, orderType: number): PrintTemplate | undefined {
  const row = db.get<{ id: number; optimisticLockVersion: number; fields: string }>(
    'SELECT id, optimisticLockVersion, fields FROM printTemplates WHERE orderType = ?',
    orderType,
  )
  if (!row) return undefined
  const { fields, ...identity } = row
  // The columns are spread after the JSON and must stay there. storeTemplate merges the stored
  // template into what it writes, so the JSON can hold an older lock version, say 0 where the
  // column already says 1.
  return { ...JSON.parse(fields), ...identity, orderType }
}

/** A save without a version meets a template that somebody else has made meanwhile. */
export function storeTemplate(db: Database, orderType: number, sent: PrintTemplate): void {
  // The stored template serves twice: its version is checked, and its fields fill in what was not
  // sent. With a stored header text and only a footer text sent, both are written.
  const stored = findTemplate(db, orderType)
  if (stored) checkLockVersion(stored.optimisticLockVersion ?? 0, sent.optimisticLockVersion)
  db.run(
    `INSERT INTO printTemplates (orderType, fields) VALUES (?, ?) ON CONFLICT DO UPDATE
      SET fields = excluded.fields, optimisticLockVersion = optimisticLockVersion + 1`,
    orderType,
    JSON.stringify({ ...stored, ...sent }),
  )
}

/**
 * Kinds without a list of left-off fields get no template. The saves carry no version, so these
 * types must not have a template yet. Of fields a, b and c with b left off, "a,c" is stored.
 */
export function furnishTemplates(db: Database, prints: Print[]): void {
  for (const { orderType, fields, leftOff } of prints) {
    if (!leftOff) continue
    const chosen = Object.keys(fields).filter((name) => !leftOff.includes(name))
    storeTemplate(db, orderType, {
      orderType,
      templateType: '80mm',
      printTimes: 1,
      selectColumnNames: chosen.join(','),
    })
  }
}

export const settingEndpoints = [
  endpoint('/admin/system/printTemplate/getOnePrintTemplateMobile.ac', ({ db, input }) =>
    ok(findTemplate(db, input.requiredNumber('orderType'))),
  ),
  endpoint(
    '/admin/system/printTemplate/printTemplateMobileSaveOrUpdate.ac',
    'printTemplateEdit',
    ({ db, input }) => {
      // The template is read again after the save, so that the reply carries the raised version.
      const orderType = input.requiredNumber('orderType')
      storeTemplate(db, orderType, input.json({}))
      return ok(findTemplate(db, orderType))
    },
  ),

  endpoint('/admin/companyQrcode/getUserQrcodeShops.ac', ({ db, user }) => {
    const saved = db.value<string>('SELECT qrcodeShops FROM userQrcodes WHERE userId = ?', user.id)
    return ok<QrcodeShop[]>(JSON.parse(saved ?? '[]'))
  }),
  endpoint('/admin/companyQrcode/saveOrUpdateUserQrcodeShops.ac', ({ db, input, user }) => {
    const rows = input.jsonList<QrcodeShop>(
      { type: 'number', qrcodeText: 'text', description: 'text', slogan: 'text' },
      'qrcodeShops',
    )
    // The list sent replaces the whole former one, so an entry that is not sent is gone.
    db.run('REPLACE INTO userQrcodes VALUES (?, ?)', user.id, JSON.stringify(rows))
    return ok()
  }),

  endpoint('/admin/system/userBluetoothInfo/getUserBluetoothInfoList.ac', ({ db, user }) => {
    const sql = `
      SELECT bluetoothId, remark, lastConnectTime, lastPairTime FROM printerNotes WHERE userId = ?`
    const notes = db.all<UserBluetoothInfo>(sql, user.id)
    // All notes are returned as a single page.
    return ok(rowsPage(notes, notes.length, paging(1, notes.length)))
  }),
  endpoint(
    '/admin/system/userBluetoothInfo/userBluetoothInfoSaveOrUpdate.ac',
    ({ db, input, user }) => {
      // A null leaves the stored value as it was, so a call that tells only the time of connecting
      // keeps the remark and the time of pairing. An empty remark counts as null.
      db.run(
        `INSERT INTO printerNotes VALUES (?, ?, ?, ?, ?) ON CONFLICT DO UPDATE SET
        remark = coalesce(excluded.remark, remark),
        lastConnectTime = coalesce(excluded.lastConnectTime, lastConnectTime),
        lastPairTime = coalesce(excluded.lastPairTime, lastPairTime)`,
        user.id,
        input.text('bluetoothId') || refuse('缺少打印机名称'),
        input.text('remark') || null,
        input.number('lastConnectTime'),
        input.number('lastPairTime'),
      )
      return ok()
    },
  ),
]
