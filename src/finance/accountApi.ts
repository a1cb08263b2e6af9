import { diraServices, HttpActionConstant } from '@/core/http'
import type { AccountItem, SettlementAccount } from './types'

/** Opening adjustments, discounts, commissions and transfers are booked by the system alone. */
const SYSTEM_ITEM_IDS = [1, 5, 7, 10]

async function cachedRows<Row>(path: string): Promise<Row[]> {
  return (await diraServices.httpCacheGet.get<{ rows?: Row[] }>(path)).rows ?? []
}

/** The accounts of the user's stores. */
export const getAccounts = () =>
  cachedRows<SettlementAccount>(HttpActionConstant.ALLACCOUNTBYCOMSTORE)

export const getAccountItems = () => cachedRows<AccountItem>(HttpActionConstant.ALLACCOUNTITEM)

/** The items that a user may book an other cost or a receipt to. */
export async function getOfferedAccountItems(): Promise<AccountItem[]> {
  const items = await getAccountItems()
  return items.filter(({ id, isEnable }) => isEnable !== 0 && !SYSTEM_ITEM_IDS.includes(id))
}
