import { nextTick, onScopeDispose, reactive, ref, type Ref } from 'vue'
import { sleep } from '@/foundation/core/time/clock'
import { go, toastShow, useScreen } from '@/foundation/platform'
import { PluginError, pluginMessage, pluginProxy, quietly } from '@/foundation/plugins'
import { copyByClipBoard } from '@/foundation/services/copyByClipBoard'
import { showActions } from '@/foundation/widgets'
import { ownChatId } from '@/foundation/services/chat/openIM'
import { createMessage, getHistory, getOwnAvatar, markRead, sendMessage } from '../api'
import { type ChatMessage, type FormerMessage, SEND_STATE, type ServiceMessage } from '../types'
import {
  contentOfFormer,
  contentOfService,
  copyTextOf,
  securedAddress,
  shownPage,
  timeLabel,
} from '../../rules/chatMessages'

/** The list is covered until it has been scrolled to its end. */
const MASKED_MS = 250
/** So long the user sees that a message is being sent again. */
const RESENDING_MS = 500

/** The service may not be ready, or have lost its connection. */
const tellUnlessPlugin = (error: unknown) => {
  if (!(error instanceof PluginError)) throw error
  console.warn('openIM接口调用时机不合理', pluginMessage(error))
}

export function useChatWindow(page: Readonly<Ref<HTMLElement | null>>) {
  const screen = useScreen<'eventmenu.timChartList'>()
  const { item } = screen.params
  const conversationlist = ref<ChatMessage[]>([])
  const loading = ref(true)
  const moreLoading = ref(false)
  /** Not even the newest messages have arrived. */
  const hasFailed = ref(false)
  const text = ref('')
  const logo = ref('')
  let nextReqMessageID = ''

  async function scrollBottom() {
    await nextTick()
    if (page.value) page.value.scrollTop = page.value.scrollHeight
  }

  const openIMRead = () => quietly(markRead(item.userID))

  const isListed = (id?: string) =>
    !!id && conversationlist.value.some(({ clientMsgID }) => clientMsgID === id)

  /** Older messages come in front, and leave what is read where it is. */
  async function openIMLoadSession() {
    moreLoading.value = true
    try {
      const older = await getHistory(item.userID, nextReqMessageID)
      const below = page.value ? page.value.scrollHeight - page.value.scrollTop : 0
      hasFailed.value = false
      nextReqMessageID = older[0]?.clientMsgID ?? nextReqMessageID
      const ownId = ownChatId.value ?? ''
      // Without a page before, the newest come again, and with them what was said meanwhile.
      const added = shownPage(older, ownId).filter(({ clientMsgID }) => !isListed(clientMsgID))
      conversationlist.value = [...added, ...conversationlist.value]
      await nextTick()
      if (page.value) page.value.scrollTop = page.value.scrollHeight - below
      await openIMRead()
    } catch (error) {
      hasFailed.value = !nextReqMessageID
      tellUnlessPlugin(error)
    } finally {
      moreLoading.value = false
    }
  }

  async function openFirstPage() {
    await openIMLoadSession()
    await scrollBottom()
    await sleep(MASKED_MS)
    loading.value = false
  }

  /** Gives the listed message, whose send state changes later. */
  function addMessageText(message: Omit<ChatMessage, 'chartTime'>): ChatMessage {
    const last = conversationlist.value[conversationlist.value.length - 1]
    const chartTime = timeLabel(message.createTime, last?.createTime)
    const added = reactive({ ...message, chartTime })
    conversationlist.value.push(added)
    void scrollBottom()
    return added
  }

  /** An answer that cannot be read leaves the state as it is. */
  const outcomeOf = (data: string) =>
    sendMessage(data, item.userID).catch((error: unknown) => {
      tellUnlessPlugin(error)
      return SEND_STATE.FAIL
    })

  async function create(content: string) {
    try {
      return await createMessage(content)
    } catch (error) {
      if (!(error instanceof PluginError)) throw error
      toastShow(pluginMessage(error) || '消息发送失败')
      return undefined
    }
  }

  async function openIMSendText() {
    const content = text.value
    if (!content.trim()) return
    // A second tap finds nothing to send, and what is typed from now on is the next message.
    text.value = ''
    const created = await create(content)
    if (!created) return void (text.value = content + text.value)
    const { clientMsgID = '', createTime = Date.now() } = created.record
    const message = addMessageText({
      clientMsgID,
      createTime,
      flow: 'out',
      sendState: SEND_STATE.SENDDING,
      content: { kind: 'text', text: content },
    })
    message.sendState = (await outcomeOf(created.data)) ?? message.sendState
  }

  /** It keeps its place and its time. */
  async function resend(message: ChatMessage) {
    message.sendState = SEND_STATE.SENDDING
    const created = await create(copyTextOf(message.content))
    const outcome = created ? await outcomeOf(created.data) : SEND_STATE.FAIL
    await sleep(RESENDING_MS)
    message.sendState = outcome ?? message.sendState
  }

  function hear(sent: readonly ServiceMessage[]) {
    const hers = sent.filter(
      ({ sendID, clientMsgID }) => sendID === item.userID && !isListed(clientMsgID),
    )
    for (const message of hers) {
      const { clientMsgID = '', createTime = Date.now() } = message
      addMessageText({ clientMsgID, createTime, flow: 'in', content: contentOfService(message) })
    }
    if (hers.length > 0) void openIMRead()
  }

  /** Nothing is heard while another screen covers this one. */
  async function hearMissed() {
    const newest = await getHistory(item.userID, '')
    const isJoined = newest.some(({ clientMsgID }) => isListed(clientMsgID))
    if (nextReqMessageID && isJoined) return hear(newest)
    // More than a page was missed, or none has arrived yet.
    conversationlist.value = []
    nextReqMessageID = ''
    return openFirstPage()
  }

  screen.on('openIMReceivedChartList', (sent: ServiceMessage) => hear([sent]))
  screen.onReturn(() => hearMissed().catch(tellUnlessPlugin))

  const { formerChat } = pluginProxy
  const stopFormer = formerChat?.onMessageReceived(({ data: [first] }) => {
    const sent = (first ?? {}) as FormerMessage
    if (!item.conversationID || sent.conversationID !== item.conversationID) return
    const flow = sent.flow === 'out' ? 'out' : 'in'
    const createTime = (sent.time ?? 0) * 1000
    addMessageText({ clientMsgID: '', createTime, flow, content: contentOfFormer(sent) })
    void quietly(formerChat.setMessageRead({ conversationID: item.conversationID }))
  })
  onScopeDispose(() => stopFormer?.())

  void quietly(getOwnAvatar()).then((url) => (logo.value = url ? securedAddress(url) : logo.value))
  void openFirstPage()

  return {
    item,
    conversationlist,
    loading,
    moreLoading,
    hasFailed,
    text,
    logo,
    scrollBottom,
    openFirstPage,
    openIMLoadSession,
    openIMSendText,
    resend,
    /** A goods card leads to the goods in the shop. */
    onCustomItemClick({ content }: ChatMessage) {
      const brdGoodsId = content?.kind === 'goods' && content.goods.goodsId
      return brdGoodsId && go('eventmenu.brdGoodsEdit', { brdGoodsId })
    },
    showOperations(message: ChatMessage) {
      const copied = copyTextOf(message.content)
      return copied && showActions([{ text: '复制', run: () => copyByClipBoard(copied) }])
    },
  }
}
