/*
 * Builds the link, the mini program code and the poster pictures for a coupon. The link leads to
 * the claims section of the shop and names no coupon, whereas the code carries company,
 * salesperson and coupon in its query.
 */
import { endpoint } from '../../frame/area'
import { OUTSIDE_PATH } from '../../frame/outside'
import { ok } from '../../frame/replies'
import { goodsOfCoupon, readCoupon } from '../../lines/coupons'
import { companyOf } from '../../session/company'
import { miniProgramCode } from '../../session/miniProgram'
import { CLAIMS_SECTION } from './claims'

const GOODS_ON_A_POSTER = 3

/** What a coupon is advertised with. */
export const promotingEndpoints = [
  endpoint('/admin/coupon/generateWechatShortUrl.ac', ({ origin, shop }) =>
    ok(`${origin}${OUTSIDE_PATH}?shop=${shop}#${CLAIMS_SECTION}`),
  ),
  endpoint('/admin/coupon/createWxaQrcodeBase64.ac', async ({ db, input }) => {
    const { id } = readCoupon(db, input.requiredNumber('couponId'))
    const isOwn = input.text('type') === 'deposit'
    // Without a salesperson, salerId goes out as 0.
    const query = `cid=${companyOf(db).id}&salerId=${input.number('salerId') ?? 0}&couponId=${id}`
    const base64 = await miniProgramCode(`pages/start/index?goPage=couponDetail&${query}`, isOwn)
    return Response.json(ok({ base64 }))
  }),
  endpoint('/admin/coupon/getCouponPostGoodsInfo.ac', ({ db, input }) => {
    const { id } = readCoupon(db, input.requiredNumber('couponId'))
    const only = goodsOfCoupon(db, id)
    // Without a goods limit the poster draws on everything on sale. An empty list is still a
    // limit, since an empty array is truthy, and matches no goods.
    const isAmong = only ? 'id IN (SELECT value FROM json_each(:ids))' : 'isOnSale'
    // One row per spuId. The comparison in ORDER BY is 0 for goods with a picture and 1 for those
    // without, so pictures come first.
    const goods = db.all<{ spuId: number; imgUrl: string }>(
      `SELECT spuId, max(imgUrl) AS imgUrl FROM goods WHERE ${isAmong}
       GROUP BY spuId ORDER BY max(imgUrl) = '', spuId`,
      { ids: JSON.stringify(only ?? []) },
    )
    // totalCount still counts all goods found: of 12, three pictures go out beside the number 12.
    const couponGoodsList = goods.slice(0, GOODS_ON_A_POSTER).map(({ imgUrl }) => ({ imgUrl }))
    return ok({ couponGoodsList, totalCount: goods.length })
  }),
]
