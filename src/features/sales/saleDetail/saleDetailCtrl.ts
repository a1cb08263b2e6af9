/*
 * Gathers what the detail screen of a sale or a return works with. The screen's name picks the
 * kind once, and the parts for printing, delivery, refund, revoking, debt and editing are built on
 * the same shown document. Sorting changes only the list on the screen until a print, when
 * beforePrint writes that order to the server. What leaves through sharing, the album or a
 * quotation takes the lines as they are sorted now. The menu is put together anew at each call,
 * from the state of that moment.
 */
import { computed } from 'vue'
import { useBesides } from '@/domain/documents/detail/useBesides'
import { type PrintWay, useDocumentPrinting } from '@/domain/documents/detail/useDocumentPrinting'
import { useRevoke } from '@/domain/documents/detail/useRevoke'
import { useShownDocument } from '@/domain/documents/detail/useShownDocument'
import { type SortedGoods, useSortedGoods } from '@/domain/documents/detail/useSortedGoods'
import { useStoreAtOnce } from '@/domain/documents/detail/useStoreAtOnce'
import { operationRecordsItem } from '@/domain/documents/operationRecords/operationRecordsItem'
import { getTotalAmount } from '@/domain/documents/rules/savedDocuments'
import { hasFinerFigures, quantitiesOf } from '@/domain/lines/rules/savedLines'
import { bluetoothPackeLabel } from '@/domain/printing/BluetoothPrintService'
import { remotePrint } from '@/domain/printing/remote/RemotePrintService'
import { setAliLog } from '@/foundation/core/log'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { dateFormat } from '@/foundation/core/time/dates'
import {
  checkRight,
  defineWindow,
  go,
  showAlert,
  useScreen,
  withSpinner,
} from '@/foundation/platform'
import { groupedItems, type MenuItem, showActions } from '@/foundation/widgets'
import { useShownDelivery } from '@/features/delivery/shownDelivery'
import { saleStoreOutItems } from '@/features/stock/storeLinks'
import { publishGoods } from '@/domain/goods/publishing/publish'
import { getOrder, storedOrderPictures } from '../api'
import { barCodeItem } from '../parts/barCodeItem'
import { customPictureItem } from '../customPicture'
import { queryRelatedOrderSn, updateSaleDtShowOrder } from '../saleList/api'
import { saleLinePolicy } from '../linePolicy'
import { kindOfState } from '../orderKinds'
import { quotedOrder } from '../rules/quotations'
import { storeOutsToRevoke, waitingStatus } from '../rules/savedOrders'
import { useQuotationMaker } from '../useQuotationMaker'
import { useOrderSharing } from '../sharing/useOrderSharing'
import { officialAccountItems, useLogisticsSms } from './clientNotices'
import { useOnlineRefund } from './useOnlineRefund'
import { useOrderDebt } from './useOrderDebt'
import { useRemarkEdit } from './useRemarkEdit'
import { useWaysToEditor } from './useWaysToEditor'
import type { OrderGood } from '../types'
import type { LinePlace } from '../saleList/types'

/** A receipt lists the lines in their saved order. Gives the step that saves it, which never fails. */
function useSavedSort({ lines, isSorted }: SortedGoods<OrderGood>) {
  /** What this entry has saved, which the loaded lines do not show. */
  let savedPlaces: LinePlace[] | undefined
  // Places kept from an earlier entry would carry old lock versions, and would make an unsorted
  // list look as if it had to be saved.
  useScreen().onEnter(() => (savedPlaces = undefined))

  return async function saveSortOrder() {
    // An unsorted list needs no saving unless this entry has already saved a sorted one. In that
    // case the original order must be written back, or the receipt would keep the earlier sorting.
    if (!isSorted.value && !savedPlaces) return
    // After a save the loaded lines still hold their old lock versions, so the versions that the
    // last save returned go first. Before the first save the map is empty and the loaded ones are
    // used.
    const versions = new Map(savedPlaces?.map((place) => [place.id, place.optimisticLockVersion]))
    // Places count from 1 in the order shown: lines with the ids 7 and 3, listed that way, get
    // showOrder 1 and 2.
    const places = lines.value.map(({ id, optimisticLockVersion }, index) => ({
      id,
      showOrder: index + 1,
      optimisticLockVersion: versions.get(id) ?? optimisticLockVersion,
    }))
    // Without an answer the places known before are kept, so their versions are not lost for the
    // next save.
    savedPlaces = (await updateSaleDtShowOrder(places)) ?? savedPlaces
  }
}

/** Shows the order's goods in the cloud album, or leads to the micro-shop's own. */
function albumItem(lines: () => readonly OrderGood[]): MenuItem {
  // The lines come through a function, so what is published is the list at the moment of the tap
  // and not at the time the menu was built.
  async function batchEnableShopPost() {
    if (!checkRight('goodsManEdit')) return
    await publishGoods(lines(), {
      success: '发布成功，赶紧分享相册给客户、下游吧，提升商品曝光~',
    })
  }

  return {
    text: '发布到云相册',
    icon: 'photo-o',
    run: () =>
      showActions([
        { text: '一键发布本单商品', run: batchEnableShopPost },
        { text: '微商城相册', run: () => go('eventmenu.brdShopPhotoAlbum') },
      ]),
  }
}

/**
 * Ways of printing that are not listed here have no text, and logPrint then writes nothing.
 */
const LOGGED_PRINTS: Partial<Record<PrintWay, string>> = {
  print: '销售单打印，单号：',
  choosePrinter: '销售单蓝牙打印，单号：',
}

const askWithStoreOuts = defineWindow(() => import('./StoreOutsQuestion.vue'))

/** Store-outs that were made from a sale go with it, if the user agrees. */
async function askAboutStoreOuts(ordersSn: string) {
  // There are three results. An empty object means that there is nothing to ask and the revoke may
  // go on, isRelatedDestroy takes the store-outs along, and undefined means that the user has
  // refused.
  const outSnList = storeOutsToRevoke(await withSpinner(queryRelatedOrderSn(ordersSn)))
  if (outSnList.length === 0) return {}
  return (await askWithStoreOuts({ outSnList })) ? { isRelatedDestroy: true } : undefined
}

export function useSaleDetail() {
  // The kind is read once, at setup. It decides the item type, the rights and which menu entries a
  // return leaves out.
  const kind = kindOfState(useScreen().name)
  const shown = useShownDocument(kind, (ordersSn) =>
    getOrder(ordersSn, kind.itemType, { isOnlyShown: true }),
  )
  const { ordersSn, detail, order } = shown
  const goods = useSortedGoods(() => detail.data.value?.orderGood, kind)
  const saveSortOrder = useSavedSort(goods)
  // beforePrint is a function declaration, so it can be passed before its place in the code. It
  // reads printing through logPrint, so it must not be called until this line has finished.
  const printing = useDocumentPrinting(shown, beforePrint)
  const delivery = useShownDelivery(shown, {
    policy: { logName: 'SaleDetailCtrl', needsCompany: true },
    editRight: kind.rights.edit,
    withoutWaybill: kind.isReturn,
  })
  // A return is revoked without the questions about delivery and store-outs.
  const revokeItem = useRevoke(shown, kind.isReturn ? undefined : askBeforeRevoke)
  const refund = useOnlineRefund(shown)
  const { editOrder, copyOrderItem } = useWaysToEditor(shown, goods)

  // Undefined until the order is loaded. The goods are replaced by the sorted lines, so that what
  // is shared lists them as the screen does.
  const shared = computed(
    () =>
      detail.data.value && {
        ordersSn,
        type: kind.itemType,
        detail: { ...detail.data.value, orderGood: goods.lines.value },
      },
  )
  const sharing = useOrderSharing(() => shared.value)

  async function askBeforeRevoke() {
    // The flag is the text 'true', not a boolean, so a plain truth test would also accept 'false'.
    // An order with a store-out skips the delivery step; for the others a false answer from it
    // ends the revoke before any store-out is looked up.
    const hasStoreOut = order.value?.isAssociationWout === 'true'
    const goesOn = hasStoreOut || (await delivery.settleBeforeRevoke())
    return goesOn ? askAboutStoreOuts(ordersSn) : undefined
  }

  function logPrint(action?: string) {
    // The time in the key keeps the entries of different prints apart. A count of 0 or none is
    // logged as empty text.
    const key = `sale_order_set_print_counts_${dateFormat(Date.now(), 'yyyy-MM-dd_hh:mm:ss')}`
    if (action)
      setAliLog(key, `${action}${ordersSn}上次打印次数：${printing.printCounts.value || ''}`)
  }

  async function beforePrint(way: PrintWay): Promise<void> {
    logPrint(LOGGED_PRINTS[way])
    // The save is awaited here because a receipt follows the saved order; a print that overtook it
    // would list the lines in the old one.
    await saveSortOrder()
  }

  function remoteprint() {
    logPrint('销售单远程打印，单号：')
    return remotePrint(kind.orderType, ordersSn)
  }

  function printPackageLabel() {
    logPrint('销售单贴包单打印，单号：')
    return bluetoothPackeLabel(ordersSn)
  }

  const makeQuotation = useQuotationMaker()
  const logisticsSmsItem = useLogisticsSms()

  async function generateQuotation() {
    // The alert only informs: once it is closed the quotation is made anyway, with quantities
    // fitted to the current precision.
    if (hasFinerFigures(quantitiesOf(goods.lines.value), saleLinePolicy())) {
      await showAlert('报价单中的数量将按现行小数位调整，请核对')
    }
    // An order that is not loaded, or has no client, gives the client 0 with an empty name.
    const { clientId: val = 0, clientName: text = '' } = order.value ?? {}
    const lines = quotedOrder(goods.lines.value, ServerConfig.quantityPrecision)
    return makeQuotation(lines, { val, text })
  }

  const right = kind.rights.print

  // Entries that do not apply are false. The rights and the loaded order are looked at on each
  // call, so a menu built earlier may be out of date after a change.
  const menu = () => [
    ...(order.value?.isAssociationWout === 'true' ? saleStoreOutItems(ordersSn) : []),
    sharing.menuItem(),
    albumItem(() => goods.lines.value),
    copyOrderItem(),
    !kind.isReturn && { text: '生成报价单', icon: 'balance-list-o', run: generateQuotation },
    ...printing.items,
    delivery.printItem(),
    groupedItems('其他打印', 'guide-o', [
      { text: '远程打印', right, run: remoteprint },
      !kind.isReturn && { text: '贴包单打印', right, run: printPackageLabel },
      !kind.isReturn && barCodeItem(ordersSn),
    ]),
    groupedItems('通知客户', 'bell', [
      !kind.isReturn && logisticsSmsItem(detail.data.value),
      ...officialAccountItems(),
    ]),
    customPictureItem(order.value && getTotalAmount(order.value)),
    operationRecordsItem(ordersSn),
    refund.item(),
    revokeItem(),
  ]

  return {
    shown,
    goods,
    sharing,
    printing,
    delivery,
    pictures: useBesides(order, ({ id }) => storedOrderPictures(id).list()).data,
    debt: useOrderDebt(shown),
    waiting: computed(() => detail.data.value && waitingStatus(detail.data.value)),
    storeOut: useStoreAtOnce(
      shown,
      'out',
      '/admin/inner/sale/outStoreByOneTime.ac',
      delivery.autoSubscribeQuery,
    ),
    editRemark: useRemarkEdit(kind, shown),
    editOrder,
    refund,
    menu,
  }
}
