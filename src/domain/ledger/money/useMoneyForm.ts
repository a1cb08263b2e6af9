import { computed, reactive } from 'vue'
import { getAccountsAnew } from '@/domain/accounts/api'
import { LIMITAMOUNT } from '@/domain/accounts/rules/entries'
import { type SaveTicket, unlessFailed } from '@/foundation/core/http'
import { lbMoney, moneyPlaces } from '@/foundation/core/numbers/money'
import { defineWindow, showAlert, showConfirm, toastShow } from '@/foundation/platform'
import type { MoneyKind, PartyKind } from '../partyKind'
import { pickMoneyAccount } from '../pickers/moneyAccount'
import { findEntryProblem, type MoneyEntry, OVER_LIMIT, toMoneyRequest } from '../rules/moneyEntry'
import { calcReceiptTotalAmount, surplusOf } from '../rules/shares'
import type { OpenOrder } from '../types'
import { type PartyMoney, useClosedOrders } from './useClosedOrders'
import { useAmountAndShares } from './useAmountAndShares'
import { useProposedAmount } from './useProposedAmount'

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

interface MoneyFormOptions extends PartyMoney {
  partyKind: PartyKind
  kind: MoneyKind
  initial: MoneyEntry
}

/** The fields of a money entry and what holds between them, for a new one and for a correction. */
export function useMoneyForm({
  partyKind,
  kind,
  initial,
  partyId,
  bookedOrders,
  balanceAfter,
}: MoneyFormOptions) {
  const entry = reactive(initial)
  const places = moneyPlaces()
  const amounts = useAmountAndShares(entry, places, () => {
    const left = balanceAfter?.()
    return left !== undefined && left <= 0
  })
  const hadPictures = !!initial.pictures?.length
  const openOrders = kind === partyKind.money.payment ? partyKind.openOrders : undefined
  const { listOpenOrders, closedOrders } = useClosedOrders({
    entry,
    openOrders,
    partyId,
    bookedOrders,
    balanceAfter,
  })
  const proposed = useProposedAmount({ entry, places, amounts, listOpenOrders })
  const hasOrders = computed(() => entry.receiptOrders.length > 0)
  const texts = computed(() => (entry.payOrCharge && kind.refund ? kind.refund : kind))
  const surplus = computed(() => surplusOf(entry, places))
  /** It was right, whatever has been owed since. */
  const bookedSurplus = surplusOf(initial, places)
  const ordersTotal = computed(() => calcReceiptTotalAmount(entry.receiptOrders))
  /** Unless money that was booked before pays for the rest of the orders, as with the whole debt. */
  const isShort = computed(() => {
    const left = balanceAfter?.()
    const isPaid = left !== undefined && (ordersTotal.value < 0 ? left >= 0 : left <= 0)
    const isLess = surplus.value < Math.min(bookedSurplus, 0)
    return amounts.isAmountGiven.value && isLess && !isPaid
  })

  function keepWithinLimit(field: 'receiptAmount' | 'discountAmount') {
    const isUnlimited = field === 'receiptAmount' && hasOrders.value
    if (isUnlimited || (entry[field] ?? 0) <= LIMITAMOUNT) return
    toastShow(OVER_LIMIT)
    amounts.typeAmount(field, 0)
  }

  async function switchDirection() {
    if (!kind.refund || hasOrders.value) return
    const { amountLabel } = entry.payOrCharge ? kind : kind.refund
    const isWanted = await showConfirm(`切换后填写的金额为【${amountLabel}】`, {
      title: `${kind.name}/${kind.refund.name}切换`,
      buttons: ['取消', '切换'],
    })
    if (!isWanted) return
    entry.payOrCharge = entry.payOrCharge ? 0 : 1
    // What would settle the debt one way is just an amount the other way.
    amounts.typeAmount('receiptAmount', entry.receiptAmount)
  }

  async function chooseOrders() {
    if (!openOrders) return
    const chosen = await pickOpenOrders({
      partyKind,
      source: openOrders,
      partyId: partyId(),
      chosen: entry.receiptOrders,
      booked: bookedOrders?.() ?? [],
    })
    if (chosen) amounts.setOrders(chosen)
  }

  const removeOrder = (ordersSn: string) =>
    amounts.setOrders(entry.receiptOrders.filter((order) => order.ordersSn !== ordersSn))

  async function chooseAccount() {
    entry.account = (await pickMoneyAccount(entry.account?.id)) ?? entry.account
  }

  /**
   * For a refusal or a new balance: somebody else may have received money for the same orders meanwhile, or
   * stopped the account, which the chooser then offers no more. What the stored record settles stays as read.
   */
  async function readAgain(balance?: number) {
    const booked = new Map(bookedOrders?.().map((order) => [order.ordersSn, order]))
    const findOrders = async (orders: readonly OpenOrder[]) => {
      const found = orders.map(
        ({ ordersSn }) => booked.get(ordersSn) ?? openOrders?.find({ ordersSn }),
      )
      return (await Promise.all(found)).flatMap((order) => order ?? [])
    }
    const accounts = unlessFailed(getAccountsAnew())
    if (balance !== undefined && !amounts.isAmountGiven.value) {
      await proposed.proposeAgain(balance, findOrders)
    } else if (hasOrders.value) amounts.renewOrders(await findOrders(entry.receiptOrders))
    await accounts
  }

  const confirmShortfall = () =>
    showConfirm(
      `${texts.value.amountLabel}比核销合计少 ${lbMoney(-surplus.value)}，单据仍会按所填的核销金额结清。`,
      { title: '核销金额大于实际金额', buttons: ['返回修改', '继续保存'] },
    )

  /** What to send, at the clock time of `moment`; nothing when it will not do (the user is told). */
  async function toRequest(balance: number, moment: number, ticket?: SaveTicket) {
    const isRepeat = ticket?.pendingKey !== undefined
    if (!isRepeat) await proposed.keepToCredit(balance)
    const problem = findEntryProblem(entry, balance, texts.value.nothingEntered)
    if (problem) return void showAlert(problem)
    if (isShort.value && !(await confirmShortfall())) return undefined
    const { imgIds, ...money } = toMoneyRequest(
      { ...entry, receiptOrders: await closedOrders(balance, { isRepeat }) },
      { oppositeSideId: partyId(), moment, places },
    )
    // Money without pictures goes in the form that every back end knows.
    return imgIds?.length || hadPictures ? { ...money, imgIds } : money
  }

  return {
    ...amounts,
    kind,
    entry,
    places,
    hasOrders,
    texts,
    ordersTotal,
    surplus,
    isShort,
    mayChooseOrders: computed(() => !!openOrders?.canBeSettled()),
    offersOrders: computed(
      () => hasOrders.value || (!entry.payOrCharge && !!openOrders?.canBeSettled()),
    ),
    keepWithinLimit,
    switchDirection,
    chooseOrders,
    settleAll: proposed.settleAll,
    settleOrders: proposed.settleOrders,
    removeOrder,
    chooseAccount,
    readAgain,
    toRequest,
  }
}

export type MoneyForm = ReturnType<typeof useMoneyForm>
