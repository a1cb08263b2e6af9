import { showConfirm } from '@/foundation/platform'

const NOT_ALL_THROUGH = {
  in: '采购单中还有商品没有入库，退货会从现有库存中扣减。不再到货的商品：全部没有收到时可撤销采购单，部分没有收到时请先全部入库，再退回没有收到的部分。是否继续？',
  out: '销售单中还有商品没有出库，退货会增加现有库存。没有发出的商品请改单减少，全部没有发出时可撤销销售单；不能改单的，请先全部出库再退货。是否继续？',
}

/**
 * Asks before an order whose goods still wait at the warehouse becomes a return: that would move other
 * stock, and the order would go on waiting for them.
 */
export const mayGoBack = async (way: keyof typeof NOT_ALL_THROUGH, isWaiting: boolean) =>
  !isWaiting || showConfirm(NOT_ALL_THROUGH[way])
