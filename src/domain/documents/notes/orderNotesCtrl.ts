/*
 * Keeps the state behind the notes on one order: the loaded list, the text being typed and the
 * colleagues to notify. Sending saves the text first, and then reloads the list and notifies at
 * the same time. Removing a note reloads the list as well.
 */
import { ref, shallowRef } from 'vue'
import { AppContext } from '@/foundation/core/appContext'
import { pickColleagues } from '@/domain/company/pickers/salers'
import { includeEmoji } from '@/foundation/core/text/texts'
import {
  checkRight,
  showAlert,
  showConfirm,
  toastShow,
  useLoad,
  useSave,
  useWindow,
  withSpinner,
} from '@/foundation/platform'
import type { DocumentKind } from '../kinds'
import type { Saler } from '@/domain/company/types'
import { deletePostil, getPostilList, saveOrUpdatePostil, sendNoBadgePush } from './notesApi'

export function useOrderNotes(ordersSn: string, kind: DocumentKind) {
  const notes = useLoad(() => getPostilList(ordersSn))
  const isPulled = ref(false)
  const refreshByPull = () => notes.reload().finally(() => (isPulled.value = false))
  const content = ref('')
  /** They stay chosen for the next note. */
  const selectedUsers = shallowRef<Saler[]>([])
  const { saving, run } = useSave()

  // Blanks alone count as nothing typed, so they raise no question.
  useWindow().beforeDismiss(
    () =>
      !content.value.trim() ||
      showConfirm('留言还没有发送，要放弃吗？', { buttons: ['继续编辑', '放弃'], danger: true }),
  )

  // Takes the text as the back end saved it. Without one, or with nobody chosen, no notice is
  // sent.
  async function notify(text?: string | null) {
    const userIds = selectedUsers.value.map((user) => user.val)
    if (userIds.length === 0) return
    if (AppContext.isExperience) return toastShow('体验环境不支持推送')
    if (text) await sendNoBadgePush(text, userIds, { path: kind.states.detail, param: ordersSn })
  }

  function send() {
    const text = content.value.trim()
    if (includeEmoji(text)) return showAlert('输入不规范')
    if (!text) return toastShow('请输入留言信息！')
    // A failed save throws before the field is emptied, so the text is still there to send again.
    // Once saved it is emptied before the reload and the notice, so that a failure of these does
    // not leave a saved note ready to be sent twice.
    return run(async (ticket) => {
      const saved = await saveOrUpdatePostil(ordersSn, text, ticket)
      content.value = ''
      await Promise.all([notes.reload(), notify(saved)])
    })
  }

  // One's own note needs no right. A failed deletion throws, so neither the toast nor the reload
  // follows it.
  async function remove(id: number, handlerId?: number) {
    const toast = '暂无删除其他人员留言的权限，请联系管理员授权！'
    const isOwn = handlerId === AppContext.mainUserConfig?.userId
    if (!isOwn && !checkRight('deletePostil', { toast })) return
    await withSpinner(deletePostil(id))
    toastShow('删除留言成功！')
    await notes.reload()
  }

  async function chooseUsers() {
    const chosen = await pickColleagues('提醒同事', selectedUsers.value)
    // An empty choice clears the colleagues, while no answer keeps those chosen before.
    if (chosen) selectedUsers.value = chosen
  }

  return {
    notes,
    isPulled,
    refreshByPull,
    content,
    selectedUsers,
    saving,
    send,
    remove,
    chooseUsers,
  }
}
