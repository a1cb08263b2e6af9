/*
 * Assembles the order editor from one edited document and the parts that work on it. The order of
 * the calls matters: delivery, lines and offers need the client, amounts take their deductions
 * from the offers, and payments need the heading and the amounts. The result is one flat object
 * that the save, the backup and the menu share, so they act on the same refs.
 */
import { editDocument } from '@/domain/documents/editor/editedDocument'
import { useAmounts } from '@/domain/documents/editor/useAmounts'
import { useHeading } from '@/domain/documents/editor/useHeading'
import { useLineList } from '@/domain/documents/editor/useLineList'
import { usePayments } from '@/domain/documents/editor/usePayments'
import { isFromShop } from '../rules/savedOrders'
import { depotLockOf } from '../shopOrderLink'
import { useOrderDelivery } from '../orderDelivery/useOrderDelivery'
import { lastSaleChoices as lastChoices } from '../lastOrder'
import { saleLineLooks } from '../editing/lineLooks'
import { useOrderClient } from '../orderClient/useOrderClient'
import { useOrderPromotions } from '../promotions/useOrderPromotions'
import { promotionFields } from '../rules/promotions'
import { maySaleDateAhead, saleRounding } from '../settings'
import { useDraftPicture } from '../sharing/orderPictures'
import { SALE_EDITOR } from './saleEditorKind'
import type { SaleOpening } from './types'
import { useHandOver } from './useHandOver'

/** The order with the parts that fill it in. Each builds on those before it. */
export function useOrderParts(
  opening: SaleOpening,
  { kind = SALE_EDITOR, offersWays = true, pointsGrow = true } = {},
) {
  const order = editDocument(kind, opening, 'sale_edit')
  const heading = useHeading(order, {
    mayDateAhead: maySaleDateAhead(),
    depotLock: depotLockOf(opening.saved),
  })
  const handOver = useHandOver(order)
  const client = useOrderClient(order)
  const delivery = useOrderDelivery(order, client)
  // The client is passed as a function, so the list can ask for the id current at that moment, not
  // the one at setup.
  const lines = useLineList(
    { ...order, heading },
    { partyId: () => client.saleClient.value.val, looks: saleLineLooks(order.store) },
  )
  const offers = useOrderPromotions(order, client, { pointsGrow })
  const amounts = useAmounts(order, {
    lastChoices,
    // Read through a function as well, so that amounts can follow promotions that change later.
    deductions: () => promotionFields(offers.promotions.value),
    rounding: saleRounding(opening.payments),
  })
  const paying = usePayments(
    { ...order, heading, amounts },
    {
      lastChoices,
      party: client.party,
      verb: () => '收',
      online: offersWays,
      hasCome: isFromShop(opening.saved),
    },
  )
  const parts = { heading, handOver, client, delivery, lines, offers, amounts, paying }
  // Parts are spread last, so a part named like a field of the document would replace that field
  // here.
  return { ...order, ...parts, sharePicture: useDraftPicture() }
}

export type OrderParts = ReturnType<typeof useOrderParts>
