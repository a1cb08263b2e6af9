import { getUserAccResource } from '@/foundation/core/appContext'

/** Whether the user is told what goods cost: by the purchases, or by the goods themselves. */
export const seesPrices = () =>
  getUserAccResource('purchaseOrderPurchasePrice') || getUserAccResource('goodsManPurchasePrice')
