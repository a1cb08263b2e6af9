import type { Saler } from '@/domain/company/types'
import { chooseOne, type Period, useFilters } from '@/foundation/widgets'
import {
  getHandlers,
  ORDER_SORTS,
  type ReceiptStatusCondition,
  type RecordCondition,
} from '../ledgerApi'
import { getSearchAccounts } from '@/domain/accounts/api'
import { accountFilter, pickFilterAccountItem } from '@/domain/accounts/pickers'
import { DEBT_STATUS, RECORD_KIND } from '../types'

const RECORD_KINDS = [
  { value: RECORD_KIND.sale, text: '销售单' },
  { value: RECORD_KIND.saleReturn, text: '销售退货' },
  { value: RECORD_KIND.receipt, text: '收款' },
  { value: RECORD_KIND.refund, text: '退款' },
  { value: RECORD_KIND.deposit, text: '充值' },
]

const DEBT_STATUSES = [
  { value: DEBT_STATUS.open, text: '未结清' },
  { value: DEBT_STATUS.settled, text: '已结清' },
]

const pickHandler = (current?: Saler) =>
  chooseOne({
    title: '选择经手人',
    items: getHandlers,
    key: (handler) => handler.val,
    text: (handler) => handler.text,
    selected: current?.val,
  })

const PERIOD = {
  kind: 'period',
  key: 'period',
  label: '业务时间',
  maxDays: Infinity,
  uncounted: true,
} as const

const COMMON_FIELDS = [
  accountFilter(getSearchAccounts),
  {
    kind: 'picker',
    key: 'handler',
    label: '经手人',
    pick: pickHandler,
    text: ({ text }: Saler) => text,
  },
  { kind: 'text', key: 'businessSn', label: '单号' },
] as const

/** `askedPeriod` is that of the screen which opened the ledger. */
export const useRecordFilters = (period: Period, askedPeriod: Period) =>
  useFilters<RecordCondition>(
    () => ({ period, businessSn: '' }),
    () => [
      { ...PERIOD, resetTo: askedPeriod },
      {
        kind: 'chips',
        key: 'orderItemType',
        label: '单据类型',
        options: RECORD_KINDS,
        excludes: ['showDebtType'],
      },
      {
        kind: 'chips',
        key: 'showDebtType',
        label: '欠款情况',
        options: DEBT_STATUSES,
        excludes: ['orderItemType'],
      },
      {
        kind: 'picker',
        key: 'accountItem',
        label: '账目类型',
        pick: pickFilterAccountItem,
        text: ({ name }) => name,
      },
      ...COMMON_FIELDS,
    ],
  )

const SORTS = Object.values(ORDER_SORTS).map((value) => ({ value, text: value.text }))

export const useReceiptStatusFilters = (period: Period) =>
  useFilters<ReceiptStatusCondition>(
    () => ({ period, businessSn: '', sort: ORDER_SORTS.oldestFirst }),
    () => [
      { ...PERIOD, resetTo: period },
      { kind: 'chips', key: 'debtStatus', label: '欠款情况', options: DEBT_STATUSES },
      { kind: 'chips', key: 'sort', label: '排序', options: SORTS, uncounted: true },
      ...COMMON_FIELDS,
    ],
  )
