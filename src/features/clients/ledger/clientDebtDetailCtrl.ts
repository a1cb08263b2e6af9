import { computed, onMounted, ref, watch } from 'vue'
import { getUserAccResource } from '@/foundation/core/appContext'
import { go, useLoad, useScreen } from '@/foundation/platform'
import { type Period, periodOfDays, showActions, usePagedList } from '@/foundation/widgets'
import { goOrderDetail } from '@/domain/ledger/goToRecord'
import {
  getClientLedger,
  getSaleGroupByReceiptStatusListJson,
  ledgerQuery,
  receiptStatusQuery,
} from '@/domain/ledger/ledgerApi'
import { CLIENT_RECEIPT, receiptByOrderOn } from '@/domain/ledger/moneyKinds'
import { openReceipt } from '../pickers/money'
import { openReceiptHistory } from '../pickers/receiptHistory'
import type { OrderToSettle } from '@/domain/ledger/receiptApi'
import { aMonthBefore } from '@/domain/ledger/rules/ledger'
import { type OrderReceiptStatus, RECEIPT_STATUS } from '@/domain/ledger/types'
import {
  useReceiptStatusFilters,
  useRecordFilters,
} from '@/domain/ledger/partyLedger/ledgerFilters'

export const LEDGER_TAB = { records: 1, orders: 2 } as const

const { settled, partlySettled, open } = RECEIPT_STATUS

export function useClientDebtDetail() {
  const screen = useScreen<'eventmenu.clientDebtDetail'>()
  const { oppositeSideId: clientId, clientName, clientBanlance, detailOrdersSn } = screen.params
  const { createTimeBegin, createTimeEnd } = screen.params
  const selectTabsIndex = ref<number>(LEDGER_TAB.records)

  const usualPeriod = periodOfDays(aMonthBefore(Date.now()), Date.now())
  const askedPeriod =
    createTimeBegin && createTimeEnd ? periodOfDays(createTimeBegin, createTimeEnd) : usualPeriod
  const recordFilters = useRecordFilters(usualPeriod, askedPeriod)
  const orderFilters = useReceiptStatusFilters(usualPeriod)
  recordFilters.set({ period: askedPeriod })

  const filters = computed(() =>
    selectTabsIndex.value === LEDGER_TAB.records ? recordFilters : orderFilters,
  )
  const period = computed<Period | undefined>({
    get: () => filters.value.values.value.period,
    set: (chosen = usualPeriod) => filters.value.set({ period: chosen }),
  })

  const recordQuery = computed(() => ledgerQuery(clientId, recordFilters.values.value))
  const records = usePagedList({
    query: () => recordQuery.value,
    load: getClientLedger,
    key: (record) => record.businessSn,
  })

  const orderQuery = computed(() => receiptStatusQuery(clientId, orderFilters.values.value))
  const orders = usePagedList({
    query: () => orderQuery.value,
    load: getSaleGroupByReceiptStatusListJson,
    key: (order) => order.ordersSn,
  })

  const storedBalance = useLoad(() => CLIENT_RECEIPT.getBalance(clientId))
  const balance = computed(() => storedBalance.data.value ?? clientBanlance)
  // A pull or a retry must not leave the balance behind the list.
  watch([records.starts, orders.starts], () => storedBalance.reload())
  screen.onStale('balances', () =>
    Promise.all([records.reload(), orders.reload(), storedBalance.reload()]),
  )

  const clientReceiptEdit = (order?: OrderToSettle) =>
    openReceipt({ id: clientId, clientName, balance: balance.value }, order)
  onMounted(() => detailOrdersSn && clientReceiptEdit({ ordersSn: detailOrdersSn }))

  function offerOperations({ ordersSn, receiptStatus }: OrderReceiptStatus) {
    const isOpen = receiptStatus === partlySettled || receiptStatus === open
    const hasReceipts = receiptStatus === partlySettled || receiptStatus === settled
    const maySettle = getUserAccResource('clientFinanceManReceipt') && receiptByOrderOn()
    const settle = () => clientReceiptEdit({ ordersSn, period: period.value })
    return showActions(
      [
        isOpen && maySettle && { text: '收款', run: settle },
        hasReceipts && { text: '收款记录', run: () => openReceiptHistory({ ordersSn, clientId }) },
        { text: '查看单据', run: () => goOrderDetail(ordersSn) },
      ],
      { title: ordersSn },
    )
  }

  return {
    clientName,
    balance,
    selectTabsIndex,
    filters,
    period,
    records,
    recordQuery,
    orders,
    orderQuery,
    clientReceiptEdit,
    offerOperations,
    showDeposits: () =>
      go('eventmenu.clientDepositRecord', { oppositeSideId: clientId, clientName }),
  }
}
