/*
 * Lists the automatic replies of one kind at a time and opens the editor for a new or an existing
 * one. The chosen kind drives the list's query and its loading. A second reply to new followers is
 * turned away before the editor opens, and the editor receives the list's `refresh` to call after
 * a change.
 */
import { ref } from 'vue'
import { setLog } from '@/foundation/core/log'
import { defineWindow, showAlert, useScreen, whileHere } from '@/foundation/platform'
import { usePagedList } from '@/foundation/widgets'
import { getAutoReplyList } from '../api'
import type { AutoReply, ReplyKind } from '../types'

export const REPLY_KINDS: { value: ReplyKind; text: string }[] = [
  { value: 1, text: '被关注回复' },
  { value: 2, text: '收到消息回复' },
  { value: 3, text: '关键词' },
]

const openEditor = defineWindow(() => import('./ReplyWindow.vue'))

/**
 * Kind 1 has no entry, so nothing is logged for it.
 */
const LOGS: Partial<Record<ReplyKind, [key: string, label: string]>> = {
  2: ['add_message_received', '点击收到消息回复【新增】'],
  3: ['add_keyword', '点击关键词【新增】'],
}

export function useAutoReplies() {
  const screen = useScreen()
  const type = ref<ReplyKind>(1)
  const list = usePagedList({
    query: () => ({ type: type.value }),
    load: (page) => getAutoReplyList(type.value, page),
    key: ({ id }) => id,
  })

  async function addOrEditReci(row?: AutoReply) {
    const log = LOGS[type.value]
    if (log) setLog(screen.name, ...log)
    if (!row && type.value === 1) {
      // The list may still be on its way, and a colleague may have written one since.
      await whileHere(list.reload())
      // After a failed load the rows cannot tell whether such a reply exists, so the editor stays
      // shut.
      if (list.failure.value) return
      if (list.rows.value.length > 0) return showAlert('已存在被关注回复,请编辑')
    }
    await openEditor({
      reply: row ?? { type: type.value, replayContent: '' },
      reload: list.refresh,
    })
  }

  return { type, list, addOrEditReci }
}
