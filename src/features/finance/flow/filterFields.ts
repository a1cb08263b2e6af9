/*
 * Supplies the starting period and the fields common to the flow and its summary. Each key matches
 * a condition field that flowApi reads when it builds a query.
 */
import { getSearchAccounts } from '@/domain/accounts/api'
import { accountFilter, pickFilterAccountItem } from '@/domain/accounts/pickers'
import type { Named } from '@/domain/ledger/types'
import { presetPeriod } from '@/foundation/widgets'

/**
 * A function, so that today is worked out at each call and not once when the module loads.
 */
export const ofToday = () => ({ period: presetPeriod('today') })

/** What the flow and its summary are both narrowed by. */
export const FLOW_FIELDS = [
  { kind: 'period', key: 'period', label: '业务时间', maxDays: Infinity, uncounted: true },
  accountFilter(getSearchAccounts),
  {
    kind: 'picker',
    key: 'accountItem',
    label: '账目类型',
    pick: pickFilterAccountItem,
    text: ({ name }: Named) => name,
  },
] as const
