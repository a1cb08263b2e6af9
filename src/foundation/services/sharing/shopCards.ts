import { AppContext } from '@/foundation/core/appContext'
import { isDevelopment, ServerConfig } from '@/foundation/core/serverConfig'
import { toastShow, whileHere } from '@/foundation/platform'
import { shareMiniProgram } from './shareLinks'

const SHARE_FAILED = '分享失败，请检查是否安装微信或者是否开启手机存储权限'

/** The company's micro-shop on the web. */
export const shopPage = () =>
  ServerConfig.brdServer.replace('zelCid', String(AppContext.mainCompany?.id ?? ''))

/** The web page of every card, for a WeChat that knows no mini programs. */
const fallbackPage = () => (isDevelopment() ? shopPage().replace('cvo', 'dev') : shopPage())

const PICTURE_PATIENCE_MS = 8000

/** Waits for what a card is made of, such as its picture. */
export const preparedCard = <Parts>(parts: Promise<Parts>) =>
  whileHere(parts, PICTURE_PATIENCE_MS, '正在处理分享数据，请稍等...')

/** Sends a page of a mini program as a card, and tells when that fails. */
export async function sendCard(card: Parameters<typeof shareMiniProgram>[0]): Promise<void> {
  const wasSent = await shareMiniProgram({ ...card, webpageUrl: fallbackPage() })
  if (wasSent === false) toastShow(SHARE_FAILED)
}

/** The same with a web page of its own, in the public mini program. The user is told how it went. */
export async function sendPublicCard(
  card: { title: string; thumb?: string; webpageUrl: string; path: string },
  failure = SHARE_FAILED,
): Promise<void> {
  const userName = ServerConfig.publicMiniProgramKey
  const isSent = await shareMiniProgram({ ...card, description: card.title, userName })
  if (isSent) toastShow('分享成功')
  if (isSent === false) toastShow(failure)
}
