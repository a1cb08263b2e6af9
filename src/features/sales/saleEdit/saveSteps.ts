import { AppContext, getUserAccResource } from '@/foundation/core/appContext'
import { unlessFailed } from '@/foundation/core/http'
import { SALE_ORDER_TYPE } from '@/foundation/core/constants/saleOrderType'
import { useScreen } from '@/foundation/platform'
import { passesWithout } from '@/domain/documents/editor/checks'
import type { SaveSteps } from '@/domain/documents/editor/saveSteps'
import type { SavedDocument } from '@/domain/documents/editor/types'
import { getCombinedPays, updateCombinedSn } from '@/domain/documents/rules/payments'
import { missingPart } from '@/domain/documents/rules/saveChecks'
import { copyAddressToClient } from '../orderDelivery/syncAddress'
import { getOrder, getStoredOrder, saveOrder } from '../api'
import { lastSaleChoices, setLastClient } from '../lastOrder'
import { getRefunded } from '../onlineRefunds'
import { useSaleCollection } from '../editing/onlinePayment'
import { SALE } from '../orderKinds'
import { withSavedIds } from '../rules/orderLines'
import { isFromShop } from '../rules/savedOrders'
import type { SavedOrder } from '../types'
import { checksBeforeSave } from './checksBeforeSave'
import { SALE_EDITOR } from './saleEditorKind'
import { toSaveRequest } from './saveRequest'
import type { OrderParts } from './useOrderParts'

/** A colleague may have collected a part of the order while it was being changed. */
async function readReceiptsAgain({ booked, saved }: OrderParts) {
  if (!booked || !saved.value) return
  booked.receiptFinished = (await getOrder(saved.value.ordersSn)).order.receiptFinished
}

/** `split` says which of the payments are sent. */
export function useSaleSaveSteps(
  order: OrderParts,
  split = getCombinedPays,
): SaveSteps<SavedOrder> {
  const { store, header, heading, client, offers, delivery } = order
  const { payments, hasCome, handBack } = order.paying
  const { replace, replaceByName } = useScreen()

  function showNext({ ordersSn }: SavedOrder) {
    if (!getUserAccResource('wholesaleOrderView')) return replaceByName(SALE.states.editor())
    if (AppContext.isRetailAttributeType) return replace('eventmenu.saleSuccessModal', { ordersSn })
    // The detail is told that the order is an ordinary one, and need not ask.
    return replace('eventmenu.saleDetail', {
      ordersSn,
      orderIndustryType: SALE_ORDER_TYPE.DEFAULT.id,
    })
  }

  /** The draft whose line ids the lines have. A restored one may have been saved without them. */
  let known: SavedDocument | undefined = order.opening.isUnsaved ? undefined : order.opening.saved

  /** Without them, the draft's picks are lost. Only who may not view the order must go on so. */
  async function learnLineIds() {
    const draft = order.saved.value
    if (!draft || draft === known) return
    const stored = await getStoredOrder(draft.ordersSn)
    if (!stored) return
    for (const line of withSavedIds(store.lines, stored.orderGood)) store.loadOver(line)
    known = draft
  }

  return {
    kind: SALE_EDITOR,
    isOrdered: isFromShop(order.opening.saved),
    async prepare({ isDraft }) {
      if (!(await client.takeTypedName())) return false
      await offers.recalculated()
      await delivery.prepare()
      await learnLineIds()
      if (isDraft) return true
      // First, or money would be handed back for an order that is then refused.
      const missing = missingPart({ ...header, lineCount: store.sums.lineCount })
      const { saved } = order.opening
      const getGivenBack = async () => saved && unlessFailed(getRefunded({ order: saved }))
      return (await passesWithout(missing)) && handBack(getGivenBack)
    },
    checks: checksBeforeSave(order),
    send: (saveType, ticket, authCode) =>
      saveOrder({ ...toSaveRequest(order, saveType, split), authCode }, ticket),
    async afterRefusal() {
      await Promise.all([offers.readAgain(), readReceiptsAgain(order)])
    },
    online: useSaleCollection(order),
    take(saved, { isDraft }) {
      const { otherAccountItem } = header
      // Where a shop's buyer has paid, or a sold order's money lies, was not chosen for the next one.
      if (!hasCome && !order.booked) {
        lastSaleChoices.remember({
          depot: heading.depot.value,
          payments: payments.value,
          otherAccountItem,
        })
      }
      if (!isDraft) return setLastClient({ val: saved.clientId, text: saved.clientName })
      delivery.takeSaved(saved.orderDelivery)
      payments.value = updateCombinedSn(
        payments.value,
        saved.saleCombinedPays,
        split(payments.value),
      )
      client.takeCreated(saved.clientId)
    },
    afterComplete: ({ clientId }) => copyAddressToClient(clientId, delivery.toStore()),
    doneText: ({ warning }) => warning ?? (order.booked ? '修改成功！' : '出售成功！'),
    showNext,
  }
}
