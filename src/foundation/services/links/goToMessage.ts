import { AppContext } from '@/foundation/core/appContext'
import { isRecord } from '@/foundation/core/keyValueStore'
import { setAliLog } from '@/foundation/core/log'
import { parseJson } from '@/foundation/core/text/texts'
import { fromHere, goByName } from '@/foundation/platform'
import { currentVisit, visits } from '@/foundation/platform/visits'
import { gotoAppFunc, isLinkable, openTarget } from './targets'

/** Home stays, and so does a screen that may hold unsaved work. */
function mayGiveWay(): boolean {
  const visit = currentVisit()
  return visits.length > 1 && visit?.guards.size === 0 && visit.windows.length === 0
}

/** The notices of payments, and of notes on orders, bring the bare number of the document. */
const OPENED_BY_NUMBER = [
  'eventmenu.paymentRecord',
  'eventmenu.saleDetail',
  'eventmenu.saleReturnDetail',
]

const paramsOf = (path: string, param: unknown) =>
  OPENED_BY_NUMBER.includes(path) && typeof param === 'string' && param ? { ordersSn: param } : {}

/** Opens what a push or a message names. What this version lacks leads to the message centre. */
export async function goToMessage(path: string, param?: unknown): Promise<void> {
  if (AppContext.isLocked) return
  const sent = typeof param === 'string' ? parseJson(param) : param
  const params: Record<string, unknown> = isRecord(sent) ? sent : paramsOf(path, param)
  const url = typeof params.currentUrl === 'string' ? params.currentUrl : ''
  setAliLog('jpushMessageConfirm', 'jpushMessageConfirm')

  if (path === 'inappBrowser') return openTarget({ kind: 'inApp', url })
  if (path === 'inOuterBrowser') {
    return openTarget({ kind: 'system', url }, [
      'taobaohomePage_jpushClick',
      '点击极光消息跳转淘宝',
    ])
  }
  if (path === 'eventmenu.main') return gotoAppFunc(path)
  // A list of messages is that of one type.
  const messages = params.msgTypeId == null ? 'eventmenu.messageCenter' : 'eventmenu.accountMessage'
  const state = isLinkable(path, params) ? path : messages
  await (mayGiveWay() ? fromHere().replaceByName : goByName)(state, params)
}
