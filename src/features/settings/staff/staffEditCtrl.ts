/*
 * Edits one staff member, new or existing. The form works on a reactive record, while `opened`
 * keeps a copy of what was loaded as the base for merging with a colleague's changes. An ordinary
 * save goes from the password check through the merge to the request, and then updates what the
 * app shows of the signed-in user. Password resets and number changes are stored at once by their
 * own requests, and takeStored then brings both copies into line, so that the next save does not
 * mistake them for edits.
 */
import { computed, reactive } from 'vue'
import { STAFF_STATUS } from '@/domain/company/staffApi'
import { lruPersistCache } from '@/foundation/core/lruPersistCache'
import { AppContext } from '@/foundation/core/appContext'
import { deepCopy } from '@/foundation/core/collections/records'
import { type SaveTicket, StatusCode, withoutEmptyFields } from '@/foundation/core/http'
import { setAliLog } from '@/foundation/core/log/usageLog'
import { passwordDigest } from '@/foundation/core/password'
import {
  defineWindow,
  keepBothInParts,
  markStale,
  showAlert,
  showConfirm,
  showPrompt,
  toastShow,
  useSave,
  useScreen,
  withSpinner,
} from '@/foundation/platform'
import { addPictures, viewPictures } from '@/foundation/services'
import { tellWhyKept } from '@/foundation/services/links/links'
import { refreshAccRecource } from '@/foundation/session/rights'
import { storageService } from '@/foundation/session/storageService'
import { useForm, useUnsavedGuard } from '@/foundation/widgets'
import { useChoices } from '../parts/useChoices'
import { getRoleChoices } from '../roles/api'
import {
  deleteStaff,
  findChangedNumber,
  getStaffRecord,
  resetPass,
  saveStaff,
  type StaffRecord,
} from './api'
import { finalPasswordOf } from './passwords'
import { useStoreScope } from './useStoreScope'

/**
 * The window's component is imported through a function, so its code is not part of this module.
 */
const confirmOldNumber = defineWindow(() => import('./OldNumberWindow.vue'))
const askNewNumber = defineWindow(() => import('./NewNumberWindow.vue'))

export function useStaffEditor(loaded: StaffRecord) {
  const { back } = useScreen()
  // The copy must be a deep one: `record` writes through to `loaded`, and a shared object would
  // make every edit look like the opened state.
  const opened = deepCopy(loaded)
  const record = reactive(loaded)
  // Points into `record`, so companyUser must be changed in place; replacing the object would
  // leave `user` behind.
  const user = record.companyUser
  const typed = reactive({ password: '', pwConfirm: '' })
  /** Once stored, each has its own guarded way of being changed. */
  const stored = { userName: !!user.userName, cellphone: !!user.cellphone }
  // A new member has no id. Without the first test she would pass for the signed-in user whenever
  // mainUserInfo is missing, as undefined equals undefined.
  const isSelf = user.id !== undefined && user.id === AppContext.mainUserInfo?.id
  const scope = useStoreScope(record)
  const form = useForm()
  const { saving, run } = useSave()
  const { markSaved, isDirty } = useUnsavedGuard(() => [record, typed])

  const isSubAccount = computed({
    get: () => user.status !== STAFF_STATUS.basic,
    set(isOn) {
      // Only an explicit false refuses the switch; an unset settingT lets it through.
      if (isOn && user.settingT === false)
        toastShow('【员工是否启用】已关闭，此时员工不能设为子帐号。')
      else user.status = isOn ? STAFF_STATUS.subAccount : STAFF_STATUS.basic
    },
  })

  const roles = useChoices(getRoleChoices)
  async function chooseRoles() {
    const chosen = await roles.tick('选择角色', record.roleIds ?? [])
    // An empty list is truthy and clears the roles, while undefined leaves them as they were.
    if (chosen) record.roleIds = chosen
  }

  async function tellOfSaved() {
    // `user` does not receive an id from the save, so a missing one still marks a new member here.
    if (user.id) return showAlert('修改成功')
    setAliLog('eventmenu.userManEdit', 'staff_add_succeed')
    if (isSubAccount.value) return showAlert('新增成功')
    await showAlert('该员工仅可在单据中选择，如果该员工需要登录操作，请将其设置为子帐号', {
      title: '基础员工新增成功',
    })
  }

  /** What the app shows of the signed-in user changes with her record. */
  function follow({ realName, cellphone, contactImg }: Partial<typeof user>) {
    const own = AppContext.mainUserInfo
    if (!isSelf || !own) return
    // Empty names and numbers are left out, so they cannot overwrite what the app already shows.
    AppContext.mainUserInfo = { ...own, ...withoutEmptyFields({ realName, cellphone }) }
    if (contactImg !== undefined) lruPersistCache.put('myQrCodeUrl', contactImg)
    markStale('ownAccount')
  }

  /** A colleague may have changed her since she was opened. */
  async function toStore(edited: StaffRecord): Promise<StaffRecord> {
    const { id } = edited.companyUser
    if (!id) return edited
    // Read anew at each save, so the merge starts from the present state and not from the one that
    // was opened.
    const stored = await getStaffRecord(id)
    const { lay, layTicks, ask } = keepBothInParts()
    const whole = {
      ...edited,
      companyUser: lay(stored.companyUser, opened.companyUser, edited.companyUser),
      storeUser: lay(stored.storeUser, opened.storeUser, edited.storeUser),
      storeUserConfig: lay(stored.storeUserConfig, opened.storeUserConfig, edited.storeUserConfig, [
        ['viewOtherComStore', 'editOtherComStore'],
      ]),
      viewOtherStorehouse: lay(
        stored.viewOtherStorehouse,
        opened.viewOtherStorehouse,
        edited.viewOtherStorehouse,
      ),
      // Where the second reply lacks them, nobody is known to have changed them.
      roleIds:
        edited.roleIds && stored.roleIds
          ? layTicks(opened, stored.roleIds, opened.roleIds ?? [], edited.roleIds)
          : edited.roleIds,
    }
    // Awaited after all parts are laid and before anything is sent.
    await ask()
    return whole
  }

  async function write(ticket: SaveTicket) {
    // A basic member needs no password, and one who has a password changes it through
    // resetPassword.
    const needsPassword = isSubAccount.value && !record.hasPassword
    const password = needsPassword
      ? await finalPasswordOf(typed.password, typed.pwConfirm)
      : undefined
    // Stops before the first request, so a password that will not do changes nothing.
    if (needsPassword && !password) return
    // Trims a copy, so the fields on the form stay as typed if the save fails.
    const companyUser = {
      ...user,
      realName: user.realName.trim(),
      userName: user.userName.trim(),
      cellphone: user.cellphone.trim(),
    }
    const sent = await toStore({ ...record, companyUser })
    await saveStaff(sent, password, ticket)
    // Takes the merged record, so a colleague's change to the signed-in user shows as well.
    follow(sent.companyUser)
    markSaved()
    await tellOfSaved()
    await back()
    // A new member cannot be the signed-in user, so her rights need no refresh.
    if (user.id) await refreshAccRecource()
  }

  /** What the back end has stored already is no unsaved change. */
  function takeStored(changes: Partial<typeof user>) {
    // Must be read before the assignments below, which themselves change what the guard watches.
    const wasDirty = isDirty.value
    Object.assign(opened.companyUser, changes)
    Object.assign(user, changes)
    // With other edits pending, markSaved would wrongly count them as stored.
    if (!wasDirty) markSaved()
  }

  async function resetPassword(userId: number) {
    const text = await showPrompt('重置密码', {
      message: '8-20位，含大小写字母、数字和特殊字符',
      placeholder: '请输入新密码',
      buttons: ['取消', '确认'],
      isSecret: true,
    })
    if (text === undefined) return
    const newPass = await finalPasswordOf(text)
    if (!newPass) return
    const { statusCode, content, object } = await withSpinner(resetPass(userId, newPass))
    // Shown before the status is tested, so a refusal is explained too.
    if (content) toastShow(content)
    if (statusCode !== StatusCode.success) return
    // The remembered password is replaced only where there is one; otherwise none is stored.
    if (isSelf && (await storageService.getPassword()))
      await storageService.setPassword(passwordDigest(text))
    takeStored({
      optimisticLockVersion: object?.optimisticLockVersion ?? user.optimisticLockVersion,
    })
  }

  async function changeNumber(userId: number) {
    // Kept now, because takeStored overwrites user.cellphone before the old number is compared
    // below.
    const oldCellphone = user.cellphone
    if (!(await confirmOldNumber({ oldCellphone }))) return
    // Without a result from the window, the stored record is asked whether the number has changed
    // after all.
    const changed =
      (await askNewNumber({ userId, oldCellphone })) ??
      (await findChangedNumber(userId, oldCellphone))
    if (!changed) return
    takeStored({ ...changed, settingT: user.settingT })
    follow(changed)
    // She may have signed in by her number.
    const isRemembered = isSelf && storageService.getAccount() === oldCellphone
    // By now user.cellphone is the new number, which serves where she has no user name.
    if (isRemembered) storageService.setAccount(user.userName || user.cellphone)
  }

  async function remove(id: number) {
    const options = { buttons: ['取消', '确认'], danger: true } as const
    if (!(await showConfirm('您确认要删除该员工?', options))) return
    const statusCode = await withSpinner(deleteStaff(id))
    // A failure is explained to the user; any other status but success ends without a message
    // here.
    if (statusCode === StatusCode.failure) return tellWhyKept('删除失败，不能删除已被使用的用户！')
    if (statusCode !== StatusCode.success) return
    markSaved()
    await showAlert('删除成功')
    await back()
  }

  async function previewMyQrCode() {
    if (user.contactImg) return viewPictures({ urls: [user.contactImg] })
    const [picture] = await addPictures({ module: 'user', max: 1, albumText: '从相册选择' })
    // The picture is only put on the form; it is stored with the next save.
    if (picture) user.contactImg = picture.url
  }

  // A dash marks roles that are not known, as distinct from an empty list.
  const roleNames = computed(() => (record.roleIds ? roles.namesOf(record.roleIds) : '—'))

  return {
    record,
    user,
    typed,
    stored,
    isSelf,
    isSubAccount,
    roleNames,
    saving,
    ...scope,
    chooseRoles,
    resetPassword,
    changeNumber,
    remove,
    previewMyQrCode,
    /** The registrant is changed only by herself. */
    isLocked: user.registrantFlag && !isSelf,
    // Nothing is sent unless the form is valid, since run is then not called.
    save: () => form.validate() && run(write),
  }
}
