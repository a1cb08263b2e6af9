import { device } from '@/foundation/core/device'
import { withQuery } from '@/foundation/core/http'
import { maker } from '@/foundation/core/maker'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { pluginProxy } from '@/foundation/plugins'
import { openWorkWeChatCustomer } from '../sharing/wechat'
import { openLinkInIframe } from './links'

/** Tells the service that the user comes from the app. */
const SOURCE = 11

/** The maker's online customer service: in WeChat, or as a page where WeChat cannot be called. */
export function openServicIM(): Promise<void> {
  const corpUrl = withQuery(`${ServerConfig.officialWebsite}/service/chat.html`, {
    channel: maker.serviceChannel,
    source: SOURCE,
  })
  return device.isPhone && pluginProxy.wechat && maker.serviceCorpId
    ? openWorkWeChatCustomer({ corpId: maker.serviceCorpId, corpUrl })
    : openLinkInIframe('Tavrel在线客服', corpUrl)
}
