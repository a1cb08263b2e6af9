import { leftOrZero } from '@/foundation/core/numbers/exact'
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
import { isSameParty } from '@/domain/documents/rules/paying'
import { type CombinedPay, MAY_BE_PREPAID, totalPaid } from '@/domain/documents/rules/payments'
import { BALANCE_ACCOUNT, moneyAccounts } from '@/domain/documents/rules/payWays'
import { checkAlreadyPaid } from '@/domain/documents/rules/totals'
import { isZeroPaid } from '@/domain/documents/settings'
import { isTaken } from '@/domain/lines/refusals'
import { isRefusal } from '@/domain/lines/rules/types'
import {
  debtOf,
  enterAmount,
  followDue,
  isByScan,
  joinWays,
  suggestedAmount,
  tapAccount,
  toPayments,
  type TillWay,
  TWO_AT_MOST,
  wayOf,
  waysOfPayments,
} from '../rules/tillWays'

/** How the cashier spreads the amount due. It reaches the order's payments only when she submits. */
export function useTillWays({ amounts, paying, log }: EditorWith<'amounts' | 'paying'>) {
  const { name: state } = useScreen()
  /** What a shop's buyer may have paid as she ordered. The cashier spreads the rest. */
  const came = computed(() => paying.payments.value.filter(({ mayBePrepaid }) => mayBePrepaid))
  const due = computed(() => leftOrZero(amounts.totalInvoiceAmount.value, totalPaid(came.value)))
  const ways = shallowRef<readonly TillWay[]>([])
  let isClearPay = false
  /** Whose amount was entered last. */
  let typed: SettlementAccount | undefined
  /** A shop's order is paid as it came, until the cashier changes that. */
  let isAsCame = paying.hasCome
  let waysOf = paying.party.value

  /** Only a client on file has a balance. */
  const accounts = computed(() => {
    const { value: all } = paying.allAccounts
    return paying.party.value.id ? all : moneyAccounts(all)
  })
  const withId = (id: unknown) => accounts.value.find((account) => account.id === id)

  /** A walk-in cannot owe, and starts with all that is due. */
  const startsUnpaid = () => isZeroPaid() && paying.party.value.name !== ''

  /** What one client's balance was to pay is not taken from the next one's. */
  function leaveOthersBalance() {
    const isSame = isSameParty(waysOf, paying.party.value)
    waysOf = paying.party.value
    const fromBalance = ways.value.some(({ account }) => account.name === BALANCE_ACCOUNT)
    if (!isSame && fromBalance) ways.value = []
  }

  function initLsPayWays() {
    isClearPay = false
    if (isAsCame) {
      const own = paying.payments.value.filter(({ mayBePrepaid }) => !mayBePrepaid)
      ways.value = waysOfPayments(own, accounts.value)
      return
    }
    leaveOthersBalance()
    if (came.value.length > 0) return
    const zeroPaid = startsUnpaid()
    if (ways.value.length > 0 && ways.value.every(({ account }) => withId(account.id))) {
      if (!zeroPaid && ways.value.length === 1) ways.value = followDue(ways.value, due.value, false)
      return
    }
    // Her balance pays only where the cashier says so.
    const money = moneyAccounts(accounts.value)
    const account =
      money.find(({ id }) => id === setting('onlineReceiptDefaultAccount')) ??
      withId(paying.payments.value[0]?.accountId) ??
      money[0]
    const isUsable = account && (!isByScan(account) || AppContext.isScanPayOpen)
    ways.value = isUsable ? [{ account, amount: zeroPaid ? 0 : due.value }] : []
  }

  // Also while the panel is closed: what was entered for one basket is not paid for a smaller one.
  watch(due, (amount) => {
    if (!isAsCame) ways.value = followDue(ways.value, amount, startsUnpaid(), typed)
  })

  function enter(entered: readonly TillWay[]) {
    isAsCame = false
    waysOf = paying.party.value
    ways.value = entered
  }

  /** Beside one payment that came there is room for another, while something is still due. */
  const hasRoom = () => came.value.length === 0 || (came.value.length === 1 && due.value > 0)

  /** What came is the cashier's to spread once she has said so. */
  async function release(): Promise<boolean> {
    const all = joinWays([...waysOfPayments(came.value, accounts.value), ...ways.value])
    if (!(await paying.release(came.value))) return false
    enter(all)
    return true
  }

  async function mayUse(account: SettlementAccount, closePanel: () => void) {
    if (!hasRoom() && !(await release())) return false
    if (!isByScan(account)) return true
    setAliLog(state, `${state}ScanPay`)
    log('设置Tavrel支付', account)
    return isScanPayOffered(closePanel)
  }

  async function tap(account: SettlementAccount, closePanel: () => void) {
    if (!(await mayUse(account, closePanel))) return
    const outcome = tapAccount(ways.value, account, due.value, isClearPay)
    if (isRefusal(outcome)) return void isTaken(outcome)
    enter(outcome)
    isClearPay = false
    setAliLog(state, `${state}setAlreadyPaid`)
  }

  function setAmount(account: SettlementAccount, amount?: number) {
    typed = account
    enter(enterAmount(ways.value, account, amount, due.value))
    const debt = debtOf(ways.value, due.value)
    if (debt !== 0) toastShow(`${debt > 0 ? '收款金额不足' : '收款金额不能大于'}${due.value}元`)
  }

  async function askAmount(account: SettlementAccount, closePanel: () => void) {
    isClearPay = false
    if (!(await mayUse(account, closePanel))) return
    const isNew = !wayOf(ways.value, account)
    const count = ways.value.length + came.value.length
    if (isNew && count > 1) return void isTaken(TWO_AT_MOST)
    log('设置实收金额', { isPaid: true, account })
    const amount = await openKeyBoard({
      title: '请输入实收金额',
      value: suggestedAmount(ways.value, account, due.value) || undefined,
      emptied: 0,
      hint: `${account.name}，本单应收 ${lbCurrency(due.value)}`,
      rule: (typed) => checkAlreadyPaid(typed, 0),
    })
    const isTappedByMistake = isNew && count > 0 && !amount
    if (amount === undefined || isTappedByMistake) return
    // Emptied beside another, it leaves the whole to that one.
    setAmount(account, amount || (ways.value.length > 1 ? undefined : 0))
  }

  async function remove(account: SettlementAccount) {
    const isOwn = came.value.length === 0 || wayOf(ways.value, account) !== undefined
    if (isOwn || (await release())) setAmount(account)
  }

  /** What the cashier has entered goes first. */
  const mayClear = async () => ways.value.length > 0 || came.value.length === 0 || release()

  function clearTo(left: readonly TillWay[]) {
    enter(left)
    log('清空结算账户和金额', { totalInvoiceAmount: due.value, saleCombinedPaysWithLs: left })
  }

  async function setZero() {
    if (!(await mayClear())) return
    const [first, second] = ways.value
    if (!first) return
    isClearPay = second !== undefined
    clearTo(second ? [] : [{ ...first, amount: 0 }])
  }

  /** One way takes all that is due, or none has been chosen yet beside what came. */
  const isUnsplit = () =>
    (ways.value.length === 0 && came.value.length > 0) || ways.value[0]?.amount === due.value

  /** All that is due goes by scan, where the shop has that account. */
  function payAllByScan(): boolean {
    const account = accounts.value.find(isByScan)
    if (!account || !(hasRoom() || isTaken(MAY_BE_PREPAID))) return false
    enter([{ account, amount: due.value }])
    return true
  }

  return {
    ways: computed(() => joinWays([...waysOfPayments(came.value, accounts.value), ...ways.value])),
    /** The payments that the order is sold with. */
    toPayments(before: readonly CombinedPay[]): readonly CombinedPay[] {
      if (isAsCame) return before
      const own = before.filter(({ mayBePrepaid }) => !mayBePrepaid)
      return [...came.value, ...toPayments(ways.value, own)]
    },
    accounts,
    initLsPayWays,
    tap,
    askAmount,
    remove,
    clear: async () => (await mayClear()) && clearTo([]),
    setZero,
    isUnsplit,
    payAllByScan,
  }
}
