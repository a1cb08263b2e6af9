import { ServerConfig } from '@/foundation/core/serverConfig'
import { openLinkInIframe } from '@/foundation/services/links/links'

/** The page on which the company buys messages. */
export const openTopUp = () =>
  openLinkInIframe('短信充值', `${ServerConfig.cloudServer}/document/sms/recharge.html`)
