import { AppContext } from '@/foundation/core/appContext'
import { isDevelopment, isEX } from '@/foundation/core/serverConfig'
import defaultLogo from '@/foundation/services/pictures/logo.svg'
import type { PosterShop } from '@/foundation/services/posters/shopPosters'
import { getCidZsmUrl } from '@/foundation/services/sharing/shopLinks'

/** The company on a poster. Its QR code leads to the shop, and credits the user with who comes. */
export function posterShop(wxaqrcodeUrl?: string): PosterShop {
  const { id = 0, logo, comName } = AppContext.mainCompany ?? {}
  const site = isEX() ? 'ex' : isDevelopment() ? 'dev' : 'cvo'
  const address = getCidZsmUrl(id).replace('cvo', site)
  return {
    logoUrl: logo || defaultLogo,
    shopName: comName || '我的店铺',
    QRCodeUrl: `${address}&salerId=${AppContext.mainUserConfig?.userId}`,
    wxaqrcodeUrl,
  }
}
