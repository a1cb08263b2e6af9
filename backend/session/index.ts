import type { Area } from '../frame/area'
import { ACCOUNTS } from './accounts'
import { ALL_RIGHTS, SALESPERSON_RIGHTS } from './rights'

export const sessionArea: Area = {
  schema: `
    CREATE TABLE staff (
      id INTEGER PRIMARY KEY,
      userName TEXT NOT NULL UNIQUE,
      name TEXT NOT NULL,
      rights TEXT NOT NULL
    );
    CREATE TABLE session (token TEXT PRIMARY KEY, userId INTEGER NOT NULL REFERENCES staff);
  `,
  seed(db) {
    for (const [{ id, userName, name }, rights] of [
      [ACCOUNTS.owner, ALL_RIGHTS],
      [ACCOUNTS.salesperson, SALESPERSON_RIGHTS],
    ] as const) {
      db.insert('staff', { id, userName, name, rights: JSON.stringify(rights) })
    }
  },
}
