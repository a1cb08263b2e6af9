/*
 * Lists the messages of one type page by page and keeps their read marks in step with the back
 * end. Reading one message changes its row in place, while marking them all reloads the list. Both
 * also mark 'messages' as stale.
 */
import { defineWindow, markStale, useScreen, withSpinner } from '@/foundation/platform'
import { openLink } from '@/foundation/services/links/links'
import { usePagedList } from '@/foundation/widgets'
import { getMessages, markRead } from './api'
import type { Message } from './types'

const showMessage = defineWindow(() => import('./MessageWindow.vue'))

export function useAccountMessage() {
  const { msgTypeId, msgTypeName } = useScreen<'eventmenu.accountMessage'>().params
  const list = usePagedList({
    query: () => ({}),
    load: (page) => getMessages(msgTypeId, page),
    key: (message) => message.id,
  })

  async function clickList(message: Message) {
    // Not awaited, so the message is marked as read while it is still open.
    void (message.msgUrl ? openLink(message.msgUrl, true) : showMessage({ message }))
    const { id, isRead } = message
    // A message already read needs no call, and one without an id cannot be marked.
    if (isRead === 1 || !id) return
    await markRead({ id })
    // Comes after the call, so a failed one leaves the row unread.
    list.update(id, { isRead: 1 })
    markStale('messages')
  }

  async function allRead() {
    // Sends the type instead of an id, which covers messages on pages not loaded yet.
    await withSpinner(markRead({ msgTypeId }))
    markStale('messages')
    await list.reload()
  }

  return { title: msgTypeName, list, clickList, allRead }
}
