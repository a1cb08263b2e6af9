import type { GoodsVO, SkuSpecValue } from '@/domain/goods/types'
import { parseJson } from '@/foundation/core/text/texts'
import type { OfferedGoods } from '@/foundation/services/posters/goodsPosters'
import type { RelationGoods } from '../types'
import type { ShareInfo, ShopItem, SkuPicture } from './types'

/** A SKU's spec values, as "红/XL". */
function handleSpecProperty(skuProperty?: string): string {
  const values = parseJson(skuProperty)
  if (!Array.isArray(values)) return ''
  // The position keeps equal values in order: an old web view's sort is not stable.
  return (values as SkuSpecValue[])
    .map((value, position) => ({ ...value, position }))
    .sort((one, other) => one.vid - other.vid || one.position - other.position)
    .map(({ vname }) => vname)
    .join('/')
}

type Goods = Pick<GoodsVO, 'id' | 'goodsSn' | 'name' | 'imgUrl' | 'optimisticLockVersion'>

/**
 * What a new post is about. With `skuPictures` it is a goods item with specs, named by the SKUs that
 * have a cover, or by this one where none has.
 */
export function relationGoodsOf(
  { id: goodsId, goodsSn, name: goodsName, imgUrl, optimisticLockVersion }: Goods,
  firstPicture = '',
  skuPictures?: SkuPicture[],
): RelationGoods {
  const goods = { goodsName, optimisticLockVersion, skuEnable: !!skuPictures }
  const covers = skuPictures?.filter(({ type }) => type === 1) ?? []
  if (covers.length === 0) return { ...goods, goodsId, goodsSn, imgUrl: imgUrl || firstPicture }
  const skuRelationGoodsList = covers.map((sku) => ({
    goodsId: sku.goodsId,
    goodsSn: sku.goodsSn,
    imgUrl: sku.imgUrl,
    goodsName: `${goodsName} ${handleSpecProperty(sku.skuProperty)}`.trim(),
    optimisticLockVersion: sku.optimisticLockVersion,
  }))
  return {
    ...goods,
    goodsSn: skuRelationGoodsList.map((sku) => sku.goodsSn).join(','),
    imgUrl: firstPicture || imgUrl,
    skuRelationGoodsList,
  }
}

const HIDDEN_PRICES = {
  originalPrice: '***',
  tradePrice: '***',
  retailPriceFactory: '***',
  retailPriceArea: '***',
} as const

/** What the posters say of a goods item. */
export function offerOf(
  { commodityVO, imgUrl, lstCoupon: [coupon], deliveryFeeTempletVO }: ShopItem,
  {
    shortShareLink,
    shopLogo,
    shopName,
  }: Pick<ShareInfo, 'shortShareLink' | `shop${'Logo' | 'Name'}`>,
  hidesPrices: boolean,
): OfferedGoods {
  return {
    ...commodityVO,
    ...(hidesPrices && HIDDEN_PRICES),
    shortShareLink,
    shopLogo,
    shopName,
    deliveryFeeTempletVO,
    defaultPic: commodityVO.defaultPic || imgUrl[0],
    lstCouponText:
      commodityVO.isActivitiedCoupon && coupon?.minConsume != null && coupon.benifitAmount != null
        ? `满${coupon.minConsume}减${coupon.benifitAmount}`
        : undefined,
  }
}

/** The main picture changes places with the first. */
export function withMainFirst(urls: string[], main?: string): string[] {
  const place = main ? urls.findIndex((url) => url.includes(main)) : -1
  const swapped = (position: number) => (position === 0 ? place : position === place ? 0 : position)
  return place > 0 ? urls.map((url, position) => urls[swapped(position)] ?? url) : urls
}
