/*
 * Keeps two sorts of remarks in one table: quick remarks, of which there may be many, and
 * settings, of which there is one for each type. Both are saved by the same request, which chooses
 * the required right and the stored fields by type. Changes carry a lock version, so an outdated
 * copy cannot overwrite a newer one.
 */
import { type OrderRemark, REMARK_TYPE } from '@/features/delivery/expressTypes'
import { type Call, endpoint, requireRight } from '../../frame/area'
import type { Database } from '../../frame/database'
import { checkLockVersion, ok, refuse } from '../../frame/replies'

/**
 * The table itself does not keep a type single; saveRemark does, by looking before it inserts.
 */
export const remarksSchema = `
  CREATE TABLE expressRemarks (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    type INTEGER NOT NULL,
    content TEXT,
    showOrder INTEGER,
    config TEXT,
    optimisticLockVersion INTEGER NOT NULL DEFAULT 0
  );
`

/**
 * The column goes into the SQL text, so its type allows just these two names.
 */
const find = (db: Database, column: 'id' | 'type', value: number) =>
  db.get<Required<OrderRemark>>(`SELECT * FROM expressRemarks WHERE ${column} = ?`, value)

function saveRemark({ db, input, user }: Call) {
  const sent = input.jsonWith<OrderRemark>(
    {
      id: 'number',
      type: 'number',
      optimisticLockVersion: 'number',
      content: 'text',
      showOrder: 'number',
      config: 'text',
    },
    'type',
  )
  const { type } = sent
  const isQuick = type === REMARK_TYPE.quick
  requireRight(user, isQuick ? 'expressOrderEdit' : 'expressOrderSetting')
  if (!Object.values<number>(REMARK_TYPE).includes(type)) refuse('备注类型不正确')
  // Takes only the fields of its own sort, so a setting cannot gain content nor a quick remark a
  // config. Empty values are refused.
  const fields: Record<string, string | number> = isQuick
    ? { content: sent.content || refuse('快捷备注不能为空'), showOrder: sent.showOrder ?? 100 }
    : { config: sent.config || refuse('配置异常') }

  if (!sent.id) {
    if (!isQuick && find(db, 'type', type)) refuse('该备注设置已存在')
    // Replies with the stored row, whose id and version the next save must send back.
    return ok(find(db, 'id', db.insert('expressRemarks', { type, ...fields })))
  }
  const stored = find(db, 'id', sent.id)
  // Covers a missing row as well as an id that belongs to another type, so a remark cannot change
  // its sort.
  if (stored?.type !== type) refuse('备注不存在或已被删除')
  const version = stored.optimisticLockVersion
  checkLockVersion(version, sent.optimisticLockVersion)
  // Raises the version with every change: after a save from version 0 the row holds 1, and a
  // second save that sends 0 is refused.
  db.update('expressRemarks', stored.id, { ...fields, optimisticLockVersion: version + 1 })
  return ok(find(db, 'id', stored.id))
}

export const remarkEndpoints = [
  endpoint('/admin/inner/express/allFastExpressOrderRemarks.ac', ({ db }) =>
    ok(db.all('SELECT * FROM expressRemarks WHERE type = 0 ORDER BY showOrder, id')),
  ),
  endpoint('/admin/inner/express/getExpressOrderRemark.ac', ({ db, input }) =>
    ok(find(db, 'type', input.requiredNumber('type'))),
  ),
  endpoint('/admin/inner/express/saveExpressOrderRemark.ac', saveRemark),
  endpoint('/admin/inner/express/deleteExpressOrderRemark.ac', 'expressOrderEdit', (call) => {
    const id = call.input.requiredNumber('id')
    // The type keeps settings from being deleted here. The id of a setting removes nothing, and
    // the reply is still ok.
    call.db.run('DELETE FROM expressRemarks WHERE id = ? AND type = 0', id)
    return ok()
  }),
]
