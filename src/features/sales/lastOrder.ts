/*
 * Remembers what the last sale or return was made out with, so that a new one can start from it.
 * The client is kept under a key of its own, apart from the other choices.
 */
import { ConfigDevice, userConfigRecord } from '@/foundation/core/commonDataInterface'
import { lastChoicesOf, rememberChoice } from '@/domain/documents/editor/lastChoices'
import { searchClients } from '@/features/clients/searchApi'
import type { SaleClient } from './types'

const LAST_CLIENT_KEY = 'lastSaleOrder.client'

export const lastSaleChoices = lastChoicesOf('wholesaleOrdersList')

export const lastReturnChoices = lastChoicesOf('rejectOrdersList', '服务器开了个小差！')

export function getLastClient(): SaleClient | undefined {
  const { val, text } = userConfigRecord(LAST_CLIENT_KEY)
  // Both types are checked, as a record never written or of another shape must give no client.
  return typeof val === 'number' && typeof text === 'string' ? { val, text } : undefined
}

export const getListFirstClient = async (): Promise<SaleClient | undefined> =>
  (await searchClients(1)).rows[0]

export function setLastClient({ val, text }: SaleClient): void {
  // With `val` 0 the name is dropped: { val: 0, text: 'Li' } is kept as { val: 0, text: '' }.
  rememberChoice(LAST_CLIENT_KEY, { val, text: val ? text : '' }, { device: ConfigDevice.app })
}
