import { AppContext } from '@/foundation/core/appContext'
import { getShopAddress } from '@/foundation/services/sharing/shopLinks'

/** The page of one commodity in the shop, credited to the user. */
export function shopAddressForShare(commodityId = 0): string {
  const { cid = 0, userId } = AppContext.mainUserConfig ?? {}
  const address = getShopAddress(cid)
    .replace('index', 'commodityInfo')
    .replace('isSalerId', String(userId))
  const mark = address.includes('?') ? '&' : '?'
  return `${address}${mark}id=${commodityId}&salerId=${userId}`
}
