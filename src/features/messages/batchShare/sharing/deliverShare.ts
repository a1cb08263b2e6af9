/*
 * Gets a saved share out to customers by one of three routes. `deliverShare` picks the route: a
 * link within WeChat Work, else the company's released mini program, else a card of the public one
 * with a freshly drawn cover. The routes carry the same self-order path, built from the share's
 * quotation id and uuid. The boolean that comes back tells the caller whether to go on with its
 * own success steps.
 */
import { AppContext } from '@/foundation/core/appContext'
import { unlessFailed } from '@/foundation/core/http'
import { platformIsWwx } from '@/foundation/core/device'
import { setLog } from '@/foundation/core/log'
import { isDevelopment, ServerConfig } from '@/foundation/core/serverConfig'
import { currentState, toastShow, whileHere } from '@/foundation/platform'
import { PluginError, pluginMessage } from '@/foundation/plugins'
import { hidesPrices } from '@/features/album/hiddenPrices'
import { drawUnseen, getBase64InHtml2canvas } from '@/foundation/services/pictures/snapshot'
import {
  getMiniProgramName,
  getReleasedVersion,
  isMiniProgramAuthorised,
} from '@/foundation/services/sharing/miniPrograms'
import { pagePath } from '@/foundation/services/sharing/pagePaths'
import { sendMiniProgram } from '@/foundation/services/sharing/shareLinks'
import { getCidZsmUrl } from '@/foundation/services/sharing/shopLinks'
import { handleOpenMiniProgram, shareWorkWeiXinLink } from '@/foundation/services/sharing/wechat'
import type { ShareInfo } from '../types'

const USUAL_TITLE = '推荐几款热卖给您，您看看~'
const FAILED = '分享失败，请检查是否安装微信或者是否开启手机存储权限！'
const COVER_SCALE = 2
const COVER_QUALITY = 0.9

const selfOrderLink = ({ commodityQuotationId: quotationId, uuid }: ShareInfo) =>
  pagePath('selfHelpOrder', { startParam: { quotationId, uuid, source: 'App' } })

/** The shop's setting decides; while it is not known, prices stay hidden. */
const isShowPrice = async () => (await unlessFailed(hidesPrices())) === false

async function openInMiniProgram(info: ShareInfo, kind: 'deposit' | 'common'): Promise<boolean> {
  // The public mini program is known by a configured key, while the company's own name has to be
  // asked for, so just the `deposit` route waits here.
  const userName =
    kind === 'common'
      ? ServerConfig.publicMiniProgramKey
      : await whileHere(getMiniProgramName(kind))
  const isOpened = await handleOpenMiniProgram({ userName, path: selfOrderLink(info) })
  // The toast is the whole report of this failure; the false that follows keeps the caller from
  // noting a share that did not open.
  if (!isOpened) toastShow('打开微信小程序失败，请重试')
  return isOpened
}

/** On a development server, nothing that a company has released counts. */
async function kindOfMiniProgram() {
  // `isDevelopment` stands first, so a development server settles on `common` without asking for a
  // released version.
  const isReleased = !isDevelopment() && (await whileHere(getReleasedVersion())) !== undefined
  return isReleased ? 'deposit' : 'common'
}

/** Opens what was shared as a customer sees it. */
export const openWechatSelfOrder = async (info: ShareInfo) =>
  openInMiniProgram(info, await kindOfMiniProgram())

/**
 * Serves both the link and the card route. An empty title falls back to the usual one as well,
 * because `||` decides and not `??`.
 */
const cardOf = (info: ShareInfo) => ({
  title: info.shareTitle || USUAL_TITLE,
  path: selfOrderLink(info),
  userName: ServerConfig.publicMiniProgramKey,
})

async function shareLinkOpenWeChatMiniProgram(info: ShareInfo): Promise<void> {
  // Only that the cloud answers counts.
  if ((await whileHere(unlessFailed(isMiniProgramAuthorised()))) === undefined) {
    return toastShow('获取小程序ID失败，请重试')
  }
  // The title is taken out of the card because the link needs it twice, as `title` and as `desc`.
  const { title, ...card } = cardOf(info)
  try {
    await shareWorkWeiXinLink({
      ...card,
      title,
      desc: title,
      link: `${ServerConfig.officialWebsite}/norAppHtml/m/home/openMiniProgramLink.html`,
      authorizerAppid: ServerConfig.publicMiniProgramAppId,
    })
    toastShow('分享成功', { duration: 'short' })
  } catch (error) {
    // A refusal by the plugin becomes a toast, with the general text where it brings no message;
    // other errors go on to the caller.
    if (!(error instanceof PluginError)) throw error
    toastShow(pluginMessage(error) || FAILED)
  }
}

async function drawCover(info: ShareInfo, priceText: string): Promise<string> {
  const [{ default: ShareCover }, showsPrice] = await Promise.all([
    import('./ShareCover.vue'),
    isShowPrice(),
  ])
  // With prices hidden the cover gets undefined in place of the range, so the price text does not
  // even reach the component that is drawn.
  const cover = { info, priceText: showsPrice ? priceText : undefined }
  return drawUnseen(ShareCover, cover, (element) =>
    getBase64InHtml2canvas(element, COVER_SCALE, COVER_QUALITY),
  )
}

async function shareMiniProgramCard(info: ShareInfo, priceText: string): Promise<boolean> {
  const thumb = await whileHere(drawCover(info, priceText))
  const card = cardOf(info)
  const webpageUrl = getCidZsmUrl(AppContext.mainCompany?.id ?? 0)
  try {
    // A false answer ends the route without a toast or a log entry, unlike a thrown `PluginError`,
    // which is told below.
    if (!(await sendMiniProgram({ ...card, thumb, description: card.title, webpageUrl })))
      return false
  } catch (error) {
    if (!(error instanceof PluginError)) throw error
    toastShow(FAILED + pluginMessage(error))
    return false
  }
  const event = 'batchPull-setting-price-share-success'
  setLog(currentState(), event, '批量改价修改价格-出现分享成功提示')
  return true
}

/**
 * Brings a share to the customers: as a link within WeChat Work, through the company's own mini
 * program, or as a card of the public one. Answers whether to tell of the success; a failure is told.
 */
export async function deliverShare(info: ShareInfo, priceText: string): Promise<boolean> {
  if (platformIsWwx()) {
    await shareLinkOpenWeChatMiniProgram(info)
    // False even when the link went out: this route shows its own success toast, so the caller
    // must not announce it again.
    return false
  }
  const kind = await kindOfMiniProgram()
  return kind === 'deposit' ? openInMiniProgram(info, kind) : shareMiniProgramCard(info, priceText)
}
