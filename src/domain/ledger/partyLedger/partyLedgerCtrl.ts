import { computed, watch } from 'vue'
import { useLoad, useScreen } from '@/foundation/platform'
import { type Period, periodUntilToday, usePagedList } from '@/foundation/widgets'
import { getBalance, getLedger, ledgerQuery } from '../api'
import type { Party, PartyKind } from '../partyKind'
import { aMonthBefore } from '../rules/ledger'
import { useRecordFilters } from './ledgerFilters'

/** A party's records over a period, and her balance. It starts with the last month unless asked. */
export function usePartyLedger(kind: PartyKind, opened: Party, askedPeriod?: Period) {
  const usualPeriod = periodUntilToday(aMonthBefore(Date.now()))
  const filters = useRecordFilters(kind, usualPeriod, askedPeriod ?? usualPeriod)
  if (askedPeriod) filters.set({ period: askedPeriod })

  const query = computed(() => ledgerQuery(kind, opened.id, filters.values.value))
  const records = usePagedList({
    query: () => query.value,
    load: (page, asked) => getLedger(kind, page, asked),
    key: (record) => record.businessSn || undefined,
  })

  const balance = useLoad(() => getBalance(kind, opened.id))
  // A pull or a retry must not leave the balance behind the list.
  watch(records.starts, () => balance.reload())
  useScreen().onStale('balances', () => Promise.all([records.reload(), balance.reload()]))

  return {
    kind,
    party: computed(() => ({ ...opened, balance: balance.data.value ?? opened.balance })),
    reloadBalance: balance.reload,
    usualPeriod,
    filters,
    query,
    records,
  }
}

export type PartyLedger = ReturnType<typeof usePartyLedger>
