import { checkRight, goByName } from '@/foundation/platform'
import { findStoreOrder } from './api'
import { type Door, OUT } from './doors'
import { STORE_STATUS, type StoreOrder } from './types'

type Listed = Pick<StoreOrder, 'pendingSn' | 'doneSn' | 'status' | 'oppositeId'>

/** A pending document opens in the editor, unless it is revoked. Any other opens in the detail. */
export function openStoreOrder(door: Door, order: Listed, open = goByName) {
  const { pendingSn, doneSn, status } = order
  const { detail } = door.kind.states
  const party = door === OUT && { clientId: order.oppositeId }
  if (doneSn) return open(detail, { orderNo: doneSn, ...party })
  if (status === STORE_STATUS.revoked) return open(detail, { orderNo: pendingSn, status, ...party })
  return open(door.editor, { orderNo: pendingSn })
}

export const mayStore = ({ word, kind }: Door) =>
  checkRight(kind.rights.edit, { toast: `您的权限不足，无法进行${word}操作！` })

/** The list of an order's pending documents, or with `status` of its done ones. */
export async function openStoreList(door: Door, orderNo: string, status?: number, open = goByName) {
  const { word, kind } = door
  const isAllowed =
    mayStore(door) &&
    (!status || checkRight(kind.rights.view, { toast: `您的权限不足，无法查看${word}单据！` }))
  return isAllowed && open(kind.states.list, { orderNo, status })
}

export const isStoreOutNumber = (code: string) => /^(XS|DC|CK)/.test(code)

/** By a sale's, a pending or a store-out number. */
export const findStoreOut = (orderNo: string) =>
  findStoreOrder(OUT, orderNo.startsWith('CK') ? 'done' : 'pending', orderNo)

export const isAllStored = ({ doneSn, status }: Listed) => !doneSn && status === STORE_STATUS.done

/** Opens what a look-up of `orderNo` has found: when all is out, the list of its store-outs. */
export const openFoundStoreOut = (order: Listed, orderNo: string) =>
  isAllStored(order)
    ? goByName(OUT.kind.states.list, { orderNo, status: STORE_STATUS.done })
    : openStoreOrder(OUT, order)
