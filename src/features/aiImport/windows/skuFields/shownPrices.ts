import { isSet } from '@/domain/goods/rules/unitPrices'
import { getUserAccResource } from '@/foundation/core/appContext'
import { toNumber } from '@/foundation/core/numbers/exact'
import { PRICE_KEYS } from '../../rules/skus'
import type { Figure } from '../../types'

/** What goods cost is not for everyone. */
export const shownPriceKeys = () =>
  PRICE_KEYS.filter((key) => key !== 'factoryPrice' || getUserAccResource('goodsManPurchasePrice'))

/** A price as a field holds it. */
export const fieldPrice = (price: Figure) => (isSet(price) ? toNumber(price) : null)
