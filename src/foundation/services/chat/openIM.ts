import { shallowReactive } from 'vue'
import { AppContext, currentSession, onSessionEnd } from '@/foundation/core/appContext'
import {
  diraServices,
  givenFields,
  isRequestFailure,
  RequestError,
  StatusCode,
  type Envelope,
} from '@/foundation/core/http'
import { isRecord } from '@/foundation/core/keyValueStore'
import { remembered } from '@/foundation/core/remembered'
import { isEX, ServerConfig } from '@/foundation/core/serverConfig'
import { parseJson } from '@/foundation/core/text/texts'
import {
  broadcast,
  currentState,
  fromHere,
  reportFailure,
  showConfirm,
} from '@/foundation/platform'
import { pluginMessage, pluginProxy, quietly, type ChatPlugin } from '@/foundation/plugins'
import { unread } from './unread'

/** "inAndOut" signs in only to read the unread total. */
interface Purpose {
  action: 'inAndOut'
}

export interface ChatAccount {
  imUserId: string
  userSig: string
}

const PLATFORM_ID = 5
/** Requests of the chat that are under way may finish first. */
const LOGOUT_AFTER_MS = 5000

/** How the user wants to hear of a message. The chat screens load it. */
export const isSetUpTimConfig = shallowReactive<{ voice?: boolean; vibrate?: boolean }>({})
onSessionEnd(() => Object.assign(isSetUpTimConfig, { voice: undefined, vibrate: undefined }))

let openImLogoutTimer: ReturnType<typeof setTimeout> | undefined
let isListening = false
let stopHearingConnection: (() => void) | undefined
/** In which session the chat was opened. It outlasts that by the delay of the sign-out. */
let chatSession: symbol | undefined

const isOwnChat = () => chatSession === currentSession()
const isAtConversations = () => currentState() === 'eventmenu.timMessageList'
const isLoggedIn = remembered('OPENIM_IS_LOGIN', { for: 'device', as: ['true', 'false'] })
/** The id under which this device last signed in to the chat. */
export const ownChatId = remembered('OPENIM_UserID', { for: 'device' })

async function getOpenIMUser(purpose?: Purpose): Promise<ChatAccount | undefined> {
  const { back } = fromHere()
  const reply = await diraServices.fullPathPostEncode<Envelope<ChatAccount>>(
    `${ServerConfig.cloudServer}/ths/openimv2/zel/tim/getCurrentTim.ac`,
    givenFields({ cid: AppContext.mainUserConfig?.cid }),
    { ignoreError: true },
  )
  const { imUserId, userSig } = reply.object ?? {}
  if (reply.statusCode === StatusCode.success && imUserId && userSig)
    return { imUserId: String(imUserId), userSig }
  isLoggedIn.value = false
  if (purpose) return undefined
  await showConfirm("当前帐号未绑定客服IM，请联系管理员前往 '客服管理' 进行帐号绑定操作！", {
    buttons: ['关闭', '我知道了'],
  })
  await back()
}

async function getOpenUnreadMsgCount(purpose?: Purpose): Promise<void> {
  const total = await quietly(pluginProxy.chat?.getTotalUnreadMsgCount())
  if (total && isOwnChat()) unread.timUnreadMsgCount = total.data > 99 ? '99+' : total.data
  if (purpose) logoutOpenIM()
}

function hearMessage({ data }: { data: string }): void {
  const message = parseJson(data)
  if (!isRecord(message) || !isOwnChat()) return
  if (isAtConversations()) broadcast('openIMReceivedMessageList')
  if (currentState() === 'eventmenu.timChartList') broadcast('openIMReceivedChartList', message)
  if (message.sendID === ownChatId.value) return
  if (isSetUpTimConfig.voice) void quietly(pluginProxy.alerts?.beep())
  if (isSetUpTimConfig.vibrate) void quietly(pluginProxy.alerts?.vibrate(300))
  setTimeout(getOpenUnreadMsgCount)
}

async function refresh(purpose?: Purpose): Promise<void> {
  if (isAtConversations()) broadcast('openIMReceivedMessageList')
  else await getOpenUnreadMsgCount(purpose)
}

async function connect(chat: ChatPlugin, account: ChatAccount, purpose?: Purpose): Promise<void> {
  const session = currentSession()
  ownChatId.value = account.imUserId
  const { url } = ServerConfig.timOptions
  await chat.login({
    userID: account.imUserId,
    token: account.userSig,
    url,
    platformID: PLATFORM_ID,
  })
  isLoggedIn.value = true
  chatSession = session
  if (!isOwnChat()) return logoutOpenIM()

  if (!isListening) chat.onNewMessage(hearMessage)
  isListening = true
  stopHearingConnection ??= chat.onConnected(() => refresh())
  // The first connection may stand before anybody listens for it.
  await refresh(purpose)
}

export async function loginOpenIM(purpose?: Purpose): Promise<void> {
  const { chat } = pluginProxy
  if (!chat || !ServerConfig.timOptions.isLogin || isEX()) return
  if (isOwnChat()) clearTimeout(openImLogoutTimer)
  try {
    const account = await getOpenIMUser(purpose)
    if (!account) return
    clearTimeout(openImLogoutTimer)
    await connect(chat, account, purpose)
  } catch (error) {
    if (!(error instanceof RequestError)) console.warn('初始化 OPENIM 失败', pluginMessage(error))
    else if (isRequestFailure(error) && !purpose) reportFailure(error)
  }
}

/** Signs out after a while, unless the conversations are on the screen by then. */
export function logoutOpenIM(): void {
  const { chat } = pluginProxy
  if (!chat || !isLoggedIn.value) return
  clearTimeout(openImLogoutTimer)
  openImLogoutTimer = setTimeout(async () => {
    if (isAtConversations() || !(await quietly(chat.logout().then(() => true)))) return
    stopHearingConnection?.()
    stopHearingConnection = undefined
    isLoggedIn.value = false
  }, LOGOUT_AFTER_MS)
}

onSessionEnd(logoutOpenIM)

/** The conversations, as the chat service lists them. */
export async function getOpenIMHistory(): Promise<unknown[]> {
  if (!pluginProxy.chat || !isLoggedIn.value || !isOwnChat()) throw new Error('未登录')
  const list = parseJson((await pluginProxy.chat.getAllConversationList()).data)
  return Array.isArray(list) ? list : []
}
