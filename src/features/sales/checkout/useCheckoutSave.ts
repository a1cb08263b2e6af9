/*
 * Wires the till into the shared save flow. A sale passes the checks, is then settled in the
 * payment panel or by a scanned pay code, and only then is sent. A draft skips the settling.
 * Holding a basket is a draft save followed by a fresh till screen, and `isHeld` carries the news
 * from the flow's `afterDraft` back to `leaveHeld`.
 */
import { getUserAccResource } from '@/foundation/core/appContext'
import { unlessFailed } from '@/foundation/core/http'
import { defineWindow, useScreen } from '@/foundation/platform'
import {
  checkGoodsBatch,
  checkGoodsSerialQuantity,
  checkGoodsStore,
  checkInputLimits,
  confirmCompareDatesByParts,
  passesWithout,
} from '@/domain/documents/editor/checks'
import { useSaveFlow } from '@/domain/documents/editor/useSaveFlow'
import type { Unsaved } from '@/domain/documents/editor/useUnsaved'
import { missingPart } from '@/domain/documents/rules/saveChecks'
import { saveOrder } from '../api'
import { checkLowestPrice, checkSaleZeroPriceTip } from '../editing/priceChecks'
import { getLsCombinedPays } from '../rules/tillWays'
import { toSaveRequest } from '../saleEdit/saveRequest'
import type { OrderParts } from '../saleEdit/useOrderParts'
import { useSaleSaveSteps } from '../saleEdit/saveSteps'
import { useHold } from './useHold'
import { useTill } from './useTill'

const openPaymentPanel = defineWindow(() => import('./PaymentPanel.vue'))

/** The sale's save, with the payment panel between its checks and its request. */
export function useCheckoutSave(order: OrderParts, unsaved: Unsaved) {
  const { replace } = useScreen()
  const { header, store } = order
  const till = useTill(order)
  const sale = useSaleSaveSteps(order, getLsCombinedPays)
  // Set by `afterDraft` alone, since `saveDraft` is awaited here without using a result.
  let isHeld = false

  async function onShowSaleOrderModal() {
    // A colleague may have topped up her balance since she was chosen.
    if (order.paying.party.value.id) void unlessFailed(order.client.refreshStanding())
    // The ways are laid out before the panel opens, so it starts with the amounts now due.
    till.paid.initLsPayWays()
    till.isOpen.value = true
    // `isOpen` falls back even when the panel fails, because the wipe-zero watcher drops the wiped
    // amount on a change of basket only while it is false. A panel closed without an answer counts
    // as a refusal.
    const answer = await openPaymentPanel({ till }).finally(() => (till.isOpen.value = false))
    return answer ?? false
  }

  // What stands after the spread replaces the sale's own steps of the same name.
  const save = useSaveFlow(order, unsaved, {
    ...sale,
    checks: [
      () => passesWithout(missingPart({ ...header, lineCount: store.sums.lineCount })),
      checkInputLimits(order),
      checkLowestPrice(order),
      checkSaleZeroPriceTip(order),
      confirmCompareDatesByParts(order),
      order.delivery.checkDeliveryIsEmpty,
      checkGoodsBatch(order),
      checkGoodsSerialQuantity(order),
      checkGoodsStore(order),
    ],
    async confirm({ isDraft, payCode }) {
      if (isDraft) return true
      return payCode === undefined ? onShowSaleOrderModal() : till.submitByScan()
    },
    // Every save type but 'confirm' is sent as 'insert', and `isWout` can be true for a sale only.
    send(saveType, ticket, authCode) {
      const isSale = saveType === 'confirm'
      const request = {
        ...toSaveRequest(order, isSale ? saveType : 'insert', getLsCombinedPays),
        isWout: isSale && getUserAccResource('storeOutOrderApproval'),
      }
      return saveOrder({ ...request, authCode }, ticket)
    },
    afterDraft: async () => (isHeld = true),
  })

  /** The held basket leaves the counter at once. */
  async function leaveHeld() {
    // Cleared first, or an earlier hold would make a failed save look like a held basket.
    isHeld = false
    await save.saveDraft()
    return isHeld && !unsaved.isUnsaved.value && replace('eventmenu.saleEditForRetail')
  }

  return { save, hold: useHold(order, leaveHeld) }
}
