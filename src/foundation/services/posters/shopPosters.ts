/*
 * Describes shop posters as plain data, a size and a list of shapes, without drawing anything.
 * Most builders hand a background and a fixed frame of positions to `framed`, which adds the
 * shop's logo, name and code. The two modal builders do so only when they get a template and
 * otherwise describe a code alone. The last builder returns an `arrange` function instead, because
 * its height depends on a `top` that is known only later.
 */
import {
  titleLines,
  type Poster,
  type PosterLayout,
  type Square,
  type TextShape,
} from '@/foundation/widgets/poster/layout'
import album from './backgrounds/album.svg'
import albumWithSlogan from './backgrounds/albumWithSlogan.svg'
import consumeRecord from './backgrounds/consumeRecord.svg'
import memberCard from './backgrounds/memberCard.svg'
import { shopAtFoot, titleAt } from './goodsPosters'

export interface PosterShop {
  logoUrl: string
  shopName: string
  /** The text of the QR code. */
  QRCodeUrl?: string
  /** The mini-program code. With one that loads, the poster carries no QR code. */
  wxaqrcodeUrl?: string
}

export interface PosterTemplate {
  showOrder: number
  name?: string
  backgroundUrl: string
  shopNameColor?: string
}

/** Where logo, name and code stand on a background. */
interface Frame {
  size: readonly [width: number, height: number]
  logo: Square
  name: Omit<TextShape, 'kind' | 'text'>
  code: Square
}

/**
 * `name` is spread last, so a frame can replace the centred alignment and the width limit, which
 * is 934.4 on a poster 1168 wide. The code shape carries both the QR text and the mini-program
 * address; nothing is chosen between them here.
 */
function framed(background: string, { size, logo, name, code }: Frame, shop: PosterShop): Poster {
  const [width, height] = size
  return {
    width,
    height,
    shapes: [
      { kind: 'picture', url: background, box: [0, 0, width, height] },
      { kind: 'logo', url: shop.logoUrl, square: logo },
      { kind: 'text', text: shop.shopName, align: 'center', maxWidth: width * 0.8, ...name },
      { kind: 'code', text: shop.QRCodeUrl, url: shop.wxaqrcodeUrl, square: code },
    ],
  }
}

/**
 * Logo, name and code share one centre line at half the width: 504 + 160 / 2 = 584 and 384 + 400 /
 * 2 = 584. Whoever changes a side length must move its left edge too.
 */
const albumFrame = (nameSize: number): Frame => ({
  size: [1168, 1902],
  logo: [504, 160, 160],
  name: { at: [584, 380], size: nameSize, colour: '#2E2E2E' },
  code: [384, 1000, 400],
})

export const wechatShopAlbumQrCode = (shop: PosterShop) =>
  framed(albumWithSlogan, albumFrame(36), shop)

export const shopAlbumQrCode = (shop: PosterShop, hasSlogan: boolean) =>
  framed(hasSlogan ? albumWithSlogan : album, albumFrame(47), shop)

/**
 * Only the background and the name's colour are taken from the template. The positions are fixed
 * for 1136 by 1440, so a background of other proportions does not shift them. An empty colour
 * falls back to black just as a missing one does.
 */
function onTemplate({ backgroundUrl, shopNameColor }: PosterTemplate, shop: PosterShop): Poster {
  const name = { at: [568, 270], size: 52, isBold: true, colour: shopNameColor || '#000' } as const
  const frame: Frame = { size: [1136, 1440], logo: [500, 75, 140], name, code: [438, 1045, 260] }
  return framed(backgroundUrl, frame, shop)
}

/** A template with the mini-program code; without a template, the code alone. */
export const wechatShopAlbumModalQrCode = (shop: PosterShop, template?: PosterTemplate): Poster =>
  template
    ? onTemplate(template, shop)
    : {
        width: 468,
        height: 600,
        shapes: [{ kind: 'code', url: shop.wxaqrcodeUrl, square: [124, 200, 200] }],
      }

/** The same with the QR code of the shop's link. */
export const shopAlbumModalQrCode = (shop: PosterShop, template?: PosterTemplate): Poster =>
  template
    ? onTemplate(template, { ...shop, wxaqrcodeUrl: undefined })
    : {
        width: 234,
        height: 300,
        shapes: [{ kind: 'code', text: shop.QRCodeUrl, square: [67, 100, 100] }],
      }

/**
 * The code fills the whole canvas, so the description itself leaves no margin around it.
 */
export const bareQrCode = (text?: string): Poster => ({
  width: 400,
  height: 400,
  shapes: [{ kind: 'code', text, square: [0, 0, 400] }],
})

const CONSUME_RECORD: Frame = {
  size: [600, 768],
  logo: [262, 86, 80],
  name: { at: [300, 206], size: 28, family: 'PingFangSC-Medium', colour: '#2E2E2E' },
  code: [244, 444, 120],
}

export const visitorConsumeRecord = (shop: PosterShop) =>
  framed(consumeRecord, CONSUME_RECORD, shop)

const MEMBER_CARD: Frame = {
  size: [750, 1100],
  logo: [315, 80, 120],
  name: { at: [375, 260], size: 36, isBold: true, colour: '#f6dfae' },
  code: [235, 620, 280],
}

/** With the mini-program code, or else the QR code of the page on which the card is taken. */
export const memberCardPhotoAlbum = (shop: PosterShop) => framed(memberCard, MEMBER_CARD, shop)

/** A picture with a title, over the shop and its code. */
export function wechatShopPosterQrCode(shop: PosterShop, imgUrl: string, title = ''): PosterLayout {
  // Line breaks and runs of blanks become single spaces before the title is split. An empty title
  // gives no lines, and so no band.
  const lines = title ? titleLines(title.replace(/\s+/g, ' '), 20) : []
  const band = 65 * lines.length
  return {
    url: imgUrl,
    width: 750,
    // Everything hangs from `top`. With 750 and a title of two lines, the band is 130 and the
    // height 750 + 130 + 260 = 1140. The title is then placed at 839, and the code reaches from
    // 900 to 1120, which leaves 20 below it.
    arrange(top) {
      const height = top + band + 260
      const code = { text: shop.QRCodeUrl, url: shop.wxaqrcodeUrl }
      return {
        height,
        shapes: [
          ...titleAt(lines, 24, top + band / 2 + 24),
          { kind: 'text', text: '长按识别，查看更多', at: [24, height - 120], size: 28 },
          ...shopAtFoot(height, shop.logoUrl, shop.shopName),
          { kind: 'code', ...code, square: [500, height - 240, 220] },
        ],
      }
    },
  }
}
