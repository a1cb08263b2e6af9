import defaultLogo from '@/foundation/services/pictures/logo.svg'
import type { Poster } from '@/foundation/widgets/poster/layout'

/** The picture of the shop's card in a chat, 5 : 4. */
export const shopCard = ({ title, logo }: { title: string; logo?: string }): Poster => ({
  width: 500,
  height: 400,
  shapes: [
    { kind: 'fill', box: [0, 0, 500, 400], colour: '#e6f8f8' },
    { kind: 'logo', url: logo || defaultLogo, square: [180, 70, 140] },
    {
      kind: 'text',
      text: title,
      at: [250, 282],
      size: 38,
      isBold: true,
      align: 'center',
      maxWidth: 440,
    },
    { kind: 'text', text: '点击进店选货', at: [250, 336], size: 26, align: 'center' },
  ],
})
