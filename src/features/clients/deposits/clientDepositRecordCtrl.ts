/*
 * Shows a client's deposit records with her balance, and lets the user take a new deposit. The
 * records follow the account and period filters, while the balance is loaded on its own and read
 * again along with the list.
 */
import { computed, ref, watch } from 'vue'
import { showAlert, useLoad, useScreen, whileHere } from '@/foundation/platform'
import { type Period, useFilters, usePagedList } from '@/foundation/widgets'
import { getAccounts } from '@/domain/accounts/api'
import { getBalance } from '@/domain/ledger/api'
import { getDepositRecords } from '../ledger/api'
import { CLIENT } from '../partyKind'
import { accountFilter } from '@/domain/accounts/pickers'
import { openDeposit } from '../pickers/money'
import { balanceTexts } from '../rules/balance'
import type { SettlementAccount } from '@/domain/accounts/types'

export function useClientDepositRecord() {
  const screen = useScreen<'eventmenu.clientDepositRecord'>()
  const { oppositeSideId, clientName, clientBanlance } = screen.params
  const period = ref<Period>()
  const filters = useFilters<{ account?: SettlementAccount }>(
    () => ({}),
    () => [accountFilter(getAccounts)],
  )

  const list = usePagedList({
    query: () => ({
      oppositeSideId,
      accountId: filters.values.value.account?.id,
      period: period.value,
    }),
    load: getDepositRecords,
    key: (record) => record.businessSn,
  })
  const { data, reload } = useLoad(() => getBalance(CLIENT, oppositeSideId))
  // Until the load answers, the balance that the opening screen passed along is shown. A loaded 0
  // still replaces it, since `??` skips only null and undefined.
  const balance = computed(() => data.value ?? clientBanlance)
  watch(list.starts, () => reload())
  screen.onStale('balances', () => Promise.all([list.reload(), reload()]))

  async function deposit() {
    // A client without any business may have no balance at all, and owes nothing.
    const known = balance.value ?? (await whileHere(getBalance(CLIENT, oppositeSideId))) ?? 0
    // The check needs a number: the balance on screen, else one asked for now, else 0. A client in
    // debt gets an alert instead of the deposit window.
    if (balanceTexts(known).isDeposit) {
      await openDeposit({ id: oppositeSideId, clientName, balance: balance.value })
    } else {
      await showAlert('当前客户有欠款，请返回收款结清后再进行充值')
    }
  }

  return { clientName, period, filters, list, balance, deposit }
}
