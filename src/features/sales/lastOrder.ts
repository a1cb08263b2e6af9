import { searchClients } from '@/features/clients/api'
import {
  ConfigDevice,
  saveOrUpdateUserConfig,
  userConfigRecord,
  userConfigText,
} from '@/foundation/core/commonDataInterface'
import type { SettlementAccount } from '@/domain/accounts/types'
import type { Storehouse } from '@/domain/company/types'
import type { SaleClient, SavedOrder } from './types'

// What the user's last sale order used, so that her next one starts with it on any of her phones.

const KEYS = {
  depot: 'wholesaleOrdersList.depot',
  account: 'wholesaleOrdersList.accountId',
  otherAccount: 'wholesaleOrdersList.otherAccountId',
  otherAccountItem: 'wholesaleOrdersList.otherAccountItem',
  client: 'lastSaleOrder.client',
}

const remembered = <Item extends { id: number }>(key: string, items: readonly Item[]) =>
  items.find(({ id }) => String(id) === userConfigText(key))

export function getLastDepot(allDept: readonly Storehouse[]): Storehouse | undefined {
  const { val } = userConfigRecord(KEYS.depot)
  return allDept.find(({ id }) => id === Number(val)) ?? allDept[0]
}

export const getLastSaleAccount = (accounts: readonly SettlementAccount[]) =>
  remembered(KEYS.account, accounts) ?? accounts[0]

export const getLastOtherAccount = (accounts: readonly SettlementAccount[]) =>
  remembered(KEYS.otherAccount, accounts) ?? accounts[0]

export const getLastAccountItem = <Item extends { id: number }>(items: readonly Item[]) =>
  remembered(KEYS.otherAccountItem, items)

export function getSaleMultLineLastClient(): SaleClient | undefined {
  const { val, text } = userConfigRecord(KEYS.client)
  return typeof val === 'number' && typeof text === 'string' ? { val, text } : undefined
}

export const getListFirstClient = async (): Promise<SaleClient | undefined> =>
  (await searchClients(1)).rows[0]

/** A memory that cannot be saved costs one tap on the next order, and is not worth a message. */
function remember(key: string, value: unknown, device: number = ConfigDevice.shared): void {
  if (!value || JSON.stringify(value) === userConfigText(key)) return
  saveOrUpdateUserConfig(key, value, { device, ignoreError: true }).catch(() => undefined)
}

export function rememberLastOrder({ order, saleCombinedPays }: SavedOrder): void {
  const [first, second] = saleCombinedPays
  remember(KEYS.depot, { val: order.depotId, text: order.depotName })
  remember(KEYS.account, first?.accountId)
  remember(KEYS.otherAccount, second?.accountId)
  remember(KEYS.otherAccountItem, order.otherAccountItemId)
}

export function setLastClient({ val, text }: SaleClient): void {
  remember(KEYS.client, { val, text: val ? text : '' }, ConfigDevice.app)
}
