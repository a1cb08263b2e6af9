/*
 * Gathers the paths, rights and field names of each direction, so that shared code can take a door
 * and need not ask which way the goods move. Where it must ask, it compares with `IN` or `OUT` by
 * identity, so pass these objects themselves: a copy of `IN` would be handled as going out.
 */
import { STORE_IN, STORE_OUT } from './kinds'

/** The names that differ between goods that leave a warehouse and goods that come into it. */
export const OUT = {
  word: '出库',
  kind: STORE_OUT,
  editor: 'eventmenu.storeOutOrderEdit',
  logName: 'StoreOutOrderEditCtrl',
  revokeRight: 'storeOutOrderDestroy',
  base: '/admin/inner/storehouse/wout',
  actions: { pending: 'storeWoutOrders', done: 'storeOutOrders' },
  numbers: { pending: 'woutSn', done: 'outSn' },
  quantities: { pending: 'wout', done: 'out' },
} as const

export const IN = {
  word: '入库',
  kind: STORE_IN,
  editor: 'eventmenu.storeInOrderEdit',
  logName: 'StoreInOrderEditCtrl',
  revokeRight: 'storeInOrderDestroy',
  base: '/admin/inner/storehouse/win',
  actions: { pending: 'storeWinOrders', done: 'storeInOrders' },
  numbers: { pending: 'winSn', done: 'inSn' },
  quantities: { pending: 'win', done: 'in' },
} as const

export type Door = typeof OUT | typeof IN

export type Stage = 'pending' | 'done'

/**
 * Any state without 'storeIn' in its name counts as going out.
 */
export const doorOfState = (state: string): Door => (state.includes('storeIn') ? IN : OUT)
