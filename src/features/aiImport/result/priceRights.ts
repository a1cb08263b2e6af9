import { PRICE_RIGHTS } from '@/features/purchases/kinds'
import { getUserAccResource } from '@/foundation/core/appContext'
import { isReturned } from '../rules/orderOfRows'
import type { RecognisedRow } from '../types'

/** Whether she is told what goods cost. An import knows that from their records alone. */
export const seesGoodsPrices = () => getUserAccResource('goodsManPurchasePrice')

export const mayChangePrice = (row: Pick<RecognisedRow, 'quantity'>) =>
  getUserAccResource(PRICE_RIGHTS[isReturned(row) ? 'purchaseReturn' : 'purchase'].price)
