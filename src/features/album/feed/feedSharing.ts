/*
 * Builds the mini program card for a search and opens the customer view of the album. For the
 * card, the first post found supplies the cover; without one, a stock preview from the CDN stands
 * in.
 */
import { AppContext } from '@/foundation/core/appContext'
import { setAliLog } from '@/foundation/core/log'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { whileHere } from '@/foundation/platform'
import {
  getMiniProgramCover,
  openMiniProgramPage,
} from '@/foundation/services/sharing/miniPrograms'
import { pagePath } from '@/foundation/services/sharing/pagePaths'
import { getOneShopPost } from '../api'
import { coverOf } from '../rules/posts'
import { shareCard } from '../share/cards'
import type { PostRow } from '../types'

const INVITATION = '都在这儿啦！肯定有你喜欢的，看上联系我~'

async function findCover(id: number): Promise<string | undefined> {
  const post = await getOneShopPost(id)
  // A post whose own cover is empty falls back to the address of its first video, and with no
  // video the answer is undefined.
  return coverOf(post) || post.shopPostVideoVOList[0]?.videoUrl
}

/** The card that leads a customer to the posts that this search finds. */
export async function shareMiniProgramBySearch(searchText: string, first?: PostRow) {
  const cover = first?.id && (await whileHere(findCover(first.id)))
  const thumb = cover
    ? await whileHere(getMiniProgramCover(cover))
    : `${ServerConfig.cdnServer}/res/business/brd/app/shopPostPreview.png`
  // Reached only when a cover was found but no thumbnail came of it; the stock preview is not used
  // then, and nothing is shared.
  if (!thumb) return
  const startParam = { ablumSearchKey: searchText, ablumCid: AppContext.mainUserConfig?.cid ?? 0 }
  await shareCard({
    title: searchText ? `「${searchText}」${INVITATION}` : `好货${INVITATION}`,
    thumb,
    path: pagePath('searchAlbum', { startParam }),
  })
}

/** Opens the album as customers see it. Nothing is said when that fails. */
export async function goMiniprogram(): Promise<void> {
  setAliLog('Click', 'enter_miniprogram')
  await openMiniProgramPage(pagePath('shopPost'), '2.1.0')
}
