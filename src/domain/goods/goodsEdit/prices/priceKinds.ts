/*
 * Lists the prices that goods can have and decides whether an entered price is carried over to
 * other units. `setPrice` takes that decision from `convertsPrice` unless its caller brings one,
 * and then replaces the holder's `units` with a new value.
 */
import { getUserAccResource } from '@/foundation/core/appContext'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { toNumber } from '@/foundation/core/numbers/exact'
import { priceRangeText } from '../../rules/priceRange'
import {
  enterPrice,
  isSet,
  type PriceEntry,
  type PriceKind,
  type ValuesByUnit,
} from '../../rules/unitPrices'
import type { Figure } from '../../types'
import type { GoodsEditor } from '../editor'

export interface NamedPrice {
  /**
   * A string for the goods' own prices, the category's id for a client price.
   */
  kind: PriceKind
  label: string
}

export const SALE_PRICE: NamedPrice = { kind: 'salePrice', label: '销售价' }

export function ownPrices(): NamedPrice[] {
  const cost: NamedPrice[] = [{ kind: 'factoryPrice', label: '采购价' }]
  return [
    SALE_PRICE,
    ...(getUserAccResource('goodsManPurchasePrice') ? cost : []),
    { kind: 'lowestTradePrice', label: '最低销售价' },
  ]
}

/**
 * Empty until the client categories have been loaded into the editor.
 */
export const clientPrices = (editor: GoodsEditor): NamedPrice[] =>
  editor.clientItems?.map(({ id, name }) => ({ kind: id, label: name })) ?? []

/** A sale or purchase price that is left empty is saved as 0; the others stay unset. */
export const emptyMeansZero = (kind: PriceKind) => kind === 'salePrice' || kind === 'factoryPrice'

/**
 * The client categories' prices stand in one window, and are treated alike. Their first ones are as
 * uneven as the sale prices.
 */
export function convertsPrice(
  { isAutoGetPrice, unevenPrices }: Pick<GoodsEditor, 'isAutoGetPrice' | 'unevenPrices'>,
  kind: PriceKind,
) {
  const isAlike = (uneven: PriceKind) =>
    typeof kind === 'number'
      ? typeof uneven === 'number' || uneven === 'salePrice'
      : uneven === kind
  // A set `isAutoGetPrice`, even false, settles it. Otherwise one uneven price that is alike stops
  // the conversion: uneven sale prices stop it for category 7, but not for `factoryPrice`.
  return isAutoGetPrice ?? ![...unevenPrices()].some(isAlike)
}

export function setPrice(
  editor: GoodsEditor,
  holder: { units: ValuesByUnit },
  entry: PriceEntry,
  converts = convertsPrice(editor, entry.kind),
): void {
  // Without conversion no unit follows, and the others are left to their own prices.
  const followers = converts ? editor.draft.unitList : []
  holder.units = enterPrice(holder.units, entry, followers, ServerConfig.pricePrecision)
}

export function priceRange(prices: Figure[]): string {
  // Unset prices go before the conversion to numbers, so they cannot pull the minimum down. With
  // none left the text is empty, as `Math.min` of nothing is Infinity.
  const set = [...new Set(prices)].filter(isSet).map(toNumber)
  return set.length > 0 ? priceRangeText(Math.min(...set), Math.max(...set)) : ''
}
