import { computed, shallowRef, watch } from 'vue'
import { sum, toNumber } from '@/foundation/core/numbers/exact'
import { showAlert, toastShow } from '@/foundation/platform'
import { openKeyBoard } from '@/foundation/widgets'
import { getAccounts, getAccountsAnew } from '@/domain/accounts/api'
import { pickAccount } from '@/domain/accounts/pickers'
import { accountsOfStore } from '@/domain/accounts/rules/accounts'
import { isTaken } from '@/domain/lines/refusals'
import { isRefusal } from '@/domain/lines/rules/types'
import {
  accountFields,
  ALREADY_COLLECTED,
  changePayment,
  type CombinedPay,
  fitPayments,
  type Fitting,
  isCollected,
  newPayment,
  payDifference,
  payInAll,
  type PayWay,
  totalPaid,
  withOfferedAccounts,
} from '../rules/payments'
import {
  checkAlreadyPaid,
  checkOrderEditAlreadyPaidLimit,
  defaultAlreadyPaid,
  restToPay,
} from '../rules/totals'
import { BALANCE_ACCOUNT, isFromBalance, payWayObjection } from '../rules/payWays'
import { isBoxTerminal } from '../online/terminal'
import { isPosOffered, isScanPayOffered } from '../online/tipDialog'
import { rememberPayWay, takeUsualPayWay } from '../online/usualPayWay'
import { isZeroPaid } from '../settings'
import type { LastChoices } from './lastChoices'
import type { EditedDocument } from './types'
import type { Amounts } from './useAmounts'
import type { Heading } from './useHeading'

const NO_ACCOUNT =
  '结算账户必须与所选仓库属于同个门店，当前所选仓库归属门店下没有可用结算账户,将无法保存单据！'

/** The other side of a document. */
interface Party {
  /** 0 for an anonymous one, and for one who is not on file yet. */
  id: number
  /** Empty for an anonymous one. */
  name: string
  /** Below 0 money is held for her, which then pays first. Left out where it does not. */
  banlance?: number
}

interface PaymentRules {
  lastChoices: LastChoices
  party(): Party
  /** Which way the money goes, as in "应收", "实付" and "退款". */
  verb(): '收' | '付' | '退'
  /** Money may also be collected by scan or card. */
  online?: boolean
  /** Which way the payments go, where the user can switch that against what is due. */
  paidVerb?(): '收' | '退'
  /** What a new amount due adds or takes off goes to the first payment, beside the second. */
  keepsSecond?: boolean
  /** Nothing is paid unless the user says so, as the money went another way. */
  startsUnpaid?: boolean
  /** An amount that the user has set stays, whatever the document comes to. "全款" follows it. */
  keepsSetAmount?: boolean
}

/** The one or two payments that come with a document. They follow the amount due. */
export function usePayments(
  editor: EditedDocument & { heading: Heading; amounts: Amounts },
  { lastChoices, ...rules }: PaymentRules,
) {
  const { opening, saved, booked, log } = editor
  const { totalInvoiceAmount, places, money } = editor.amounts
  const party = computed(rules.party)
  const verb = computed(rules.verb)
  const paidVerb = computed(rules.paidVerb ?? rules.verb)
  const banlance = computed(() => party.value.banlance ?? 0)
  const storeId = computed(() => editor.heading.depot.value?.storeId)
  const totalAccounts = shallowRef(opening.lists.totalAccounts)
  const allAccounts = computed(() => accountsOfStore(totalAccounts.value, storeId.value))
  const moneyAccounts = () => allAccounts.value.filter(({ name }) => name !== BALANCE_ACCOUNT)
  const receiptFinished = booked?.receiptFinished ?? 0
  const toPay = computed(() => restToPay(totalInvoiceAmount.value, receiptFinished))

  const offersWays = computed(() => !!rules.online && !booked && paidVerb.value === '收')

  function firstPayment(): CombinedPay {
    const payment = newPayment(lastChoices.getLastAccount(allAccounts.value))
    return offersWays.value && !isFromBalance(payment)
      ? { ...payment, type: takeUsualPayWay() }
      : payment
  }

  const payments = shallowRef(opening.payments.length > 0 ? opening.payments : [firstPayment()])
  const totalAlreadyPaid = computed(() => totalPaid(payments.value))
  /** Above 0 it stays open, below 0 too much is paid. */
  const unpaid = computed(() => {
    const paid = paidVerb.value === verb.value ? totalAlreadyPaid.value : -totalAlreadyPaid.value
    return toNumber(sum([totalInvoiceAmount.value, -receiptFinished, -paid]))
  })
  const isCoveredByBalance = computed(
    () => !booked && unpaid.value > 0 && unpaid.value <= -banlance.value,
  )

  /** What the user chose to pay, now or before she saved the document. */
  let chosen: 'all' | 'amount' | undefined
  if (opening.payments.length > 0)
    chosen = totalAlreadyPaid.value === toPay.value ? 'all' : 'amount'

  let fitting: Fitting | undefined

  function fitToPay() {
    fitting = fitPayments(payments.value, toPay.value, !!party.value.name, fitting)
    payments.value = fitting.fitted
  }

  function payAsUsual() {
    if (rules.keepsSetAmount && chosen) {
      if (chosen === 'all') payments.value = payInAll(payments.value, toPay.value)
      return
    }
    if (booked) return fitToPay()
    chosen = undefined
    const payer = {
      clientId: party.value.id,
      clientBanlance: banlance.value,
      zeroPaid: rules.startsUnpaid || isZeroPaid(),
    }
    const follow = rules.keepsSecond ? payDifference : payInAll
    payments.value = follow(payments.value, defaultAlreadyPaid(toPay.value, payer))
  }

  const logPaid = (hint: string) =>
    log(hint, { alreadyPaid: payments.value[0]?.amount, ordersSn: saved.value?.ordersSn })

  function reloadAccount() {
    payments.value = withOfferedAccounts(payments.value, allAccounts.value)
    log('刷新结算账户', {
      allAccountsLength: allAccounts.value.length,
      saleAccountId: payments.value[0]?.accountId,
    })
    if (allAccounts.value.length === 0) void showAlert(NO_ACCOUNT)
  }

  /** An anonymous party has no balance, and no code is scanned for it. */
  function leaveBalanceAccount() {
    if (!payments.value.some(isFromBalance)) return
    payments.value = withOfferedAccounts(payments.value, moneyAccounts())
  }

  /**
   * After a refused save, as an account may have been stopped meanwhile. Tells which of the chosen
   * ones have given way.
   */
  async function readAccountsAgain(): Promise<string | undefined> {
    totalAccounts.value = await getAccountsAnew()
    const before = payments.value
    payments.value = withOfferedAccounts(before, allAccounts.value)
    const changes = before.flatMap(({ accountId, accountName }, index) => {
      const now = payments.value[index]
      const isStopped = accountId !== '' && now?.accountId !== accountId
      return isStopped ? `【${accountName}】改为【${now?.accountName || '未选择'}】` : []
    })
    return changes.length > 0
      ? `结算账户已停用或删除：${changes.join('，')}。请核对后再提交。`
      : undefined
  }

  // A new party gets her id from a draft save. She is the same one, and her payment stays.
  const partyName = () => party.value.name
  const immediate = opening.payments.length === 0
  watch([totalInvoiceAmount, partyName], payAsUsual, { immediate })
  // What she owes or has in hand may be read anew at any time, and does not undo what was entered.
  watch(banlance, () => chosen || payAsUsual())
  watch(partyName, (name) => !name && logPaid('清除客户，实收实付金额'), { flush: 'post' })
  // Money goes back by hand only.
  watch(offersWays, (areOffered) => {
    if (areOffered) return
    payments.value = payments.value.map((one) =>
      isCollected(one) ? one : { ...one, type: 'cash' },
    )
  })
  watch(storeId, reloadAccount, { immediate: true })
  watch(partyName, (name) => name || leaveBalanceAccount(), { immediate: true })

  function change(payment: CombinedPay, changes: Parameters<typeof changePayment>[1]) {
    const outcome = changePayment(payment, changes)
    if (isRefusal(outcome)) isTaken(outcome)
    else payments.value = payments.value.map((other) => (other === payment ? outcome : other))
  }

  const mayChange = (payment: CombinedPay) => !isCollected(payment) || isTaken(ALREADY_COLLECTED)
  const isFirst = (payment: CombinedPay) => payment === payments.value[0]
  const paidBeside = (payment: CombinedPay) =>
    totalPaid(payments.value.filter((other) => other !== payment))

  async function chooseAccount(payment: CombinedPay) {
    if (!mayChange(payment)) return
    const selectedId = payment.accountId || undefined
    const account = await pickAccount({ selectedId, storeId: storeId.value })
    // The chooser leads to the list of accounts, where she may have added this one.
    totalAccounts.value = await getAccounts().catch(() => totalAccounts.value)
    if (!account) return
    const isBalance = account.name === BALANCE_ACCOUNT
    if (isBalance && !party.value.id) return toastShow('请先选择客户，才能使用余额支付')
    change(payment, { ...accountFields(account), ...(isBalance && { type: 'cash' }) })
  }

  /** Tells whether the payment goes that way now. If not, the user knows why. */
  function chooseWay(payment: CombinedPay, type: PayWay): boolean {
    if (payment.type === type) return true
    const other = payments.value.find((one) => one !== payment)
    const objection = payWayObjection(type, payment, other, isBoxTerminal())
    if (objection) toastShow(objection)
    if (objection || (type === 'barpay' && !isScanPayOffered())) return false
    if (type === 'pos' && !isPosOffered()) return false
    if (isFirst(payment)) rememberPayWay(type)
    change(payment, { type })
    return true
  }

  /** One scan payment takes all that is due, beside what has been collected already. */
  function payAllByScan(): boolean {
    const taker = payments.value.find((payment) => !isCollected(payment))
    if (!taker) return isTaken(ALREADY_COLLECTED)
    const kept = payments.value.filter((payment) => payment === taker || isCollected(payment))
    chosen = 'all'
    payments.value = payInAll(kept, toPay.value)
    leaveBalanceAccount()
    const payment = payments.value[kept.indexOf(taker)]
    return !!payment && chooseWay(payment, 'barpay')
  }

  /** Why a booked document cannot have received that much, if so. */
  function checkEditLimit(amount: number, otherPayment = 0) {
    const order = { totalInvoiceAmount: totalInvoiceAmount.value, receiptFinished }
    return booked && checkOrderEditAlreadyPaidLimit(amount, otherPayment, order)
  }

  async function editAmount(payment: CombinedPay) {
    if (!mayChange(payment)) return
    const beside = paidBeside(payment)
    const amount = await openKeyBoard({
      title: `实${paidVerb.value}金额`,
      value: payment.amount,
      places,
      hint: `应${verb.value} ${money(toPay.value)}`,
      rule: (typed) => checkEditLimit(typed, beside) ?? checkAlreadyPaid(typed, beside),
    })
    if (amount === undefined) return
    chosen = 'amount'
    change(payment, { amount })
  }

  /** All that is due, or for the second payment all that is left. */
  const fullAmountOf = (payment: CombinedPay) =>
    isFirst(payment) ? toPay.value : restToPay(toPay.value, paidBeside(payment))

  function setPaid(payment: CombinedPay, isInFull: boolean) {
    if (!mayChange(payment)) return
    const wasFirst = isFirst(payment)
    chosen = isInFull ? 'all' : 'amount'
    if (isInFull && wasFirst) payments.value = payInAll(payments.value, toPay.value)
    else change(payment, { amount: isInFull ? fullAmountOf(payment) : 0 })
    if (wasFirst) logPaid('切换全款未收，实收实付金额')
  }

  function toggleSecondPayment() {
    const [first, second] = payments.value
    if (!first || (second && !mayChange(second))) return
    if (second) {
      // What was paid in full stays so. Of a part payment, the first keeps what was entered for it.
      const isInFull = second.amount > 0 && totalAlreadyPaid.value === toPay.value
      payments.value = isInFull ? payInAll([first], toPay.value) : [first]
      return
    }
    const others = allAccounts.value.filter(({ id }) => id !== first.accountId)
    const account = lastChoices.getLastOtherAccount(others.length > 0 ? others : allAccounts.value)
    payments.value = [first, newPayment(account)]
  }

  return {
    party,
    verb,
    paidVerb,
    allAccounts,
    payments,
    totalAlreadyPaid,
    unpaid,
    isCoveredByBalance,
    checkEditLimit,
    readAccountsAgain,
    chooseAccount,
    offersWays,
    chooseWay,
    payAllByScan,
    editAmount,
    fullAmountOf,
    setPaid,
    toggleSecondPayment,
  }
}

export type Payments = ReturnType<typeof usePayments>
