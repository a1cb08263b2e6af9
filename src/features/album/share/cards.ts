import { AppContext } from '@/foundation/core/appContext'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { toastShow } from '@/foundation/platform'
import { shareWechatExclusive } from '@/foundation/services/sharing/miniPrograms'
import { pagePath } from '@/foundation/services/sharing/pagePaths'
import { shareMiniProgram } from '@/foundation/services/sharing/shareLinks'
import { getCidZsmUrl } from '@/foundation/services/sharing/shopLinks'

interface Card {
  title: string
  description?: string
  thumb?: string
  path: string
}

/** A card always names the public mini program, also for a company that has its own. */
export async function shareCard({ description, ...card }: Card): Promise<void> {
  const isSent = await shareMiniProgram({
    ...card,
    description: description ?? card.title,
    webpageUrl: getCidZsmUrl(AppContext.mainUserConfig?.cid ?? 0),
    userName: ServerConfig.publicMiniProgramKey,
  })
  if (isSent === false) toastShow('分享失败，可能是没有手机存储权限或者图片链接问题')
}

/** The company's own mini program is opened at the page, and offers to share it from there. */
export const openInOwnMiniProgram = (path: string) =>
  shareWechatExclusive(`${path}&shareModal=true`)

/** The card of the whole album. `usualText` serves where the maker has published none. */
export function shareAlbumCard(usualText: string, ownTitle?: string): Promise<void> {
  const published = ServerConfig.commonConfig.shopPostMiniProgramConfig
  return shareCard({
    title: ownTitle || published?.shareTitle || usualText,
    description: published?.shareDesc || usualText,
    thumb:
      published?.shareImgUrl ||
      `${ServerConfig.cdnServer}/res/business/brd/app/shopPostPreview.png`,
    path: pagePath('shopPost'),
  })
}
