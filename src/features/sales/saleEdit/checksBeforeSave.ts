/*
 * Lists the checks for a sale that is about to be saved, built around the same order parts, and
 * adds one that asks the server whether a booked order may still be changed.
 */
import { withSpinner } from '@/foundation/platform'
import {
  checkBasics,
  checkGoodsBatch,
  checkGoodsSerialQuantity,
  checkGoodsStore,
  checkInputLimits,
  confirmCompareDatesByParts,
  passesWithout,
} from '@/domain/documents/editor/checks'
import type { Check } from '@/domain/documents/editor/types'
import { validateOrderEdit } from '../api'
import { checkCredit } from '../orderClient/checkCredit'
import { checkLowestPrice, checkSaleZeroPriceTip } from '../editing/priceChecks'
import type { OrderParts } from './useOrderParts'

/**
 * Without booked or saved it yields true at once and sends no request, so only a booked order with
 * a number costs a round trip.
 */
const checkOrderEdit =
  ({ booked, opening: { saved } }: OrderParts): Check =>
  async () =>
    !booked ||
    !saved ||
    passesWithout((await withSpinner(validateOrderEdit(saved.ordersSn))).message)

export const checksBeforeSave = (order: OrderParts): Check[] => [
  checkOrderEdit(order),
  checkInputLimits(order),
  checkCredit(order),
  checkLowestPrice(order),
  checkSaleZeroPriceTip(order),
  confirmCompareDatesByParts(order),
  checkBasics(order),
  order.delivery.checkDeliveryIsEmpty,
  checkGoodsBatch(order),
  checkGoodsSerialQuantity(order),
  checkGoodsStore(order),
]
