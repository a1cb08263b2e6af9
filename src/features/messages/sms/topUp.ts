import { ServerConfig } from '@/foundation/core/serverConfig'
import { openLinkInIframe } from '@/foundation/services/links/links'
import type { SmsAccount } from './types'

/** The page on which the company buys messages. */
export const openTopUp = () =>
  openLinkInIframe('短信充值', `${ServerConfig.cloudServer}/document/sms/recharge.html`)

/** How many messages are left, with the way to more. */
export const balanceFigure = ({ remainTimes }: Partial<SmsAccount>) => ({
  label: '剩余短信',
  text: remainTimes == null ? undefined : `${remainTimes} 条`,
  onTap: openTopUp,
})
