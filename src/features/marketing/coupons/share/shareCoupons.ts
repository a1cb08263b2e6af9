/*
 * Shares coupons as mini program cards. The two exported functions only put together a title, a
 * description, a web address and a page path; shareCard does the sending for both. It first asks
 * for the state of the mini program and, depending on the answer, either hands over the path alone
 * or draws a picture and sends a complete card.
 */
import { ServerConfig } from '@/foundation/core/serverConfig'
import { toastShow, whileHere } from '@/foundation/platform'
import {
  getBrdMiniProgramState,
  shareWechatExclusive,
} from '@/foundation/services/sharing/miniPrograms'
import { pagePath } from '@/foundation/services/sharing/pagePaths'
import { shareMiniProgram } from '@/foundation/services/sharing/shareLinks'
import { getShopPageUrl } from '@/foundation/services/sharing/shopLinks'
import type { Coupon } from '../types'
import { couponPage } from './couponLinks'
import { drawCouponWechatShareImg } from './couponPictures'

interface CouponCard {
  title: string
  description: string
  webpageUrl: string
  path: string
}

/** Sends a card of the public mini program, unless the company's own one can share the page itself. */
async function shareCard({ path, ...card }: CouponCard): Promise<void> {
  if (await whileHere(getBrdMiniProgramState())) {
    return shareWechatExclusive(`${path}&shareModal=true`)
  }
  // The picture is drawn from the same words that the card carries as its description. It is
  // needed only on this branch, so the other one returns before any drawing.
  const thumb = await whileHere(drawCouponWechatShareImg(card.description))
  const userName = ServerConfig.publicMiniProgramKey
  const isSent = await shareMiniProgram({ ...card, path, thumb, userName, hdImageData: '' })
  if (isSent) toastShow('分享成功')
  // Compared with false on purpose: a result that is neither true nor false shows no toast at all.
  if (isSent === false) toastShow('分享失败，可能是没有手机存储权限或者图片链接问题')
}

/** Tells a friend of coupons that are in her account already. */
export function shareSentCoupons(coupons: readonly Coupon[]): Promise<void> {
  const [coupon] = coupons
  const title = '专属优惠券已经发放到您的账户'
  // A single coupon is described by its rule and opens its own page. Several are only counted, so
  // three become "3张优惠券" and lead to the general coupon pages.
  if (coupons.length === 1 && coupon) {
    const path = pagePath('couponDetail', { couponId: coupon.id })
    return shareCard({
      title,
      description: coupon.shareTitle,
      webpageUrl: couponPage(coupon),
      path,
    })
  }
  return shareCard({
    title,
    description: `${coupons.length}张优惠券`,
    webpageUrl: getShopPageUrl('couponInfoPage'),
    path: pagePath('myCoupon'),
  })
}

/** Invites a friend to take a coupon. */
export const shareCouponToChat = (coupon: Coupon) =>
  shareCard({
    title: '限量优惠券，领取优惠下单！',
    description: coupon.shareTitle,
    webpageUrl: couponPage(coupon),
    path: pagePath('couponDetail', { couponId: coupon.id }),
  })
