/*
 * Settles which logo and shop name stand for the member card and lays out the picture that goes
 * with an invitation. cardNames makes the choice, and invitationPicture turns its result into
 * plain shapes with fixed places, leaving the painting to the caller. Shapes are listed from back
 * to front, so the two fills come before the logo and texts.
 */
import type { MemberCard } from '@/features/clients/memberCard/types'
import { AppContext } from '@/foundation/core/appContext'
import defaultLogo from '@/foundation/services/pictures/logo.svg'
import type { PosterShop } from '@/foundation/services/posters/shopPosters'
import { withScheme } from '@/foundation/services/slots/api'
import type { Poster } from '@/foundation/widgets/poster/layout'

type Names = Pick<PosterShop, 'logoUrl' | 'shopName'>

/** The card's own logo and name stand before the company's. */
export function cardNames(card?: MemberCard): Names {
  // The choices use || and not ??, so an empty logo or name also falls through to the next one.
  const { logo, comName } = AppContext.mainCompany ?? {}
  return {
    logoUrl: withScheme(card?.shopLog) || logo || defaultLogo,
    shopName: card?.shopName || comName || '我的店铺',
  }
}

/** The picture of the invitation in a chat, 5 : 4. */
export const invitationPicture = ({ logoUrl, shopName }: Names): Poster => ({
  width: 500,
  height: 400,
  shapes: [
    { kind: 'fill', box: [0, 0, 500, 400], colour: '#124346' },
    { kind: 'fill', box: [50, 50, 400, 230], colour: '#f6dfae' },
    { kind: 'logo', url: logoUrl, square: [74, 74, 64] },
    {
      kind: 'text',
      text: shopName,
      at: [154, 116],
      size: 28,
      isBold: true,
      colour: '#5c4310',
      maxWidth: 276,
    },
    { kind: 'text', text: '会员卡', at: [74, 246], size: 44, colour: '#5c4310', isBold: true },
    {
      kind: 'text',
      text: '领卡即享会员权益',
      at: [250, 344],
      size: 28,
      colour: '#f6dfae',
      align: 'center',
    },
  ],
})
