import { AppContext } from '@/foundation/core/appContext'

/** What each page of the mini program is told, beside the company and whoever shares it. */
interface Pages {
  /** The micro-shop's first page. */
  index: object
  /** `goodsId` is the goods' id in the micro-shop, its `commodityId`. */
  goodsDetail: { goodsId: number; flashSaleId?: number }
  goodsPost: { goodsPostId: number }
  shopPost: object
  /** Where a customer takes the member card. With `shareModal` the page offers to share it on. */
  receiveCard: { shareModal?: true }
  couponDetail: { couponId: number }
  /** The customer's own coupons. */
  myCoupon: object
  /** Where customers order the goods of a batch share, at its prices. */
  selfHelpOrder: {
    startParam: { quotationId: number | string; uuid: string; source: 'App' }
  }
  searchAlbum: { startParam: { ablumSearchKey: string; ablumCid: number } }
}

const ORDER = [
  'goPage',
  'shareModal',
  'cid',
  'goodsId',
  'goodsPostId',
  'salerId',
  'flashSaleId',
  'couponId',
  'startParam',
]

/** The path of a card. Customers who come by it are credited to the user. */
export function pagePath<Page extends keyof Pages>(goPage: Page, parameters?: Pages[Page]): string {
  const { cid, userId: salerId } = AppContext.mainUserConfig ?? {}
  const values: Record<string, unknown> = { goPage, cid, salerId, ...parameters }
  const pairs = ORDER.filter((name) => values[name] !== undefined).map((name) => {
    const value = values[name]
    const text = typeof value === 'object' ? JSON.stringify(value) : String(value)
    return `${name}=${encodeURIComponent(text)}`
  })
  return `pages/start/index?${pairs.join('&')}`
}
