import type { SettlementAccount } from '../types'

/** The enabled accounts of a shop and those that all shops share. Shop 0 may use every account. */
export function accountsOfStore(accounts: readonly SettlementAccount[], storeId = 0) {
  return accounts.filter(
    (account) =>
      account.status === 1 && (!storeId || !account.storeId || account.storeId === storeId),
  )
}
