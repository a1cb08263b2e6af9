/*
 * Drives the screen that shares pictures of one goods item, plain or as posters with a code. Plain
 * pictures appear at once; if a listing can be read, the shop's own pictures replace them as
 * posters. `showPictures` is the one place that fills the list, and every refill ticks all of it
 * again. A change of list, style or code starts painting ahead in a watcher, while sharing and
 * saving collect the ticked posters themselves.
 */
import { headedAsPng } from '@/foundation/services/pictures/savePainted'
import { computed, onScopeDispose, ref, shallowRef, watch } from 'vue'
import { RequestError, unlessFailed } from '@/foundation/core/http'
import {
  reportFailure,
  showAlert,
  showChoice,
  toastShow,
  useScreen,
  whileHere,
} from '@/foundation/platform'
import { copyText, saveImageToAlbum, viewPictures, withProgress } from '@/foundation/services'
import { getCompressPicture } from '@/foundation/services/pictures/addresses'
import type { OfferedGoods } from '@/foundation/services/posters/goodsPosters'
import { hidesPrices } from '../../hiddenPrices'
import { getDiscounts, getGoodsCode, getGoodsShareInfo, getItemInfo } from '../api'
import { goBdlDetails, putOnSale, showGoodsShareShelvesPop } from '../putOnSale'
import { offerOf, withMainFirst } from '../rules'
import { sendPictures, sharePicturesToChosen } from '@/foundation/services/sharing/sheet/targets'
import { usePosters, type GoodsPicture } from './usePosters'

const NOT_ON_SALE =
  '商品尚未上架到Brindle微商城，请先上架商品再分享。客户可通过链接查看商品并在线订货'
const PAINTING = '正在努力生成二维码，请稍候'

interface Listing {
  offer: OfferedGoods
  urls: string[]
}

/** Nothing for goods that are not on sale. */
async function readListing(goodsId: number): Promise<Listing | undefined> {
  // These two do not depend on each other and run together. The next three wait for them, as two
  // need the `commodityId`.
  const [discounts, info] = await Promise.all([
    getDiscounts(goodsId),
    getGoodsShareInfo({ goodsId }),
  ])
  // Either flag is enough.
  if (info.isPutOnSale !== 1 && info.isSpuPutOnSale !== 1) return undefined
  if (!info.commodityId) throw new RequestError('badReply')
  const [hides, item, wxaqrcodeUrl] = await Promise.all([
    hidesPrices(),
    getItemInfo(info.commodityId),
    getGoodsCode(info.commodityId),
  ])
  // The discounts are spread last, so they win over fields of the same name from `offerOf`.
  return { offer: { ...offerOf(item, info, hides), ...discounts, wxaqrcodeUrl }, urls: item.imgUrl }
}

export function useShareGoods() {
  const { params } = useScreen<'eventmenu.goodsImgSort'>()
  const { sortGoodsInfo: goods } = params
  const listing = shallowRef<Listing>()
  const hasPosters = ref(false)
  const pictures = shallowRef<GoodsPicture[]>([])
  // Holds the keys that are not ticked, so an empty set means everything is selected.
  const leftOut = ref(new Set<number>())
  const selected = computed(() => pictures.value.filter(({ key }) => !leftOut.value.has(key)))
  const posters = usePosters(() => listing.value?.offer)

  /** Posters are made of the shop's own pictures of the goods. */
  function showPictures(asPosters: boolean) {
    // If the shop has no pictures of the goods, posters use those handed to the screen.
    const shop = asPosters && listing.value?.urls.length ? listing.value : undefined
    const urls = withMainFirst(
      shop?.urls ?? params.sortGoodsImgs,
      shop?.offer.defaultPic ?? goods.imgUrl,
    )
    hasPosters.value = asPosters
    // The key is the place at loading time. It moves along with its picture, so ticks survive
    // reordering.
    pictures.value = urls.map((url, key) => ({ key, url }))
    // Keys start at 0 again with a new list, and old ones would untick the wrong pictures.
    leftOut.value.clear()
  }

  async function loadListing(goodsId: number) {
    listing.value = await whileHere(readListing(goodsId))
    // Without a listing the pictures shown so far stay.
    if (listing.value) showPictures(true)
  }

  async function showListed(goodsId: number) {
    await Promise.all([params.onListed?.(), loadListing(goodsId)])
  }

  async function enter(goodsId: number) {
    await loadListing(goodsId)
    // The offer to put goods on sale is made if they are not listed and the caller asked for it.
    if (listing.value || !params.showGoodsShareShelvesPop) return
    if (await showGoodsShareShelvesPop(goodsId)) await showListed(goodsId)
  }

  showPictures(false)
  if (goods.id) enter(goods.id).catch(reportFailure)

  async function changeEnable(isOn?: boolean) {
    // Switching off, or switching on with a listing at hand, needs no request.
    if (!isOn || listing.value || !goods.id) return showPictures(!!isOn)
    // They may be on sale after all, and only the first reading has failed.
    await loadListing(goods.id)
    // `loadListing` has already switched to posters if it found a listing.
    if (hasPosters.value) return
    // Choices count from 1: 2 puts the goods on sale, 3 opens the details, and 1 does nothing.
    const choice = await showChoice(NOT_ON_SALE, ['取消', '上架商品', '了解Brindle'])
    if (choice === 3) await goBdlDetails()
    if (choice === 2 && (await putOnSale(goods.id))) await showListed(goods.id)
  }

  // They are painted ahead, to be seen and to be ready. A failure is told when one is asked for.
  let round = 0
  // Raising the round ends the painting ahead when the screen goes.
  onScopeDispose(() => round++)
  watch([pictures, posters.posterStyle, posters.barCodeMod], async () => {
    // A newer change raises `round`, and the older loop then paints no further picture after the
    // one in hand.
    const own = ++round
    for (const picture of hasPosters.value ? pictures.value : []) {
      if (own === round) await unlessFailed(posters.paint(picture))
    }
  })

  /** Nothing when the user has stopped it. */
  function collectPosters(): Promise<string[] | undefined> {
    // Taken once, so the total stays right if ticks change while painting.
    const wanted = selected.value
    let isStopped = false
    return withProgress(
      `${PAINTING}...`,
      async (report) => {
        const collected: string[] = []
        for (const picture of wanted) {
          // `push` returns the new length, which is the number done: after the third of four,
          // progress is 3 / 4 = 0.75.
          const done = collected.push(headedAsPng(await posters.paint(picture)))
          // A stop takes effect once the current poster is finished, and drops those already
          // collected.
          if (isStopped) return undefined
          report(done / wanted.length, `${PAINTING}${done}/${wanted.length} ...`)
        }
        return collected
      },
      { stop: () => (isStopped = true) },
    )
  }

  async function share() {
    if (selected.value.length === 0) return showAlert('请勾选需要分享的图片')
    await sharePicturesToChosen(async (to) => {
      const files = hasPosters.value
        ? await collectPosters()
        : selected.value.map(({ url }) => getCompressPicture(url, 'download', { goods }))
      // A stopped collection gives undefined, and nothing is sent.
      if (files) await sendPictures(files, to)
    })
  }

  async function save() {
    if (selected.value.length === 0) return showAlert('请选择图片')
    // Plain pictures are saved from their own addresses, while `share` takes compressed ones.
    const files = hasPosters.value ? await collectPosters() : selected.value.map(({ url }) => url)
    if (files) await saveImageToAlbum(files, goods)
  }

  function reorderMenu(from: number, to: number) {
    // Place 0 belongs to the main picture: it cannot move, and nothing can take its place.
    if (from === 0 || to === 0) return toastShow('主图不可操作排序')
    const moved = [...pictures.value]
    // The inner `splice` runs first. Moving 1 to 3 in A B C D leaves A C D, then puts B at 3: A C
    // D B.
    moved.splice(to, 0, ...moved.splice(from, 1))
    // The list is a `shallowRef`, so only a new array is noticed.
    pictures.value = moved
  }

  async function showGoodsImage(picture: GoodsPicture) {
    if (!hasPosters.value) return viewPictures({ urls: [picture.url], goods })
    await viewPictures({ urls: [await whileHere(posters.paint(picture))] })
  }

  return {
    goods,
    pictures,
    selected,
    hasPosters,
    changeEnable,
    reorderMenu,
    showGoodsImage,
    posterStyle: posters.posterStyle,
    barCodeMod: posters.barCodeMod,
    share,
    save,
    hasCode: computed(() => !!listing.value?.offer.wxaqrcodeUrl),
    // `delete` tells whether the key was there: if so the picture is ticked again, if not it is
    // unticked.
    selectImg: ({ key }: GoodsPicture) => leftOut.value.delete(key) || leftOut.value.add(key),
    // Until its poster is painted, a picture shows its plain thumbnail.
    thumbnailOf: (picture: GoodsPicture) =>
      (hasPosters.value && posters.posterOf(picture)) ||
      getCompressPicture(picture.url, 'share', { goods }),
    copyRemark: () =>
      copyText(goods.remark ?? '', '商品描述复制到粘贴板成功！', '商品描述复制到粘贴板失败！'),
  }
}
