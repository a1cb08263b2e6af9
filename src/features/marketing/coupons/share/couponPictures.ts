/*
 * Describes two pictures as lists of shapes at fixed coordinates and has paintPoster turn them
 * into images: a card for a chat and a tall poster in a chosen colouring. The order of the shapes
 * matters, as the white panel lies on the ground and the texts lie on the panel. A card depends on
 * its title alone, so the latest can be reused, while a poster is painted anew on each call.
 */
import { lbMoney } from '@/foundation/core/numbers/money'
import { DATE, dateFormat } from '@/foundation/core/time/dates'
import { PLACEHOLDER_PICTURE } from '@/foundation/services/pictures/addresses'
import type { Poster, Shape } from '@/foundation/widgets/poster/layout'
import { paintPoster } from '@/foundation/widgets/poster/paintPoster'
import type { PosterGoods } from '../api'
import type { Coupon } from '../types'

const CARD_QUALITY = 0.9

/**
 * The discs have the ground's colour and are centred on the panel's edges, at x 30 and 470, so
 * half of each cuts a notch into it and the panel looks like a ticket.
 */
const card = (shareTitle: string): Poster => ({
  width: 500,
  height: 400,
  shapes: [
    { kind: 'fill', box: [0, 0, 500, 400], colour: '#0b5d5e' },
    { kind: 'fill', box: [30, 70, 440, 260], colour: '#fff' },
    { kind: 'disc', circle: [30, 200, 18], colour: '#0b5d5e' },
    { kind: 'disc', circle: [470, 200, 18], colour: '#0b5d5e' },
    { kind: 'text', text: '优惠券', at: [250, 130], size: 32, colour: '#687078', align: 'center' },
    {
      kind: 'text',
      text: shareTitle,
      at: [250, 222],
      size: 54,
      colour: '#077a7b',
      isBold: true,
      align: 'center',
      maxWidth: 380,
    },
    {
      kind: 'text',
      text: '点击立即领取',
      at: [250, 290],
      size: 28,
      colour: '#687078',
      align: 'center',
    },
  ],
})

let lastCard: { shareTitle: string; picture: string } | undefined

/** The picture of a coupon's card in a chat. The latest one is kept for the next share. */
export async function drawCouponWechatShareImg(shareTitle: string): Promise<string> {
  if (lastCard?.shareTitle !== shareTitle) {
    const [picture] = await paintPoster(card(shareTitle), CARD_QUALITY)
    // Nothing is awaited between here and the return, so a call gets its own picture even while
    // another title is being painted. If painting fails, the earlier card stays.
    lastCard = { shareTitle, picture }
  }
  return lastCard.picture
}

/** The colours of ground and figures. */
export const POSTER_KINDS = [
  { value: 'fresh', text: '清新', ground: '#0b5d5e', accent: '#077a7b' },
  { value: 'festive', text: '喜庆', ground: '#b3261e', accent: '#b3261e' },
  { value: 'plain', text: '素雅', ground: '#37474f', accent: '#37474f' },
] as const
export type PosterKind = (typeof POSTER_KINDS)[number]['value']

export interface CouponPoster {
  coupon: Coupon
  shopName: string
  /** The mini program's code, as a picture. */
  code: string
  goods: PosterGoods
}

const GOODS_SIDE = 180

function goodsShapes({ urls, totalCount }: CouponPoster['goods']): Shape[] {
  // Centres the row on the width of 750. Each picture takes its side and a gap of 20, and the gap
  // after the last is given back: three pictures start at (750 - 600 + 20) / 2 = 85, then 285 and
  // 485, and end at 665, which leaves 85 on the right too.
  const left = (750 - urls.length * (GOODS_SIDE + 20) + 20) / 2
  return [
    ...urls.map((url, place): Shape => ({
      kind: 'picture',
      url,
      spare: PLACEHOLDER_PICTURE,
      box: [left + place * (GOODS_SIDE + 20), 560, GOODS_SIDE, GOODS_SIDE],
    })),
    {
      kind: 'text',
      at: [375, 790],
      size: 26,
      text: totalCount === undefined ? '' : `共 ${totalCount} 种商品可用`,
      colour: '#687078',
      align: 'center',
    },
  ]
}

function layOut({ coupon, shopName, code, goods }: CouponPoster, kind: PosterKind): Poster {
  const { ground, accent } = POSTER_KINDS.find(({ value }) => value === kind) ?? POSTER_KINDS[0]
  const { minConsume, benifitAmount, couponName, validBegin, validEnd } = coupon
  // Centres a text on 375, half the poster's width. The limit of 600 leaves 25 free on either side
  // within the panel of 650.
  const middle = (
    text: string,
    y: number,
    size: number,
    colour: string,
    isBold = false,
  ): Shape => ({
    kind: 'text',
    text,
    at: [375, y],
    size,
    colour,
    isBold,
    align: 'center',
    maxWidth: 600,
  })
  // A minimum of 0 means that there is no threshold and is said so, while a missing one leaves the
  // line empty. 100 gives 满100可用.
  const rule = minConsume ? `满${minConsume}可用` : minConsume === 0 ? '无门槛使用' : ''
  const period = [validBegin, validEnd].map((time) => dateFormat(time, DATE)).join(' 至 ')
  // The notches at y 510 fall between the period at 460 and the goods from 560 on, so the upper
  // part reads as the ticket. The code's square is centred as well: 265 + 220 / 2 = 375.
  return {
    width: 750,
    height: 1200,
    shapes: [
      { kind: 'fill', box: [0, 0, 750, 1200], colour: ground },
      middle(shopName, 90, 36, '#fff', true),
      { kind: 'fill', box: [50, 140, 650, 1010], colour: '#fff' },
      { kind: 'disc', circle: [50, 510, 20], colour: ground },
      { kind: 'disc', circle: [700, 510, 20], colour: ground },
      middle(couponName, 220, 36, '#1b1f23', true),
      middle(lbMoney(benifitAmount), 340, 92, accent, true),
      middle(rule, 405, 32, accent),
      middle(period, 460, 26, '#687078'),
      ...goodsShapes(goods),
      { kind: 'code', url: code, square: [265, 830, 220] },
      middle('长按识别小程序码，立即领取', 1105, 28, '#687078'),
    ],
  }
}

export async function drawCouponPoster(poster: CouponPoster, kind: PosterKind): Promise<string> {
  const [picture] = await paintPoster(layOut(poster, kind), 'png')
  return picture
}
