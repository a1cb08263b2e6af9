import { AppContext } from '@/foundation/core/appContext'
import { tip } from '@/foundation/core/remembered'
import { setAliLog } from '@/foundation/core/log'
import { showChoice } from '@/foundation/platform'
import { openHelpDocument } from '@/foundation/services/links/links'
import { isBoxTerminal, isOnTerminal } from './terminal'

const TIPS = {
  scan: {
    line: '抱歉，您还未开通扫码收款',
    buttons: ['详情介绍', '免费开通'],
    application: 'HELP_SCAN_PAY_APPLY',
    hintKey: 'isShowPayTip',
  },
  pos: {
    line: '抱歉，刷卡需要使用POS机',
    buttons: ['立即拥有'],
    application: 'HELP_POS_APPLY',
    hintKey: 'isShowPosTip',
  },
}

const SCAN_LOG_KEY = 'wholesaleOrder-payWithCode'

/** Says that the shop lacks a way, and leads to the application for it. `followUp` runs before that. */
export async function openTipDialogForWay(
  way: keyof typeof TIPS,
  logKey = '',
  followUp?: () => unknown,
) {
  const { line, buttons, application, hintKey } = TIPS[way]
  tip(hintKey, { for: 'user', closed: 'false' }).value = false
  if (logKey) setAliLog(logKey)
  const chosen = buttons[(await showChoice(line, ['取消', ...buttons], { title: '无法启用' })) - 2]
  if (!chosen) return
  if (logKey) setAliLog(logKey, chosen)
  await followUp?.()
  await openHelpDocument(application)
}

/** Whether the company has scan-to-pay. If not, the user is told how to get it. */
export function isScanPayOffered(followUp?: () => unknown): boolean {
  if (AppContext.isScanPayOpen) return true
  if (!isBoxTerminal()) void openTipDialogForWay('scan', SCAN_LOG_KEY, followUp)
  return false
}

/** The same for cards, which need a terminal. */
export function isPosOffered(): boolean {
  if (!isOnTerminal()) void openTipDialogForWay('pos')
  return isOnTerminal()
}
