/*
 * Paints four posters from fixed sample data and opens each in the picture viewer. A trial builds
 * its layout only when it is called, then hands it to the shared show function.
 */
import { paintPoster } from '@/foundation/widgets/poster/paintPoster'
import type { PosterLayout } from '@/foundation/widgets/poster/layout'
import { viewPictures } from '..'
import logoUrl from '../pictures/logo.svg'
import { shareFlashSaleMainQrCode } from '../posters/goodsPosters'
import {
  memberCardPhotoAlbum,
  visitorConsumeRecord,
  wechatShopPosterQrCode,
} from '../posters/shopPosters'

const PICTURE = '/drawings/red-apple.0.svg'
/**
 * Both this QR code and the flash sale's link hold the origin from which the app is running.
 */
const shop = { logoUrl, shopName: '示例商行', QRCodeUrl: location.origin }

const flashSale = {
  name: '红富士苹果',
  defaultPic: PICTURE,
  shopName: shop.shopName,
  lowestFlashGoodsPrice: 4.9,
  retailPriceArea: 7.5,
  flashSaleGoodsCount: 200,
  shortShareLink: shop.QRCodeUrl,
  lstCouponText: '满100减10',
}

/**
 * Painting is awaited first, so when it fails the viewer does not open.
 */
const show = async (layout: PosterLayout) =>
  viewPictures({ urls: [...(await paintPoster(layout, 0.9))] })

export const posterTrials = {
  秒杀海报: () => show(shareFlashSaleMainQrCode(flashSale)),
  图文海报: () => show(wechatShopPosterQrCode(shop, PICTURE, '今日新到，脆甜多汁')),
  会员卡海报: () => show(memberCardPhotoAlbum(shop)),
  消费记录海报: () => show(visitorConsumeRecord(shop)),
}
