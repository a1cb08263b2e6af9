import { device } from '@/foundation/core/device'
import { domainConfig } from '@/foundation/core/domains'
import { isOwnServer, loggedAddress } from '@/foundation/core/http'
import { umengOnEventWithParameters } from '@/foundation/core/log'
import { ServerConfig, type HelpDocument } from '@/foundation/core/serverConfig'
import { broadcast, go, showChoice, toastShow } from '@/foundation/platform'
import { noteCover } from '@/foundation/platform/doubleTap'
import { pluginProxy, quietly } from '@/foundation/plugins'
import { helpDocumentsLoaded } from '@/foundation/core/commonDataInterface/publishedConfig'
import { inAppOptions, isWebAddress, mayHandToPhone, type InAppLook } from './linkRules'

pluginProxy.browser.onInAppClose?.(() => broadcast('REFRESHER_AUTH_CAI_NIAO_STATE'))

const refuseLink = () => toastShow('无法打开这个链接')

async function openInApp(url: string, look: InAppLook): Promise<void> {
  if (!isWebAddress(url)) return refuseLink()
  const headers = isOwnServer(url) ? ServerConfig.headerConfig : undefined
  await pluginProxy.browser.openInApp(url, inAppOptions(device.platform, look), headers)
}

/** Opens a link in the in-app browser, or hands it to the phone: its browser or another app. */
export async function openLink(url: string, isInApp = false, look: InAppLook = {}): Promise<void> {
  if (!url) return
  umengOnEventWithParameters('openLink', { link: loggedAddress(url) })
  if (!isInApp && !mayHandToPhone(url)) return refuseLink()
  noteCover()
  const opening = isInApp ? openInApp(url, look) : pluginProxy.browser.openExternal(url)
  if (!(await quietly(opening.then(() => true)))) refuseLink()
}

export async function openLinkInIframe(title: string, url: string): Promise<void> {
  if (isWebAddress(url)) await go('eventmenu.commonIFrame', { title, currentUrl: url })
  else refuseLink()
}

/** The table names the maker's usual hosts, which the chosen server line may have replaced. */
function addressOf({ url }: HelpDocument, query?: string): string {
  const address = query ? `${url}${url.includes('?') ? '&' : '?'}${query}` : url
  return address
    .replace(domainConfig.officialWebsite, ServerConfig.officialWebsite)
    .replace(domainConfig.cloudServer, ServerConfig.cloudServer)
}

/** Nothing opens for a key that the maker's table lacks. */
export async function openHelpDocument(key: string, query?: string): Promise<void> {
  await helpDocumentsLoaded()
  const document = ServerConfig.helpDocumentListUrl.find((entry) => entry.key === key)
  if (!document) return
  const address = addressOf(document, query)
  if (document.type === 1) await openLinkInIframe(document.tittle ?? '', address)
  else await openLink(address, document.type !== 2)
}

/** Tells why a record could not be deleted, and offers the help page on that. */
export async function tellWhyKept(reason: string): Promise<void> {
  if ((await showChoice(reason, ['了解更多', '确定'])) === 1) await openHelpDocument('HELP_DELETE')
}

export const openTavrelTerms = () => openHelpDocument('HELP_TAVREL_TERMS')
export const openTavrelPolicy = () => openHelpDocument('HELP_TAVREL_POLICY')
