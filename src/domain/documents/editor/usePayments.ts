import { computed, shallowRef, watch } from 'vue'
import { sum, toNumber } from '@/foundation/core/numbers/exact'
import { showAlert, toastShow } from '@/foundation/platform'
import { openKeyBoard } from '@/foundation/widgets'
import { isTaken } from '@/domain/lines/refusals'
import { isBoxTerminal } from '../online/terminal'
import { isPosOffered, isScanPayOffered } from '../online/tipDialog'
import { rememberPayWay, takeUsualPayWay } from '../online/usualPayWay'
import {
  type Charge,
  checkPaidWhenSold,
  enterPaying,
  followCharge,
  fullAmountOf,
  isSameParty,
  openPaying,
  type Party,
  payInFull,
  type PayPlan,
  withoutSecond,
  withPayments,
} from '../rules/paying'
import {
  accountFields,
  ALREADY_COLLECTED,
  type CombinedPay,
  isCollected,
  newPayment,
  payInAll,
  type PayWay,
  totalPaid,
  withOfferedAccounts,
} from '../rules/payments'
import { BALANCE_ACCOUNT, isFromBalance, payWayObjection } from '../rules/payWays'
import { checkAlreadyPaid, checkOrderEditAlreadyPaidLimit, restToPay } from '../rules/totals'
import { isZeroPaid } from '../settings'
import type { LastChoices } from './lastChoices'
import type { EditedDocument } from './types'
import type { Amounts } from './useAmounts'
import type { Heading } from './useHeading'
import { usePayAccounts } from './usePayAccounts'

const NO_ACCOUNT =
  '结算账户必须与所选仓库属于同个门店，当前所选仓库归属门店下没有可用结算账户,将无法保存单据！'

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
  /** Of a refund, what was never paid or is not there any more. The rest pays her out. */
  staysOpen?(): number
  /** An amount that the user has set stays, whatever the document comes to. "全款" follows it. */
  keepsSetAmount?: boolean
  /** The money came before the document did, as a shop's buyer pays when she orders. */
  hasCome?: boolean
  /** Told where a client's balance is chosen, in a kind that has no clients. */
  refusesBalance?: string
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
  const accounts = usePayAccounts(editor, lastChoices)
  const { receiptFinished = 0 } = booked ?? {}
  const toPay = computed(() => restToPay(totalInvoiceAmount.value, receiptFinished))

  const offersWays = computed(() => !!rules.online && !booked && paidVerb.value === '收')

  const plan: PayPlan = {
    follows: booked ? 'sold' : rules.keepsSetAmount || rules.hasCome ? 'chosen' : 'usual',
    keepsSecond: rules.keepsSecond,
  }

  const charge = (): Charge => ({
    toPay: toPay.value,
    party: party.value,
    zeroPaid: isZeroPaid(),
    staysOpen: rules.staysOpen?.(),
    moneyAccount: accounts.usual(),
  })

  function firstPayment(): CombinedPay {
    const payment = newPayment(accounts.usual())
    return offersWays.value && !rules.hasCome ? { ...payment, type: takeUsualPayWay() } : payment
  }

  const isNew = opening.payments.length === 0
  const paying = shallowRef(
    openPaying(isNew ? [firstPayment()] : opening.payments, charge(), plan, {
      hasCome: rules.hasCome,
      isNew,
    }),
  )
  const payments = computed({
    get: () => paying.value.payments,
    set: (changed) => (paying.value = withPayments(paying.value, changed, party.value)),
  })
  const totalAlreadyPaid = computed(() => totalPaid(payments.value))
  /** Above 0 it stays open, below 0 too much is paid. */
  const unpaid = computed(() => {
    const paid = paidVerb.value === verb.value ? totalAlreadyPaid.value : -totalAlreadyPaid.value
    return toNumber(sum([totalInvoiceAmount.value, -receiptFinished, -paid]))
  })
  const isCoveredByBalance = computed(() => {
    const fromBalance = totalPaid(payments.value.filter(isFromBalance))
    const inHand = toNumber(sum([party.value.banlance, fromBalance]))
    return !booked && unpaid.value > 0 && unpaid.value <= -inHand
  })

  const follow = () => (paying.value = followCharge(paying.value, charge(), plan))
  const enter = (chosen: 'all' | 'amount', entered: readonly CombinedPay[]) =>
    (paying.value = enterPaying(paying.value, { chosen, entered, payer: party.value }))

  const logPaid = (hint: string) =>
    log(hint, { alreadyPaid: payments.value[0]?.amount, ordersSn: saved.value?.ordersSn })

  /** A client's balance is offered to her alone. A sold document's money lies where it lies. */
  function mendAccounts() {
    if (booked) return
    const offered = party.value.name && !rules.refusesBalance ? accounts.all : accounts.money
    payments.value = withOfferedAccounts(payments.value, offered.value, accounts.money.value[0])
  }

  function reloadAccount() {
    mendAccounts()
    log('刷新结算账户', {
      allAccountsLength: accounts.all.value.length,
      saleAccountId: payments.value[0]?.accountId,
    })
    if (!booked && accounts.all.value.length === 0) void showAlert(NO_ACCOUNT)
  }

  /**
   * After a refused save, as an account may have been stopped meanwhile. Tells which of the chosen
   * ones have given way.
   */
  async function readAccountsAgain(): Promise<string | undefined> {
    await accounts.readAnew()
    const before = payments.value
    mendAccounts()
    const changes = before.flatMap(({ accountId, accountName }, index) => {
      const now = payments.value[index]
      const isStopped = accountId !== '' && now?.accountId !== accountId
      return isStopped ? `【${accountName}】改为【${now?.accountName || '未选择'}】` : []
    })
    return changes.length > 0
      ? `结算账户已停用或删除：${changes.join('，')}。请核对后再提交。`
      : undefined
  }

  if (isNew) follow()
  watch([totalInvoiceAmount, party], ([due, now], [dueBefore, before]) => {
    const hasChanged = due !== dueBefore || !isSameParty(now, before)
    // What she owes or has in hand may be read anew at any time, and does not undo what was entered.
    const mayFollow = now.banlance !== before.banlance && !paying.value.chosen
    if (hasChanged || mayFollow) follow()
    if (before.name && !now.name) logPaid('清除客户，实收实付金额')
  })
  // Money goes back by hand only.
  watch(offersWays, (areOffered) => {
    if (areOffered) return
    payments.value = payments.value.map((one) =>
      isCollected(one) ? one : { ...one, type: 'cash' },
    )
  })
  watch(accounts.storeId, reloadAccount, { immediate: true })

  const mayChange = (payment: CombinedPay) => !isCollected(payment) || isTaken(ALREADY_COLLECTED)
  const isFirst = (payment: CombinedPay) => payment === payments.value[0]
  const withChange = (payment: CombinedPay, change: Partial<CombinedPay>) =>
    payments.value.map((other) => (other === payment ? { ...payment, ...change } : other))

  async function chooseAccount(payment: CombinedPay) {
    if (!mayChange(payment)) return
    const account = await accounts.choose(payment)
    if (!account) return
    const isBalance = account.name === BALANCE_ACCOUNT
    if (isBalance && rules.refusesBalance) return toastShow(rules.refusesBalance)
    if (isBalance && !party.value.id) return toastShow('请先选择客户，才能使用余额支付')
    const type = isBalance ? 'cash' : payment.type
    payments.value = withChange(payment, { ...accountFields(account), type })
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
    payments.value = withChange(payment, { type })
    return true
  }

  /** One scan payment takes all that is due, beside what has been collected already. */
  function payAllByScan(): boolean {
    const taker = payments.value.find((payment) => !isCollected(payment))
    if (!taker) return isTaken(ALREADY_COLLECTED)
    const kept = payments.value.filter((payment) => payment === taker || isCollected(payment))
    // No code is scanned for a client's balance.
    const { value: takers } = accounts.money
    enter('all', withOfferedAccounts(payInAll(kept, toPay.value), takers))
    const payment = payments.value[kept.indexOf(taker)]
    return !!payment && chooseWay(payment, 'barpay')
  }

  const soldAmounts = () => ({ totalInvoiceAmount: totalInvoiceAmount.value, receiptFinished })

  /** Why a document that was sold cannot be saved with what is paid, if so. */
  const checkSoldLimit = () =>
    booked && checkPaidWhenSold(totalAlreadyPaid.value, booked.paid, soldAmounts())

  async function editAmount(payment: CombinedPay) {
    if (!mayChange(payment)) return
    const beside = totalPaid(payments.value.filter((other) => other !== payment))
    const amount = await openKeyBoard({
      title: `实${paidVerb.value}金额`,
      value: payment.amount,
      places,
      hint: `应${verb.value} ${money(toPay.value)}`,
      rule: (typed) =>
        (booked && checkOrderEditAlreadyPaidLimit(typed, beside, soldAmounts())) ||
        checkAlreadyPaid(typed, beside),
    })
    if (amount !== undefined) enter('amount', withChange(payment, { amount }))
  }

  function setPaid(payment: CombinedPay, isInFull: boolean) {
    if (!mayChange(payment)) return
    const wasFirst = isFirst(payment)
    if (isInFull) enter('all', payInFull(payments.value, payment, toPay.value))
    else enter('amount', withChange(payment, { amount: 0 }))
    if (wasFirst) logPaid('切换全款未收，实收实付金额')
  }

  function toggleSecondPayment() {
    const [first, second] = payments.value
    if (!first || (second && !mayChange(second))) return
    payments.value = second
      ? withoutSecond(payments.value, toPay.value)
      : [first, newPayment(accounts.usualBeside(first))]
  }

  return {
    party,
    verb,
    paidVerb,
    allAccounts: accounts.all,
    hasCome: !!rules.hasCome,
    payments,
    totalAlreadyPaid,
    unpaid,
    isCoveredByBalance,
    checkSoldLimit,
    readAccountsAgain,
    chooseAccount,
    offersWays,
    chooseWay,
    payAllByScan,
    editAmount,
    fullAmountOf: (payment: CombinedPay) => fullAmountOf(payments.value, payment, toPay.value),
    setPaid,
    toggleSecondPayment,
  }
}

export type Payments = ReturnType<typeof usePayments>
