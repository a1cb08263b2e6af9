/*
 * Offers three ways to share the shop: as a mini program, as a poster or as a link. The mini
 * program way first asks whether the company has its own; otherwise it sends a public card.
 */
import { shareShop } from '@/features/shop/shareShopLink'
import { drawShop } from '@/features/shop/shopCard'
import { AppContext } from '@/foundation/core/appContext'
import { go, whileHere } from '@/foundation/platform'
import {
  getBrdMiniProgramState,
  shareWechatExclusive,
} from '@/foundation/services/sharing/miniPrograms'
import { pagePath } from '@/foundation/services/sharing/pagePaths'
import { preparedCard, sendPublicCard } from '@/foundation/services/sharing/shopCards'
import { getCidAndSalerIdZsmUrl, getShopAddress } from '@/foundation/services/sharing/shopLinks'
import { showActions } from '@/foundation/widgets'

/**
 * Read at each call, so a change of user is followed. Without a user config both ids are 0.
 */
const ids = () => ({
  cid: AppContext.mainUserConfig?.cid ?? 0,
  salerId: AppContext.mainUserConfig?.userId ?? 0,
})
const shopAddress = () => getCidAndSalerIdZsmUrl(getShopAddress(ids().cid), ids().salerId)

/** A company with a mini program of its own shares from there. */
async function shareShopCard(): Promise<void> {
  // This branch ends the function, so the public card is not prepared in vain.
  if (await whileHere(getBrdMiniProgramState())) {
    return shareWechatExclusive(`${pagePath('index')}&shareModal=true`)
  }
  const { cid, salerId } = ids()
  const path = `pages/start/index?cid=${cid}&salerId=${salerId}`
  // `webpageUrl` and `path` stand after the spread, so they win over members of the same name in
  // the prepared card.
  await sendPublicCard({ ...(await preparedCard(drawShop(0.9))), webpageUrl: shopAddress(), path })
}

/** The ways to send an order's client to the micro-shop. */
export const openShopSharing = () =>
  showActions(
    [
      { text: '分享小程序', icon: 'wechat', run: shareShopCard },
      { text: '店铺海报', icon: 'photo-o', run: () => go('eventmenu.brdShopPhotoAlbum') },
      { text: '网页链接', icon: 'link-o', run: () => shareShop(shopAddress()) },
    ],
    { title: '分享店铺' },
  )
