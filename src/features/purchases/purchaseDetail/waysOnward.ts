/*
 * Lists the documents that a shown purchase or return can be copied into: return, purchase, sale
 * and stock transfer. Each target brings its editor, the rights that go with it and a function
 * that makes the parameters. That function runs late, so its checks can still answer undefined
 * instead of a copy.
 */
import { copyItem } from '@/domain/documents/detail/copyItem'
import { mayGoBack } from '@/domain/documents/detail/mayGoBack'
import { GOODS_TRADE_TYPE } from '@/domain/lines/rules/types'
import { SALE } from '@/features/sales/orderKinds'
import type { SaleEditParams } from '@/features/sales/additions'
import { checkRight } from '@/foundation/platform'
import type { ScreenParams } from '@/foundation/platform/screens'
import { PURCHASE, PURCHASE_RETURN, type PurchaseKind } from '../kinds'
import type { PurchaseEditParams } from '../additions'
import { waitingStatus } from '../rules/savedPurchases'
import type { PurchaseDetail } from '../types'

function asSale({ order, orderGood }: PurchaseDetail): SaleEditParams {
  // The fields after the spread replace what the purchase line had, so the sale starts as
  // wholesale, with no gift, no remark and nothing delivered.
  const goodsGroup = orderGood.map((line) => ({
    ...line,
    type: GOODS_TRADE_TYPE.WHOLESALE,
    isGift: 0 as const,
    goodsRemark: '',
    outNumber: 0,
    outUnitNumber: 0,
  }))
  // Of the order only the depot goes along; supplier, costs and payment stay behind.
  return { copyOrder: { order: { depotId: order.depotId, orderFrom: 'purchaseEdit' }, goodsGroup } }
}

/** A purchase can become a return, and a return a purchase. */
export function copyPurchaseItem(kind: PurchaseKind, detail?: PurchaseDetail) {
  if (!detail) return undefined
  const { order, orderGood: goodsGroup } = detail
  // Goods still waiting matter only for a purchase; for a return this is false.
  const isWaiting = !kind.isReturn && !!waitingStatus(kind, order)
  return copyItem(
    ...[PURCHASE_RETURN, PURCHASE].map(({ texts, states, rights, isReturn }) => ({
      name: texts.name,
      editor: states.editor(),
      rights: [rights.edit],
      // Only the return target asks mayGoBack; a copy into a purchase goes straight through.
      params: async (): Promise<PurchaseEditParams | undefined> =>
        !isReturn || (await mayGoBack('in', isWaiting))
          ? { copyOrder: { order, goodsGroup } }
          : undefined,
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
      // Viewing transfers and making one are separate rights; the second is checked here, with an
      // alert. The purchase's depot becomes the one that goods leave.
      params: (): ScreenParams['eventmenu.storeTransferEdit'] | undefined =>
        checkRight('storeTransferOrder', { alert: '没操作调拨单的权限' })
          ? { copyOrder: { order: { outStorehouseId: order.depotId }, goodsGroup } }
          : undefined,
    },
  )
}
