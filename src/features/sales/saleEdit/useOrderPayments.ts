/*
 * Keeps the payments entered with an order in step with the amount due, the client and the store
 * of the chosen depot. Watchers recompute the amounts or swap the accounts, while the handlers
 * below change single payments on a tap. Both write to the same shallow ref, and do so by
 * replacing the array. Sold orders follow stricter rules, because part of their money may have
 * been received before.
 */
import { computed, shallowRef, watch } from 'vue'
import { lbCurrency } from '@/foundation/core/numbers/money'
import { sum, toNumber } from '@/foundation/core/numbers/exact'
import { pickAccount } from '@/domain/accounts/pickers'
import { accountsOfStore } from '@/domain/accounts/rules/accounts'
import { showAlert } from '@/foundation/platform'
import { isTaken } from '@/domain/lines/refusals'
import { isRefusal } from '@/domain/lines/rules/types'
import { openKeyBoard } from '@/foundation/widgets'
import { getLastOtherAccount, getLastSaleAccount } from '../lastOrder'
import {
  accountFields,
  ALREADY_COLLECTED,
  changePayment,
  isCollected,
  newPayment,
  payInAll,
  totalPaid,
  withOfferedAccounts,
} from '../rules/payments'
import {
  checkAlreadyPaid,
  checkOrderEditAlreadyPaidLimit,
  defaultAlreadyPaid,
  restToPay,
} from '../rules/totals'
import { saleSettings } from '../settings'
import type { CombinedPay } from '../types'
import type { EditedOrder } from './types'
import type { OrderAmounts } from './useOrderAmounts'
import type { OrderClient } from './useOrderClient'
import type { OrderHeaderPart } from './useOrderHeader'

const NO_ACCOUNT =
  '结算账户必须与所选仓库属于同个门店，当前所选仓库归属门店下没有可用结算账户,将无法保存单据！'

interface Sources {
  client: OrderClient
  heading: OrderHeaderPart
  amounts: OrderAmounts
}

/** The one or two payments that come with the order. They follow the amount due. */
export function useOrderPayments({ opening, saved, sold, log }: EditedOrder, sources: Sources) {
  const { saleClient, facts } = sources.client
  const { totalInvoiceAmount } = sources.amounts
  const storeId = computed(() => sources.heading.depot.value?.storeId)
  const allAccounts = computed(() => accountsOfStore(opening.lists.totalAccounts, storeId.value))
  const receiptFinished = sold?.receiptFinished ?? 0
  // What was received before on a sold order does not have to be paid again; for an order not yet
  // sold receiptFinished is 0.
  const toPay = computed(() => restToPay(totalInvoiceAmount.value, receiptFinished))

  // Being shallow, this ref notices a new array but not a change inside a payment, so changes have
  // to replace the array.
  const payments = shallowRef(
    opening.payments.length > 0
      ? opening.payments
      : [newPayment(getLastSaleAccount(allAccounts.value))],
  )
  // With an invoice amount of 100, 30 received before and 50 entered here, unpaid below is 20;
  // with 80 entered it is -10.
  const totalAlreadyPaid = computed(() => totalPaid(payments.value))
  /** Above 0 the client owes it, below 0 it is kept for her. */
  const unpaid = computed(() =>
    toNumber(sum([totalInvoiceAmount.value, -receiptFinished, -totalAlreadyPaid.value])),
  )

  // A negative banlance is what the client has in credit: with 30 unpaid, -50 covers it and -20
  // does not.
  const isCoveredByBalance = computed(
    () => !sold && unpaid.value > 0 && unpaid.value <= -facts.value.banlance,
  )

  function payAsUsual() {
    const { val: clientId, text: clientName } = saleClient.value
    // Correcting a sale must not book money that nobody has handed over.
    if (sold && clientName) {
      // Payments of a named client on a sold order are only brought down: 100 entered with 80 to
      // pay leaves -20 unpaid and resets them to 80, while a shortfall is left as it is.
      if (unpaid.value < 0) payments.value = payInAll(payments.value, toPay.value)
      return
    }
    const terms = {
      clientId,
      clientBanlance: facts.value.banlance,
      zeroPaid: saleSettings().zeroPaid,
    }
    payments.value = payInAll(payments.value, defaultAlreadyPaid(toPay.value, terms))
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

  // Of the name only its presence is watched, so going from one non-empty name to another does not
  // by itself recompute the payments.
  const payer = [() => facts.value.terms, () => facts.value.banlance, () => !saleClient.value.text]
  // Runs at once only when the opening brought no payments; otherwise it would overwrite the
  // amounts that came with it.
  watch([totalInvoiceAmount, ...payer], payAsUsual, { immediate: opening.payments.length === 0 })
  // Flushing after the default watchers makes the log show the amount that payAsUsual has already
  // recomputed.
  watch(
    saleClient,
    ({ text }, before) => !text && before.text && logPaid('清除客户，实收实付金额'),
    { flush: 'post' },
  )
  watch(storeId, reloadAccount, { immediate: true })

  // The payment is found by identity and replaced by a new object, so a reference kept from before
  // an earlier change matches nothing. A refusal leaves the payments as they were.
  function change(payment: CombinedPay, changes: Parameters<typeof changePayment>[1]) {
    const outcome = changePayment(payment, changes)
    if (isRefusal(outcome)) isTaken(outcome)
    else payments.value = payments.value.map((other) => (other === payment ? outcome : other))
  }

  const mayChange = (payment: CombinedPay) => !isCollected(payment) || isTaken(ALREADY_COLLECTED)
  const paidBeside = (payment: CombinedPay) =>
    totalPaid(payments.value.filter((other) => other !== payment))

  async function openAccountPopover(payment: CombinedPay) {
    if (!mayChange(payment)) return
    const selectedId = payment.accountId || undefined
    const account = await pickAccount({ selectedId, storeId: storeId.value })
    if (account) change(payment, accountFields(account))
  }

  /** Why a sold order cannot have received that much, if so. */
  function checkEditLimit(amount: number, otherPayment = 0) {
    // Gives a falsy value for an order that is not sold, so that the keyboard rule below can fall
    // through to the general check.
    const order = { totalInvoiceAmount: totalInvoiceAmount.value, receiptFinished }
    return sold && checkOrderEditAlreadyPaidLimit(amount, otherPayment, order)
  }

  async function multilineSetAlreadyPaid(payment: CombinedPay) {
    if (!mayChange(payment)) return
    const beside = paidBeside(payment)
    const amount = await openKeyBoard({
      title: '实收金额',
      value: payment.amount,
      hint: `应收 ${lbCurrency(toPay.value)}`,
      rule: (typed) => checkEditLimit(typed, beside) ?? checkAlreadyPaid(typed, beside),
    })
    // An amount of 0 is a valid entry; only undefined means that nothing was entered.
    if (amount !== undefined) change(payment, { amount })
  }

  /** Between nothing and all that is due, or for the second payment all that is left. */
  function changePayAmount(payment: CombinedPay) {
    if (!mayChange(payment)) return
    // Settled before the change, because afterwards the first element is a different object and
    // the comparison would fail.
    const isFirst = payment === payments.value[0]
    if (payment.amount !== 0) change(payment, { amount: 0 })
    else if (isFirst) payments.value = payInAll(payments.value, toPay.value)
    else change(payment, { amount: restToPay(toPay.value, paidBeside(payment)) })
    if (isFirst) logPaid('切换全款未收，实收实付金额')
  }

  function openCloseOtherAccount() {
    const [first, second] = payments.value
    if (!first || (second && !mayChange(second))) return
    const others = allAccounts.value.filter(({ id }) => id !== first.accountId)
    // Prefers an account other than the first payment's, but falls back to the full list when
    // there is no other.
    const account = getLastOtherAccount(others.length > 0 ? others : allAccounts.value)
    payments.value = second ? [first] : [first, newPayment(account)]
    // Dropping a second payment that held money changes what is covered, so the usual amounts are
    // worked out again; one of 0 changes nothing.
    if (second?.amount) payAsUsual()
  }

  return {
    payments,
    totalAlreadyPaid,
    unpaid,
    isCoveredByBalance,
    checkEditLimit,
    openAccountPopover,
    multilineSetAlreadyPaid,
    changePayAmount,
    openCloseOtherAccount,
  }
}
