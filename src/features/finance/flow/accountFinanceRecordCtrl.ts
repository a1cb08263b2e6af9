/*
 * Drives the screen that lists money movements. The screen's parameters become the first filter
 * values; filters and remark together feed one paged list, and the list's summary feeds the three
 * figures. Opening a row leads on according to what targetOf makes of it. Linking a payment to a
 * client can write the filters back, so that the list then shows the linked payment.
 */
import { computed, ref } from 'vue'
import { pickAccount } from '@/domain/accounts/pickers'
import { editAccountOpening } from '@/domain/accounts/pickers/openingBalance'
import { staffFilter } from '@/domain/company/pickers/filterFields'
import { openDocument } from '@/domain/documents/kinds'
import { PAY_TYPES } from '@/domain/ledger/rules/ledger'
import { clientFilter } from '@/features/clients/pickers/clientFilter'
import { supplierFilter } from '@/features/suppliers/pickers/suppliers'
import { movedMoney } from '@/foundation/core/numbers/money'
import { getOffsetDayBegin } from '@/foundation/core/time/dates'
import { go, reportFailure, useScreen } from '@/foundation/platform'
import { periodOfDays, useFilters, usePagedList } from '@/foundation/widgets'
import { type FlowCondition, getFlow } from '../flowApi'
import { showReceipt } from '../quickReceipt/receiptActions'
import { DIRECTIONS } from '../rules/entries'
import { netOf, targetOf } from '../rules/records'
import type { FinanceRecord, FlowParams } from '../types'
import { FLOW_FIELDS, ofToday } from './filterFields'
import { useClientLink } from './useClientLink'

const OPENING_AGE_IN_DAYS = 90

/**
 * The first and last characters of a tag are cut off, so a tag of four characters is shown as its
 * middle two.
 */
const PAYMENT_METHODS = [...PAY_TYPES].map(([value, tag]) => ({ value, text: tag.slice(1, -1) }))

/**
 * An id of 0 counts as no id. A missing name becomes an empty string, so that the id alone still
 * narrows the list.
 */
const named = (id?: number | null, name?: string | null) =>
  id ? { id, name: name ?? '' } : undefined

function conditionOf(params: FlowParams): Partial<FlowCondition> {
  // The createTime pair is preferred, and begin and end are chosen separately, so one may come
  // from either pair.
  const begin = params.createTimeBegin ?? params.beginTime
  const end = params.createTimeEnd ?? params.endTime
  // The period key is left out altogether without a begin, and an end on its own is then ignored.
  // A begin without an end runs up to now.
  return {
    ...(begin && { period: periodOfDays(begin, end ?? Date.now()) }),
    account: named(params.accountId, params.accountName),
    accountItem: named(params.businessItem, params.businessItemName),
    client: params.client,
    handler: params.handler,
  }
}

export function useAccountFinanceRecord() {
  const screen = useScreen<'eventmenu.accountFinanceRecord'>()
  const remark = ref('')
  const filters = useFilters<FlowCondition>(ofToday, () => [
    ...FLOW_FIELDS,
    { kind: 'chips', key: 'transactionType', label: '收支', options: DIRECTIONS },
    { kind: 'chips', key: 'paymentMethod', label: '收款方式', options: PAYMENT_METHODS },
    { ...clientFilter('client'), excludes: ['supplier'] },
    { ...supplierFilter('supplier'), excludes: ['client'] },
    staffFilter('handler', '经手人', { ofCompany: true }),
  ])
  // Done before the list is created, so that a query it builds already finds the parameters among
  // the filters.
  filters.set(conditionOf(screen.params))

  const list = usePagedList({
    // The remark is kept outside the filters and joined in at each call, so a reload uses what is
    // typed by then.
    query: () => ({ ...filters.values.value, remark: remark.value }),
    load: getFlow,
    key: (row) => row.id,
  })
  screen.onStale(['balances', 'accounts'], list.reload)

  // The sums come with the reply, not from adding up the loaded rows, which may be only the first
  // pages. Until they arrive the amounts are undefined.
  const figures = computed(() => {
    const sums = list.summary.value?.sums
    const totals = sums && { inAmount: sums.inAmountSum, outAmount: sums.outAmountSum }
    return [
      { label: '收入', amount: totals?.inAmount, money: true },
      { label: '支出', amount: totals?.outAmount, money: true },
      { label: '结余', text: movedMoney(totals && netOf(totals)) },
    ]
  })

  // Shows the payment just linked. The period is widened where needed to hold it: with 10 to 12
  // May filtered and a payment of 3 May, it becomes 3 to 12 May. A payment without a time leaves
  // both ends where they were.
  const clientLink = useClientLink(({ account, accountItem, createTime }, client) => {
    const { begin, end } = filters.values.value.period
    const day = createTime ?? begin
    const period = periodOfDays(Math.min(begin, day), Math.max(end, day))
    // A remark searched for earlier could hide the linked payment. For the same reason the filters
    // below are replaced as a whole, which drops direction, payment method, supplier and handler.
    remark.value = ''
    filters.values.value = { period, account, accountItem, client }
  })
  // Opened with an order number, the screen goes straight to linking that payment. It is not
  // awaited, so the set-up goes on and a failure is reported by itself.
  if (screen.params.orderSn) clientLink.linkOrder(screen.params.orderSn).catch(reportFailure)

  async function open(row: FinanceRecord) {
    const { businessSn } = row
    // The operator || also passes over an id of 0, so the first real id wins and 0 stands for
    // none.
    const oppositeSideId = row.supplierId || row.clientId || row.oppositeSideId || 0
    // A row without a target does nothing when opened; a target not named below goes to the detail
    // screen.
    const target = targetOf(row)
    if (target === 'clientLink') await clientLink.offerFor(row)
    else if (target === 'document') await openDocument(businessSn)
    else if (target === 'quickReceipt') await showReceipt(businessSn)
    else if (target)
      await go('eventmenu.financeRecordDetail', { item: { businessSn, oppositeSideId } })
  }

  async function editOpening() {
    // The account being filtered by is taken without asking. Only without one must the user pick,
    // and picking none ends it here.
    const account = filters.values.value.account ?? (await pickAccount())
    if (account)
      await editAccountOpening(account, getOffsetDayBegin(Date.now(), -OPENING_AGE_IN_DAYS))
  }

  return { remark, filters, list, figures, open, editOpening }
}
