/*
 * Builds the filter fields of a party's ledger and the record condition they fill. A ledger starts
 * on `period`, while a reset of the time field goes to the period the opening screen asked for. A
 * kind of party without `recordKinds` gets just the time, the debt status and the number. Document
 * type and debt status exclude each other, so each names the key of the other.
 */
import { staffFilter } from '@/domain/company/pickers/filterFields'
import { type Period, useFilters } from '@/foundation/widgets'
import { getSearchAccounts } from '@/domain/accounts/api'
import { accountFilter, pickFilterAccountItem } from '@/domain/accounts/pickers'
import type { RecordCondition } from '../api'
import type { PartyKind } from '../partyKind'
import { DEBT_STATUS } from '../types'

export const DEBT_STATUSES = [
  { value: DEBT_STATUS.open, text: '未结清' },
  { value: DEBT_STATUS.settled, text: '已结清' },
]

/**
 * `as const` keeps `kind` and `key` as literal types. With `maxDays` at Infinity no span is too
 * long.
 */
export const periodField = (resetTo: Period) =>
  ({
    kind: 'period',
    key: 'period',
    label: '业务时间',
    maxDays: Infinity,
    uncounted: true,
    resetTo,
  }) as const

/**
 * Stands apart from COMMON_FIELDS because a ledger without `recordKinds` shows it too.
 */
const NUMBER_FIELD = { kind: 'text', key: 'businessSn', label: '单号' } as const

/** For every list of a ledger. */
export const COMMON_FIELDS = [
  accountFilter(getSearchAccounts),
  staffFilter('handler', '经手人', { ofCompany: true }),
  NUMBER_FIELD,
] as const

/** `askedPeriod` is that of the screen which opened the ledger. */
export const useRecordFilters = ({ recordKinds }: PartyKind, period: Period, askedPeriod: Period) =>
  useFilters<RecordCondition>(
    () => ({ period, businessSn: '' }),
    () => [
      periodField(askedPeriod),
      recordKinds && {
        kind: 'chips',
        key: 'orderItemType',
        label: '单据类型',
        options: recordKinds,
        excludes: ['showDebtType'],
      },
      {
        kind: 'chips',
        key: 'showDebtType',
        label: '欠款情况',
        options: DEBT_STATUSES,
        excludes: ['orderItemType'],
      },
      recordKinds && {
        kind: 'picker',
        key: 'accountItem',
        label: '账目类型',
        pick: pickFilterAccountItem,
        text: ({ name }) => name,
      },
      ...(recordKinds ? COMMON_FIELDS : [NUMBER_FIELD]),
    ],
  )
