/*
 * Gathers what the editor needs for a pending document, and leads away from one that is closed.
 * `openPending` fetches document and staff side by side, then settles delivery and distributor
 * from them.
 */
import { reactive } from 'vue'
import { getSalers } from '@/domain/company/api'
import type { Saler } from '@/domain/company/types'
import { reloadDeliveryCompany } from '@/domain/documents/delivery/deliveries'
import { SELF_PICK_UP } from '@/domain/documents/rules/delivery'
import { unlessFailed } from '@/foundation/core/http'
import type { Moves } from '@/foundation/platform'
import { getStoreDocument } from '../api'
import { type Door, OUT } from '../doors'
import { openStoreList, openStoreOrder } from '../open'
import { STORE_STATUS, type StoreOrder } from '../types'

/**
 * Whoever made the document, unless it names a distributor who is still on the staff. Without the
 * staff, whom it names stays.
 */
function distributorOf(order: StoreOrder, staff?: Saler[]): Saler | undefined {
  const { distributionUserId, distributionUserName = '—', handlerId, handlerName = '' } = order
  const named = staff
    ? staff.find(({ val }) => val === distributionUserId)
    : distributionUserId && { val: distributionUserId, text: distributionUserName }
  // Without a usable distributor or a maker's id there is nobody to propose.
  return named || (handlerId ? { val: handlerId, text: handlerName } : undefined)
}

export async function openPending(door: Door, pendingSn: string) {
  const [{ order, lines, orderDelivery }, staff] = await Promise.all([
    getStoreDocument(door, 'pending', pendingSn),
    door === OUT ? unlessFailed(getSalers()) : undefined,
  ])
  // The number asked for replaces the one in the document. A document without a delivery is
  // treated as picked up by the client.
  return {
    order: reactive<StoreOrder>({ ...order, pendingSn }),
    lines,
    delivery: await reloadDeliveryCompany(orderDelivery ?? SELF_PICK_UP),
    distributor: door === OUT ? distributorOf(order, staff) : undefined,
  }
}

export type StoreOpening = Awaited<ReturnType<typeof openPending>>

/**
 * A partly done document is still open. `leaveClosed` does not ask this itself: it sends any
 * status but revoked to the list of done documents, so this has to be checked first.
 */
export const isClosed = ({ status }: StoreOrder) =>
  status === STORE_STATUS.done || status === STORE_STATUS.revoked

/** A document that is finished or revoked is not edited. Answers whether the editor was left. */
export const leaveClosed = (
  door: Door,
  order: StoreOrder,
  { replaceByName }: Pick<Moves, 'replaceByName'>,
) =>
  order.status === STORE_STATUS.revoked
    ? openStoreOrder(door, order, replaceByName)
    : openStoreList(door, order.orderSn, STORE_STATUS.done, replaceByName)
