/*
 * Gathers the state and actions of the detail screen that purchases and purchase returns share.
 * The screen's name decides the kind, the kind decides how the document is loaded, and the loaded
 * document feeds the lines, serial numbers, balance, pictures and names. Those extras come in
 * after the document, so each has to be usable while it is still undefined. The menu is put
 * together from the same state whenever it is asked for.
 */
import { computed } from 'vue'
import { setting } from '@/domain/company/settings'
import type { LineExtras } from '@/domain/documents/detail/lineExtras'
import { useBesides } from '@/domain/documents/detail/useBesides'
import { useDocumentPrinting } from '@/domain/documents/detail/useDocumentPrinting'
import { confirmRevoke, useRevoke } from '@/domain/documents/detail/useRevoke'
import { useShownDocument } from '@/domain/documents/detail/useShownDocument'
import { useSortedGoods } from '@/domain/documents/detail/useSortedGoods'
import { useStoreAtOnce } from '@/domain/documents/detail/useStoreAtOnce'
import { operationRecordsItem } from '@/domain/documents/operationRecords/operationRecordsItem'
import { storedPictures } from '@/domain/documents/picturesApi'
import { knownTotal } from '@/domain/documents/rules/savedDocuments'
import { getSupplierBalance } from '@/features/suppliers/api'
import { lbMoney } from '@/foundation/core/numbers/money'
import { useScreen, withSpinner } from '@/foundation/platform'
import { storeInItems, storeOutItems } from '@/features/stock/storeLinks'
import { showGoodImage } from '@/domain/goods/showGoodImage'
import { unlessFailed } from '@/foundation/core/http'
import { getPurchase, getPurchaseSerialNos, PURCHASE_PICTURE_PATHS, serialTypeOf } from '../api'
import { kindOfState } from '../kinds'
import { asTold, waitingStatus } from '../rules/savedPurchases'
import type { PurchaseDetail } from '../types'
import { namesOf } from './purchaseFacts'
import { usePublishing } from './usePublishing'
import { copyPurchaseItem } from './waysOnward'
import { getReturnsSince, wayBackOf } from '../returnsSince'

/** What has gone back to the supplier already would leave the stock a second time. */
async function askOfReturned(purchase: PurchaseDetail): Promise<object | undefined> {
  // A failed lookup counts as no returns, so the question below is not asked then.
  const returns = (await withSpinner(unlessFailed(getReturnsSince(purchase.order)))) ?? []
  const question =
    '这张采购单的商品此后可能已退给供应商。如已退货，撤销会重复扣减库存和账款，是否继续？'
  const mayCountTwice = wayBackOf(purchase.orderGood, returns).some(({ wentBack }) => wentBack > 0)
  // An object lets the revocation go on, undefined stops it. The user is asked only if some line
  // has a quantity that went back.
  return !mayCountTwice || (await confirmRevoke(question)) ? {} : undefined
}

export function usePurchaseDetail() {
  const screen = useScreen<'eventmenu.purchaseDetail'>()
  const kind = kindOfState(screen.name)
  const shown = useShownDocument(kind, (purchaseSn) => getPurchase(kind, purchaseSn))
  const { ordersSn, detail, order, isBooked } = shown
  const goods = useSortedGoods(() => detail.data.value?.orderGood.map(asTold))
  const printing = useDocumentPrinting(shown)
  // The check runs when the revocation is asked for, not when the screen opens. A return skips it,
  // and without a loaded document the answer is undefined.
  const revokeItem = useRevoke(shown, async () => {
    const purchase = detail.data.value
    return purchase && !kind.isReturn ? askOfReturned(purchase) : {}
  })
  const publishing = usePublishing(shown, screen.params.formPage === 'purchaseEdit')

  // The lookup needs the lines, so it hangs on the loaded detail; until it answers, the extras
  // below show an empty list of serial numbers.
  const { data: serialNos } = useBesides(detail.data, ({ orderGood }) =>
    getPurchaseSerialNos(kind, ordersSn, orderGood),
  )
  const extras = computed((): LineExtras<ReturnType<typeof asTold>> => ({
    showPictures: showGoodImage,
    hasCents: true,
    serialNos: { ordersSn, type: serialTypeOf(kind), rows: serialNos.value ?? [] },
  }))

  // Beside what was owed before, it would tell what the purchase came to.
  const { data: balance } = useBesides(
    order,
    (shown) => knownTotal(shown) !== undefined && getSupplierBalance(shown.supplierId),
  )
  // The sign picks the wording and the amount is shown without it: 50 reads as owed to the
  // supplier, -50 as 50 owed by him. Zero and a balance not yet known both give an empty text.
  const balanceText = computed(() => {
    const owed = balance.value
    return owed ? `${owed > 0 ? '欠供应商' : '供应商欠我'} ${lbMoney(Math.abs(owed))}` : ''
  })

  const storeIn = useStoreAtOnce(shown, 'in', '/admin/inner/orders/purchase/inStoreByOneTime.ac')
  /** Whoever is not told whether goods still wait can try. */
  const storeInItem = () =>
    isBooked.value &&
    !kind.isReturn &&
    order.value?.storeStatus === undefined &&
    setting('woutOrWinStore') && { text: '全部入库', icon: 'logistics', run: storeIn }

  // Stays undefined until the order is there; the menu turns it into a plain boolean.
  const waiting = computed(() => order.value && waitingStatus(kind, order.value))
  // A return takes goods out of the depot, a purchase brings them in, so the links differ.
  const storeItems = kind.isReturn ? storeOutItems : storeInItems

  // A function, so that each call reads the current booking state and detail. Entries that do not
  // apply are left as gaps, not filtered out here.
  const menu = () => [
    copyPurchaseItem(kind, detail.data.value),
    storeInItem(),
    ...(isBooked.value ? storeItems(ordersSn, !!waiting.value) : []),
    ...publishing.items(),
    ...printing.items,
    operationRecordsItem(ordersSn),
    revokeItem(),
  ]

  return {
    shown,
    goods,
    extras,
    printing,
    publishing,
    pictures: useBesides(order, ({ id }) => storedPictures(PURCHASE_PICTURE_PATHS, id).list()).data,
    names: useBesides(order, namesOf).data,
    balanceText,
    waiting,
    storeIn,
    menu,
  }
}
