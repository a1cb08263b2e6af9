import { pickAccount } from '@/domain/accounts/pickers'
import { BALANCE_ACCOUNT, BALANCE_IS_FOR_CLIENTS } from '@/domain/documents/rules/payWays'
import { toastShow } from '@/foundation/platform'

/** An account that money goes into or out of. A client's balance only pays for her own orders. */
export async function pickMoneyAccount(selectedId?: number) {
  const account = await pickAccount({ selectedId })
  if (account?.name !== BALANCE_ACCOUNT) return account
  return void toastShow(BALANCE_IS_FOR_CLIENTS)
}
