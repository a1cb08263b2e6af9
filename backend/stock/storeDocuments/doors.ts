/*
 * Describes the two directions of warehouse traffic as constant records with the same keys. The
 * other modules take a door as a parameter and build paths, SQL column names and reply keys from
 * its texts, so one set of functions serves both.
 */
import { DIRECTION } from '../../books/types'
import { storeIn, storeOut } from '../../books/stock'

/** All that differs between goods that leave a warehouse and goods that come into it. */
export const OUT = {
  noun: '出库',
  direction: DIRECTION.out,
  pending: 'pendingOut',
  done: 'storeOut',
  handOver: storeOut,
  base: '/admin/inner/storehouse/wout',
  actions: { pending: 'storeWoutOrders', done: 'storeOutOrders' },
  numbers: { pending: 'woutSn', done: 'outSn' },
  quantities: { pending: 'wout', done: 'out' },
  rights: {
    view: 'storeOutOrderView',
    approve: 'storeOutOrderApproval',
    revoke: 'storeOutOrderDestroy',
  },
} as const

export const IN = {
  noun: '入库',
  direction: DIRECTION.in,
  pending: 'pendingIn',
  done: 'storeIn',
  handOver: storeIn,
  base: '/admin/inner/storehouse/win',
  actions: { pending: 'storeWinOrders', done: 'storeInOrders' },
  numbers: { pending: 'winSn', done: 'inSn' },
  quantities: { pending: 'win', done: 'in' },
  rights: {
    view: 'storeInOrderView',
    approve: 'storeInOrderApproval',
    revoke: 'storeInOrderDestroy',
  },
} as const

/**
 * Code that takes a Door can read just the keys that both records have, so a new one belongs in
 * both.
 */
export type Door = typeof OUT | typeof IN

/**
 * Indexes `actions`, `numbers` and `quantities`, and the document kinds on the door itself.
 */
export type Stage = 'pending' | 'done'
