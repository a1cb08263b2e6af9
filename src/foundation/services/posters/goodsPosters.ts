import { toBig } from '@/foundation/core/numbers/exact'
import { lbCurrency } from '@/foundation/core/numbers/money'
import { titleLines, type PosterLayout, type Shape } from '@/foundation/widgets/poster/layout'
import { getCompressPicture, PLACEHOLDER_PICTURE } from '../pictures/addresses'
import defaultLogo from '../pictures/logo.svg'

const WIDTH = 750
const PRICE_COLOUR = '#f0412d'
const QUIET_COLOUR = '#687078'

/** What a shop shows in place of a price that it hides. */
export const HIDDEN_PRICE = '***'
type Price = number | typeof HIDDEN_PRICE

export interface PosterGoods {
  name?: string
  /** The text of its QR code. */
  shortShareLink?: string
  /** Its mini-program code. With one, the poster carries that in place of the QR code. */
  wxaqrcodeUrl?: string
}

export interface OfferedGoods extends PosterGoods {
  defaultPic?: string
  shopLogo?: string
  shopName?: string
  originalPrice?: Price
  tradePrice?: Price
  retailPriceFactory?: Price
  retailPriceArea?: Price
  hasPointDiscount?: boolean
  hasMemberDiscount?: boolean
  /** The `id` 0 stands for free shipping. */
  deliveryFeeTempletVO?: { id?: number | null } | null
  lstCouponText?: string
}

interface FlashSaleGoods extends OfferedGoods {
  lowestFlashGoodsPrice?: number
  flashSaleGoodsCount?: number
  isActivitiedPoint?: boolean
  isActivitiedPointAsDiscount?: boolean
  isActivitiedPointAsmount?: boolean
}

const codeOf = ({ shortShareLink: text, wxaqrcodeUrl: url }: PosterGoods) =>
  ({ kind: 'code', text, url }) as const

const priceText = (price: Price = 0) => (price === HIDDEN_PRICE ? price : lbCurrency(price))

/** Customers are told of no retail price of 0. */
const retailNote = (price?: Price) => (price ? `零售价 ${priceText(price)}` : '')

const withoutQuery = (url: string) => url.replace(/\?.*/, '')

/** One or two lines of 32 pixels, around this baseline. */
export function titleAt(lines: string[], x: number, y: number): Shape[] {
  const tops = lines.length > 1 ? [y - 30, y + 22] : [y]
  return lines.map((text, line) => ({ kind: 'text', text, at: [x, tops[line] ?? y], size: 32 }))
}

/** The shop's logo and name at the foot of a poster of this height. */
export const shopAtFoot = (height: number, logo?: string, name = ''): Shape[] => [
  { kind: 'logo', url: logo || defaultLogo, square: [20, height - 76, 66] },
  { kind: 'text', text: name, at: [100, height - 33], size: 26, maxWidth: 380 },
]

/** The default style: the picture over a band with code and name. */
export const shareShopQrCode = (url: string, goods: PosterGoods): PosterLayout => ({
  url: getCompressPicture(withoutQuery(url)),
  width: WIDTH,
  arrange: (top) => ({
    height: top + 230,
    shapes: [
      { ...codeOf(goods), square: [35, top + 20, 180] },
      ...titleAt(titleLines(goods.name || '商品', 14), 280, top + 130),
    ],
  }),
})

/** The minimalist style: the picture alone, with the code on a badge in its corner. */
export const shareShopQrCodeMinimalism = (url: string, goods: PosterGoods): PosterLayout => ({
  url: getCompressPicture(withoutQuery(url)),
  width: WIDTH,
  arrange(pictureHeight) {
    // A strip of a picture would cut the badge off.
    const height = Math.max(pictureHeight, 220)
    const [x, y] = [WIDTH - 128, height - 120]
    return {
      height,
      shapes: [
        { kind: 'fill', box: [x - 88, y, 176, 120], colour: '#fff' },
        { kind: 'disc', circle: [x, y, 88], colour: '#fff' },
        goods.wxaqrcodeUrl
          ? { ...codeOf(goods), square: [x - 70, y - 70, 140], clip: [x, y, 80] }
          : { ...codeOf(goods), square: [x - 56, y - 54, 112] },
        { kind: 'text', text: '扫码查看详情', at: [x, height - 20], size: 24, align: 'center' },
      ],
    }
  },
})

interface Offer {
  url: string
  price?: Price
  note: string
  labels: (string | false | undefined)[]
}

function offerPoster(goods: OfferedGoods, { url, price, note, labels }: Offer): PosterLayout {
  const all = [...labels, goods.lstCouponText, goods.deliveryFeeTempletVO?.id === 0 && '包邮']
  const texts = all.filter((label): label is string => !!label)
  const left = { kind: 'text', maxWidth: 440 } as const
  return {
    url,
    width: WIDTH,
    arrange: (top) => ({
      height: top + 436,
      shapes: [
        ...titleAt(titleLines(goods.name || '商品', 21), 24, top + 72),
        { kind: 'labels', texts, box: [24, top + 118, 702, 38], size: 22 },
        { ...left, text: priceText(price), at: [24, top + 236], size: 54, colour: PRICE_COLOUR },
        { ...left, text: note, at: [24, top + 286], size: 24, colour: QUIET_COLOUR },
        { ...codeOf(goods), square: [490, top + 168, 240] },
        ...shopAtFoot(top + 436, goods.shopLogo, goods.shopName),
      ],
    }),
  }
}

/** The main picture's poster in the default style, with prices and offers. */
export const shareShopMainQrCode = (goods: OfferedGoods) =>
  offerPoster(goods, {
    url: getCompressPicture(goods.defaultPic ?? '', 'download', { noWatermark: true }),
    price: goods.originalPrice || goods.tradePrice,
    note: retailNote(goods.retailPriceFactory),
    labels: [goods.hasMemberDiscount && '会员折扣', goods.hasPointDiscount && '积分抵现'],
  })

export function shareFlashSaleMainQrCode(goods: FlashSaleGoods): PosterLayout {
  const { defaultPic, retailPriceArea: retail = 0, flashSaleGoodsCount: count } = goods
  const price = goods.lowestFlashGoodsPrice ?? goods.tradePrice ?? 0
  const saving =
    price === HIDDEN_PRICE || retail === HIDDEN_PRICE ? 0 : toBig(retail).minus(price).toNumber()
  const takesPoints = goods.isActivitiedPointAsDiscount || goods.isActivitiedPointAsmount
  return offerPoster(goods, {
    url: defaultPic ? getCompressPicture(defaultPic) : PLACEHOLDER_PICTURE,
    price,
    note: retailNote(retail) + (saving > 0 ? `  立省 ${priceText(saving)}` : ''),
    labels: [
      count ? `秒杀限量${count}件` : '限时秒杀',
      goods.isActivitiedPoint && '送积分',
      takesPoints && '积分抵现',
    ],
  })
}
