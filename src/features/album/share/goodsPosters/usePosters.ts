/*
 * Holds the chosen style and code for an offer's posters and paints pictures on request, keeping
 * results in a map keyed by what tells the layouts apart. `paint` fills the map and `posterOf`
 * reads it without painting, so a view using `posterOf` updates once a painting is stored. A
 * change of offer empties the map.
 */
import { ref, shallowReactive, watch } from 'vue'
import { remembered } from '@/foundation/core/remembered'
import {
  shareShopMainQrCode,
  shareShopQrCode,
  shareShopQrCodeMinimalism,
  type OfferedGoods,
} from '@/foundation/services/posters/goodsPosters'
import { paintPoster } from '@/foundation/widgets/poster/paintPoster'

export const STYLES = [
  { value: 'default', text: '默认样式' },
  { value: 'minimalism', text: '极简样式' },
] as const

export const CODES = [
  { value: 'web', text: '商品二维码' },
  { value: 'miniProgram', text: '小程序码' },
] as const

export interface GoodsPicture {
  /** Tells equal addresses apart. 0 is the main picture, which stays first. */
  key: number
  url: string
}

const lastStyle = remembered('shareGoodsPosterStyle', { for: 'user' })

/** The posters of one offer in the style and with the code that are chosen. Each is painted once. */
export function usePosters(offer: () => OfferedGoods | undefined) {
  const usual = STYLES.find(({ value }) => value === lastStyle.value)
  const posterStyle = ref(usual?.value ?? 'default')
  const barCodeMod = ref<(typeof CODES)[number]['value']>('web')
  watch(posterStyle, (style) => (lastStyle.value = style))

  const painted = shallowReactive(new Map<string, string>())
  // Names do not contain the offer, so the map must be empty before anything looks up a picture of
  // the new one; hence the sync flush.
  watch(offer, () => painted.clear(), { flush: 'sync' })
  const nameOf = ({ key, url }: GoodsPicture) =>
    [posterStyle.value, barCodeMod.value, key === 0, url].join()

  function layoutOf({ key, url }: GoodsPicture) {
    const wxaqrcodeUrl = barCodeMod.value === 'web' ? undefined : offer()?.wxaqrcodeUrl
    const goods = { ...offer(), wxaqrcodeUrl }
    if (posterStyle.value === 'minimalism') return shareShopQrCodeMinimalism(url, goods)
    return key === 0
      ? shareShopMainQrCode({ ...goods, defaultPic: url })
      : shareShopQrCode(url, goods)
  }

  async function paint(picture: GoodsPicture): Promise<string> {
    // Both are taken before the wait, as style, code or offer may change during painting. A poster
    // of a former offer is still returned, but not stored.
    const [name, of] = [nameOf(picture), offer()]
    const poster = painted.get(name) ?? (await paintPoster(layoutOf(picture), 0.9))[0]
    if (of === offer()) painted.set(name, poster)
    return poster
  }

  return {
    posterStyle,
    barCodeMod,
    paint,
    /** Nothing while it is not painted. */
    posterOf: (picture: GoodsPicture) => painted.get(nameOf(picture)),
  }
}
