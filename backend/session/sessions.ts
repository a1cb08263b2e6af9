/*
 * Keeps sign-ins as rows that pair a random token with a user id. openSession adds a row without
 * removing earlier ones, userOfSession turns a token back into a user, and endSessions removes all
 * rows of one user at once.
 */
import { randomUUID } from 'node:crypto'
import type { User } from '../frame/area'
import type { Database } from '../frame/database'
import { refuse } from '../frame/replies'
import { rightsOf } from './rights'
import { scopeOf, type StaffRow } from './staff'

export function openSession(db: Database, userId: number): string {
  const token = randomUUID()
  db.insert('session', { token, userId })
  return token
}

export function endSessions(db: Database, userId: number): void {
  db.run('DELETE FROM session WHERE userId = ?', userId)
}

export function hasSession(db: Database, token = ''): boolean {
  return db.get('SELECT 1 FROM session WHERE token = ?', token) !== undefined
}

/**
 * Reads the staff row and the rights anew, but `can` then answers from that snapshot. A right
 * granted or withdrawn shows up at the next call.
 */
export function userOfSession(db: Database, token = ''): User {
  const sql = 'SELECT staff.* FROM session JOIN staff ON staff.id = userId WHERE token = ?'
  const staff = db.get<StaffRow>(sql, token)
  if (!staff) return refuse('登录已失效，请重新登录', { status: 401 })
  const { id, userName, name } = staff
  const scope = scopeOf(staff)
  const held = new Set(rightsOf(db, id))
  return { id, userName: userName ?? '', name, scope, can: (right) => held.has(right) }
}
