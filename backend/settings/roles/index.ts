/*
 * Lists, reads, saves and deletes the roles that staff can hold. A role's rights are stored as a
 * JSON array of keys, while requests and replies carry the numeric ids of the rights tree, so they
 * are converted on the way in and out. Changing and deleting both refuse the system's default
 * roles, and a save refuses to add rights that the user lacks herself.
 */
import type { Role } from '@/features/settings/roles/types'
import { ALL_RIGHTS } from '@/foundation/core/constants/rights'
import { type Area, type Call, endpoint, requireRight } from '../../frame/area'
import { deleteEntry, findEntry, type NameTable, storeEntry } from '../../frame/names'
import { readPage } from '../../frame/pages'
import { ok, refuse } from '../../frame/replies'
import { companyOf } from '../../session/company'
import { idsOf, keysOf, rightTree } from './rightTree'

const ROLES: NameTable = {
  table: 'roles',
  noun: '角色',
  maxLength: 30,
  usedBy: 'SELECT 1 FROM staffRoles WHERE roleId = :id',
}

interface RoleRow {
  id: number
  name: string
  remark: string
  /**
   * Zero marks a default role of the system; saved roles get the company's id.
   */
  cid: number
  /**
   * A JSON array of keys, which may name headings as well as rights.
   */
  rights: string
}

/**
 * Hands the id back so that the check can stand inside the call that needs the id.
 */
function checkIsOwn({ db }: Call, id: number): number {
  return findEntry<RoleRow>(db, ROLES, id).cid === 0 ? refuse('系统默认角色无法更改') : id
}

/** For choosing some of them. */
const listAllRoles = ({ db }: Call) => ({
  rows: db.all<Role>('SELECT id AS roleId, name AS roleName FROM roles ORDER BY id'),
})

/** Whoever edits staff chooses among the roles. */
function listRoles(call: Call) {
  // Either right is enough: roleManView is demanded only of those without userMan.
  if (!call.user.can('userMan')) requireRight(call.user, 'roleManView')
  return readPage(call, 'SELECT id, name AS roleName, remark, cid FROM roles ORDER BY id', {})
}

function readRole({ db, input }: Call) {
  const { id, name, remark, cid, rights } = findEntry<RoleRow>(
    db,
    ROLES,
    input.requiredNumber('id'),
  )
  return {
    role: { roleId: id, roleName: name, remark, cid },
    roleResources: idsOf(JSON.parse(rights)).map((resourceId) => ({ resourceId })),
  }
}

function saveRole(call: Call) {
  const { db, input, user } = call
  const { roleId, roleName, remark } = input.json<Partial<Role>>(
    { roleId: 'number', roleName: 'text', remark: 'text' },
    'role',
  )
  // Ids that the tree does not know are dropped here without an error.
  const rights = keysOf(input.list('resources').map(Number))
  const had: string[] = roleId ? JSON.parse(findEntry<RoleRow>(db, ROLES, roleId).rights) : []
  // Only rights new to the role are checked. If it holds A and B, a user with A alone may save it
  // with both or take B away, but adding C needs C. Going through ALL_RIGHTS leaves out headings,
  // which nobody can hold.
  const added = ALL_RIGHTS.filter((right) => rights.includes(right) && !had.includes(right))
  if (!added.every((right) => user.can(right))) refuse('不能授予自己没有的权限')
  // A missing or zero roleId creates a role. A remark that was not sent is left out of the
  // columns, and a longer one is cut to 60 characters.
  storeEntry(
    db,
    ROLES,
    { id: roleId ? checkIsOwn(call, roleId) : undefined, name: roleName ?? '' },
    {
      ...(remark !== undefined && { remark: remark.slice(0, 60) }),
      cid: companyOf(db).id,
      rights: JSON.stringify(rights),
    },
  )
  return ok()
}

export const rolesArea: Area = {
  endpoints: [
    endpoint('/admin/pubresource/resourceHierarchyListJSON.ac', 'roleManView', () => rightTree()),
    endpoint('/admin/pubuser/pubRoleListJSON.ac', listRoles),
    endpoint('/admin/pubuser/allRoleListJSON.ac', 'noticeEdit', listAllRoles),
    endpoint('/admin/pubuser/roleGet.ac', 'roleManView', readRole),
    endpoint('/admin/pubuser/roleSaveOrUpdate.ac', 'roleManEdit', saveRole),
    endpoint('/admin/pubuser/roleDelete.ac', 'roleManEdit', (call) => {
      deleteEntry(call.db, ROLES, checkIsOwn(call, call.input.requiredNumber('id')))
      return ok()
    }),
  ],
}
