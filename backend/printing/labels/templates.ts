/*
 * Stores label templates and lets users list, save, delete and apply them. The rows lie in
 * labelTemplates, but which one is in use is recorded in the print setting of the order type, by a
 * templateType made from the row's id. templatesOf brings the two together, and lookups by
 * templateType or by default go through it. Saving over a template and deleting one pass through
 * ownTemplate, which turns away those of the system.
 */
import type { LabelTemplateReply } from '@/domain/printing/labels/types'
import { OrderType } from '@/foundation/core/constants/orderType'
import { isRecord } from '@/foundation/core/keyValueStore'
import { parseJson } from '@/foundation/core/text/texts'
import { type Call, endpoint } from '../../frame/area'
import type { Database } from '../../frame/database'
import { checkLockVersion, ok, refuse } from '../../frame/replies'
import { findTemplate, storeTemplate } from '../settings'

export const labelSchema = `
  -- A template of the system has the cid 0. Both kinds of package label are kept as 100.
  CREATE TABLE labelTemplates (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    cid INTEGER NOT NULL,
    orderType INTEGER NOT NULL,
    name TEXT NOT NULL,
    jsonContent TEXT NOT NULL,
    optimisticLockVersion INTEGER NOT NULL DEFAULT 0
  );
`

const { customLabel, packeLabelOrder, packeLabelWoutOrWinStoreOrder } = OrderType

/**
 * Maps an order type to the one its rows are stored under. Both package types share one kind, and
 * types without labels are refused.
 */
function kindOf(orderType: number): number {
  if (orderType === packeLabelWoutOrWinStoreOrder) return packeLabelOrder
  return orderType === packeLabelOrder || orderType === customLabel
    ? orderType
    : refuse('不支持的模板类型')
}

function templatesOf(db: Database, orderType: number): LabelTemplateReply[] {
  // The row with id 7 gets the templateType tsc7.
  const sql = `SELECT *, 'tsc' || id AS templateType FROM labelTemplates WHERE orderType = ? ORDER BY id`
  // The setting is read for the order type asked for, but the rows for its kind. The two package
  // types thus list the same templates, while each can have a default of its own. With no setting,
  // no row is the default.
  const inUse = findTemplate(db, orderType)?.templateType
  return db
    .all<LabelTemplateReply>(sql, kindOf(orderType))
    .map((row) => ({ ...row, orderType, defaultTemplate: row.templateType === inUse }))
}

/** The one that the company's print setting of this order type names. */
export const labelTemplateInUse = (db: Database, orderType: number) =>
  templatesOf(db, orderType).find(({ defaultTemplate }) => defaultTemplate)

const named = ({ db, input }: Call, orderType: number) =>
  templatesOf(db, orderType).find(
    ({ templateType }) => templateType === input.text('templateType'),
  ) ?? refuse('查无此模板')

/**
 * Returns the bare row, without the templateType and defaultTemplate that templatesOf adds.
 */
export const storedTemplate = (db: Database, id: number) =>
  db.get<LabelTemplateReply>('SELECT * FROM labelTemplates WHERE id = ?', id) ??
  refuse('查无此模板')

function ownTemplate(db: Database, id: number) {
  const stored = storedTemplate(db, id)
  return stored.cid ? stored : refuse('系统模板不能修改或删除')
}

/**
 * The cid is the company's id, which marks the template as one that may be changed.
 */
export const addTemplate = (
  db: Database,
  row: Pick<LabelTemplateReply, 'orderType' | 'name' | 'jsonContent'>,
) => db.insert('labelTemplates', { ...row, cid: db.value<number>('SELECT id FROM company') })

function saveTemplate({ db, input }: Call) {
  const [name, jsonContent] = [input.text('name').trim(), input.text('jsonContent')]
  const orderType = input.requiredNumber('orderType')
  // The length is measured after trimming, so a name of spaces counts as empty.
  if (!name || name.length > 20) refuse('模板名称为1到20个字')
  if (!isRecord(parseJson(jsonContent))) refuse('模板内容不正确')

  const sentId = input.number('id')
  // With an id the stored template is changed and keeps its order type; without one a new row is
  // added.
  if (sentId !== undefined) {
    const { optimisticLockVersion = 0 } = ownTemplate(db, sentId)
    // The sent version is compared before the write, and the write raises it by one. Of two saves
    // made from version 3, the first stores 4 and the second is refused.
    checkLockVersion(optimisticLockVersion, input.number('optimisticLockVersion'))
    db.update('labelTemplates', sentId, {
      name,
      jsonContent,
      optimisticLockVersion: optimisticLockVersion + 1,
    })
  }
  const id = sentId ?? addTemplate(db, { orderType: kindOf(orderType), name, jsonContent })
  // Reads the row again, so the reply carries the new version and the templateType.
  return ok(templatesOf(db, orderType).find((template) => template.id === id))
}

function deleteTemplate({ db, input }: Call) {
  const { id } = ownTemplate(db, input.requiredNumber('id'))
  // Runs after ownTemplate, so a system template is refused as such even while it is the default.
  if (labelTemplateInUse(db, customLabel)?.id === id) refuse('该模板已设为默认模板,不允许删除')
  db.run('DELETE FROM labelTemplates WHERE id = ?', id)
  return ok()
}

function applyCustomTemplate(call: Call) {
  const { db, input, user } = call
  // Called only for its refusal: the templateType must name an existing label before the setting
  // points to it.
  named(call, customLabel)
  storeTemplate(db, customLabel, input.json({}))
  // The template setting is stored by order type, but this entry is written for the current user
  // alone.
  db.run(`REPLACE INTO userConfig VALUES (?, 'barCodePrintMode', '2')`, user.id)
  return ok()
}

const CMD = '/cloudprint/cmd/zel'

/**
 * The three endpoints that change something name the printTemplateEdit right, and the three that
 * read name none.
 */
export const templateEndpoints = [
  endpoint(`${CMD}/getTemplateList.ac`, ({ db, input }) =>
    ok(templatesOf(db, input.requiredNumber('orderType'))),
  ),
  endpoint(`${CMD}/getOneTscTemplate.ac`, (call) =>
    ok(named(call, call.input.requiredNumber('orderType'))),
  ),
  endpoint(`${CMD}/getBarcodeDefaultTemplate.ac`, ({ db }) =>
    ok(labelTemplateInUse(db, customLabel)),
  ),
  endpoint(`${CMD}/saveTemplate.ac`, 'printTemplateEdit', saveTemplate),
  endpoint(`${CMD}/deleteTemplate.ac`, 'printTemplateEdit', deleteTemplate),
  endpoint(
    '/admin/system/printTemplate/applyCustomTemplate.ac',
    'printTemplateEdit',
    applyCustomTemplate,
  ),
]
