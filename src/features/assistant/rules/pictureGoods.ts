/*
 * Rules for goods found by picture: their price text, the order of the results, the notice after
 * an upload and whether an order refuses batches. All but the last depend on their arguments
 * alone; that one also reads the AppContext.
 */
import { priceRangeText } from '@/domain/goods/rules/priceRange'
import { AppContext } from '@/foundation/core/appContext'
import type { PictureGoods } from '../pictureSearch/pictureTypes'

type Prices = Pick<PictureGoods, 'tradePrice' | 'skuMinTradePrice' | 'skuMaxTradePrice'>

export function getGoodsPrice({
  tradePrice,
  skuMinTradePrice: min,
  skuMaxTradePrice: max,
}: Prices): string {
  // Compared with undefined because 0 is a valid end of a range.
  const isRange = min !== undefined && max !== undefined && min !== max
  return isRange ? priceRangeText(min, max) : priceRangeText(tradePrice)
}

export type ResultColumn = '' | 'spuName' | 'tradePrice'

/**
 * Plain comparison by character code, not by the rules of a language.
 */
const compare = <Value>(a: Value, b: Value) => (a < b ? -1 : Number(a > b))

/** Without a column the search's own order stays. */
export function sortResults<Goods extends Pick<PictureGoods, 'spuName' | 'tradePrice'>>(
  goodsList: readonly Goods[],
  { sidx, sord }: { sidx: ResultColumn; sord: string },
): Goods[] {
  if (!sidx) return [...goodsList]
  // Any order other than asc sorts downwards.
  const sign = sord === 'asc' ? 1 : -1
  // Goods without a trade price sort as if it were 0.
  const valueOf = (goods: Goods) => (sidx === 'spuName' ? goods.spuName : (goods.tradePrice ?? 0))
  // Sorts a copy, since sort works in place and the caller's list is readonly.
  return [...goodsList].sort((a, b) => sign * compare(valueOf(a), valueOf(b)))
}

/** What became of an upload of that many goods. */
export function uploadNotice(count: number, lacking: number): string {
  // For 10 goods with 3 lacking, 7 are uploading; a part whose count is 0 is left out of the
  // notice.
  const uploading = count - lacking
  return [
    lacking > 0 && `${lacking}个商品因缺少图片上传失败`,
    uploading > 0 &&
      `${uploading}个商品图片正在上传中，预计5-15分钟后可上传完成；如上传中的图片上传失败，会以系统通知的方式进行通知。`,
  ]
    .filter(Boolean)
    .join('，')
}

const HOME_TEXTILES = [102, 35659]

/** The shell's pages for orders of home textiles know no batches. */
export const refusesBatches = (isMadeToOrder: boolean) =>
  isMadeToOrder && !!AppContext.goMicroApp && HOME_TEXTILES.includes(Number(AppContext.industryId))
