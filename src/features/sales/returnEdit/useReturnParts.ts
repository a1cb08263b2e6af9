import { watch } from 'vue'
import { editDocument } from '@/domain/documents/editor/editedDocument'
import { useHeading } from '@/domain/documents/editor/useHeading'
import { useOrderDelivery } from '../orderDelivery/useOrderDelivery'
import { lastReturnChoices } from '../lastOrder'
import { useOrderClient } from '../orderClient/useOrderClient'
import { useOrderPromotions } from '../promotions/useOrderPromotions'
import { findClientByName } from './findClientByName'
import type { ReturnOpening } from './opening'
import { RETURN_EDITOR } from './returnEditorKind'
import { useReturnable } from './useReturnable'
import { useReturnLines } from './useReturnLines'
import { useReturnMoney } from './useReturnMoney'

/** The return with the parts that fill it in. Each builds on those before it. */
export function useReturnParts(opening: ReturnOpening) {
  const order = editDocument(RETURN_EDITOR, opening, 'sale_return_edit')
  const heading = useHeading(order)
  const client = useOrderClient(order, findClientByName)
  const delivery = useOrderDelivery(order, client, { isReturn: true })
  const clientId = () => client.saleClient.value.val
  const returnable = useReturnable(order, clientId)
  const lines = useReturnLines({ ...order, heading, returnable }, clientId)
  const offers = useOrderPromotions(order, client, { takesCoupons: false, pointsGrow: false })
  const money = useReturnMoney({ ...order, heading }, client, offers)

  // An account that merely follows the warehouse was not chosen, and is not remembered.
  watch(
    [heading.depot, () => money.paying.payments.value[0]?.accountId],
    ([depot], [depotBefore]) =>
      lastReturnChoices.remember(
        depot === depotBefore ? { payments: money.paying.payments.value.slice(0, 1) } : { depot },
      ),
    { flush: 'post' },
  )

  return { ...order, heading, client, delivery, returnable, lines, offers, ...money }
}

export type ReturnParts = ReturnType<typeof useReturnParts>
