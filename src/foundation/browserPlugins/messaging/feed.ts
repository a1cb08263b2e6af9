import { diraServices, type Envelope, type FormFields } from '@/foundation/core/http'
import { parseJson } from '@/foundation/core/text/texts'
import { PluginError, type ChatPlugin, type PushPlugin } from '@/foundation/plugins'
import type { PushNotification } from '@/foundation/plugins'
import { FEED_PATH, type Conversation } from './types'

const RENEW_AFTER_MS = 5000
/** A browser makes six connections to a server, and each stream holds one for good. */
const MOST_STREAMS = 3

/** An element, as iOS 12 and 13 can make no bare `EventTarget`. */
const heard = document.createElement('i')
let stream: EventSource | undefined
let otherTabs: BroadcastChannel | undefined
let renewal: ReturnType<typeof setTimeout> | undefined

async function ask<Answer>(action: string, form?: FormFields) {
  const reply = await diraServices
    .postEncode<Envelope<Answer>>(`${FEED_PATH}/${action}`, form, { ignoreError: true })
    .catch(() => undefined)
  if (reply?.object == null) throw new PluginError()
  return reply.object
}

function closeFeed(): void {
  clearTimeout(renewal)
  window.removeEventListener('focus', renewFeed)
  otherTabs?.close()
  stream?.close()
}

const renewFeed = () => openFeed().catch(() => undefined)

/** The tabs that were opened last keep their streams. This one has its own back when it is used. */
function giveWayToLaterTabs(): void {
  if (typeof BroadcastChannel === 'undefined') return
  // The fraction tells tabs apart that open in the same millisecond.
  const openedAt = Date.now() + Math.random()
  const laterStreams = new Set<number>()
  const channel = (otherTabs = new BroadcastChannel(FEED_PATH))
  channel.postMessage(openedAt)
  channel.onmessage = ({ data }: MessageEvent<number>) => {
    // An earlier tab that speaks only now was not listening yet when this one opened.
    if (data < openedAt) return channel.postMessage(openedAt)
    if (laterStreams.add(data).size < MOST_STREAMS) return
    closeFeed()
    window.addEventListener('focus', renewFeed)
  }
}

/** A stream cannot carry the session's headers, so the session fetches the address of one first. */
async function openFeed(): Promise<void> {
  const address = await ask<string>('subscribe')
  closeFeed()
  const opened = (stream = new EventSource(address))
  giveWayToLaterTabs()
  for (const kind of ['push', 'chat']) {
    opened.addEventListener(kind, ({ data }) =>
      heard.dispatchEvent(new MessageEvent(kind, { data })),
    )
  }
  // A lost connection is tried again by the browser, until the stand-in says that the address is spent.
  opened.onerror = () => {
    if (opened.readyState !== EventSource.CLOSED) return
    renewal = setTimeout(renewFeed, RENEW_AFTER_MS)
  }
}

function listen(kind: 'push' | 'chat', hear: (data: string) => unknown) {
  const listener = (event: Event) => hear((event as MessageEvent<string>).data)
  heard.addEventListener(kind, listener)
  return () => heard.removeEventListener(kind, listener)
}

const nothing = async () => undefined
const neverHeard = () => () => undefined

/** The stand-in knows user and company by the session, and needs neither alias nor tags. */
export const push: PushPlugin = {
  init: nothing,
  setDebugMode: nothing,
  getRegistrationID: nothing,
  setTags: nothing,
  setBadge: nothing,
  setAlias: openFeed,
  deleteAlias: async () => closeFeed(),
  onReceive: (hear) => listen('push', (data) => hear(parseJson(data) as PushNotification)),
  onOpen: neverHeard,
}

let chatAccount: { userID: string; token: string } | undefined

const askChat = async (action: string, form?: FormFields) => ({
  data: JSON.stringify(await ask<unknown>(action, { ...chatAccount, ...form })),
})

const getConversations = () => ask<Conversation[]>('conversations', chatAccount)

export const chat: ChatPlugin = {
  login: async ({ userID, token }) => void (chatAccount = { userID, token }),
  logout: async () => (chatAccount = undefined),
  async getTotalUnreadMsgCount() {
    return {
      data: (await getConversations()).reduce((sum, one) => sum + (one.unreadCount ?? 0), 0),
    }
  },
  getAllConversationList: async () => ({ data: JSON.stringify(await getConversations()) }),
  getHistoryMessageList: (asked) => askChat('history', { ...asked }),
  async createTextMessage(content) {
    const createTime = Date.now()
    const clientMsgID = `${createTime}_${Math.random()}`
    const message = { clientMsgID, content, createTime, contentType: 101, status: 1 }
    return { data: JSON.stringify({ ...message, sendID: chatAccount?.userID }) }
  },
  sendMessage: ({ message, recvID }) =>
    askChat('send', { ...(parseJson(message) as object), recvID }),
  markConversationAsRead: async (peer) => void (await askChat('read', peer)),
  getSelfUserInfo: () => askChat('profile'),
  onNewMessage: (hear) => listen('chat', (data) => chatAccount && hear({ data })),
  onConnected: neverHeard,
}
