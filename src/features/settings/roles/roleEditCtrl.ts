/*
 * Loads a role with the tree of rights, holds the edits and writes them back. What was loaded is
 * kept in `opened`, and a save reads the stored role again, merges the edits into it with `opened`
 * as the common base, and only then sends the result. `ticks` holds ids, and the tree turns them
 * into the list that is sent.
 */
import { computed, ref, shallowRef } from 'vue'
import { getUserAccResource } from '@/foundation/core/appContext'
import {
  keepBothInParts,
  showAlert,
  showConfirm,
  toastShow,
  useLoad,
  useSave,
  useScreen,
  withSpinner,
} from '@/foundation/platform'
import { refreshAccRecource } from '@/foundation/session/rights'
import { showMenu, useUnsavedGuard } from '@/foundation/widgets'
import { deleteRole, getRightTree, getRole, NEW_ROLE, saveRole } from './api'
import { idsIn, wholeRights } from './rightTicks'
import type { RightNode, Role } from './types'

const ONLY_ON_COMPUTER =
  '部分权限仅当登录电脑版时有效，如首页、采购订单、销售订单等功能仅在电脑版使用。'

export function useRoleEditor() {
  const { params, back } = useScreen<'eventmenu.pubroleEdit'>()
  const { id } = params
  const role = ref<Role>({ ...NEW_ROLE })
  let opened = { role: NEW_ROLE, ticks: new Set<number>() }
  const ticks = shallowRef<ReadonlySet<number>>(new Set())
  const { saving, run } = useSave()
  // The ticks are sorted so that ticking and unticking a box, which changes the order in the set,
  // does not count as a change.
  const { isDirty, markSaved } = useUnsavedGuard(() => [role.value, [...ticks.value].sort()])

  function show(shown: Role, granted: number[] = []) {
    opened = { role: shown, ticks: new Set(granted) }
    role.value = { ...shown }
    // This is the same set as in `opened`, so a change must put a new set in `ticks`, as toggled
    // returns, and never alter this one.
    ticks.value = opened.ticks
    markSaved()
  }

  // Nothing is shown before both have arrived: ticks that failed to load must not be saved over.
  const tree = useLoad(async () => {
    const [groups, stored] = await Promise.all([getRightTree(), id ? getRole(id) : undefined])
    if (stored) show(stored.role, stored.granted)
    return groups
  })

  const hasRight = computed(() => getUserAccResource('roleManEdit'))
  // Only a cid of 0 locks the role; a new role or a copy has none and can be edited.
  const isEditable = computed(() => hasRight.value && role.value.cid !== 0)
  const hint = computed(() => {
    if (!hasRight.value) return '您没有编辑角色的权限，如需更改角色权限，请联系注册人授权！'
    return isEditable.value
      ? `提示：员工的角色权限修改后,需要重新登录才能生效。${ONLY_ON_COMPUTER}`
      : `系统默认角色无法更改，点击右上角新增角色。\n提示：${ONLY_ON_COMPUTER}`
  })

  function copyAsNew() {
    const { roleName, remark } = role.value
    // Leaving out roleId and cid makes the copy a new, editable role. The ticks are not touched,
    // so it starts with the same rights.
    role.value = { roleName: `${roleName}_复制`, remark }
  }

  async function startNew() {
    const options = { buttons: ['继续编辑', '放弃修改'], danger: true } as const
    if (!isDirty.value || (await showConfirm('修改的内容还未保存，确定放弃吗？', options)))
      show(NEW_ROLE)
  }

  /** A colleague may have changed the role since it was opened. */
  async function toStore(edited: Role, groups: RightNode[]) {
    // A new role has no stored state to merge with.
    if (!edited.roleId) return { record: edited, rights: ticks.value }
    const before = [...opened.ticks]
    // If the reply lacks the granted rights, the opened ones stand in, as though no colleague had
    // changed them.
    const { role: stored, granted = before } = await getRole(edited.roleId)
    const { lay, layTicks, ask } = keepBothInParts()
    const record = lay(stored, opened.role, edited)
    const laid = layTicks(opened, granted, before, [...ticks.value])
    await ask()
    // Merging by id alone can leave a sub-right without its right, so the tree is used to make the
    // ticks whole again.
    return { record, rights: wholeRights(groups, new Set(granted), new Set(laid)) }
  }

  const save = () =>
    run(async (ticket) => {
      const roleName = role.value.roleName.trim()
      if (!roleName) return toastShow('名称不能为空!')
      const groups = tree.data.value ?? []
      const { record, rights } = await toStore({ ...role.value, roleName }, groups)
      // Walking the tree gives the ids in tree order and drops any that it does not contain.
      const resources = idsIn(groups).filter((right) => rights.has(right))
      await saveRole(record, resources, ticket)
      // Reached only when saveRole did not throw, so after a failure the edits still count as
      // unsaved.
      markSaved()
      await showAlert('保存成功')
      await back()
      await refreshAccRecource()
    })

  async function remove(roleId: number) {
    const options = { buttons: ['取消', '确认'], danger: true } as const
    if (!(await showConfirm('您确认要删除该角色?', options))) return
    // A falsy result keeps the editor open with its edits.
    if (!(await withSpinner(deleteRole(roleId))))
      return showAlert('删除失败，不能删除已被使用的角色!')
    markSaved()
    await showAlert('删除成功')
    await back()
  }

  return {
    tree,
    role,
    ticks,
    isEditable,
    hint,
    saving,
    save,
    remove,
    startNew,
    mayStartNew: computed(() => hasRight.value && !!id && !!tree.data.value),
    offerCopy: (tap: Event) => showMenu(tap, [{ text: '复制为新角色', run: copyAsNew }]),
  }
}
