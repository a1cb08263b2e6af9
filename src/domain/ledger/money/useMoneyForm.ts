import { computed, reactive, watch } from 'vue'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { toBig, toNumber } from '@/foundation/core/numbers/exact'
import { defineWindow, showAlert, showConfirm, toastShow } from '@/foundation/platform'
import type { MoneyKind } from '../moneyKinds'
import { pickAccount } from '@/domain/accounts/pickers'
import {
  amountDue,
  calcReceiptTotalAmount,
  findEntryProblem,
  type MoneyEntry,
  OVER_LIMIT,
  toMoneyRequest,
  withSettledAmounts,
} from '../rules/moneyEntry'
import { LIMITAMOUNT } from '@/domain/accounts/rules/entries'

const pickOpenOrders = defineWindow(() => import('../openOrders/OpenOrdersPicker.vue'))

export const blankEntry = (): MoneyEntry => ({
  payOrCharge: 0,
  receiptAmount: undefined,
  discountAmount: undefined,
  createTime: Date.now(),
  remark: '',
  receiptOrders: [],
  pictures: [],
})

interface MoneyFormOptions {
  kind: MoneyKind
  initial: MoneyEntry
  partyId: () => number
  /** The number of the record that is being corrected. */
  businessSn?: string
}

/** The fields of a money entry and what holds between them, for a new one and for a correction. */
export function useMoneyForm({ kind, initial, partyId, businessSn }: MoneyFormOptions) {
  const entry = reactive(initial)
  const hasOrders = computed(() => entry.receiptOrders.length > 0)
  const texts = computed(() => (entry.payOrCharge && kind.refund ? kind.refund : kind))
  const ordersTotal = computed(() => calcReceiptTotalAmount(entry.receiptOrders))
  const dueForOrders = computed(() =>
    hasOrders.value
      ? amountDue(ordersTotal.value, entry.discountAmount, ServerConfig.pricePrecision)
      : undefined,
  )

  /** The amount follows the orders and the discount until the user types another. */
  function changeReceiptAmount(due?: number, dueBefore?: number) {
    const amount = entry.receiptAmount ?? 0
    // Money that has been booked does not go with the last of its orders.
    const isBooked = !!businessSn && due === undefined
    if (!isBooked && (amount === 0 || amount === dueBefore)) entry.receiptAmount = due
    else if (due === undefined && amount < 0)
      Object.assign(entry, { receiptAmount: -amount, payOrCharge: 1 })
  }
  watch(dueForOrders, changeReceiptAmount, { flush: 'sync' })

  function keepWithinLimit(field: 'receiptAmount' | 'discountAmount') {
    const isUnlimited = field === 'receiptAmount' && hasOrders.value
    if (isUnlimited || (entry[field] ?? 0) <= LIMITAMOUNT) return
    toastShow(OVER_LIMIT)
    entry[field] = 0
  }

  async function changeCharge() {
    if (!kind.refund || hasOrders.value) return
    const { amountLabel } = entry.payOrCharge ? kind : kind.refund
    const isWanted = await showConfirm(`切换后填写的金额为【${amountLabel}】`, {
      title: `${kind.name}/${kind.refund.name}切换`,
      buttons: ['取消', '切换'],
    })
    if (isWanted) entry.payOrCharge = entry.payOrCharge ? 0 : 1
  }

  async function chooseOrders() {
    const chosen = await pickOpenOrders({
      clientId: partyId(),
      chosen: entry.receiptOrders,
      businessSn,
    })
    if (chosen) entry.receiptOrders = withSettledAmounts(chosen, entry.receiptOrders)
  }

  function removeOrder(ordersSn: string) {
    entry.receiptOrders = entry.receiptOrders.filter((order) => order.ordersSn !== ordersSn)
  }

  async function chooseAccount() {
    entry.account = (await pickAccount({ selectedId: entry.account?.id })) ?? entry.account
  }

  /** What to send, at the clock time of `moment`; nothing when it will not do (the user is told). */
  function toRequest(balance: number, moment: number) {
    const amountName = texts.value.amountLabel.replace(/金额$/, '')
    const nothingEntered = `${amountName}金额和${kind.discountLabel}不能同时为空或零`
    const problem = findEntryProblem(entry, balance, nothingEntered)
    if (problem) return void showAlert(problem)
    return toMoneyRequest(entry, {
      oppositeSideId: partyId(),
      moment,
      places: ServerConfig.pricePrecision,
    })
  }

  return {
    kind,
    entry,
    hasOrders,
    texts,
    ordersTotal,
    /** By how much the amount exceeds what its orders ask for. */
    surplus: computed(() =>
      hasOrders.value ? toNumber(toBig(entry.receiptAmount).minus(toBig(dueForOrders.value))) : 0,
    ),
    offersOrders: computed(
      () => hasOrders.value || (!entry.payOrCharge && !!kind.settlesOrders?.()),
    ),
    keepWithinLimit,
    changeCharge,
    chooseOrders,
    removeOrder,
    chooseAccount,
    toRequest,
  }
}

export type MoneyForm = ReturnType<typeof useMoneyForm>
