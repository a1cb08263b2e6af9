/*
 * Offers a menu of four places to which a link can be shared. shareShopLink takes a finished link,
 * while shareShop first fetches the shop's title, description and picture and then goes the same
 * way.
 */
import { device } from '@/foundation/core/device'
import { addFuncLog } from '@/foundation/core/log'
import { whileHere } from '@/foundation/platform'
import {
  shareUrlToQq,
  shareUrlToQz,
  shareUrlToSession,
  shareUrlToTimeline,
  type SharedLink,
} from '@/foundation/services/sharing/shareLinks'
import { showActions } from '@/foundation/widgets'
import { getShownShop } from './shopRecordApi'

/** Lets the user choose where a link goes. */
export function shareShopLink(link: SharedLink) {
  // Runs after the sharing has ended, so a share that answers false leaves no entry. The two QQ
  // targets do not pass through it.
  const log = (isSent: boolean, key: string, target: string) =>
    isSent && addFuncLog(key, `Brindle店铺分享商品到${target}`, device.description)
  return showActions([
    {
      text: '微信好友',
      run: async () => log(await shareUrlToSession(link), 'Brindle_ShopShare_Session', '好友'),
    },
    {
      text: '朋友圈',
      run: async () => log(await shareUrlToTimeline(link), 'Brindle_ShopShare_Timeline', '朋友圈'),
    },
    { text: 'QQ好友', run: () => shareUrlToQq(link) },
    { text: 'QQ空间', run: () => shareUrlToQz(link, [link.thumb ?? '']) },
  ])
}

/** The shop itself, in the words and with the picture that the merchant has given it. */
export async function shareShop(url: string) {
  // getShownShop gives an empty record where the shop cannot be read, so the menu still opens,
  // with the url alone.
  const { shareTitle: title, description, shareImg: thumb } = await whileHere(getShownShop())
  return shareShopLink({ url, title, description, thumb })
}
