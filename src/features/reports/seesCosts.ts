import { getUserAccResource } from '@/foundation/core/appContext'

/** Without it, neither costs nor profits arrive. */
export const seesCosts = () => getUserAccResource('goodsManPurchasePrice')
