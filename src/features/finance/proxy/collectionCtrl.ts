/*
 * Drives the screen of the account that collects online payments: its sums, its withdrawals and
 * its records. The two lists share one set of filters, and the tab decides which fields are
 * offered. Withdrawing first clears up an earlier attempt whose answer was lost, then checks the
 * account, opens the window, and reloads everything after success.
 */
import { computed, ref, watch } from 'vue'
import { changingBalances } from '@/domain/ledger/staleMarks'
import { type SaveTicket, settleTicket } from '@/foundation/core/http'
import { lbCurrency } from '@/foundation/core/numbers/money'
import { defineWindow, showAlert, toastShow, useLoad, whileHere } from '@/foundation/platform'
import { useFilters, usePagedList } from '@/foundation/widgets'
import { getProxyAccount, getProxyRecords, getWithdrawals, type ProxyCondition } from '../proxyApi'
import { PROXY_PLACES } from '../proxyTypes'
import { findAccountProblem, FLOW_TYPES, WITHDRAWAL_STATES } from '../rules/withdrawals'
import { useWithdrawal } from './useWithdrawal'

const openWithdrawal = defineWindow(() => import('./WithdrawalWindow.vue'))

const UNKNOWN = '无法确认上一次提交是否已保存成功，请先查看记录，以免重复录入。'

/** Before money is entered anew: tells the user what became of an attempt whose answer was lost. */
async function tellOfLostAnswer(ticket: SaveTicket): Promise<void> {
  // Without a pending key no earlier attempt is open, and there is nothing to tell.
  if (!ticket.pendingKey) return
  const outcome = await changingBalances(settleTicket(ticket))
  // No outcome means that it is still unknown whether the attempt was booked, so the user is sent
  // to the records before she enters it again.
  if (!outcome) await showAlert(UNKNOWN)
  else if (outcome.booked) await showAlert('上一次提交已经保存成功，请不要重复录入。')
  else await showAlert('上一次提交没有保存成功，请重新录入。')
  // What she enters now is another matter, for which that attempt's reply must not stand.
  ticket.pendingKey = undefined
}

export const TABS = [
  { value: 'withdrawals', text: '提现记录' },
  { value: 'flow', text: '账户流水' },
] as const

export function useCollection() {
  const tab = ref<(typeof TABS)[number]['value']>('withdrawals')
  // The fields are given as a function, so they follow the tab.
  const filters = useFilters<ProxyCondition>(
    () => ({}),
    () =>
      tab.value === 'flow'
        ? [
            { kind: 'chips', key: 'businessItem', label: '流水类型', options: FLOW_TYPES },
            { kind: 'text', key: 'recordSn', label: '流水号' },
          ]
        : [
            { kind: 'chips', key: 'status', label: '状态', options: WITHDRAWAL_STATES },
            { kind: 'text', key: 'cashSn', label: '提现单号' },
          ],
  )
  // Both lists get the same values, and each loader picks its own fields. A withdrawal number
  // typed on one tab thus does not narrow the other.
  const query = () => filters.values.value
  const withdrawals = usePagedList({ query, load: getWithdrawals, key: (row) => row.cashSn })
  const records = usePagedList({ query, load: getProxyRecords, key: (row) => row.recordSn })

  const account = useLoad(getProxyAccount)
  // A pull or a retry must not leave the sums behind the lists.
  watch([withdrawals.starts, records.starts], () => account.reload())

  const figures = computed(() => {
    const sums = account.data.value
    // Before the account has loaded, the amount handed over is undefined, not 0.
    const shown = (amount?: number) => lbCurrency(amount, undefined, PROXY_PLACES)
    return [
      { label: '总收入', text: shown(sums?.totalIncome) },
      { label: '已提现', text: shown(sums?.totalCash) },
      { label: '余额', text: shown(sums?.balance) },
    ]
  })

  // Created with the screen and handed to the window, so that its ticket can still be looked at
  // here after the window has closed.
  const form = useWithdrawal()
  const reloadAll = () => Promise.all([account.reload(), withdrawals.reload(), records.reload()])

  async function withdraw() {
    // Must come before the checks below: if the lost attempt was booked after all, the reload
    // brings in the balance and lock that the new withdrawal is to be judged by.
    if (form.ticket.pendingKey) {
      await tellOfLostAnswer(form.ticket)
      await reloadAll()
    }
    // Asks only when no account is loaded yet, and stores the answer, so the figures are filled by
    // it too.
    const known = (account.data.value ??= await whileHere(getProxyAccount()))
    const problem = findAccountProblem(known)
    if (problem) return toastShow(problem)
    // A falsy result means that the window closed without an application, so nothing needs
    // reloading.
    if (!(await openWithdrawal({ account: known, form }))) return
    tab.value = 'withdrawals'
    // Reloading and the message run side by side, so the lists are renewed while the user reads.
    await Promise.all([reloadAll(), showAlert('提现申请提交成功,请耐心等待审核!')])
  }

  return { tab, filters, withdrawals, records, figures, withdraw }
}
