import { computed, shallowRef, watch } from 'vue'
import { add, leftOrZero } from '@/foundation/core/numbers/exact'
import { showAlert, toastShow } from '@/foundation/platform'
import { takeUsualPayWay } from '../online/usualPayWay'
import {
  bookedBefore,
  type Charge,
  checkPaidWhenSold,
  enterPaying,
  followCharge,
  isSameParty,
  openPaying,
  type Party,
  type PayPlan,
  withPayments,
} from '../rules/paying'
import {
  type CombinedPay,
  isCollected,
  newPayment,
  totalPaid,
  withOfferedAccounts,
} from '../rules/payments'
import { isFromBalance, withBalanceInDue } from '../rules/payWays'
import { isZeroPaid } from '../settings'
import type { LastChoices } from './lastChoices'
import type { EditedDocument } from './types'
import type { Amounts } from './useAmounts'
import type { Heading } from './useHeading'
import { usePayAccounts } from './usePayAccounts'

const NO_ACCOUNT =
  '结算账户必须与所选仓库属于同个门店，当前所选仓库归属门店下没有可用结算账户,将无法保存单据！'

export interface PaymentRules {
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
  /** The other side is no client, and has no balance that could pay. */
  isForSupplier?: boolean
}

/** Where the money of a document stands. It follows the amount due, the party and the accounts. */
export function usePaying(
  editor: EditedDocument & { heading: Heading; amounts: Amounts },
  { lastChoices, ...rules }: PaymentRules,
) {
  const { opening, store, saved, booked, log } = editor
  const { totalInvoiceAmount, money } = editor.amounts
  const party = computed(rules.party)
  const verb = computed(rules.verb)
  const paidVerb = computed(rules.paidVerb ?? rules.verb)
  const accounts = usePayAccounts(editor, lastChoices)
  const receiptFinished = () => booked?.receiptFinished ?? 0
  const toPay = computed(() => leftOrZero(totalInvoiceAmount.value, receiptFinished()))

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
  /** Where nothing was paid, nobody has chosen how, and maybe no account either. */
  const stored = opening.payments.map((payment) => {
    if (payment.amount !== 0 || isFromBalance(payment)) return payment
    const usual = firstPayment()
    return payment.accountId ? { ...payment, type: usual.type } : usual
  })
  const paying = shallowRef(
    opening.paying ??
      openPaying(isNew ? [firstPayment()] : stored, charge(), plan, {
        hasCome: rules.hasCome,
        isNew,
        dueBefore: opening.due,
      }),
  )
  const payments = computed({
    get: () => paying.value.payments,
    set(changed) {
      const payable = withBalanceInDue(changed, toPay.value)
      paying.value = withPayments(paying.value, payable, party.value)
    },
  })
  const totalAlreadyPaid = computed(() => totalPaid(payments.value))
  /** Above 0 it stays open, below 0 too much is paid. */
  const unpaid = computed(() => {
    const paid = paidVerb.value === verb.value ? totalAlreadyPaid.value : -totalAlreadyPaid.value
    return add(totalInvoiceAmount.value, -receiptFinished(), -paid)
  })
  /** What her balance changes by: what stays open, and what it is to pay itself. */
  const onAccount = computed(() => {
    const fromBalance = totalPaid(payments.value.filter(isFromBalance))
    return add(unpaid.value, paidVerb.value === verb.value ? fromBalance : -fromBalance)
  })
  /** What of the unpaid her money in hand covers. It tells what a sold document has put on her account already. */
  const coveredByBalance = computed(() => {
    const { id, banlance } = party.value
    if (banlance === undefined) return 0
    const { open, fromBalance } = bookedBefore(booked, id)
    const owed = add(banlance, onAccount.value, -open, -fromBalance)
    return leftOrZero(unpaid.value, Math.max(owed, 0))
  })

  /** Nothing follows from an amount due that the user is not told. */
  const arePaymentsTold = () =>
    store.tellsAmounts || ['amount', 'stored'].includes(paying.value.chosen ?? '')
  /** A saved draft then keeps the payment that it has. */
  const isPaidUntold = computed(() => !!saved.value && !arePaymentsTold())

  /** A draft may also come with an amount that was set. It is not the usual one of what was due. */
  function holdsSetAmount(payer: Party): boolean {
    const { chosen, due } = paying.value
    if (chosen !== 'stored' || rules.staysOpen) return chosen === 'amount'
    const before = { ...charge(), toPay: due, party: payer }
    return totalPaid(followCharge(paying.value, before, plan).payments) !== totalAlreadyPaid.value
  }

  function follow(payer: Party) {
    const before = payments.value
    const isSet = holdsSetAmount(payer)
    paying.value = followCharge(paying.value, charge(), plan)
    const hasChanged = payments.value.some(({ amount }, place) => amount !== before[place]?.amount)
    if (isSet && hasChanged)
      toastShow(`实${paidVerb.value}金额已重新计算为 ${money(totalAlreadyPaid.value)}`)
  }

  function enter(chosen: 'all' | 'amount', payments: readonly CombinedPay[]) {
    const entered = withBalanceInDue(payments, toPay.value)
    paying.value = enterPaying(paying.value, { chosen, entered, payer: party.value })
  }

  const logPaid = (hint: string) =>
    log(hint, { alreadyPaid: payments.value[0]?.amount, ordersSn: saved.value?.ordersSn })

  /**
   * A client's balance is offered to her alone. A sold document's money lies where it lies. Tells which
   * of the chosen accounts have given way.
   */
  function mendAccounts(): string {
    if (booked) return ''
    const before = payments.value
    const offered = party.value.name && !rules.isForSupplier ? accounts.all : accounts.money
    payments.value = withOfferedAccounts(before, offered.value, accounts.money.value[0])
    const changes = before.flatMap(({ accountId, accountName }, index) => {
      const now = payments.value[index]
      const hasChanged = accountId !== '' && now?.accountId !== accountId
      return hasChanged ? `【${accountName}】改为【${now?.accountName || '未选择'}】` : []
    })
    return changes.join('，')
  }

  /** Another warehouse brings its shop's accounts. What a document came with never changes unsaid. */
  function reloadAccount(isOpening: boolean) {
    const changes = mendAccounts()
    log('刷新结算账户', {
      allAccountsLength: accounts.all.value.length,
      saleAccountId: payments.value[0]?.accountId,
    })
    if (!booked && accounts.all.value.length === 0) void showAlert(NO_ACCOUNT)
    else if ((isOpening || rules.hasCome) && changes && totalAlreadyPaid.value !== 0) {
      const whose = rules.hasCome ? '买家付款的' : ''
      void showAlert(`${whose}结算账户在当前门店不可用：${changes}。请核对后再提交。`)
    }
  }

  /** After a refused save, as an account may have been stopped meanwhile. */
  async function readAccountsAgain(): Promise<string> {
    await accounts.readAnew()
    const changes = mendAccounts()
    return changes && `结算账户已停用或删除：${changes}。请核对后再提交。`
  }

  if (isNew || paying.value.due !== toPay.value) follow(party.value)
  watch([toPay, party, verb], ([due, now, way], [dueBefore, before, wayBefore]) => {
    const isDueAnew = due !== dueBefore || way !== wayBefore
    const hasChanged = isDueAnew || !isSameParty(now, before)
    // What she owes or has in hand may be read anew at any time, and does not undo what was entered.
    const mayFollow = now.banlance !== before.banlance && !paying.value.chosen
    if (hasChanged || mayFollow) follow(before)
    if (before.name && !now.name) logPaid('清除客户，实收实付金额')
  })
  // Money goes back by hand only.
  watch(offersWays, (areOffered) => {
    if (areOffered) return
    payments.value = payments.value.map((one) =>
      isCollected(one) ? one : { ...one, type: 'cash' },
    )
  })
  reloadAccount(true)
  watch(accounts.storeId, () => reloadAccount(false))

  /** All that can be is paid, as the user has not decided otherwise. */
  const paysByItself = () =>
    paying.value.chosen !== 'amount' &&
    paidVerb.value === verb.value &&
    !(isZeroPaid() && party.value.id > 0)

  const soldAmounts = () =>
    booked && {
      totalInvoiceAmount: totalInvoiceAmount.value,
      receiptFinished: booked.receiptFinished,
      paid: booked.paid,
    }

  /** Why a document that was sold cannot be saved with what is paid, if so. */
  function checkSoldLimit() {
    const sold = soldAmounts()
    return sold && checkPaidWhenSold(totalAlreadyPaid.value, sold.paid, sold)
  }

  return {
    party,
    verb,
    paidVerb,
    accounts,
    offersWays,
    toPay,
    payments,
    standing: () => paying.value,
    enter,
    totalAlreadyPaid,
    arePaymentsTold,
    isPaidUntold,
    unpaid,
    onAccount,
    coveredByBalance,
    paysByItself,
    soldAmounts,
    checkSoldLimit,
    readAccountsAgain,
    logPaid,
  }
}
