import { diraServices, StatusCode, type Envelope } from '@/foundation/core/http'
import { isDevelopment, ServerConfig } from '@/foundation/core/serverConfig'
import { getDayBegin, getOffsetDayBegin, type DateLike } from '@/foundation/core/time/dates'
import { showConfirm, toastShow, whileHere } from '@/foundation/platform'
import {
  PluginError,
  pluginMessage,
  pluginProxy,
  quietly,
  type WechatMessage,
} from '@/foundation/plugins'

// Each share answers whether it was sent. One that the user has cancelled was not.

export interface SharedLink {
  url: string
  title?: string | null
  description?: string | null
  /** The picture of its card; without one, the app's logo. */
  thumb?: string | null
}

const APP_NAME = 'Corvio'
const shareLogo = () => `${ServerConfig.officialWebsite}/m/img/share/logoShare.png`

const wasSent = async (sending?: Promise<void>) =>
  (await quietly(sending?.then(() => true))) ?? false

async function shareToWechat(scene: WechatMessage['scene'], link: SharedLink): Promise<boolean> {
  const question = `确认离开当前APP，打开微信${scene === 'session' ? '分享给好友' : '分享到朋友圈'}？`
  if (!(await showConfirm(question, { buttons: ['取消', '确认'] }))) return false
  const message = {
    title: link.title ?? '',
    description: link.description ?? '',
    thumb: link.thumb || shareLogo(),
    media: { type: 'webpage', webpageUrl: link.url },
  } as const
  return wasSent(pluginProxy.wechat?.share({ scene, message }))
}

export const shareUrlToSession = (link: SharedLink) => shareToWechat('session', link)
export const shareUrlToTimeline = (link: SharedLink) => shareToWechat('timeline', link)

const qqTexts = ({ url, title, description }: SharedLink) => ({
  url,
  title: title ?? '',
  description: description || '暂无描述',
})

export function shareUrlToQq(link: SharedLink, appName = APP_NAME): Promise<boolean> {
  const imageUrl = link.thumb || shareLogo()
  return wasSent(pluginProxy.qq?.shareToQQ({ ...qqTexts(link), imageUrl, appName }))
}

export function shareUrlToQz(link: SharedLink, imageUrls?: string[]): Promise<boolean> {
  const imageUrl = imageUrls ?? [link.thumb || shareLogo()]
  return wasSent(pluginProxy.qq?.shareToQzone({ ...qqTexts(link), imageUrl }))
}

/** In the order in which a web page's marker is looked for. */
export const SHARE_CHANNELS = [
  { marker: '/timeline/', text: '朋友圈', share: shareUrlToTimeline },
  { marker: '/friend/', text: '微信好友', share: shareUrlToSession },
  { marker: '/qq/', text: 'QQ好友', share: shareUrlToQq },
  { marker: '/qz/', text: 'QQ空间', share: shareUrlToQz },
]

/** A web page names the channel by a marker in the link, which is taken out before it is shared. */
export async function shareForWeb(link: SharedLink): Promise<boolean> {
  const channel = SHARE_CHANNELS.find(({ marker }) => link.url.includes(marker))
  return channel?.share({ ...link, url: link.url.replace(channel.marker, '') }) ?? false
}

export interface ShareLinkReply {
  shareLink?: string | null
  shareTitle?: string | null
  description?: string | null
  shareImg?: string | null
}

function tellFailure(): false {
  toastShow('分享失败！')
  return false
}

async function shareMadeLink(asked: Promise<Envelope<ShareLinkReply | null>>): Promise<boolean> {
  const { statusCode, object } = await whileHere(asked)
  if (statusCode !== StatusCode.success || !object?.shareLink) return tellFailure()
  const { shareLink: url, shareTitle: title, description, shareImg: thumb } = object
  return shareUrlToSession({ url, title, description, thumb })
}

/** Shares a sale or a return, by its number and its order type. */
export const shareSnUrl = (sn: string, type: number) =>
  shareMadeLink(
    diraServices.post('/admin/share/getDocumentationUrl.ac', undefined, { params: { sn, type } }),
  )

/** From the first day to the last, both included. */
const shareStatement = (path: string) => (begin: DateLike, end: DateLike, oppositeSideId: number) =>
  shareMadeLink(
    diraServices.post(path, {
      createTimeBegin: getDayBegin(begin),
      createTimeEnd: getOffsetDayBegin(end, 1),
      oppositeSideId,
    }),
  )

export const shareClientDebtUrl = shareStatement(
  '/admin/share/getDocumentationClientAccountBillUrl.ac',
)
export const shareSupplierDebtUrl = shareStatement(
  '/admin/share/getDocumentationSupplierAccountBillUrl.ac',
)

/** Shares the link that a path of the back end makes; `type` 2 to the moments. */
export async function shareCommonUrl(
  serviceUrl: string,
  card: Omit<SharedLink, 'url'>,
  type?: number,
): Promise<boolean> {
  const { statusCode, backUrl: url } = await whileHere(
    diraServices.post<{ statusCode?: number; backUrl?: string | null }>(serviceUrl),
  )
  if (statusCode !== StatusCode.success || !url) return tellFailure()
  return shareToWechat(type === 2 ? 'timeline' : 'session', { ...card, url })
}

type MiniProgramCard = Partial<
  Record<
    'title' | 'description' | 'thumb' | 'webpageUrl' | 'userName' | 'path' | 'hdImageData',
    string
  >
>

/**
 * Throws a `PluginError` with the reason when nothing was sent. Answers nothing when WeChat has only
 * asked the user for a permission.
 */
export async function sendMiniProgram(card: MiniProgramCard): Promise<true | undefined> {
  const { title = '', description = '', webpageUrl = '', userName = '', path = '' } = card
  if (!webpageUrl) toastShow('链接无效')
  if (!userName) toastShow('小程序无效')
  const thumb = card.thumb || shareLogo()
  const media = {
    type: 'miniProgram',
    webpageUrl,
    userName,
    path,
    hdImageData: card.hdImageData || thumb,
    withShareTicket: false,
    miniprogramType: isDevelopment() ? 'development' : 'release',
  } as const
  if (!pluginProxy.wechat) throw new PluginError()
  try {
    await pluginProxy.wechat.share({
      scene: 'session',
      message: { title, description, thumb, media },
    })
    return true
  } catch (error) {
    if (pluginMessage(error) === '申请权限') return undefined
    throw error
  }
}

/** The same for whoever does not tell the reason. */
export const shareMiniProgram = (card: MiniProgramCard): Promise<boolean | undefined> =>
  sendMiniProgram(card).catch((error: unknown) => {
    if (error instanceof PluginError) return false
    throw error
  })

export const shareApp = () =>
  shareUrlToSession({
    url: `${ServerConfig.cvoServer}/m/index.html`,
    title: 'TavrelCorvio，库存进销、收银记账！',
    description: '手机、平板、电脑全平台支持，生意高效运转，彻底告别糊涂账！',
  })
