/*
 * Paints the posters of the shop for both kinds of code and holds which kind and position are
 * selected. One load fetches the code and the templates, then paints the kinds one after the
 * other; `posters` and `poster` follow from its result and the selection. Switching the kind needs
 * no new painting.
 */
import { computed, ref, watch } from 'vue'
import { unlessFailed } from '@/foundation/core/http'
import { toastShow, useLoad } from '@/foundation/platform'
import {
  bareQrCode,
  shopAlbumModalQrCode,
  wechatShopAlbumModalQrCode,
  type PosterShop,
  type PosterTemplate,
} from '@/foundation/services/posters/shopPosters'
import { getBrdMiniProgramState } from '@/foundation/services/sharing/miniPrograms'
import { savePoster } from '@/foundation/services/pictures/savePainted'
import { paintPoster } from '@/foundation/widgets/poster/paintPoster'
import { getBrdPhotoAlbumModal, getShopCode } from '../api'
import { posterShop } from '../posterShop'
import { sendPictures, sharePicturesToChosen } from '@/foundation/services/sharing/sheet/targets'

export const KINDS = [
  { value: 'miniProgram', text: '小程序码' },
  { value: 'shopUrl', text: '商城二维码' },
] as const
type Kind = (typeof KINDS)[number]['value']

interface ShopPoster {
  name: string
  /** The small copy, which is shared. */
  base64: string
  saveBase64: string
  shown: string
}

/**
 * Gives the code without a template. It is painted outside `unlessFailed`, so a failure here fails
 * the whole load.
 */
async function paintCodeAlone(shop: PosterShop, kind: Kind): Promise<ShopPoster> {
  const isMini = kind === 'miniProgram'
  const [base64] = await (isMini
    ? paintPoster(wechatShopAlbumModalQrCode(shop), 1)
    : paintPoster(shopAlbumModalQrCode(shop), 0.7))
  // What is saved differs from what is shown: the mini program code itself where there is one,
  // else a bare QR code of the shop's address.
  const saveBase64 =
    (isMini && shop.wxaqrcodeUrl) || (await paintPoster(bareQrCode(shop.QRCodeUrl), 1))[0]
  return { name: '二维码', base64, saveBase64, shown: base64 }
}

/** A template whose pictures do not load is left out. */
async function paintKind(shop: PosterShop, kind: Kind, templates: PosterTemplate[]) {
  const layout = kind === 'miniProgram' ? wechatShopAlbumModalQrCode : shopAlbumModalQrCode
  const posters: ShopPoster[] = []
  for (const template of templates) {
    // Two pictures come back in the order of the numbers: the first is shared, the second is shown
    // and saved.
    const painted = await unlessFailed(paintPoster(layout(shop, template), 0.2, 0.9))
    if (!painted) continue
    const [base64, saveBase64] = painted
    const name = template.name || `模板${template.showOrder}`
    posters.push({ name, base64, saveBase64, shown: saveBase64 })
  }
  if (posters.length < templates.length) toastShow('图片加载失败，部分海报未能生成')
  // The code alone comes last, so the list is not empty even if each template fails: 3 templates
  // with 1 failure give 3 entries.
  return [...posters, await paintCodeAlone(shop, kind)]
}

export function useShopPosters() {
  const kind = ref<Kind>('miniProgram')
  const position = ref(0)
  // The lists may differ in length, so an old position could point past the end of the new one.
  watch(kind, () => (position.value = 0))

  const load = useLoad(async () => {
    const [code, templates] = await Promise.all([
      getBrdMiniProgramState().then(getShopCode),
      getBrdPhotoAlbumModal(),
    ])
    const shop = posterShop(code)
    // Without a code the mini program list is never painted, and staying on that kind would show
    // no posters.
    if (!code) kind.value = 'shopUrl'
    return {
      miniProgram: code ? await paintKind(shop, 'miniProgram', templates) : undefined,
      shopUrl: await paintKind(shop, 'shopUrl', templates),
    }
  })

  const posters = computed(() => load.data.value?.[kind.value] ?? [])
  return {
    load,
    kind,
    position,
    posters,
    hasBothKinds: computed(() => !!load.data.value?.miniProgram),
    poster: computed(() => posters.value[position.value]),
    shareImgs: ({ base64 }: ShopPoster) =>
      sharePicturesToChosen((to) => sendPictures([base64], to)),
    saveQrcode: ({ saveBase64 }: ShopPoster) =>
      savePoster(saveBase64, '二维码图片已成功保存到相册中！'),
  }
}
