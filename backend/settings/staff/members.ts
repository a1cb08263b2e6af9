/*
 * Lists, shows, saves and deletes staff members and resets their passwords, within the limits of
 * the calling user. Changes to an existing member start at `memberToChange`, which compares her
 * with the user before anything is written. A save also compares them afterwards, when the new
 * roles and scope are stored, so it depends on a refusal undoing what the call has written.
 */
import type { CompanyUser } from '@/domain/company/types'
import { isWithin, within } from '../../books/scope'
import { clientAuthInfoOf } from '../../clients/records/read'
import { type Call, endpoint } from '../../frame/area'
import type { Database } from '../../frame/database'
import { checkLockVersion, ok, paging, refuse, rowsPage, sliceOf } from '../../frame/replies'
import { hashPassword } from '../../session/passwords'
import { assignRoles, rightsOf } from '../../session/rights'
import { endSessions } from '../../session/sessions'
import { changeStaff, scopeOf, staffById, type StaffRow, toCompanyUser } from '../../session/staff'

const storeUserOf = ({ homeStoreId }: StaffRow) => ({ storeId: homeStoreId })

const roleIdsOf = (db: Database, id: number) =>
  db
    .all<{ roleId: number }>('SELECT roleId FROM staffRoles WHERE userId = ?', id)
    .map(({ roleId }) => roleId)

/** Of a colleague, one who does not manage staff learns little more than the name. */
function asSeenBy({ user }: Call, staff: StaffRow) {
  const record = toCompanyUser(staff)
  const { id, realName, status, settingT } = record
  return user.can('userMan') || id === user.id ? record : { id, realName, status, settingT }
}

const isRegistrant = ({ db, user }: Call) => staffById(db, user.id).registrantFlag === 1

/** Whether the member has a right or a store that the user has not. The registrant has them all. */
function exceedsUser(call: Call, staff: StaffRow): boolean {
  // Without this exception a registrant who had narrowed her own scope could not widen it again,
  // as the wider scope would exceed her present one.
  if (isRegistrant(call)) return false
  const { db, user } = call
  const scope = scopeOf(staff)
  // A scope value is the store that somebody is held to, and is falsy where she is not held. A
  // user without a limit is therefore not exceeded in that respect, while one held to store 2 is
  // exceeded by a member held to store 3 or to none.
  const reachesFurther = (['view', 'edit', 'stock'] as const).some(
    (respect) => user.scope[respect] && user.scope[respect] !== scope[respect],
  )
  return reachesFurther || !rightsOf(db, staff.id).every((right) => user.can(right))
}

/**
 * The member whom the user wants to change. The registrant is changed only by herself, and no
 * account by somebody who may do less: a new password would let her sign in to it.
 */
export function memberToChange(call: Call, id: number): StaffRow {
  const { db, user } = call
  const staff = staffById(db, id)
  if (staff.registrantFlag && id !== user.id) refuse('注册人的帐号只能由本人修改')
  // The store she belongs to now counts here. A store sent with a save is judged later, by
  // `exceedsUser`.
  if (!isWithin(user.scope.edit, staff.homeStoreId)) refuse('不能修改其他门店的员工')
  if (staff.passwordHash && exceedsUser(call, staff)) refuse('不能修改权限高于自己的员工')
  return staff
}

function listStaff(call: Call) {
  const { db, input, user } = call
  // A null parameter switches its filter off: `coalesce` then compares `isEnabled` with itself,
  // and the store condition is true for each row. The user's view scope applies in either case.
  const found = db.all<StaffRow & { storeName: string | null }>(
    `SELECT staff.*, stores.name AS storeName FROM staff LEFT JOIN stores ON stores.id = homeStoreId
     WHERE isEnabled = coalesce(:status, isEnabled) AND (:storeId IS NULL OR homeStoreId = :storeId)
       AND ${within(user.scope.view, 'homeStoreId')} ORDER BY staff.id`,
    { status: input.number('status'), storeId: input.number('storeId') },
  )
  const asked = paging(input.number('pageNo'))
  // The page is cut from the full result in memory, so `found.length` is the total over all pages.
  const rows = sliceOf(found, asked).map((staff) => ({
    ...asSeenBy(call, staff),
    storeName: staff.storeName,
  }))
  return { ...rowsPage(rows, found.length, asked), records: found.length }
}

/**
 * Gives the full record without `asSeenBy`, because the endpoint demands the right 'userMan'. The
 * view scope still applies.
 */
function readForEditor({ db, input, user }: Call) {
  const staff = staffById(db, input.requiredNumber('userId'))
  if (!isWithin(user.scope.view, staff.homeStoreId)) refuse('不能查看其他门店的员工')
  return ok({
    companyUser: toCompanyUser(staff),
    storeUser: storeUserOf(staff),
    storeUserConfig: {
      viewOtherComStore: staff.viewOtherComStore === 1,
      editOtherComStore: staff.editOtherComStore === 1,
    },
    viewOtherStorehouse: { auth: staff.viewOtherStorehouse === 1 },
    roleIds: roleIdsOf(db, staff.id),
    hasPassword: staff.passwordHash !== null,
  })
}

/**
 * The start values of a new member. The keys are also the names that `flag` accepts, being form
 * fields and columns alike.
 */
const NO_REACH = { viewOtherComStore: 0, editOtherComStore: 0, viewOtherStorehouse: 0 }

/** Her store, and how far she reaches beyond it. What a save leaves out stays as it was `stored`. */
function sentScope({ db, input }: Call, stored: StaffRow) {
  const flag = (name: keyof typeof NO_REACH) =>
    input.has(name) ? input.flag(name) : stored[name] === 1
  // An empty `storeId` takes her out of her store, while a missing one keeps the stored store.
  const homeStoreId = input.has('storeId') ? input.number('storeId') || null : stored.homeStoreId
  if (homeStoreId && !db.value('SELECT 1 FROM stores WHERE id = ?', homeStoreId))
    refuse('门店不存在')
  const edits = flag('editOtherComStore')
  // Editing in other stores includes seeing their documents and stock: with `editOtherComStore`
  // on, all three flags become 1, even if the other two were sent as false.
  const views = edits || flag('viewOtherComStore')
  const seesStock = edits || flag('viewOtherStorehouse')
  return {
    homeStoreId,
    editOtherComStore: +edits,
    viewOtherComStore: +views,
    viewOtherStorehouse: +seesStock,
  }
}

function saveRoles({ db, input }: Call, staff: StaffRow): void {
  const roleIds = input.list('roleIds').map(Number)
  // All roles are looked up before `assignRoles` runs, so one unknown id refuses the whole list.
  if (roleIds.some((id) => !db.value('SELECT 1 FROM roles WHERE id = ?', id)))
    refuse('角色不存在或已被删除')
  if (staff.isSubAccount && roleIds.length === 0) refuse('请选择角色')
  assignRoles(db, staff.id, roleIds)
}

function saveStaff(call: Call) {
  const { db, input } = call
  const sent = input.json<Partial<CompanyUser>>(
    {
      id: 'number',
      userName: 'text',
      realName: 'text',
      cellphone: 'text',
      contactImg: 'text',
      status: 'number',
      settingT: 'value',
      optimisticLockVersion: 'number',
    },
    'companyUser',
  )
  // Trimmed before it is cut to 20 characters, so a name of nothing but spaces is refused.
  const name = sent.realName?.trim().slice(0, 20) || refuse('请输入员工姓名')
  // A new member is inserted with the bare minimum first. From here on both cases are a change to
  // a stored row, and the checks below serve for both.
  const stored = sent.id
    ? memberToChange(call, Number(sent.id))
    : staffById(db, db.insert('staff', { ...NO_REACH, name, createTime: Date.now() }))
  if (sent.id) checkLockVersion(stored.lockVersion, sent.optimisticLockVersion)

  const password = input.text('password')
  // A `status` of 1 makes her a member without a sub-account; another value makes a sub-account,
  // and so does a missing one, since `Number(undefined)` is NaN and differs from 1.
  const staff = changeStaff(db, stored.id, {
    name,
    contactImg: sent.contactImg ?? '',
    // These three are given once. Each has its own guarded way of being changed.
    userName: stored.userName ?? (sent.userName || null),
    cellphone: stored.cellphone || (sent.cellphone ?? ''),
    passwordHash: stored.passwordHash ?? (password ? hashPassword(password) : null),
    isEnabled: Number(!!sent.settingT),
    isSubAccount: Number(Number(sent.status) !== 1),
    ...sentScope(call, stored),
  })
  if (staff.isSubAccount && !(staff.userName && staff.passwordHash))
    refuse('子帐号需要登录帐号和密码')
  // Whoever is disabled or no longer has a sub-account must not stay signed in. For the user
  // herself this would mean locking herself out, so it is refused.
  if (!staff.isEnabled || !staff.isSubAccount) {
    if (staff.id === call.user.id) refuse('不能停用自己的帐号')
    endSessions(db, staff.id)
  }
  // The registrant's roles stay as they are, whatever was sent.
  if (!staff.registrantFlag) saveRoles(call, staff)
  // Has to come after `saveRoles` and `changeStaff`, because it reads the stored rights and the
  // new row. Placed earlier, it would judge the roles she had before.
  if (exceedsUser(call, staff)) refuse('不能授予超出自己的角色权限或门店范围')
  return ok({ user: toCompanyUser(staff), storeUser: storeUserOf(staff) })
}

function resetPassword(call: Call) {
  const { db, input, user } = call
  const { id } = memberToChange(call, input.requiredNumber('userId'))
  const passwordHash = hashPassword(input.text('newPass') || refuse('密码不能为空'))
  // The change raises the lock version. An editor that is still open needs the new one, or its
  // next save would be refused as outdated.
  const { lockVersion } = changeStaff(db, id, { passwordHash })
  // Somebody else's reset signs the member out; a user who changes her own password stays signed
  // in.
  if (id !== user.id) endSessions(db, id)
  return ok({ optimisticLockVersion: lockVersion }, '密码重置成功')
}

function deleteStaff(call: Call) {
  const { id } = memberToChange(call, call.input.requiredNumber('id'))
  // The user cannot delete herself, and the database is not even asked then. That case and a
  // member still in use end in the same refusal.
  const isDeleted = id !== call.user.id && call.db.deleteUnlessUsed('staff', 'id', id)
  return isDeleted ? ok() : refuse('删除失败，不能删除已被使用的用户！')
}

export const memberEndpoints = [
  endpoint('/admin/pubuser/pubUserListJSONWithStore.ac', listStaff),
  // Here `status` tells whether she is enabled.
  endpoint('/admin/pubuser/pubUserGet.ac', (call) => {
    // Without an `id` the user gets her own record.
    const staff = staffById(call.db, call.input.number('id') ?? call.user.id)
    return {
      user: { ...asSeenBy(call, staff), status: staff.isEnabled },
      storeUser: storeUserOf(staff),
      clientAuthInfo: clientAuthInfoOf(call.user),
    }
  }),
  endpoint('/admin/pubuser/userEditGet.ac', 'userMan', readForEditor),
  endpoint('/admin/pubuser/userSaveOrUpdate.ac', 'userMan', saveStaff),
  endpoint('/admin/pubuser/resetPass.ac', 'userMan', resetPassword),
  endpoint('/admin/pubuser/userDelete.ac', 'userMan', deleteStaff),
]
