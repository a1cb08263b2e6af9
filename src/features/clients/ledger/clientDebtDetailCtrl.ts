/*
 * Drives the page on what one client owes, with a tab of money records and a tab of orders with
 * their receipts. The screen's parameters set up the ledger first, because its usual period is the
 * starting period of the orders. From then on each tab keeps filters of its own. The ledger's
 * party holds the balance that both receipts and the deposits page are given.
 * `useClientDebtDetail` has to be called during a component's setup, as it registers a mount hook.
 */
import { computed, onMounted, ref, watch } from 'vue'
import { openDocument } from '@/domain/documents/kinds'
import type { OrderToSettle } from '@/domain/ledger/partyKind'
import {
  COMMON_FIELDS,
  DEBT_STATUSES,
  periodField,
} from '@/domain/ledger/partyLedger/ledgerFilters'
import { usePartyLedger } from '@/domain/ledger/partyLedger/partyLedgerCtrl'
import { getUserAccResource } from '@/foundation/core/appContext'
import { go, useScreen } from '@/foundation/platform'
import {
  type Period,
  periodOfDays,
  showActions,
  useFilters,
  usePagedList,
} from '@/foundation/widgets'
import {
  getReceiptStatuses,
  ORDER_SORTS,
  type ReceiptStatusCondition,
  receiptStatusQuery,
} from './api'
import { type OrderReceiptStatus, RECEIPT_STATUS } from './types'
import { CLIENT } from '../partyKind'
import { openReceipt } from '../pickers/money'
import { openReceiptHistory } from '../pickers/receiptHistory'
import { showStatementMenu } from '../statement/statementMenu'

const { paidAtOnce, settled, open } = RECEIPT_STATUS
/**
 * Each option's value is the whole sort object, the same one that the default filter refers to, so
 * `receiptStatusQuery` reads `sidx` and `sord` straight from the choice.
 */
const SORTS = Object.values(ORDER_SORTS).map((value) => ({ value, text: value.text }))

/** The second tab: her orders with what has been received for them. */
function useReceiptStatuses(clientId: number, period: Period) {
  const filters = useFilters<ReceiptStatusCondition>(
    () => ({ period, businessSn: '', sort: ORDER_SORTS.oldestFirst }),
    () => [
      periodField(period),
      { kind: 'chips', key: 'debtStatus', label: '欠款情况', options: DEBT_STATUSES },
      { kind: 'chips', key: 'sort', label: '排序', options: SORTS, uncounted: true },
      ...COMMON_FIELDS,
    ],
  )
  // Shared by the list and the statement menu, so a statement covers the same conditions as the
  // orders on screen.
  const query = computed(() => receiptStatusQuery(clientId, filters.values.value))
  const list = usePagedList({
    query: () => query.value,
    load: getReceiptStatuses,
    key: (order) => order.ordersSn,
  })
  useScreen().onStale('balances', list.reload)
  return { filters, query, list }
}

export function useClientDebtDetail() {
  const { params } = useScreen<'eventmenu.clientDebtDetail'>()
  const { oppositeSideId: clientId, clientName, clientBanlance, detailOrdersSn } = params
  const { createTimeBegin: begin, createTimeEnd: end } = params
  const tab = ref<'records' | 'orders'>('records')

  // The period from the parameters counts only when both ends are given; otherwise undefined
  // leaves the choice to the ledger.
  const ledger = usePartyLedger(
    CLIENT,
    { id: clientId, name: clientName, balance: clientBanlance },
    begin && end ? periodOfDays(begin, end) : undefined,
  )
  const orders = useReceiptStatuses(clientId, ledger.usualPeriod)
  // The orders' list does not bring the client's balance, so the ledger is told to read it again
  // whenever `starts` changes.
  watch(orders.list.starts, () => ledger.reloadBalance())

  // The balance is read at the moment of the call, so a receipt opened after a reload gets the
  // newer one.
  const receive = (order?: OrderToSettle) =>
    openReceipt({ id: clientId, clientName, balance: ledger.party.value.balance }, order)
  // Opened with an order number, the page goes straight on to a receipt for it. No period is
  // passed, so the search for that order is not narrowed by time.
  onMounted(() => detailOrdersSn && receive({ ordersSn: detailOrdersSn }))

  function offerOperations({ ordersSn, receiptStatus }: OrderReceiptStatus) {
    // A partly settled order (3) passes both this test and the next, so it can offer a further
    // receipt and the history. One paid at once (1) passes neither and leaves only the document. A
    // missing status passes both.
    const isOpen = receiptStatus !== paidAtOnce && receiptStatus !== settled
    const hasReceipts = receiptStatus !== paidAtOnce && receiptStatus !== open
    const maySettle = getUserAccResource(CLIENT.rights.pay) && CLIENT.openOrders.canBeSettled()
    const settle = () => receive({ ordersSn, period: orders.filters.values.value.period })
    return showActions(
      [
        isOpen && maySettle && { text: '收款', run: settle },
        hasReceipts && { text: '收款记录', run: () => openReceiptHistory({ ordersSn, clientId }) },
        { text: '查看单据', run: () => openDocument(ordersSn) },
      ],
      { title: ordersSn },
    )
  }

  function showStatements(tap: Event) {
    const view = { clientName, recordQuery: ledger.query.value, orderQuery: orders.query.value }
    return showStatementMenu(tap, view, tab.value)
  }

  const showDeposits = () =>
    go('eventmenu.clientDepositRecord', {
      oppositeSideId: clientId,
      clientName,
      clientBanlance: ledger.party.value.balance,
    })

  /** The statement of this period as a notice, which goes out tomorrow unless she changes that. */
  const statement = computed(() => {
    // The ledger's own period bounds the notice, not the one chosen on the orders tab.
    const { begin: createTimeBegin, end: createTimeEnd } = ledger.filters.values.value.period
    return {
      clientRange: 3,
      clientRangeIdList: [clientId],
      businessType: 11,
      createTimeBegin,
      createTimeEnd,
      pushTime: Date.now() + 24 * 3600_000,
    }
  })

  return { statement, tab, ledger, orders, receive, offerOperations, showStatements, showDeposits }
}
