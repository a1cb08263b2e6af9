import type { SaveOutcome } from '@/foundation/core/http/replies'
import { endpoint, type Area } from './area'
import type { Database } from './database'
import { ok, refuse } from './replies'

function findAttempt(db: Database, key: string, userId: number) {
  const sql = 'SELECT reply FROM saveAttempt WHERE saveKey = ? AND userId = ?'
  return db.get<{ reply: string | null }>(sql, key, userId)
}

/** Books a request that carries a save key once. A repeat gets the first reply again. */
export function bookOnce(
  db: Database,
  saveKey: string,
  userId: number,
  book: () => object,
): object {
  const earlier = findAttempt(db, saveKey, userId)
  if (earlier) return JSON.parse(earlier.reply ?? refuse('这次提交已取消，请重新保存'))
  const reply = book()
  db.insert('saveAttempt', { saveKey, userId, reply: JSON.stringify(reply) })
  return reply
}

export const saveKeysArea: Area = {
  schema: `
    CREATE TABLE saveAttempt (
      saveKey TEXT NOT NULL,
      userId INTEGER NOT NULL,
      reply TEXT,
      PRIMARY KEY (saveKey, userId)
    );
  `,
  endpoints: [
    endpoint('/admin/inner/save/outcome.ac', ({ db, input, user }) => {
      const saveKey = input.text('key')
      const attempt = findAttempt(db, saveKey, user.id)
      if (attempt?.reply) return ok<SaveOutcome>({ booked: true, reply: JSON.parse(attempt.reply) })
      // The request may still be on its way. Having said "not booked", we must never book it, as the
      // next attempt has another key. Only whoever has sent nothing yet asks to keep it open.
      const closed = attempt !== undefined || !input.text('keepOpen')
      if (closed && !attempt) db.insert('saveAttempt', { saveKey, userId: user.id })
      return ok<SaveOutcome>({ booked: false, closed })
    }),
  ],
}
