import { cut, parseBig, toNumber } from '@/foundation/core/numbers/exact'
import type { Figure, GoodsSpuInfo } from '../../types'
import { findRepeats, GOODS_SN_FAULT, isValidGoodsSn } from './goodsCodes'
import { type GoodsDraft, skusOf } from './goodsDraft'
import { isSet } from '../unitPrices'

/** A typed figure, cut to its places and held to `max`. An empty field stays empty. */
export function fixedInputMaxNumber(typed: Figure, max: number, places: number): Figure {
  const value = parseBig(typed)
  return value ? Math.min(cut(value.abs(), places), max) : ''
}

function isReversed(low?: Figure | null, high?: Figure | null): boolean {
  return isSet(low) && isSet(high) && toNumber(low) > toNumber(high)
}

/** Whether some of them could not be sold at their own sale price. One of 0 is agreed at each sale. */
export const hasSalePriceBelowLowest = ({ goodsSkuInsertDTOList }: GoodsSpuInfo): boolean =>
  goodsSkuInsertDTOList
    .flatMap(({ unitList }) => unitList)
    .some(
      ({ salePrice, lowestTradePrice }) =>
        toNumber(salePrice) > 0 && isReversed(lowestTradePrice, salePrice),
    )

/** What to tell the user of a draft that cannot be saved. SKUs may still lack their numbers. */
export function findDraftFault(draft: GoodsDraft): string | undefined {
  const { good, goodsExtra, multSpecIsOpen } = draft
  const goodsSns = skusOf(draft).map((sku) => sku.goodsSn.trim())
  const [repeated] = findRepeats(goodsSns)
  if (!good.name.trim()) return '请输入商品名称'
  if (goodsSns.length === 0) return '请选择规格！'
  if (!multSpecIsOpen && !goodsSns[0]) return '请输入货号'
  if (!goodsSns.every(isValidGoodsSn)) return GOODS_SN_FAULT
  if (repeated) return `货号重复：${repeated}`
  if (isReversed(good.warnNumberLow, good.warnNumberTop)) return '库存下限不能大于库存上限'
  if (isReversed(goodsExtra.startingAge, goodsExtra.endAge)) return '起始年龄不能大于截止年龄'
  return undefined
}
