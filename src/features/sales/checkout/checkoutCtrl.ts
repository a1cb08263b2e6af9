/*
 * Assembles what the till works with: the parts of a sale from `useOrderParts`, surrounded by
 * saving, holding, the question on leaving, fast payment and the menu. A hold is a draft sale
 * order, so taking one replaces the screen with that stored draft. The calls build on each other:
 * saving needs the unsaved order, and the question on leaving and fast payment need the save.
 */
import { computed, watch } from 'vue'
import { AppContext, getUserAccResource } from '@/foundation/core/appContext'
import { add } from '@/foundation/core/numbers/exact'
import { lbCurrency } from '@/foundation/core/numbers/money'
import { toastHint, useScreen } from '@/foundation/platform'
import { choosePaged, showMenu } from '@/foundation/widgets'
import type { BackupPlace } from '@/domain/documents/editor/backup'
import { rememberChoice } from '@/domain/documents/editor/lastChoices'
import { useLeaveQuestion } from '@/domain/documents/editor/useLeaveQuestion'
import { useFastPayment } from '@/domain/documents/online/useFastPayment'
import { isPartlyPaid } from '@/domain/documents/rules/onlinePays'
import { joinFacts } from '@/foundation/core/text/texts'
import { dateFormat } from '@/foundation/core/time/dates'
import { getTotalAmount } from '@/domain/documents/rules/savedDocuments'
import { ORDER_STATE } from '@/domain/documents/types'
import { saleMenuItems } from '../saleEdit/saleMenu'
import type { SaleOpening } from '../saleEdit/types'
import { useOrderParts } from '../saleEdit/useOrderParts'
import { useQuotationMaker } from '../useQuotationMaker'
import { useUnsavedOrder } from '../editing/useUnsavedOrder'
import { CHECKOUT } from './opening'
import { useCheckoutSave } from './useCheckoutSave'
import { getOrderPage } from '../saleList/api'
import { SALE } from '../orderKinds'
import type { OrderRow } from '../saleList/types'

/** The sale list's drafts, without leaving the till. */
const pickHold = (openSn?: string) =>
  choosePaged<OrderRow>({
    title: '取单',
    placeholder: '单号',
    emptyText: '没有挂单',
    load: (page, ordersSn) => getOrderPage(SALE, { page, ordersSn, state: ORDER_STATE.draft }),
    key: (hold) => hold.ordersSn,
    text: (hold) =>
      joinFacts(lbCurrency(getTotalAmount(hold)), hold.clientName || AppContext.noClientName),
    note: (hold) =>
      joinFacts(dateFormat(hold.businessTime, 'MM-dd hh:mm'), hold.ordersSn, hold.remark),
    selected: openSn,
  })

/** A sale's parts, with the classic picker, holds, and a panel that takes the money. */
export function useCheckout(opening: SaleOpening, place: BackupPlace) {
  const { replace } = useScreen()
  const order = useOrderParts(opening, { kind: CHECKOUT, offersWays: false, pointsGrow: false })
  const { store, saved, amounts } = order
  const unsaved = useUnsavedOrder(order, place)
  const { save, hold } = useCheckoutSave(order, unsaved)
  useLeaveQuestion(order, unsaved, save, '挂单')
  useFastPayment({ ...order, save })

  // Remembers a client only when another one is chosen. Clearing the client, or getting a new
  // object with the same `val`, writes nothing. The watch is not immediate, so the client an order
  // opens with is not written here either.
  watch(order.client.saleClient, (client, before) => {
    if (client.val && client.val !== before.val)
      rememberChoice('wholesaleOrdersList.client', client)
  })

  const makeQuotation = useQuotationMaker()

  async function takeHold() {
    const held = await pickHold(saved.value?.ordersSn)
    // Without a choice, or when the chosen hold is the order already open, the screen stays and
    // the order is not loaded again.
    if (!held || held.ordersSn === saved.value?.ordersSn) return
    // A hold with part of its online payments already collected goes to the screen for partial
    // payments; any other opens in the retail editor.
    const state = isPartlyPaid(held.saleCombinedPays)
      ? 'eventmenu.salePartialPayment'
      : 'eventmenu.saleEditForRetail'
    await replace(state, { ordersSn: held.ordersSn })
  }

  /** Why the amount due is not what the lines come to. */
  const deductionsNote = computed(() => {
    // Lines of 100 with 90 due leave 10, shown as a discount; with 108 due they leave -8, shown as
    // 8 of other charges. The test for 0 needs an exact difference, as a rounding remainder would
    // bring up a note about nothing.
    const less = add(amounts.linesAmount.value, -amounts.totalInvoiceAmount.value)
    if (less === 0) return ''
    return less > 0 ? `已优惠 ${lbCurrency(less)}` : `含其他 ${lbCurrency(-less)}`
  })

  // Inside `save`, `hold` has to come after the spread, so that it replaces `saveDraft` and a
  // draft saved through this object becomes a hold.
  return {
    ...order,
    save: { ...save, saveDraft: hold },
    deductionsNote,
    mayViewHolds: getUserAccResource('wholesaleOrderView'),
    takeHold,
    // An order discount needs lines to be taken from, so without any a hint asks for goods first.
    editOrderDiscount: () =>
      store.sums.lineCount > 0 ? amounts.editOrderDiscount() : toastHint('请选择商品！'),
    openMenu: (tap: Event) =>
      showMenu(
        tap,
        saleMenuItems({ ...order, save, makeQuotation }, unsaved, '是否确认删除当前挂单？'),
      ),
  }
}
