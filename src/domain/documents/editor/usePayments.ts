import { add, leftOrZero } from '@/foundation/core/numbers/exact'
import { showConfirm, toastShow, withSpinner } from '@/foundation/platform'
import { openKeyBoard } from '@/foundation/widgets'
import { isTaken } from '@/domain/lines/refusals'
import { isBoxTerminal } from '../online/terminal'
import { isPosOffered, isScanPayOffered } from '../online/tipDialog'
import { rememberPayWay } from '../online/usualPayWay'
import { fullAmountOf, payInFull, takenBack, withoutSecond } from '../rules/paying'
import {
  accountFields,
  ALREADY_COLLECTED,
  type CombinedPay,
  isCollected,
  MAY_BE_PREPAID,
  newPayment,
  payDifference,
  payByFirst,
  type PayWay,
  staysAsIs,
  totalPaid,
  withOfferedAccounts,
} from '../rules/payments'
import {
  BALANCE_ACCOUNT,
  BALANCE_IS_FOR_CLIENTS,
  isFromBalance,
  payWayObjection,
} from '../rules/payWays'
import { checkAlreadyPaid, checkOrderEditAlreadyPaidLimit } from '../rules/totals'
import type { EditedDocument } from './types'
import type { Amounts } from './useAmounts'
import type { Heading } from './useHeading'
import { type PaymentRules, usePaying } from './usePaying'

const asOwn = (payment: CombinedPay): CombinedPay => ({ ...payment, mayBePrepaid: false })

/** The one or two payments that come with a document, as the user changes them. */
export function usePayments(
  editor: EditedDocument & { heading: Heading; amounts: Amounts },
  rules: PaymentRules,
) {
  const { places, money } = editor.amounts
  const { accounts, enter, logPaid, soldAmounts, toPay, ...paying } = usePaying(editor, rules)
  const { party, verb, paidVerb, payments } = paying

  const isFirst = (payment: CombinedPay) => payment === payments.value[0]
  const withChange = (payment: CombinedPay, change: Partial<CombinedPay>) =>
    payments.value.map((other) => (other === payment ? { ...payment, ...change } : other))

  /** What a shop's buyer may have paid is like any other payment once the user has made sure. */
  async function release(prepaid: readonly CombinedPay[]): Promise<boolean> {
    const paid = money(totalPaid(prepaid))
    const question = `买家下单时可能已付 ${paid}，请先核对。确认没有收到，才可重新收款。`
    const isSure = await showConfirm(question, { buttons: ['取消', '已核对，修改'] })
    if (isSure) {
      payments.value = payments.value.map((one) => (prepaid.includes(one) ? asOwn(one) : one))
    }
    return isSure
  }

  /**
   * What a sold document took beyond what it comes to now is handed back. So is what a walk-in has paid
   * too much, who has no balance for it, unless she has her money already.
   */
  async function handBack(getGivenBack: () => Promise<number | undefined>): Promise<boolean> {
    const isPrepaid = payments.value.some(({ mayBePrepaid }) => mayBePrepaid)
    const isStray = !party.value.name && isPrepaid && paying.unpaid.value < 0
    const lowered = editor.booked ? takenBack(editor.booked, payments.value, toPay.value) : 0
    const tooMuch = add(lowered, isStray ? -paying.unpaid.value : 0)
    if (tooMuch === 0) return true
    const refunded = await withSpinner(getGivenBack())
    const howMuch = refunded === Infinity ? '' : ` ${money(refunded ?? 0)}`
    const advice = refunded
      ? `买家已在线退款${howMuch}，请勿重复退还。如有商品退回，请取消并改开退货单。`
      : '买家如已付款，请把多付的退还给她。'
    const why = isStray ? '，散客没有余额可存' : ''
    const question = `实收比应收多 ${money(tooMuch)}${why}。${advice}`
    if (!(await showConfirm(question, { buttons: ['取消', '按应收继续'] }))) return false
    if (isStray) payments.value = payDifference(payments.value.map(asOwn), toPay.value)
    return true
  }

  /** The payment as it can be changed, if it can. */
  async function changeable(payment: CombinedPay): Promise<CombinedPay | undefined> {
    if (isCollected(payment)) return void isTaken(ALREADY_COLLECTED)
    const place = payments.value.indexOf(payment)
    const isFree = !payment.mayBePrepaid || (await release([payment]))
    return isFree ? payments.value[place] : undefined
  }

  async function chooseAccount(payment: CombinedPay) {
    if (isCollected(payment)) return void isTaken(ALREADY_COLLECTED)
    const account = await accounts.choose(payment)
    if (!account) return
    const isBalance = account.name === BALANCE_ACCOUNT
    if (isBalance && rules.isForSupplier) return toastShow(BALANCE_IS_FOR_CLIENTS)
    if (isBalance && !party.value.id) return toastShow('请先选择客户，才能使用余额支付')
    // The shop may hold a buyer's money elsewhere, but money is no balance, and a balance no money.
    const changed = isBalance === isFromBalance(payment) ? payment : await changeable(payment)
    const type = isBalance ? 'cash' : payment.type
    if (changed) payments.value = withChange(changed, { ...accountFields(account), type })
  }

  /** Tells whether the payment goes that way now. If not, the user knows why. */
  function setWay(payment: CombinedPay, type: PayWay): boolean {
    if (payment.type === type) return true
    const other = payments.value.find((one) => one !== payment)
    const objection = payWayObjection(type, payment, other, isBoxTerminal())
    if (objection) toastShow(objection)
    if (objection || (type === 'barpay' && !isScanPayOffered())) return false
    if (type === 'pos' && !isPosOffered()) return false
    if (isFirst(payment)) rememberPayWay(type)
    // What the back end has told of the payment was of its former way.
    const formerTrade = { tradeStatus: undefined, payType: undefined }
    payments.value = withChange(payment, { type, isWayChosen: true, ...formerTrade })
    return true
  }

  async function chooseWay(payment: CombinedPay, type: PayWay) {
    if (payment.type === type) {
      payments.value = withChange(payment, { isWayChosen: true })
      return
    }
    const changed = await changeable(payment)
    if (changed) setWay(changed, type)
  }

  /** One scan payment takes all that is due, beside what has come in, or may have. */
  function payAllByScan(): boolean {
    const came = payments.value.filter(staysAsIs)
    const [first, second] = came
    const isPaid = first && totalPaid(came) >= toPay.value
    if (second || isPaid) {
      return isTaken(came.every(isCollected) ? ALREADY_COLLECTED : MAY_BE_PREPAID)
    }
    const all = first
      ? [...payments.value, newPayment(accounts.usualBeside(first))]
      : payments.value
    const taker = all.find((payment) => !staysAsIs(payment))
    const kept = all.filter((payment) => payment === taker || staysAsIs(payment))
    // No code is scanned for a client's balance.
    const { value: takers } = accounts.money
    enter('all', withOfferedAccounts(payByFirst(kept, toPay.value), takers))
    const payment = taker && payments.value[kept.indexOf(taker)]
    return !!payment && setWay(payment, 'barpay')
  }

  async function editAmount(chosen: CombinedPay) {
    const payment = await changeable(chosen)
    if (!payment) return
    const beside = totalPaid(payments.value.filter((other) => other !== payment))
    const sold = soldAmounts()
    const most = isFromBalance(payment) ? leftOrZero(toPay.value, beside) : Infinity
    const amount = await openKeyBoard({
      title: `实${paidVerb.value}金额`,
      value: payment.amount,
      emptied: 0,
      places,
      hint: `应${verb.value} ${money(toPay.value)}`,
      rule: (typed) =>
        (sold && checkOrderEditAlreadyPaidLimit(typed, beside, sold)) ??
        (typed > most ? `${BALANCE_ACCOUNT}不能大于${money(most)}` : undefined) ??
        checkAlreadyPaid(typed, beside),
    })
    if (amount !== undefined) enter('amount', withChange(payment, { amount }))
  }

  async function setPaid(chosen: CombinedPay, isInFull: boolean) {
    const payment = await changeable(chosen)
    if (!payment) return
    const wasFirst = isFirst(payment)
    if (isInFull) enter('all', payInFull(payments.value, payment, toPay.value))
    else enter('amount', withChange(payment, { amount: 0 }))
    if (wasFirst) logPaid('切换全款未收，实收实付金额')
  }

  async function toggleSecondPayment() {
    const [first, second] = payments.value
    if (!first || (second && !(await changeable(second)))) return
    payments.value = second
      ? withoutSecond(payments.value, toPay.value)
      : [first, newPayment(accounts.usualBeside(first))]
  }

  return {
    ...paying,
    toPay,
    allAccounts: accounts.all,
    hasCome: !!rules.hasCome,
    release,
    handBack,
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
