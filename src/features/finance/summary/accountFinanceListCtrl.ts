/*
 * Drives the list of account turnovers: filters feed a paged list, whose side figures give the
 * totals, and a tap leads on to the movements behind a row. The screen can be opened plainly, on
 * one account, or with a handover that goes straight on to the movements.
 */
import { computed, onMounted } from 'vue'
import { getAccounts } from '@/domain/accounts/api'
import { shopFilter } from '@/domain/company/pickers/filterFields'
import { movedMoney } from '@/foundation/core/numbers/money'
import { go, useLoad, useScreen } from '@/foundation/platform'
import { periodOfDays, useFilters, usePagedList, withSideFigures } from '@/foundation/widgets'
import { FLOW_FIELDS, ofToday } from '../flow/filterFields'
import { getTurnovers, getTurnoverSums, type SummaryCondition } from '../flowApi'
import type { FlowParams } from '../types'

export function useAccountFinanceList() {
  const screen = useScreen<'eventmenu.accountFinanceList'>()
  const { accountId, toAccountFinanceRecord: handOver } = screen.params
  const filters = useFilters<SummaryCondition>(ofToday, () => [...FLOW_FIELDS, shopFilter('store')])

  if (accountId) {
    useLoad(async () => {
      // The params hold just an id while the filter takes the whole account, so the accounts are
      // loaded first. An id that matches none leaves the filter without an account.
      filters.set({ account: (await getAccounts()).find(({ id }) => id === accountId) })
    })
  }
  if (handOver) {
    // A missing end of the period falls back to now. The period is set before `showFlow` runs,
    // because that reads its days from the filters and not from `handOver`.
    const { beginTime = Date.now(), endTime = Date.now() } = handOver
    filters.set({ period: periodOfDays(beginTime, endTime) })
    onMounted(() => showFlow(handOver))
  }

  const load = withSideFigures(getTurnovers, getTurnoverSums)
  const list = usePagedList({
    // A function, so that a load reads the filters as they are then.
    query: () => filters.values.value,
    load,
    key: (row) => row.accountId,
  })
  // Reloads the list once balances or accounts are reported as changed.
  screen.onStale(['balances', 'accounts'], list.reload)

  const figures = computed(() => {
    // The sums are undefined until a summary has arrived, and the labels stand without amounts
    // meanwhile.
    const sums = list.summary.value?.figures
    return [
      { label: '收入', amount: sums?.inAmountSum, money: true },
      { label: '支出', amount: sums?.outAmountSum, money: true },
      { label: '结余', text: movedMoney(sums?.banlanceAmountSum) },
    ]
  })

  /** The movements behind a row, or behind all of them. */
  function showFlow(row?: Pick<FlowParams, 'accountId' | 'accountName'>) {
    // The row's account wins over the filtered one. Without a row the filtered account is used,
    // and without either the movements are not narrowed to an account. Days and item come from the
    // filters in both cases.
    const { period, account, accountItem } = filters.values.value
    return go('eventmenu.accountFinanceRecord', {
      accountId: row?.accountId ?? account?.id,
      accountName: row?.accountName ?? account?.name,
      createTimeBegin: period.begin,
      createTimeEnd: period.end,
      businessItem: accountItem?.id,
      businessItemName: accountItem?.name,
    })
  }

  return { filters, list, figures, showFlow }
}
