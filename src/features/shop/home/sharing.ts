/*
 * Offers the ways to share the shop and to open it as a buyer would. Both menus ask for the state
 * of the shop's mini program at the moment of the tap and take either the exclusive way or the
 * public one. Addresses and paths are put together from the ids in AppContext when they are
 * needed. The public card is the exception: once drawn, it is used again.
 */
import { AppContext } from '@/foundation/core/appContext'
import { setAliLog, setLog } from '@/foundation/core/log'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { currentState, go, whileHere } from '@/foundation/platform'
import { openLink } from '@/foundation/services/links/links'
import {
  getBrdMiniProgramState,
  shareWechatExclusive,
} from '@/foundation/services/sharing/miniPrograms'
import { preparedCard, sendPublicCard } from '@/foundation/services/sharing/shopCards'
import { getCidAndSalerIdZsmUrl, getShopAddress } from '@/foundation/services/sharing/shopLinks'
import { handleOpenMiniProgram } from '@/foundation/services/sharing/wechat'
import { showActions } from '@/foundation/widgets'
import { shareShop } from '../shareShopLink'
import { drawShop } from '../shopCard'

/**
 * Read at each call, because the configuration may not be there yet when this module loads; until
 * then it gives 0.
 */
const cid = () => AppContext.mainUserConfig?.cid ?? 0
const userId = () => AppContext.mainUserConfig?.userId ?? 0
const startPage = () => `pages/start/index?cid=${cid()}`

/** Orders that come by it are credited to the user. */
const ownShopAddress = () => getCidAndSalerIdZsmUrl(getShopAddress(cid()), userId())

/** The card of the public mini program. It is drawn once for a visit of the home. */
function useShopCard() {
  // Lives as long as the function returned below, so each call of useShopCard starts without a
  // card.
  let card: Parameters<typeof sendPublicCard>[0] | undefined

  const draw = async () => ({
    ...(await preparedCard(drawShop(1))),
    webpageUrl: ownShopAddress(),
    path: `${startPage()}&salerId=${userId()}&timeStamp=${Date.now()}`,
  })

  return async () => {
    // A drawing that fails leaves the card unset, and the next tap tries again. A reused card also
    // keeps the time stamp of its first drawing.
    card ??= await draw()
    await sendPublicCard(card, '分享失败，可能是没有手机存储权限或者图片链接问题')
  }
}

export function useShopSharing() {
  const shareCard = useShopCard()

  async function shareAsMiniProgram() {
    // Without an exclusive mini program the public card is sent, and the query built below is not
    // used.
    if (!(await whileHere(getBrdMiniProgramState()))) return shareCard()
    const query = `&salerId=${userId()}&shareModal=true&timeStamp=${Date.now()}`
    return shareWechatExclusive(startPage() + query)
  }

  function way(text: string, key: string, label: string, run: () => unknown) {
    // For the key 'mini' the event is 'brdShop-shareShop-mini-click'. The current state is read at
    // the tap, not when the menu is built.
    const log = () => setLog(currentState(), `brdShop-shareShop-${key}-click`, label)
    // The comma logs first and then hands back the result of run, so a promise from it still
    // reaches the menu.
    return { text, run: () => (log(), run()) }
  }

  return function openBrdShareModal() {
    setAliLog(currentState() ?? '', 'brd_openShare')
    const label = '我的Brindle-分享店铺-点击'
    return showActions(
      [
        way('分享小程序', 'mini', `${label}分享小程序`, shareAsMiniProgram),
        way('店铺海报', 'shopPhotoAlbum', `${label}店铺海报`, () =>
          go('eventmenu.brdShopPhotoAlbum'),
        ),
        way('网页链接', 'shopUrl', `${label}网页链接`, () =>
          shareShop(`${ownShopAddress()}&timeStamp=${Date.now()}`),
        ),
      ],
      { title: '分享店铺' },
    )
  }
}

async function openAsMiniProgram() {
  const path = startPage()
  // Takes the same fork as sharing, but the path carries neither salerId nor a time stamp, as the
  // user is only opening the shop.
  if (await whileHere(getBrdMiniProgramState())) return shareWechatExclusive(path)
  return handleOpenMiniProgram({ path, userName: ServerConfig.publicMiniProgramKey })
}

/** As its buyers see it. */
export function openBrdMyShopModal() {
  const hasRule = ServerConfig.commonConfig.zsmLinkRule?.isZsmLinkRule
  // With the link rule set, the address that credits the user is opened, otherwise the plain shop
  // address. The rule is read when the menu opens, the ids at the tap.
  const address = () => (hasRule ? ownShopAddress() : getShopAddress(cid()))
  return showActions(
    [
      { text: '打开小程序', run: openAsMiniProgram },
      { text: '打开网页版', run: () => openLink(address(), true, { isdefaultgobackbutton: true }) },
    ],
    { title: '打开店铺' },
  )
}
