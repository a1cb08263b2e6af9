/*
 * Feeds the account list with filters, paged rows and two balance totals. The chosen filters
 * become a query, each page of accounts is joined with the balances by account id, and the totals
 * are read from the list's summary. Stale accounts, balances or stores reload the list.
 */
import { shopFilter } from '@/domain/company/pickers/filterFields'
import { computed } from 'vue'
import { unlessFailed } from '@/foundation/core/http'
import { useScreen } from '@/foundation/platform'
import type { ComStoreOption } from '@/domain/company/types'
import { useFilters, usePagedList, withSideFigures } from '@/foundation/widgets'
import { getAccounts } from '../api'
import { accountFilter } from '../pickers'
import type { SettlementAccount } from '../types'
import {
  type AccountQuery,
  getAccountBalances,
  getAccountBalanceSum,
  getAccountPage,
} from '../managementApi'

export function useAccountList() {
  const filters = useFilters<{ account?: SettlementAccount; store?: ComStoreOption }>(
    () => ({}),
    () => [accountFilter(getAccounts), shopFilter('store', { label: '所属门店' })],
  )

  function query(): AccountQuery {
    const { account, store } = filters.values.value
    return {
      ...(account && { id: account.id }),
      ...(store && store.val >= 0 && { storeId: store.val }),
    }
  }

  async function loadAccounts(page: number, asked: AccountQuery) {
    const [accounts, balanceOf] = await Promise.all([
      getAccountPage(page, asked),
      unlessFailed(getAccountBalances()),
    ])
    // When the balances could not be read, `balance` is undefined and not 0, so a failure does not
    // pass for an empty account.
    const rows = accounts.rows.map((account) => ({ ...account, balance: balanceOf?.(account.id) }))
    return { ...accounts, rows }
  }

  const load = withSideFigures(loadAccounts, getAccountBalanceSum)
  const list = usePagedList({ query, load, key: (account) => account.id })
  useScreen().onStale(['accounts', 'balances', 'stores'], list.reload)

  const figures = computed(() => {
    // Until a summary has arrived both amounts are undefined.
    const sums = list.summary.value?.figures
    return [
      { label: '启用账户余额', amount: sums?.enableTotalBalance, money: true },
      { label: '停用账户余额', amount: sums?.disableTotalBalance, money: true },
    ]
  })

  return { filters, list, figures }
}
