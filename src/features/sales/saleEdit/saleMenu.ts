/*
 * Builds the menu of the sale editor. The shared document items come from one helper that knows
 * the order and its unsaved state; the sale adds its own sharing, printing, quotation and coupon
 * entries and sets their order. A condition that fails leaves false or undefined in the list
 * instead of an item, so whoever takes the list must pass over these.
 */
import { setAliLog } from '@/foundation/core/log'
import { dateFormat } from '@/foundation/core/time/dates'
import { editorMenuItems } from '@/domain/documents/editor/menuItems'
import type { SaveFlow } from '@/domain/documents/editor/useSaveFlow'
import type { Unsaved } from '@/domain/documents/editor/useUnsaved'
import { shareSnUrl } from '@/foundation/services/sharing/shareLinks'
import { bluetoothForExpress } from '@/features/delivery/documentWaybill'
import { goBluetoothPrintList, isCloudPrint } from '@/domain/printing/BluetoothPrintService'
import { remotePrint } from '@/domain/printing/remote/RemotePrintService'
import { deleteOrder } from '../api'
import { barCodeItem } from '../parts/barCodeItem'
import { customPictureItem } from '../customPicture'
import { shareOrderExcel } from '../sharing/exportOrder'
import { SALE } from '../orderKinds'
import { isFromShop } from '../rules/savedOrders'
import { goBrdOrderEdit } from '../shopOrderLink'
import { quotedLines } from '../rules/quotations'
import type { QuotationMaker } from '../useQuotationMaker'
import type { OrderParts } from './useOrderParts'

const DELETES_SHOP_ORDER =
  '该销售单由【Brindle】订单转化而来，删除该销售单后将撤销原Brindle订单，是否确认删除？'

/**
 * `deleteQuestion` counts only for an order that did not come from the shop; a shop order has its
 * own warning, because deleting it also revokes the order there.
 */
export function saleMenuItems(
  order: OrderParts & { save: SaveFlow; makeQuotation: QuotationMaker },
  unsaved: Unsaved,
  deleteQuestion?: string,
) {
  function printDraft(sn: string) {
    const key = `sale_order_set_print_counts_${dateFormat(Date.now(), 'yyyy-MM-dd_hh:mm:ss')}`
    // The count is the one from when the order was opened; a missing count or 0 is logged as
    // blank.
    setAliLog(key, `单号：${sn}上次打印次数：${order.opening.saved?.printCounts || ''}`)
    return goBluetoothPrintList({ orderType: SALE.orderType, sn })
  }

  const items = editorMenuItems(order, unsaved)
  const { saved } = order.opening
  return [
    items.newDocument,
    saved &&
      isFromShop(saved) && {
        text: '查看商城订单',
        icon: 'shop-o',
        // The guard on `saved` comes first, so an order that was not opened from a saved one has
        // no shop order to show.
        run: () => goBrdOrderEdit(saved),
      },
    items.scanSettings,
    items.notes,
    !isFromShop(saved) && {
      text: '给客户发优惠券',
      icon: 'coupon-o',
      run: order.offers.giveCoupons,
    },
    {
      text: '生成报价单',
      icon: 'balance-list-o',
      // Lines and client are read when the item is run, while the custom picture item further down
      // gets its total when the menu is built.
      run: () => order.makeQuotation(quotedLines(order.store.lines), order.client.saleClient.value),
    },
    items.shareDraft(order.sharePicture, '微信图片(无商品图)'),
    items.shareDraft((sn) => order.sharePicture(sn, true), '微信图片(有商品图)'),
    items.shareDraft((sn) => shareSnUrl(sn, SALE.orderType)),
    items.shareDraft((sn) => shareOrderExcel(sn, SALE), 'Excel分享'),
    items.printDraft(printDraft),
    items.printDraft(bluetoothForExpress, '快递单打印'),
    !isCloudPrint(SALE.orderType) &&
      items.printDraft((sn) => remotePrint(SALE.orderType, sn), '远程打印'),
    items.draftSn !== undefined && barCodeItem(items.draftSn),
    customPictureItem(order.amounts.totalInvoiceAmount.value),
    items.deleteDraft(
      'wholesaleOrderDelete',
      deleteOrder,
      isFromShop(saved) ? DELETES_SHOP_ORDER : deleteQuestion,
    ),
  ]
}
