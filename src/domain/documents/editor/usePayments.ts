import { toastShow } from '@/foundation/platform'
import { openKeyBoard } from '@/foundation/widgets'
import { isTaken } from '@/domain/lines/refusals'
import { isBoxTerminal } from '../online/terminal'
import { isPosOffered, isScanPayOffered } from '../online/tipDialog'
import { rememberPayWay } from '../online/usualPayWay'
import { fullAmountOf, payInFull, withoutSecond } from '../rules/paying'
import {
  accountFields,
  ALREADY_COLLECTED,
  type CombinedPay,
  hasComeIn,
  isCollected,
  newPayment,
  payInAll,
  type PayWay,
  totalPaid,
  withOfferedAccounts,
} from '../rules/payments'
import {
  BALANCE_ACCOUNT,
  BALANCE_IS_FOR_CLIENTS,
  isFromBalance,
  payWayObjection,
} from '../rules/payWays'
import { checkAlreadyPaid, checkOrderEditAlreadyPaidLimit, restToPay } from '../rules/totals'
import type { EditedDocument } from './types'
import type { Amounts } from './useAmounts'
import type { Heading } from './useHeading'
import { type PaymentRules, usePaying } from './usePaying'

/** The one or two payments that come with a document, as the user changes them. */
export function usePayments(
  editor: EditedDocument & { heading: Heading; amounts: Amounts },
  rules: PaymentRules,
) {
  const { places, money } = editor.amounts
  const { accounts, enter, logPaid, soldAmounts, toPay, ...paying } = usePaying(editor, rules)
  const { party, verb, paidVerb, payments } = paying

  const mayChange = (payment: CombinedPay) => !hasComeIn(payment) || isTaken(ALREADY_COLLECTED)
  const isFirst = (payment: CombinedPay) => payment === payments.value[0]
  const withChange = (payment: CombinedPay, change: Partial<CombinedPay>) =>
    payments.value.map((other) => (other === payment ? { ...payment, ...change } : other))

  async function chooseAccount(payment: CombinedPay) {
    if (isCollected(payment)) return void isTaken(ALREADY_COLLECTED)
    const account = await accounts.choose(payment)
    if (!account) return
    const isBalance = account.name === BALANCE_ACCOUNT
    // The shop may hold a buyer's money elsewhere, but money is no balance, and a balance no money.
    if (isBalance !== isFromBalance(payment) && !mayChange(payment)) return
    if (isBalance && rules.isForSupplier) return toastShow(BALANCE_IS_FOR_CLIENTS)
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
    // What the back end has told of the payment was of its former way.
    payments.value = withChange(payment, { type, tradeStatus: undefined, payType: undefined })
    return true
  }

  /** One scan payment takes all that is due, beside what has come in already. */
  function payAllByScan(): boolean {
    const came = payments.value.filter(hasComeIn)
    const [first, second] = came
    const isPaid = first && totalPaid(came) >= toPay.value
    if (second || isPaid) return isTaken(ALREADY_COLLECTED)
    const all = first
      ? [...payments.value, newPayment(accounts.usualBeside(first))]
      : payments.value
    const taker = all.find((payment) => !hasComeIn(payment))
    const kept = all.filter((payment) => payment === taker || hasComeIn(payment))
    // No code is scanned for a client's balance.
    const { value: takers } = accounts.money
    enter('all', withOfferedAccounts(payInAll(kept, toPay.value), takers))
    const payment = taker && payments.value[kept.indexOf(taker)]
    return !!payment && chooseWay(payment, 'barpay')
  }

  async function editAmount(payment: CombinedPay) {
    if (!mayChange(payment)) return
    const beside = totalPaid(payments.value.filter((other) => other !== payment))
    const sold = soldAmounts()
    const most = isFromBalance(payment) ? restToPay(toPay.value, beside) : Infinity
    const amount = await openKeyBoard({
      title: `实${paidVerb.value}金额`,
      value: payment.amount,
      places,
      hint: `应${verb.value} ${money(toPay.value)}`,
      rule: (typed) =>
        (sold && checkOrderEditAlreadyPaidLimit(typed, beside, sold)) ??
        (typed > most ? `${BALANCE_ACCOUNT}不能大于${money(most)}` : undefined) ??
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
    ...paying,
    allAccounts: accounts.all,
    hasCome: !!rules.hasCome,
    chooseAccount,
    chooseWay,
    payAllByScan,
    editAmount,
    fullAmountOf: (payment: CombinedPay) => fullAmountOf(payments.value, payment, toPay.value),
    setPaid,
    toggleSecondPayment,
  }
}

export type Payments = ReturnType<typeof usePayments>
