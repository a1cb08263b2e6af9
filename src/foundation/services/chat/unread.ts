import { shallowReactive } from 'vue'
import { onSessionEnd } from '@/foundation/core/appContext'
import { diraServices } from '@/foundation/core/http'
import { isEX, ServerConfig } from '@/foundation/core/serverConfig'
import { pluginProxy, quietly } from '@/foundation/plugins'

interface Unread {
  /** The messages of the message centre. */
  unreadMsgCount: number
  /** What customers have written in the chat. */
  timUnreadMsgCount: number | '99+'
}

const NONE: Unread = { unreadMsgCount: 0, timUnreadMsgCount: 0 }

export const unread = shallowReactive({ ...NONE })
onSessionEnd(() => Object.assign(unread, NONE))

/** After a failure the count stays as it was. */
export async function getUnreadMsgCount(): Promise<void> {
  if (isEX()) return
  const address = `${ServerConfig.cloudServer}/push/zel/message/getUnreadMsgCount.ac`
  const answer = await diraServices
    .fullPathHttpPost<unknown>(address, undefined, { ignoreError: true })
    .catch(() => undefined)
  if (answer === undefined) return
  unread.unreadMsgCount = parseInt(String(answer)) || 0
  await quietly(pluginProxy.push?.setBadge(0))
}
