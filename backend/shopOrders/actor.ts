import type { User } from '../frame/area'
import type { Database } from '../frame/database'

/** In whose name the shop acts by itself: its registrant's. */
export function shopItself(db: Database): User {
  const owner = db.get<Pick<User, 'id' | 'userName' | 'name'>>(
    'SELECT id, userName, name FROM staff ORDER BY registrantFlag DESC, id',
  )
  return { id: 0, userName: '', name: '', ...owner, scope: {}, can: () => true }
}
