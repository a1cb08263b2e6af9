import { computed, shallowRef, watch } from 'vue'
import { setAliLog } from '@/foundation/core/log'
import { AppContext } from '@/foundation/core/appContext'
import { lbCurrency } from '@/foundation/core/numbers/money'
import { toastShow, useScreen } from '@/foundation/platform'
import { openKeyBoard } from '@/foundation/widgets'
import type { SettlementAccount } from '@/domain/accounts/types'
import { setting } from '@/domain/company/settings'
import type { EditorWith } from '@/domain/documents/editor/editor'
import { isScanPayOffered } from '@/domain/documents/online/tipDialog'
import { BALANCE_ACCOUNT } from '@/domain/documents/rules/payWays'
import { checkAlreadyPaid } from '@/domain/documents/rules/totals'
import { isZeroPaid } from '@/domain/documents/settings'
import { isTaken } from '@/domain/lines/refusals'
import { isRefusal } from '@/domain/lines/rules/types'
import {
  debtOf,
  enterAmount,
  followDue,
  isByScan,
  suggestedAmount,
  tapAccount,
  type TillWay,
  TWO_AT_MOST,
  wayOf,
} from '../rules/tillWays'

/** How the cashier spreads the amount due. It reaches the order's payments only when she submits. */
export function useTillWays({ amounts, paying, log }: EditorWith<'amounts' | 'paying'>) {
  const { name: state } = useScreen()
  const due = amounts.totalInvoiceAmount
  const ways = shallowRef<readonly TillWay[]>([])
  let isClearPay = false
  /** Whose amount was entered last. */
  let typed: SettlementAccount | undefined

  /** Only a client on file has a balance. */
  const accounts = computed(() =>
    paying.allAccounts.value.filter(
      ({ name }) => name !== BALANCE_ACCOUNT || paying.party.value.id,
    ),
  )
  const withId = (id: unknown) => accounts.value.find((account) => account.id === id)

  /** A walk-in cannot owe, and starts with all that is due. */
  const startsUnpaid = () => isZeroPaid() && paying.party.value.name !== ''

  function initLsPayWays() {
    isClearPay = false
    const zeroPaid = startsUnpaid()
    if (ways.value.length > 0 && ways.value.every(({ account }) => withId(account.id))) {
      if (!zeroPaid && ways.value.length === 1) ways.value = followDue(ways.value, due.value, false)
      return
    }
    const account =
      withId(setting('onlineReceiptDefaultAccount')) ??
      withId(paying.payments.value[0]?.accountId) ??
      accounts.value[0]
    const isUsable = account && (!isByScan(account) || AppContext.isScanPayOpen)
    ways.value = isUsable ? [{ account, amount: zeroPaid ? 0 : due.value }] : []
  }

  // Also while the panel is closed: what was entered for one basket is not paid for a smaller one.
  watch(due, (amount) => (ways.value = followDue(ways.value, amount, startsUnpaid(), typed)))

  function mayUse(account: SettlementAccount, closePanel: () => void) {
    if (!isByScan(account)) return true
    setAliLog(state, `${state}ScanPay`)
    log('设置Tavrel支付', account)
    return isScanPayOffered(closePanel)
  }

  function tap(account: SettlementAccount, closePanel: () => void) {
    if (!mayUse(account, closePanel)) return
    const outcome = tapAccount(ways.value, account, due.value, isClearPay)
    if (isRefusal(outcome)) return void isTaken(outcome)
    ways.value = outcome
    isClearPay = false
    setAliLog(state, `${state}setAlreadyPaid`)
  }

  function setAmount(account: SettlementAccount, amount?: number) {
    typed = account
    ways.value = enterAmount(ways.value, account, amount, due.value)
    const debt = debtOf(ways.value, due.value)
    if (debt !== 0) toastShow(`${debt > 0 ? '收款金额不足' : '收款金额不能大于'}${due.value}元`)
  }

  async function askAmount(account: SettlementAccount, closePanel: () => void) {
    isClearPay = false
    if (!mayUse(account, closePanel)) return
    if (ways.value.length > 1 && !wayOf(ways.value, account)) return void isTaken(TWO_AT_MOST)
    log('设置实收金额', { isPaid: true, account })
    const amount = await openKeyBoard({
      title: '请输入实收金额',
      value: suggestedAmount(ways.value, account, due.value) || undefined,
      hint: `${account.name}，本单应收 ${lbCurrency(due.value)}`,
      rule: (typed) => checkAlreadyPaid(typed, 0),
    })
    if (amount !== undefined) setAmount(account, amount)
  }

  function clearTo(left: readonly TillWay[]) {
    ways.value = left
    log('清空结算账户和金额', { totalInvoiceAmount: due.value, saleCombinedPaysWithLs: left })
  }

  function setZero() {
    const [first, second] = ways.value
    if (!first) return
    isClearPay = second !== undefined
    clearTo(second ? [] : [{ ...first, amount: 0 }])
  }

  /** All that is due goes by scan, where the shop has that account. */
  function payAllByScan(): boolean {
    const account = accounts.value.find(isByScan)
    if (account) ways.value = [{ account, amount: due.value }]
    return account !== undefined
  }

  return {
    ways,
    accounts,
    initLsPayWays,
    tap,
    askAmount,
    remove: (account: SettlementAccount) => setAmount(account),
    clear: () => clearTo([]),
    setZero,
    payAllByScan,
  }
}
