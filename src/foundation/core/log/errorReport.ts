/*
 * Packs a title and an optional value into one text message, and never makes the caller wait for
 * its delivery.
 */
import { errorWebhook } from '../domains'
import { diraServices } from '../http'

/** Posts an error to the maker's chat robot. */
export function setDingTalkLog(title = '', log?: unknown): void {
  if (!errorWebhook) return
  // A null log is still sent, as "null".
  const details = log === undefined ? '没有提供LOG' : JSON.stringify(log)
  const report = {
    msgtype: 'text',
    text: { content: `DingTalk推送日志--->  ${title}  :${details}` },
  }
  diraServices.fullPathHttpPost(errorWebhook, report, { ignoreError: true }).catch(() => undefined)
}
