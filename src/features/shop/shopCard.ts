/*
 * Paints the picture that stands for the shop in a chat and returns it with its title. drawShop
 * collects the shop's name and the main company's logo, shopCard arranges them on an area of 500
 * by 400, and paintPoster makes the picture.
 */
import { AppContext } from '@/foundation/core/appContext'
import defaultLogo from '@/foundation/services/pictures/logo.svg'
import type { Poster } from '@/foundation/widgets/poster/layout'
import { paintPoster } from '@/foundation/widgets/poster/paintPoster'
import { getShownShop } from './shopRecordApi'

/** The picture of the shop's card in a chat, 5 : 4. */
const shopCard = ({ title, logo }: { title: string; logo?: string }): Poster => ({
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

export async function drawShop(quality: number) {
  // An empty name gets the fallback as well as a missing one, which is also what comes of a shop
  // that could not be read.
  const title = (await getShownShop()).shopName || '我的Brindle'
  const logo = AppContext.mainCompany?.logo
  const [thumb] = await paintPoster(shopCard({ title, logo }), quality)
  return { title, thumb }
}
