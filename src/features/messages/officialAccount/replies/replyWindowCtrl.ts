/*
 * Edits one automatic reply in a window. `saved` is the reference for everything: the fields are
 * filled from it, changes are measured against it, and the draft is built on top of it. Saving
 * checks the fields, merges the draft with what is stored now, sends it and takes the answer as
 * the new `saved`. After saving or deleting, the list behind the window is told to reload.
 */
import { ref, shallowRef } from 'vue'
import { isEqual } from '@/foundation/core/collections/records'
import { allPages } from '@/foundation/core/http/allPages'
import { keepBoth, showConfirm, toastShow, useSave } from '@/foundation/platform'
import { deleteAutoReply, getAutoReplyList, saveOrUpdateAutoReply } from '../api'
import type { AutoReply } from '../types'
import { contentObjection, keywordObjection } from '../editor/replyText'

export const MATCH_TYPES = [
  { value: 1, text: '完全匹配' },
  { value: 2, text: '包含关键词' },
]

/** The kinds of message that WeChat tells apart. */
export const TRIGGERS = [
  { value: 'text', text: '文字' },
  { value: 'image', text: '图片' },
  { value: 'voice', text: '语音' },
  { value: 'video', text: '视频' },
]

export function useReplyWindow(opened: AutoReply, reload: () => unknown, close: () => void) {
  // Only a new reply has usual values: what a stored one did not tell stays as it is.
  const saved = shallowRef<AutoReply>(
    opened.id ? opened : { replayMate: 1, requestType: 'text', ...opened },
  )
  const keyword = ref('')
  const content = ref('')
  const matchType = ref<number>()
  const matchTypeTrigger = ref<string>()
  const { saving, run } = useSave()

  // Moves `saved` and the fields together, so that nothing counts as changed right afterwards.
  function show(reply: AutoReply) {
    saved.value = reply
    keyword.value = reply.replayKey ?? ''
    content.value = reply.replayContent
    matchType.value = reply.replayMate
    matchTypeTrigger.value = reply.requestType
  }
  show(saved.value)

  // A missing keyword equals an empty one. The match type counts only for kind 3 and the kind of
  // message only for kind 2, the kinds whose drafts take these fields.
  const isChanged = () =>
    keyword.value !== (saved.value.replayKey ?? '') ||
    content.value !== saved.value.replayContent ||
    (saved.value.type === 3 && matchType.value !== saved.value.replayMate) ||
    (saved.value.type === 2 && matchTypeTrigger.value !== saved.value.requestType)

  // Starts from `saved`, so the id and whatever has no field here are kept. Only kind 2 sends the
  // chosen kind of message; the others send 'text'.
  function draft(): AutoReply {
    const { type } = saved.value
    const kept = { ...saved.value, replayType: 'text', replayContent: content.value }
    if (type === 3) {
      const replayKey = keyword.value
      return { ...kept, replayKey, replayMate: matchType.value, requestType: 'text' }
    }
    return { ...kept, requestType: type === 2 ? matchTypeTrigger.value : 'text' }
  }

  /** A colleague may have changed the reply since it was opened. */
  async function toStore(edited: AutoReply): Promise<AutoReply> {
    const { id, type } = saved.value
    // Looks for the reply by its id among all pages of its kind. A new reply has no id and skips
    // the search; if nothing is found, the draft is sent unmerged.
    const stored =
      id &&
      (await allPages((page) => getAutoReplyList(type, page))).find((reply) => reply.id === id)
    return stored ? keepBoth<AutoReply>(stored, saved.value, edited) : edited
  }

  /** A new reply closes its window; one that was there before stays open. */
  const save = () =>
    run(async (ticket) => {
      // For kinds 1 and 2 the first half is false, so only the content is judged. For kind 3 an
      // objection to the keyword comes first.
      const objection =
        (saved.value.type === 3 && keywordObjection(keyword.value)) ||
        contentObjection(content.value)
      if (objection) return toastShow(objection)
      // Settled before the request, because `saved` is replaced afterwards by the stored reply,
      // whose id would hide that this one was new.
      const isNew = !saved.value.id
      // Kept for a comparison after the request. If the fields give another draft by then, only
      // `saved` moves on, and the later typing counts as changed.
      const edited = draft()
      const stored = await saveOrUpdateAutoReply(await toStore(edited), ticket)
      // What was typed since then stays.
      if (isEqual(draft(), edited)) show(stored)
      else saved.value = stored
      toastShow('保存成功', { duration: 'short' })
      reload()
      if (isNew) close()
    })

  const remove = () =>
    run(async () => {
      const { id } = saved.value
      // A reply that was never saved has no id, so there is nothing to delete or to ask about.
      if (!id || !(await showConfirm('确认删除?', { danger: true }))) return
      // A text in the answer is shown in place of the usual one.
      toastShow((await deleteAutoReply(id)) || '删除成功', { duration: 'short' })
      reload()
      close()
    })

  return {
    saved,
    keyword,
    content,
    matchType,
    matchTypeTrigger,
    isChanged,
    saving,
    save,
    remove,
  }
}
