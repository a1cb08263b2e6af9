import { findClientsByCard } from '@/features/clients/searchApi'
import { checkRight, goByName } from '@/foundation/platform'
import { findStoreOrder } from './api'
import { type Door, OUT } from './doors'
import { STORE_STATUS, type StoreOrder } from './types'

type Listed = Pick<StoreOrder, 'pendingSn' | 'doneSn' | 'status' | 'oppositeId'>

/** A pending document opens in the editor, unless it is revoked. Any other opens in the detail. */
export function openStoreOrder(door: Door, order: Listed, open = goByName) {
  const { pendingSn, doneSn, status, oppositeId } = order
  const { detail } = door.kind.states
  const clientId = door === OUT ? oppositeId : undefined
  if (doneSn) return open(detail, { orderNo: doneSn, clientId })
  if (status === STORE_STATUS.revoked) return open(detail, { orderNo: pendingSn, status, clientId })
  return open(door.editor, { orderNo: pendingSn })
}

export const mayStore = ({ word, kind }: Door) =>
  checkRight(kind.rights.edit, { toast: `您的权限不足，无法进行${word}操作！` })

export const mayOpenStoreList = (door: Door, status?: number) =>
  mayStore(door) &&
  (!status ||
    checkRight(door.kind.rights.view, { toast: `您的权限不足，无法查看${door.word}单据！` }))

/** The list of an order's pending documents, or with `status` of its done ones. */
export async function openStoreList(door: Door, orderNo: string, status?: number, open = goByName) {
  return mayOpenStoreList(door, status) && open(door.kind.states.list, { orderNo, status })
}

export const findCardHolder = async (code: string) =>
  (await findClientsByCard(code)).find(({ serialCardNumber }) => serialCardNumber === code)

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
