import { randomUUID } from 'node:crypto'
import type { User } from '../frame/area'
import type { Database } from '../frame/database'
import { refuse } from '../frame/replies'

export function openSession(db: Database, userId: number): string {
  const token = randomUUID()
  db.insert('session', { token, userId })
  return token
}

export function hasSession(db: Database, token = ''): boolean {
  return db.get('SELECT 1 FROM session WHERE token = ?', token) !== undefined
}

export function userOfSession(db: Database, token = ''): User {
  const row = db.get<{ id: number; userName: string; name: string; rights: string }>(
    `SELECT staff.id, userName, name, rights
     FROM session JOIN staff ON staff.id = session.userId WHERE token = ?`,
    token,
  )
  if (!row) return refuse('登录已失效，请重新登录', { status: 401 })
  const { rights, ...user } = row
  const held = new Set<string>(JSON.parse(rights))
  return { ...user, can: (right) => held.has(right) }
}
