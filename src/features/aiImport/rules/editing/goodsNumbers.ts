import { GOODS_SN_FAULT, isValidGoodsSn } from '@/domain/goods/rules/draft/goodsCodes'
import type { ImportItem, ImportSku } from '../../types'
import { getNeedGoodsSnInfo } from '../skus'
import { withSkus } from './rowLinks'

/** The number of goods without specs. Those that are stored keep theirs. */
export const withGoodsSn = (item: ImportItem, goodsSn: string): ImportItem =>
  withSkus(
    { ...item, goodsSn },
    item.goodsRelationType || item.skuEnable
      ? item.skuList
      : item.skuList.map((sku) => (sku.isNew ? { ...sku, goodsSn } : sku)),
  )

/** Numbers for the spec combinations that have none, in their order. */
export const withNumbers = (
  item: ImportItem,
  keys: readonly string[],
  goodsSns: readonly string[],
) =>
  withSkus(
    item,
    item.skuList.map((sku) => {
      const place = keys.indexOf(sku.propertyKey ?? '')
      return sku.goodsSn || place < 0 ? sku : { ...sku, goodsSn: goodsSns[place] ?? '' }
    }),
  )

/** Of goods without specs. */
export const goodsSnOf = ({ goodsSn, skuList }: Pick<ImportItem, 'goodsSn' | 'skuList'>) =>
  goodsSn || (skuList[0]?.goodsSn ?? '')

/** A number that was typed before there was a SKU to bear it is the goods' number all the same. */
export const withTypedNumber = (item: ImportItem): ImportItem =>
  item.skuEnable || item.goodsRelationType ? item : withGoodsSn(item, goodsSnOf(item))

/** Why the item cannot be taken over. Prices are not required. */
export function findItemFault(item: ImportItem): string | undefined {
  if (!item.goodsName.trim()) return '请输入商品名称'
  const lacksNumber = item.skuEnable
    ? getNeedGoodsSnInfo(item).needGoodsSnKeys.length > 0
    : !goodsSnOf(item)
  if (lacksNumber) return '请输入货号'
  const stored = item.relationGoodsList.map(({ goodsSn }) => goodsSn)
  const isRefused = ({ goodsSn }: ImportSku) =>
    !isValidGoodsSn(goodsSn) && !stored.includes(goodsSn)
  return item.skuList.some(isRefused) ? GOODS_SN_FAULT : undefined
}
