/*
 * Offers three ways to hand out the member card: a mini program card, a poster and a web link.
 * Both the card editor and other callers open the same list; the failure text they may pass
 * reaches only the mini program way.
 */
import { shareShopLink } from '@/features/shop/shareShopLink'
import { getShownShop } from '@/features/shop/shopRecordApi'
import { defineWindow, whileHere } from '@/foundation/platform'
import { showActions } from '@/foundation/widgets'
import { getClaimUrl } from './claimLinks'
import { INVITATION, shareMemberCard } from './invitation'

export const openCardPoster = defineWindow(() => import('./CardPosterWindow.vue'))

async function shareClaimLink() {
  const [url, shop] = await whileHere(Promise.all([getClaimUrl(), getShownShop()]))
  // With a share title of "A" the link reads "【A】点击立即领取会员卡"; without one the brackets go too.
  const title = `${shop.shareTitle ? `【${shop.shareTitle}】` : ''}${INVITATION}`
  return shareShopLink({ url, title, description: '领取会员卡，优惠享不停', thumb: shop.shareImg })
}

/** The ways to hand the shop's member card to clients. */
export const openCardSharing = ({ failure }: { failure?: string } = {}) =>
  showActions(
    [
      { text: '分享小程序', icon: 'wechat', run: () => shareMemberCard(failure) },
      { text: '会员卡海报', icon: 'photo-o', run: () => openCardPoster() },
      { text: '网页链接', icon: 'link-o', run: shareClaimLink },
    ],
    { title: '发会员卡' },
  )
