/*
 * Describes to the shared save flow how a return is saved: what is prepared, which checks it must
 * pass, what is sent and what is taken from the reply. The checks read the live parts of the
 * editor, so they judge the amounts and client as they are when saving. Some rules hold only for
 * completing the return, and a draft passes them without a question.
 */
import { lbMoney } from '@/foundation/core/numbers/money'
import { showConfirm } from '@/foundation/platform'
import {
  checkBasics,
  checkGoodsBatch,
  checkGoodsSerialQuantity,
  checkInputLimits,
  confirmCompareDatesByParts,
  passesWithout,
} from '@/domain/documents/editor/checks'
import type { Check } from '@/domain/documents/editor/types'
import { useSaveFlow } from '@/domain/documents/editor/useSaveFlow'
import type { Unsaved } from '@/domain/documents/editor/useUnsaved'
import { asSent, getCombinedPays, updateCombinedSn } from '@/domain/documents/rules/payments'
import type { SaveType } from '@/domain/documents/types'
import { useSaleCollection } from '../editing/onlinePayment'
import { checkCredit } from '../orderClient/checkCredit'
import { checkLowestPrice, checkSaleZeroPriceTip } from '../editing/priceChecks'
import { saveReturn } from './api'
import { checkSale } from './checkSale'
import { toReturnGood } from '../rules/orderLines'
import { toOrderHeader } from '../saleEdit/saveRequest'
import type { SaveReturnRequest } from '../types'
import { RETURN_EDITOR } from './opening'
import type { ReturnParts } from './useReturnParts'

/** Only an exchange that costs her more can add to what the client owes. */
const checkExchangeCredit =
  (order: ReturnParts): Check =>
  async (save) =>
    !order.isDueToShop.value || checkCredit(order)(save)

/** Who has no account pays, or is paid, exactly what is due. */
const checkAnonymousWay =
  ({ paying }: ReturnParts): Check =>
  () =>
    passesWithout(
      !paying.party.value.name && paying.unpaid.value !== 0 && '匿名客户实收合计应等于单据合计',
    )

/** What was let off beyond the amount due could only be collected with a sale of its own. */
const checkGivenAway =
  ({ money }: ReturnParts): Check =>
  async ({ isDraft }) => {
    // With 5 given away, the user is asked whether to go on without collecting it, and the answer
    // decides the check. With 0, or for a draft, nothing is asked.
    const amount = money.value.givenAway
    if (isDraft || amount === 0) return true
    const reason = `退回的商品用过积分或优惠，换货后还应向客户收 ${lbMoney(amount)}，本单无法收取。`
    return showConfirm(`${reason}如需收取，请先单独退货，再为新商品开销售单。`, {
      buttons: ['取消', '不收，继续'],
    })
  }

/**
 * The header's own payOrCharge is undefined until the user switches it, so the computed one is
 * laid over it: 1 where the shop collects, 0 where it pays back.
 */
const toSaveRequest = (order: ReturnParts, saveType: SaveType): SaveReturnRequest => ({
  saveType,
  order: { ...toOrderHeader(order), payOrCharge: order.payOrCharge.value },
  saleGoods: order.store.lines.map(toReturnGood),
  saleCombinedPays: getCombinedPays(order.paying.payments.value).map(asSent),
  orderDelivery: order.delivery.toSent(),
})

export function useReturnSave(order: ReturnParts, unsaved: Unsaved) {
  // This is the ref itself, so assigning to its value after a save replaces the payments that the
  // editor shows.
  const { payments } = order.paying
  return useSaveFlow(order, unsaved, {
    kind: RETURN_EDITOR,
    async prepare() {
      // Awaited first: if the delivery fails, the typed client name is not taken.
      await order.delivery.prepare()
      return order.client.takeTypedName()
    },
    checks: [
      checkInputLimits(order),
      checkExchangeCredit(order),
      checkLowestPrice(order),
      checkSaleZeroPriceTip(order),
      confirmCompareDatesByParts(order),
      checkBasics(order),
      checkAnonymousWay(order),
      checkGivenAway(order),
      checkSale(order),
      checkGoodsBatch(order),
      checkGoodsSerialQuantity(order),
      order.returnable.checkCounts,
    ],
    send: (saveType, ticket, authCode) =>
      saveReturn({ ...toSaveRequest(order, saveType), authCode }, ticket),
    afterRefusal: order.offers.readAgain,
    online: useSaleCollection(order),
    take(saved, { isDraft }) {
      // Only after a draft does the editor take over what was stored for its payments, delivery
      // and client. A completed return leaves them as they are.
      if (!isDraft) return
      payments.value = updateCombinedSn(payments.value, saved.saleCombinedPays)
      order.delivery.takeSaved(saved.orderDelivery)
      order.client.takeCreated(saved.clientId)
    },
    waitsForPictures: true,
    // A warning in the reply takes the place of the success text.
    doneText: ({ warning }) => warning ?? '退货成功！',
  })
}
