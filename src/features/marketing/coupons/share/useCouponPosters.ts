/*
 * Loads what a coupon's posters are made of and paints them by kind as they are asked for. The
 * material is loaded first; a watcher on the kind and the material then runs paint, which fills a
 * reactive map that poster() reads. Failures of both stages come out through one failure(), and
 * retry() repeats the stage that is lacking.
 */
import { ref, shallowReactive, watch } from 'vue'
import { isOnHost } from '@/foundation/core/domains'
import { AppContext } from '@/foundation/core/appContext'
import { messageOf, useLoad } from '@/foundation/platform'
import {
  PLACEHOLDER_PICTURE,
  replacePictureUrlDomain,
} from '@/foundation/services/pictures/addresses'
import { getBrdMiniProgramState } from '@/foundation/services/sharing/miniPrograms'
import { getCouponCode, getCouponPostGoodsInfo } from '../api'
import type { Coupon } from '../types'
import { drawCouponPoster, type PosterKind } from './couponPictures'

/** Only pictures of our own host can be painted. */
const paintable = (url: string) =>
  url && isOnHost('ownPictureDomain', url)
    ? `${replacePictureUrlDomain(url)}@!small`
    : PLACEHOLDER_PICTURE

async function readPoster(coupon: Coupon) {
  // Has to be known before the parallel requests start, because the code is requested for this
  // type.
  const type = (await getBrdMiniProgramState()) ? 'deposit' : 'common'
  const [code, { urls, totalCount }] = await Promise.all([
    getCouponCode(coupon.id, AppContext.mainUserConfig?.userId, type),
    getCouponPostGoodsInfo(coupon.id),
  ])
  const shopName = AppContext.mainCompany?.comName ?? ''
  return { coupon, shopName, code, goods: { urls: urls.map(paintable), totalCount } }
}

/** A coupon's posters. Each kind is painted once, when it is first looked at. */
export function useCouponPosters(getCoupon: () => Promise<Coupon>) {
  const kind = ref<PosterKind>('fresh')
  const posters = shallowReactive(new Map<PosterKind, string>())
  const paintingFailure = ref<string>()
  const material = useLoad(async () => readPoster(await getCoupon()))

  async function paint() {
    // Remembered before the drawing starts, so the picture is filed under the kind it was drawn
    // for even if another is chosen meanwhile.
    const wanted = kind.value
    // Without material there is nothing to paint yet; the watcher calls again once it arrives.
    if (!material.data.value || posters.has(wanted)) return
    paintingFailure.value = undefined
    try {
      posters.set(wanted, await drawCouponPoster(material.data.value, wanted))
    } catch (error) {
      paintingFailure.value = messageOf(error)
    }
  }
  watch([kind, material.data], paint)

  return {
    kind,
    poster: () => posters.get(kind.value),
    failure: () => material.failure.value ?? paintingFailure.value,
    // With the material at hand only the painting is repeated. Otherwise the material is loaded
    // again, and its arrival sets off the painting.
    retry: () => (material.data.value ? paint() : material.reload()),
  }
}
