/*
 * Derives the amount due from the lines' total and provides the commands that change it. The
 * lines, promotions and other cost give the amount before wipe-zero; from that comes the
 * wipe-zero, typed or automatic, and then the final total. A typed wipe-zero lives in the header,
 * where undefined means that it is worked out.
 */
import { computed, watch } from 'vue'
import { lbCurrency } from '@/foundation/core/numbers/money'
import { defineWindow } from '@/foundation/platform'
import { limitPriceToast } from '@/domain/lines/limitPriceToast'
import { isTaken } from '@/domain/lines/refusals'
import { openKeyBoard } from '@/foundation/widgets'
import { promotionFields } from '../rules/promotions'
import { orderTotals } from '../rules/totals'
import { checkWipeZeroValid, getOrderWipeZero } from '../rules/wipeZero'
import { saleSettings } from '../settings'
import type { EditedOrder } from './types'
import type { OrderPromotions } from './useOrderPromotions'

const openOtherCostWindow = defineWindow(() => import('./OtherCostWindow.vue'))

/** From the lines to the amount due: discount on the whole order, other cost and wipe-zero. */
export function useOrderAmounts(
  { store, header, saved, log }: EditedOrder,
  { promotions }: OrderPromotions,
) {
  const { autoWipeZero } = saleSettings()
  const totalsWith = (wipeZero: number) =>
    orderTotals(store.sums.totalAmount, {
      ...promotionFields(promotions.value),
      otherCost: header.otherCost,
      wipeZero,
    })

  // Computed with a wipe-zero of 0, since the automatic wipe-zero is itself derived from this
  // amount and would otherwise depend on itself.
  const beforeWipeZero = computed(() => totalsWith(0).beforeWipeZero)
  const wipeZero = computed(
    () => header.wipeZero ?? getOrderWipeZero(beforeWipeZero.value, autoWipeZero ?? {}),
  )
  const totalInvoiceAmount = computed(() => totalsWith(wipeZero.value).totalInvoiceAmount)

  watch(beforeWipeZero, (amount) => {
    // With automatic wipe-zero, a changed amount discards what was typed; without it, the typed
    // value goes only when the check returns something for the new amount.
    if (autoWipeZero || checkWipeZeroValid(header.wipeZero, amount)) header.wipeZero = undefined
  })

  /** The discount that all lines share, if they do. */
  const wholeOrderDiscount = computed(() => {
    // Lines at 95 and 95 give 95; 95 and 100 give undefined, and so does an order without lines.
    const discounts = new Set(store.lines.map((line) => line.discount))
    return discounts.size === 1 ? [...discounts][0] : undefined
  })

  async function editOrderDiscount() {
    const typed = await openKeyBoard({
      title: '整单折扣',
      value: wholeOrderDiscount.value,
      places: 2,
      unit: '%',
      hint: '95 即九五折，100 为不打折，将用于所有商品',
    })
    if (typed !== undefined && isTaken(store.setOrderDiscount(typed))) limitPriceToast(store)
  }

  async function editWipeZero() {
    const typed = await openKeyBoard({
      title: '抹零金额',
      value: wipeZero.value,
      negative: true,
      hint: `抹零前 ${lbCurrency(beforeWipeZero.value)}`,
      rule: (amount) => checkWipeZeroValid(amount, beforeWipeZero.value),
    })
    // A typed 0 is kept as a choice of its own and switches the automatic value off until the
    // amount changes.
    if (typed !== undefined) header.wipeZero = typed
  }

  async function openMultilineSaleEditOtherCostModal() {
    const { otherCost, otherAccountItem } = header
    const cost = await openOtherCostWindow({
      otherCost,
      otherAccountItem,
      isNewOrder: !saved.value,
    })
    if (!cost) return
    // A new other cost changes the amount before wipe-zero, so a typed wipe-zero may be dropped by
    // the watcher above.
    Object.assign(header, cost)
    log('设置其他费用', { isReset: cost.otherCost === 0, ...cost, id: cost.otherAccountItem?.id })
  }

  return {
    wipeZero,
    totalInvoiceAmount,
    wholeOrderDiscount,
    editOrderDiscount,
    editWipeZero,
    openMultilineSaleEditOtherCostModal,
  }
}

export type OrderAmounts = ReturnType<typeof useOrderAmounts>
