import { AppContext } from '@/foundation/core/appContext'
import { isDevelopment, isEX, ServerConfig } from '@/foundation/core/serverConfig'
import { toastShow, whileHere } from '@/foundation/platform'
import {
  getBrdMiniProgramState,
  shareWechatExclusive,
} from '@/foundation/services/sharing/miniPrograms'
import { shareMiniProgram } from '@/foundation/services/sharing/shareLinks'

/** The shop's page on the site that belongs to the current server. */
function shopPage(): string {
  const site = isEX() ? 'ex' : isDevelopment() ? 'dev' : 'cvo'
  return ServerConfig.brdServer
    .replace('zelCid', String(AppContext.mainCompany?.id ?? ''))
    .replace('cvo', site)
}

const START = 'pages/start/index?'

/** Shares a page of activities to WeChat: from the company's own mini program, or else as a card. */
export async function spreadActivity(activity: {
  title: string
  /** The file of the card's picture on the maker's site. */
  picture: string
  /** The page's query in the public mini program, and in the company's own. */
  path: string
  ownPath: string
  webpageUrl?: string
}): Promise<void> {
  const { title, picture, path, ownPath, webpageUrl = shopPage() } = activity
  if (await whileHere(getBrdMiniProgramState())) return shareWechatExclusive(START + ownPath)
  const isSent = await shareMiniProgram({
    title,
    description: title,
    webpageUrl,
    path: START + path,
    userName: ServerConfig.publicMiniProgramKey,
    thumb: `${ServerConfig.officialWebsite}/m/img/activity/${picture}`,
  })
  if (isSent === false) toastShow('分享失败，请检查是否安装微信')
}
