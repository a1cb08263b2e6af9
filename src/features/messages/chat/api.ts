import { isRecord } from '@/foundation/core/keyValueStore'
import { parseJson } from '@/foundation/core/text/texts'
import { pluginProxy, PluginError } from '@/foundation/plugins'
import type { ServiceMessage } from './types'

const PAGE = 15

/** What the customer's phone shows while she is away. */
const offlinePushInfo = {
  title: '你有一条新消息',
  desc: '',
  ex: '',
  iOSPushSound: '+1',
  iOSBadgeCount: true,
}

const service = () => {
  if (!pluginProxy.chat) throw new PluginError('客服消息暂时无法使用')
  return pluginProxy.chat
}

/** The messages before that one, or the newest, oldest first. */
export async function getHistory(userID: string, startClientMsgID: string) {
  const { data } = await service().getHistoryMessageList({ userID, startClientMsgID, count: PAGE })
  const page = parseJson(data)
  return Array.isArray(page) ? page.filter(isRecord).map((message): ServiceMessage => message) : []
}

/** Gives the record, and the text by which the service knows it. */
export async function createMessage(text: string) {
  const { data } = await service().createTextMessage(text)
  const record = parseJson(data)
  return { data, record: (isRecord(record) ? record : {}) as ServiceMessage }
}

/** Gives the new send state, or nothing when the answer cannot be read. */
export async function sendMessage(message: string, recvID: string): Promise<number | undefined> {
  const { data } = await service().sendMessage({ message, recvID, groupID: '', offlinePushInfo })
  const sent = parseJson(data)
  return isRecord(sent) && typeof sent.status === 'number' ? sent.status : undefined
}

export const markRead = (userID: string) => service().markConversationAsRead({ userID })

export async function getOwnAvatar(): Promise<string> {
  const profile = parseJson((await service().getSelfUserInfo()).data)
  return isRecord(profile) && typeof profile.faceURL === 'string' ? profile.faceURL : ''
}
