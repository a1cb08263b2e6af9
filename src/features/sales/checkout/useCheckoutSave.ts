import { nextTick } from 'vue'
import { getUserAccResource } from '@/foundation/core/appContext'
import { isPayCode } from '@/foundation/core/codes/barcodes'
import { unlessFailed } from '@/foundation/core/http'
import { currentState, defineWindow, useScreen } from '@/foundation/platform'
import { deliverCode, type ReadCode, useCodesFirst, useIsOnTop } from '@/foundation/services'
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
import { useTill } from './useTill'

const openPaymentPanel = defineWindow(() => import('./PaymentPanel.vue'))

/** The sale's save, with the payment panel between its checks and its request. */
export function useCheckoutSave(order: OrderParts, unsaved: Unsaved) {
  const screen = useScreen()
  const { isOnTop } = useIsOnTop()
  const { header, store, lines } = order
  const till = useTill(order)
  const sale = useSaleSaveSteps(order, getLsCombinedPays)
  let isHeld = false

  /** What is scanned after the tap on 挂单 is the next client's. */
  const nextCodes: ReadCode[] = []
  let isHolding = false
  useCodesFirst(
    () => isHolding,
    (code, readAt) => nextCodes.push({ code, readAt }),
    () => screen.isOnTop.value,
  )

  async function onShowSaleOrderModal() {
    // A colleague may have topped up her balance since she was chosen.
    if (order.paying.party.value.id) void unlessFailed(order.client.refreshStanding())
    till.paid.initLsPayWays()
    till.isOpen.value = true
    const answer = await openPaymentPanel({ till }).finally(() => (till.isOpen.value = false))
    return answer ?? false
  }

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
    isHeld = false
    await save.saveDraft()
    return isHeld && !unsaved.isUnsaved.value && screen.replace('eventmenu.saleEditForRetail')
  }

  async function hold() {
    if (isHolding) return
    isHolding = true
    const hasLeft = await lines.openAfterCodes(leaveHeld).finally(() => (isHolding = false))
    // The next basket is drawn by then, also one that takes the place of a draft that a colleague has deleted.
    await nextTick()
    // Where nothing was held the codes come back, but a pay code was shown for another basket.
    const codes = nextCodes.splice(0).filter(({ code }) => hasLeft || !isPayCode(code))
    // A draft that a colleague has changed is opened anew, too. Where the till is only covered, they wait.
    const isReplaced = !screen.isAlive() && currentState() === screen.name
    for (const read of codes) {
      if (isReplaced || isOnTop.value) deliverCode(read)
      else lines.takeCode(read.code)
    }
  }

  return { save, hold }
}
