import { copyItem } from '@/domain/documents/detail/copyItem'
import { GOODS_TRADE_TYPE } from '@/domain/lines/rules/types'
import { SALE } from '@/features/sales/orderKinds'
import type { SaleEditParams } from '@/features/sales/additions'
import { checkRight, showConfirm } from '@/foundation/platform'
import type { ScreenParams } from '@/foundation/platform/screens'
import { PURCHASE, PURCHASE_RETURN, type PurchaseKind } from '../kinds'
import type { PurchaseEditParams } from '../additions'
import { waitingStatus } from '../rules/savedPurchases'
import type { PurchaseDetail } from '../types'

function asSale({ order, orderGood }: PurchaseDetail): SaleEditParams {
  const goodsGroup = orderGood.map((line) => ({
    ...line,
    type: GOODS_TRADE_TYPE.WHOLESALE,
    isGift: 0 as const,
    goodsRemark: '',
    outNumber: 0,
    outUnitNumber: 0,
  }))
  return { copyOrder: { order: { depotId: order.depotId, orderFrom: 'purchaseEdit' }, goodsGroup } }
}

const NOT_ALL_HERE =
  '采购单中还有商品没有入库，退货会从现有库存中扣减。没有收到的商品请不要退货，可撤销采购单。是否继续？'

/** A purchase can become a return, and a return a purchase. */
export function copyPurchaseItem(kind: PurchaseKind, detail?: PurchaseDetail) {
  if (!detail) return undefined
  const { order, orderGood: goodsGroup } = detail
  /** What never came would go back out of other stock, and the purchase still waits for it. */
  const mayGoBack = () => kind.isReturn || !waitingStatus(kind, order) || showConfirm(NOT_ALL_HERE)
  return copyItem(
    ...[PURCHASE_RETURN, PURCHASE].map(({ texts, states, rights, isReturn }) => ({
      name: texts.name,
      editor: states.editor(),
      rights: [rights.edit],
      params: async (): Promise<PurchaseEditParams | undefined> =>
        !isReturn || (await mayGoBack()) ? { copyOrder: { order, goodsGroup } } : undefined,
    })),
    {
      name: SALE.texts.name,
      editor: SALE.states.editor(),
      rights: [SALE.rights.edit],
      params: () => asSale(detail),
    },
    {
      name: '调拨单',
      editor: 'eventmenu.storeTransferEdit',
      rights: ['storeTransferOrderView'],
      params: (): ScreenParams['eventmenu.storeTransferEdit'] | undefined =>
        checkRight('storeTransferOrder', { alert: '没操作调拨单的权限' })
          ? { copyOrder: { order: { outStorehouseId: order.depotId }, goodsGroup } }
          : undefined,
    },
  )
}
