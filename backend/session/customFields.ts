/*
 * Stores each user's field settings as JSON records, one per user, type and field key. Reading
 * joins the record with its row's columns. Both ways of saving first check the whole batch and
 * then go through store, which inserts or overwrites, but only saving for oneself compares lock
 * versions.
 */
import type { CustomField } from '@/foundation/core/commonDataInterface/customFields'
import { type Area, type Call, endpoint } from '../frame/area'
import type { Database } from '../frame/database'
import { checkLockVersion, ok, refuse } from '../frame/replies'
import type { Shape } from '../frame/shapes'

interface StoredField {
  id: number
  optimisticLockVersion: number
  type: string
  record: string
}

/** A user's fields of these types, or of all types when none is named. */
export function readCustomFields(db: Database, userId: number, types: string[]): CustomField[] {
  // The row's columns are spread last, so id, type and version come from the table even where the
  // JSON holds older ones.
  const sql = 'SELECT id, optimisticLockVersion, type, record FROM customFields WHERE userId = ?'
  return db
    .all<StoredField>(sql, userId)
    .filter(({ type }) => !types.length || types.includes(type))
    .map(({ record, ...stored }) => ({ ...JSON.parse(record), ...stored }))
}

const CUSTOM_FIELD_SHAPE: Shape<CustomField> = {
  id: 'number',
  optimisticLockVersion: 'number',
  type: 'text',
  fieldKey: 'text',
}

function sentFields({ input }: Call): CustomField[] {
  const fields = input.jsonList<CustomField>(CUSTOM_FIELD_SHAPE)
  // One field without a type or key refuses the whole batch, before any of it is stored.
  const isSound = fields.every((field) => field.type && field.fieldKey)
  return isSound ? fields : refuse('字段设置不完整')
}

function store(db: Database, userId: number, field: CustomField): void {
  // The conflict is on user, type and field key, so the id that was sent plays no part. A first
  // save has version 0, the next one raises it to 1.
  const sql = `
    INSERT INTO customFields (userId, type, fieldKey, record) VALUES (?, ?, ?, ?)
    ON CONFLICT DO UPDATE SET record = excluded.record, optimisticLockVersion = optimisticLockVersion + 1`
  db.run(sql, userId, field.type, field.fieldKey, JSON.stringify(field))
}

/** The columns and fields that each user has chosen for her lists and templates. */
export const customFieldsArea: Area = {
  schema: `
    CREATE TABLE customFields (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      userId INTEGER NOT NULL REFERENCES staff ON DELETE CASCADE,
      type TEXT NOT NULL,
      fieldKey TEXT NOT NULL,
      record TEXT NOT NULL,
      optimisticLockVersion INTEGER NOT NULL DEFAULT 0,
      UNIQUE (userId, type, fieldKey)
    );`,
  endpoints: [
    endpoint('/admin/inner/config/customField/queryList.ac', ({ db, input, user }) =>
      ok(readCustomFields(db, user.id, [...input.list('types'), ...input.list('type')])),
    ),

    endpoint('/admin/inner/config/customField/saveOrUpdateBatch.ac', (call) => {
      const { db, user } = call
      const sql = 'SELECT optimisticLockVersion FROM customFields WHERE id = ? AND userId = ?'
      for (const field of sentFields(call)) {
        // Looked up together with the user's id, so a field with no id, or with one of another
        // user's row, has no version to compare and goes straight to store.
        const version = field.id ? db.value<number>(sql, field.id, user.id) : undefined
        if (version !== undefined)
          checkLockVersion(version, field.optimisticLockVersion ?? undefined)
        store(db, user.id, field)
      }
      return ok(undefined, '保存成功')
    }),

    endpoint('/admin/inner/config/customField/saveOrUpdateBatchInOtherUser.ac', (call) => {
      const { db, user } = call
      // Read once before the loop, so an incomplete batch is refused before anyone's settings
      // change.
      const fields = sentFields(call)
      // Everyone but the caller gets the fields. A colleague's own record with the same type and
      // key is overwritten and its version rises, while other records stay.
      for (const { id } of db.all<{ id: number }>('SELECT id FROM staff WHERE id != ?', user.id)) {
        for (const field of fields) store(db, id, field)
      }
      return ok()
    }),
  ],
}
