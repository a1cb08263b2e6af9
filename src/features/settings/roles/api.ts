/*
 * Reads, saves and deletes roles and reads the tree of rights they can grant. Replies are brought
 * into a form with defaults before they leave, and entries without an id are dropped where an id
 * is needed. Saving and deleting mark 'roles' as stale.
 */
import {
  accepted,
  diraServices,
  type Envelope,
  HttpActionConstant,
  listOf,
  pageOf,
  RequestError,
  type RowsPage,
  type SaveTicket,
  StatusCode,
  unlessRefused,
} from '@/foundation/core/http'
import { allPages } from '@/foundation/core/http/allPages'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { markStale } from '@/foundation/platform'
import type { RightNode, RightNodeVO, Role, RoleRow } from './types'

/**
 * Doubles as the defaults for list rows, so a change here also alters what `getRolePage` fills in.
 */
export const NEW_ROLE: Role = { roleName: '', remark: '' }

export async function getRolePage(page: number) {
  const path = '/admin/pubuser/pubRoleListJSON.ac'
  const reply = await diraServices.postEncode<RowsPage<RoleRow>>(path, { page })
  return pageOf(unlessRefused(reply), (sent) => filled<RoleRow>(NEW_ROLE, sent))
}

/** All roles, to choose from. */
export async function getRoleChoices() {
  const roles = await allPages(getRolePage)
  // Returning an empty array from `flatMap` drops the role, so one without an id is not offered.
  return roles.flatMap(({ id, roleName, remark }) =>
    id ? { id, text: roleName, note: remark } : [],
  )
}

/** A right without an id cannot be granted. */
const toNodes = (sent: Sent<RightNodeVO>[]): RightNode[] =>
  sent.flatMap(({ pTableVO, lstSubHierarchyVO }) =>
    pTableVO?.id
      ? {
          id: pTableVO.id,
          name: pTableVO.name ?? '',
          children: toNodes(lstSubHierarchyVO ?? []),
        }
      : [],
  )

export async function getRightTree(): Promise<RightNode[]> {
  // `get` is taken off its object and called alone, so it must not depend on `this`.
  const { get } = diraServices.httpCacheGet
  return toNodes(listOf(await get<RightNodeVO[]>(HttpActionConstant.RESOURCEHIERARCHY)))
}

export async function getRole(id: number) {
  type Reply = { role: Role; roleResources: { resourceId: number }[] }
  const { role, roleResources } = unlessRefused(
    await diraServices.get<Reply>('/admin/pubuser/roleGet.ac', { params: { id } }),
  )
  // Without this, an absent role would open as an empty form under the requested id.
  if (!role) throw new RequestError('refused', { message: '角色不存在或已被删除' })
  // Null means no rights and becomes an empty list. A missing field stays undefined, so `granted`
  // is undefined too and callers can tell the two apart.
  const resources = roleResources === null ? [] : roleResources
  // Entries without a `resourceId` are dropped: 5, null and 8 give 5 and 8.
  return {
    role: filled<Role>({ roleName: '', roleId: id }, role),
    /** A role that has none may come without them. */
    granted: resources?.flatMap(({ resourceId }) => resourceId ?? []),
  }
}

export async function saveRole(role: Role, resources: number[], ticket: SaveTicket) {
  // The role travels as one JSON string, while the resources stay a list for the form encoding.
  const form = { role: JSON.stringify(role), resources }
  const request = diraServices.postEncode<Envelope>('/admin/pubuser/roleSaveOrUpdate.ac', form, {
    ticket,
  })
  // `finally` marks the list stale after a failure as well, since a request that failed here may
  // still have been carried out. The error itself passes on.
  accepted(await request.finally(() => markStale('roles')))
}

/** False when somebody has the role, which keeps it. */
export async function deleteRole(id: number): Promise<boolean> {
  const request = diraServices.post<Envelope>('/admin/pubuser/roleDelete.ac', undefined, {
    params: { id },
  })
  // Any status other than success gives false, while a request that fails outright still rejects.
  return (await request.finally(() => markStale('roles'))).statusCode === StatusCode.success
}
