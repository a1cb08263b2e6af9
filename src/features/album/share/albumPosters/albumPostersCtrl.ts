/*
 * Paints the posters that share the album and sends or saves them. Both composables follow one
 * path: fetch the address of the album's code, build a layout for the shop, paint it under
 * `useLoad`, then pass the picture to the share targets or the device. `useAlbumPoster` makes one
 * poster, while `useGoodsAlbum` keeps two variants and also handles the title of the album's card.
 */
import { computed, ref } from 'vue'
import { remembered } from '@/foundation/core/remembered'
import { checkRight, showPrompt, toastShow, useLoad, useScreen } from '@/foundation/platform'
import { getCompressPicture } from '@/foundation/services/pictures/addresses'
import {
  shopAlbumQrCode,
  wechatShopAlbumQrCode,
  wechatShopPosterQrCode,
} from '@/foundation/services/posters/shopPosters'
import { headedAsPng, savePoster } from '@/foundation/services/pictures/savePainted'
import { paintPoster } from '@/foundation/widgets/poster/paintPoster'
import { getAlbumCodeUrl } from '../api'
import { shareAlbumCard } from '../cards'
import { posterShop } from '../posterShop'
import { sendPictures, sharePicturesToChosen } from '@/foundation/services/sharing/sheet/targets'

const shareTitle = remembered('goodsAlbumShareTitle', { for: 'device' })
const CARD_TEXT = '快来看我的商品云相册，批量高清看款，一键转图卖货'

/** The poster of one goods item or post, or of the whole album. Either leads to the album. */
export function useAlbumPoster() {
  const { type, selectShareGoods } = useScreen<'eventmenu.brdPhotoAlbumShare'>().params
  // Any type but 'good', or missing goods, leaves both names undefined. `imgUrl` alone then
  // decides on the album layout and its title.
  const { imgUrl, name } = (type === 'good' && selectShareGoods) || {}

  const poster = useLoad(async () => {
    const shop = posterShop(await getAlbumCodeUrl())
    const layout = imgUrl
      ? wechatShopPosterQrCode(shop, getCompressPicture(imgUrl), name)
      : wechatShopAlbumQrCode(shop)
    return (await paintPoster(layout, 'png'))[0]
  })

  return {
    title: imgUrl ? '动态海报' : '相册海报',
    poster,
    share: (picture: string) => sharePicturesToChosen((to) => sendPictures([picture], to)),
    photoSave: savePoster,
  }
}

/** What is offered once goods have been published. */
export function useGoodsAlbum() {
  const bottomSlogan = ref(true)

  const posters = useLoad(async () => {
    const shop = posterShop(await getAlbumCodeUrl())
    async function paint(hasSlogan: boolean) {
      // One painting gives two pictures, in the order of the last two arguments: the first for the
      // screen, the second for sharing and saving.
      const [shown, kept] = await paintPoster(shopAlbumQrCode(shop, hasSlogan), 0.7, 0.9)
      return { shown, kept: headedAsPng(kept) }
    }
    // Both variants are painted up front, so switching the slogan just picks another result and
    // paints nothing.
    return { plain: await paint(false), withSlogan: await paint(true) }
  })
  const poster = computed(() => posters.data.value?.[bottomSlogan.value ? 'withSlogan' : 'plain'])

  async function showUpdateShareTitlePopup() {
    if (!checkRight('shopConfigEdit', { toast: '没有编辑权限,请联系管理员处理' })) return
    const title = await showPrompt('修改分享标题', {
      defaultText: shareTitle.value,
      placeholder: CARD_TEXT,
      rows: 3,
      maxlength: 30,
      buttons: ['取消', '确认'],
    })
    // Undefined means the prompt was left. An empty text is a valid answer: it clears the own
    // title, and `shareAlbumCard` falls back to the published title or `CARD_TEXT`.
    if (title === undefined) return
    shareTitle.value = title.trim()
    toastShow('更新成功', { duration: 'short' })
  }

  return {
    posters,
    poster,
    bottomSlogan,
    shareTitle,
    showUpdateShareTitlePopup,
    // Until the posters are painted there is nothing to send, and the call does nothing.
    share: () => poster.value && sendPictures([poster.value.kept], 'other'),
    photoSave: () => poster.value && savePoster(poster.value.kept),
    shareShopPostMiniProgram: () => shareAlbumCard(CARD_TEXT, shareTitle.value),
  }
}
