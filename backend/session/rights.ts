/*
 * Stores roles as JSON lists of rights and works out from them what a staff member may do.
 * rightsOf reads both tables on each call, so a changed role or assignment counts from the next
 * call on. assignRoles replaces a member's whole assignment. The default roles carry fixed ids, so
 * seeding can assign them without a lookup.
 */
import { ALL_RIGHTS, type Right } from '@/foundation/core/constants/rights'
import type { Database } from '../frame/database'

export const rolesSchema = `
  -- cid 0 marks a default role, which nobody changes. rights is a JSON list of keys.
  CREATE TABLE roles (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    name TEXT NOT NULL UNIQUE,
    remark TEXT NOT NULL DEFAULT '',
    cid INTEGER NOT NULL DEFAULT 1,
    rights TEXT NOT NULL DEFAULT '[]'
  );
  CREATE TABLE staffRoles (
    userId INTEGER NOT NULL REFERENCES staff ON DELETE CASCADE,
    roleId INTEGER NOT NULL REFERENCES roles,
    PRIMARY KEY (userId, roleId)
  );
`

/** She sells and looks after clients, but sees no purchase prices and changes no goods. */
export const SALESPERSON_RIGHTS: Right[] = [
  'sale',
  'wholesaleOrderView',
  'wholesaleOrderEdit',
  'wholesaleOrderPrint',
  'goods',
  'goodsManView',
  'goodsManWholesalePrice',
  'commodityManView',
  'client',
  'clientView',
  'clientAdd',
]

/**
 * Builds a complete row for the roles table, with the rights already serialised because the column
 * holds JSON text.
 */
const role = (id: number, name: string, remark: string, rights: readonly Right[]) => ({
  id,
  name,
  remark,
  cid: 0,
  rights: JSON.stringify(rights),
})

export const DEFAULT_ROLES = {
  manager: role(1, '管理员', '拥有全部权限', ALL_RIGHTS),
  salesperson: role(2, '销售员', '开销售单、维护客户，看不到进货价', SALESPERSON_RIGHTS),
}

/** What any of a member's roles grants. */
export function rightsOf(db: Database, userId: number): Right[] {
  const sql = 'SELECT rights FROM staffRoles JOIN roles ON roles.id = roleId WHERE userId = ?'
  // The set merges roles that overlap. Filtering ALL_RIGHTS returns the result in that list's
  // order and drops stored keys it does not contain. A user without roles gets an empty list.
  const granted = new Set(
    db.all<{ rights: string }>(sql, userId).flatMap(({ rights }): string[] => JSON.parse(rights)),
  )
  return ALL_RIGHTS.filter((right) => granted.has(right))
}

export function assignRoles(db: Database, userId: number, roleIds: number[]): void {
  // Clearing first makes roleIds the complete new state, so an empty list leaves her without
  // roles. The set below keeps a repeated id from breaking the primary key.
  db.run('DELETE FROM staffRoles WHERE userId = ?', userId)
  for (const roleId of new Set(roleIds)) db.insert('staffRoles', { userId, roleId })
}

/** For tests: a role with just these rights takes the place of her others. */
export function grantOnly(db: Database, userId: number, rights: readonly string[]): void {
  // Role names are unique, so the number comes from the highest id: with only the two default
  // roles present this gives 角色3.
  const name = `角色${db.value('SELECT max(id) + 1 FROM roles')}`
  assignRoles(db, userId, [db.insert('roles', { name, rights: JSON.stringify(rights) })])
}
