/*
 * Leads from a shown sale or return to an editor, either to change that order or to start another
 * document from it. Changing passes the draft state, the retail mode, the user's right and the
 * server's answer, in that order, before the editor replaces the screen. Copying hands copyItem a
 * list of targets, each with a function that builds its editor's parameters. Those functions read
 * the order and its lines when they are called, not when the list is made.
 */
import { copyItem } from '@/domain/documents/detail/copyItem'
import { mayGoBack } from '@/domain/documents/detail/mayGoBack'
import type { ShownDocument } from '@/domain/documents/detail/useShownDocument'
import type { SortedGoods } from '@/domain/documents/detail/useSortedGoods'
import { ORDER_STATE } from '@/domain/documents/types'
import { AppContext } from '@/foundation/core/appContext'
import { SALE_ORDER_TYPE } from '@/foundation/core/constants/saleOrderType'
import { checkRight, showAlert, useScreen, withSpinner } from '@/foundation/platform'
import type { ScreenParams } from '@/foundation/platform/screens'
import { validateOrderEdit } from '../api'
import { saleLinePolicy } from '../linePolicy'
import { SALE, SALE_RETURN } from '../orderKinds'
import type { ReturnEditParams, SaleEditParams } from '../additions'
import { linesToBuy } from '../rules/linesToBuy'
import { hasRepeatedUnit, waitingStatus } from '../rules/savedOrders'
import type { OrderDetail, OrderGood } from '../types'

/** Changing the order and copying it. The editor takes the detail's place. */
export function useWaysToEditor(
  { kind, ordersSn, detail, order }: ShownDocument<OrderDetail>,
  goods: SortedGoods<OrderGood>,
) {
  const { isShown, replaceByName } = useScreen()
  const openEditor = (params: SaleEditParams) => replaceByName(kind.states.editor(), params)

  async function editOrder() {
    const saved = { ordersSn, orderIndustryType: SALE_ORDER_TYPE.DEFAULT.id }
    // A draft goes straight to its editor, so neither the retail mode nor the right nor the server
    // can hold it back.
    if (order.value?.state === ORDER_STATE.draft) return openEditor(saved)
    if (AppContext.isRetailAttributeType) {
      return showAlert('开启零售界面后不允许改单，请至“行业功能配置”检查配置项')
    }
    if (!checkRight(kind.rights.edit)) return
    const { allowed, message = '' } = await withSpinner(validateOrderEdit(ordersSn))
    // The user may have left while the server was asked. Then neither the editor nor the alert may
    // appear over another screen.
    if (!isShown.value) return
    return allowed ? openEditor({ ...saved, isOrderEdit: true }) : showAlert(message)
  }

  // Gives undefined when the retail mode cannot take the lines, and also while no detail is
  // loaded.
  function asSale(): SaleEditParams | undefined {
    const goodsGroup = goods.lines.value
    if (AppContext.isRetailAttributeType && hasRepeatedUnit(goodsGroup)) {
      void showAlert('当前单据存在多条相同单位的商品,不支持复制到零售界面')
      return undefined
    }
    const shown = detail.data.value
    // Only a revoked sale is passed on as corrected, with its whole detail. A return or any other
    // sale is copied with corrected undefined.
    const isRevoked = kind === SALE && shown?.order.state === ORDER_STATE.revoked
    const corrected = isRevoked ? shown : undefined
    return shown && { copyOrder: { order: shown.order, goodsGroup, corrected } }
  }

  // Only the depot and the converted lines go along. The client and the payments stay behind, and
  // both purchase targets share this.
  const asPurchase = () => ({
    saleToPurchase: true,
    copyOrder: {
      order: { depotId: order.value?.depotId },
      goodsGroup: linesToBuy(goods.lines.value, saleLinePolicy().quantityPrecision),
    },
  })

  async function asReturn(): Promise<ReturnEditParams | undefined> {
    const isSale = kind !== SALE_RETURN
    // A return is not asked for its waiting status, and before the detail has loaded the answer is
    // false.
    const isWaiting = isSale && !!detail.data.value && !!waitingStatus(detail.data.value)
    if (!(await mayGoBack('out', isWaiting))) return undefined
    const formPage = isSale ? 'saleDetail' : undefined
    // Read after the question has been answered, so the copy gets the lines as they are by then.
    const goodsGroup = goods.lines.value
    return order.value && { copyOrder: { order: order.value, goodsGroup }, formPage }
  }

  const copyOrderItem = () =>
    copyItem(
      {
        name: SALE_RETURN.texts.name,
        editor: SALE_RETURN.states.editor(),
        rights: [SALE_RETURN.rights.edit],
        params: asReturn,
      },
      {
        name: SALE.texts.name,
        editor: SALE.states.editor(),
        rights: [SALE.rights.edit],
        params: asSale,
      },
      {
        name: '采购单',
        editor: 'eventmenu.purchaseEdit',
        rights: ['approvalConfirmPurchase', 'purchaseOrderSaveDraft'],
        params: asPurchase,
      },
      {
        name: '采购退货单',
        editor: 'eventmenu.purchaseReturnEdit',
        rights: ['purchaseRejectOrderView'],
        params: asPurchase,
      },
      {
        name: '调拨单',
        editor: 'eventmenu.storeTransferEdit',
        rights: ['storeTransferOrderConfirm', 'storeTransferOrderSaveDraft'],
        // Each line is spread into a new object, so the shown lines keep their batchSn.
        params: (): ScreenParams['eventmenu.storeTransferEdit'] => ({
          copyOrder: {
            order: { outStorehouseId: order.value?.depotId },
            // The client has what was sold of a batch, and other goods of its kind move.
            goodsGroup: goods.lines.value.map((line) => ({ ...line, batchSn: undefined })),
          },
        }),
      },
    )

  return { editOrder, copyOrderItem }
}
