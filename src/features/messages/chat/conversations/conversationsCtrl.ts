/*
 * Signs in to the chat and keeps the conversations and the unread total current until its scope
 * ends. An incoming message or a return to the screen fetches the whole list anew, and the older
 * service, where present, fills the same `items`.
 */
import { onScopeDispose, ref, shallowRef } from 'vue'
import { go, toastShow, useScreen } from '@/foundation/platform'
import { pluginMessage, pluginProxy } from '@/foundation/plugins'
import { getOpenIMHistory, loginOpenIM, logoutOpenIM } from '@/foundation/services/chat/openIM'
import { unread } from '@/foundation/services/chat/unread'
import type { Conversation } from '../types'
import { conversationOfFormer, conversationOfService, unreadTotal } from '../../rules/chatMessages'
import { loadAlertSettings } from '../alertSettings'

const NOT_SIGNED_IN = '未登录'

/** The chat is signed in to for as long as this list lives. */
export function useConversations() {
  const screen = useScreen()
  const items = shallowRef<Conversation[]>([])
  const isLoaded = ref(false)
  /** The latest attempt has not brought the conversations. */
  const hasFailed = ref(false)

  // A failure keeps the earlier conversations. Being signed out is told to the user, other reasons
  // go to the console, and `isLoaded` turns true either way.
  async function load(request: Promise<Conversation[]>, refusal: string) {
    hasFailed.value = false
    try {
      items.value = await request
      unread.timUnreadMsgCount = unreadTotal(items.value)
    } catch (error) {
      hasFailed.value = true
      const reason = error instanceof Error ? error.message : pluginMessage(error)
      if (reason === NOT_SIGNED_IN) toastShow(refusal)
      else console.warn('IM接口调用时机不合理', reason)
    } finally {
      isLoaded.value = true
    }
  }

  const openIMGetConversationList = () =>
    load(
      getOpenIMHistory().then((list) => list.map(conversationOfService)),
      '客服OpenIM未登录！',
    )

  const { formerChat } = pluginProxy
  const stopFormer = formerChat?.onMessageReceived(() =>
    load(
      formerChat.getConversationList().then((list) => list.map(conversationOfFormer)),
      '客服IM未登录！',
    ),
  )

  screen.on('openIMReceivedMessageList', openIMGetConversationList)
  screen.onReturn(() => {
    loadAlertSettings()
    return openIMGetConversationList()
  })
  /** Once signed in, the service has the list loaded. */
  async function signIn() {
    isLoaded.value = false
    // Failure is assumed until a load begins, as `load` clears the flag at once. If signing in
    // ends with no load started, the flag is still true and `isLoaded` follows it; with one under
    // way, `load` sets `isLoaded` itself.
    hasFailed.value = true
    await loginOpenIM()
    isLoaded.value ||= hasFailed.value
  }
  loadAlertSettings()
  // Comes after the listeners above, since signing in can bring the event that loads the list.
  void signIn()
  onScopeDispose(() => {
    stopFormer?.()
    logoutOpenIM()
  })

  return {
    items,
    isLoaded,
    hasFailed,
    signIn,
    goToTimChart: (item: Conversation) => go('eventmenu.timChartList', { item }),
  }
}
