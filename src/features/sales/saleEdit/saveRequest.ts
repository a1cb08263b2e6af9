/*
 * Turns the edited order into the request that saves it. The header is built on its own from the
 * parts it needs, and the full request adds lines, payments, delivery and the flags for editing
 * and stock. Values worked out elsewhere, such as wipe-zero and the promotions, are placed over
 * the raw header fields.
 */
import { toSaleGood } from '../rules/orderLines'
import { asSent, getCombinedPays } from '@/domain/documents/rules/payments'
import { asBooked } from '@/domain/lines/rules/scaleLabels'
import { promotionFields } from '../rules/promotions'
import type { SaveType } from '@/domain/documents/types'
import type { SaveOrderRequest } from '../types'
import type { OrderParts } from './useOrderParts'

type Headed = Pick<
  OrderParts,
  'opening' | 'store' | 'header' | 'saved' | 'client' | 'offers' | 'amounts'
>

/** The points discount is in force where a line has it: the one that the order was saved with, or today's. */
function pointDiscountOf({ opening, store, client }: Headed): number | undefined {
  const { clientId, usePointAsDiscount, clientPointDiscount } = client.facts.value.terms
  const { saved } = opening
  // The saved discount counts only while the client is still the one it was saved for.
  const own = saved?.clientId === clientId ? saved.promotionDiscount : undefined
  const offered = usePointAsDiscount ? clientPointDiscount : undefined
  // An absent discount counts as 100 and is passed over. With 95 saved, 90 offered and lines at 90
  // only, the result is 90; were there also a line at 95, the saved 95 would win by coming first.
  return [own, offered].find(
    (discount = 100) => discount < 100 && store.lines.some((line) => line.discount === discount),
  )
}

export function toOrderHeader(order: Headed): SaveOrderRequest['order'] {
  // The fields named here are taken out so that the spread below does not send them as they are; a
  // missing warehouse becomes 0.
  const { depotId = 0, otherAccountItem, followsClock, source, ...header } = order.header
  const { val: clientId, text: clientName } = order.client.saleClient.value
  const saved = order.saved.value
  return {
    ...header,
    depotId,
    clientId,
    clientName,
    ...promotionFields(order.offers.promotions.value, pointDiscountOf(order)),
    ordersSn: saved?.ordersSn,
    optimisticLockVersion: saved?.optimisticLockVersion,
    otherAccountItemId: otherAccountItem?.id,
    wipeZero: order.amounts.wipeZero.value,
  }
}

/**
 * `split` chooses the payments first, then each chosen one is converted for sending.
 */
export function toSaveRequest(
  order: OrderParts,
  saveType: SaveType,
  split = getCombinedPays,
): SaveOrderRequest {
  const { store, client } = order
  const isWalkIn = client.saleClient.value.text === ''
  return {
    saveType,
    order: {
      ...toOrderHeader(order),
      ...(order.handOver.isShowPickUpTime && { pickUpTime: order.header.pickUpTime ?? '' }),
    },
    saleGoods: store.lines.map((line) =>
      // Nobody asks what a walk-in paid last, and her receipt needs no discount for that.
      toSaleGood(isWalkIn ? line : asBooked(line, store.policy)),
    ),
    saleCombinedPays: split(order.paying.payments.value).map(asSent),
    orderDelivery: order.delivery.toSent(),
    isOrderEdit: order.booked !== undefined,
    isWout: saveType === 'confirm' && order.handOver.isWout.value,
  }
}
