/*
 * Loads one settlement account together with its opening balance for a screen, and loads both
 * again once accounts or balances are marked stale.
 */
import { unlessFailed } from '@/foundation/core/http'
import { useLoad, useScreen } from '@/foundation/platform'
import { editAccountOpening } from '../pickers/openingBalance'
import { getAccount, getAccountBalanceInit } from '../managementApi'

export function useAccountDetail() {
  const screen = useScreen<'eventmenu.accountDetailEdit'>()
  const { id } = screen.params
  const detail = useLoad(async () => {
    // A failed opening balance comes as undefined and spreads to nothing, so the account still
    // shows; a failed account fails the load.
    const [account, opening] = await Promise.all([
      getAccount(id),
      unlessFailed(getAccountBalanceInit(id)),
    ])
    return { ...account, ...opening }
  })
  screen.onStale(['accounts', 'balances'], detail.reload)

  const editOpeningBalance = (name: string) => editAccountOpening({ id, name })

  return { id, detail, editOpeningBalance }
}
