import { reactive, shallowRef } from 'vue'
import { createStepLog } from '@/foundation/core/log'
import { ORDER_STATE } from '@/domain/documents/types'
import type { EditedOrder, Opening } from './types'
import { useOrderAmounts } from './useOrderAmounts'
import { useOrderClient } from './useOrderClient'
import { useOrderHeader } from './useOrderHeader'
import { useOrderLines } from './useOrderLines'
import { useOrderPayments } from './useOrderPayments'
import { useOrderPromotions } from './useOrderPromotions'

/** The order with the parts that fill it in. Each builds on those before it. */
export function useOrderParts(opening: Opening) {
  const saleEditMultilineLogKey = `sale_edit_${Date.now()}`
  const order: EditedOrder = {
    opening,
    store: opening.store,
    header: reactive({ ...opening.header }),
    saved: shallowRef(opening.saved),
    delivery: shallowRef(opening.delivery),
    sold: opening.saved?.state === ORDER_STATE.sold ? opening.saved : undefined,
    log: createStepLog(saleEditMultilineLogKey),
  }
  const heading = useOrderHeader(order)
  const client = useOrderClient(order)
  const lines = useOrderLines(order, client, heading)
  const offers = useOrderPromotions(order, client)
  const amounts = useOrderAmounts(order, offers)
  const paying = useOrderPayments(order, { client, heading, amounts })
  const pictures = shallowRef(opening.pictures)
  return { ...order, heading, client, lines, offers, amounts, paying, pictures }
}

export type OrderParts = ReturnType<typeof useOrderParts>
