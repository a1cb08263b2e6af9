import { computed, reactive } from 'vue'
import { getAccountsAnew } from '@/domain/accounts/api'
import { LIMITAMOUNT } from '@/domain/accounts/rules/entries'
import { type SaveTicket, unlessFailed } from '@/foundation/core/http'
import { allPages } from '@/foundation/core/http/allPages'
import { lbMoney, moneyPlaces } from '@/foundation/core/numbers/money'
import { defineWindow, showAlert, showConfirm, toastShow, withSpinner } from '@/foundation/platform'
import type { MoneyKind, PartyKind } from '../partyKind'
import { pickMoneyAccount } from '../pickers/moneyAccount'
import { findEntryProblem, type MoneyEntry, OVER_LIMIT, toMoneyRequest } from '../rules/moneyEntry'
import { reopened, settledBy } from '../rules/shares'
import type { OpenOrder } from '../types'
import { type MoneyParty, useMoneyAmounts } from './useMoneyAmounts'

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

interface MoneyFormOptions extends MoneyParty {
  partyKind: PartyKind
  kind: MoneyKind
  initial: MoneyEntry
}

/** The fields of a money entry and what holds between them, for a new one and for a correction. */
export function useMoneyForm({ partyKind, kind, initial, ...party }: MoneyFormOptions) {
  const { account, accountItem, createTime, remark, pictures } = initial
  const entry = reactive({ account, accountItem, createTime, remark, pictures })
  const places = moneyPlaces()
  const money = useMoneyAmounts(initial, party, places)
  const { say, open, booked, amounts, after, hasOrders } = money
  const openOrders = kind === partyKind.money.payment ? partyKind.openOrders : undefined
  const hadPictures = !!initial.pictures?.length
  const texts = computed(() => (amounts.value.payOrCharge && kind.refund ? kind.refund : kind))

  function keepWithinLimit(field: 'receiptAmount' | 'discountAmount') {
    const isUnlimited = field === 'receiptAmount' && hasOrders.value
    if (isUnlimited || (amounts.value[field] ?? 0) <= LIMITAMOUNT) return
    toastShow(OVER_LIMIT)
    money.typeAmount(field, 0)
  }

  async function switchDirection() {
    if (!kind.refund || hasOrders.value) return
    const { payOrCharge: isRefund, receiptAmount: shown } = amounts.value
    const { amountLabel } = isRefund ? kind : kind.refund
    const isWanted = await showConfirm(`切换后填写的金额为【${amountLabel}】`, {
      title: `${kind.name}/${kind.refund.name}切换`,
      buttons: ['取消', '切换'],
    })
    // What would settle the debt one way is just an amount the other way.
    if (isWanted) say({ payOrCharge: isRefund ? 0 : 1, receiptAmount: shown })
  }

  async function chooseOrders() {
    if (!openOrders) return
    const chosen = await pickOpenOrders({
      partyKind,
      source: openOrders,
      partyId: party.partyId(),
      chosen: money.namedOrders(),
      booked: booked.value.receiptOrders,
    })
    if (chosen) money.setOrders(chosen)
  }

  /** With what the stored record settles, as that is open apart from it. */
  async function listOpenOrders() {
    if (!openOrders) return []
    const listed = openOrders.canBeSettled()
      ? await allPages((page) => openOrders.list(page, { partyId: party.partyId(), ordersSn: '' }))
      : (await Promise.all(money.namedOrders().map(openOrders.find))).flatMap(
          (order) => order ?? [],
        )
    return reopened(listed, booked.value.receiptOrders)
  }

  async function settleAll() {
    if (!amounts.value.payOrCharge) open.value = await withSpinner(listOpenOrders())
    say({ receiptAmount: undefined, settles: undefined, takenOff: [] })
  }

  async function chooseAccount() {
    entry.account = (await pickMoneyAccount(entry.account?.id)) ?? entry.account
  }

  /**
   * For a refusal or a new balance: somebody else may have received money for the same orders meanwhile, or
   * stopped the account, which the chooser then offers no more.
   */
  async function readAgain() {
    const accounts = unlessFailed(getAccountsAnew())
    open.value = await listOpenOrders()
    await accounts
  }

  /** Whether somebody may have received money for the named orders since they were shown. */
  async function mayBePaid(): Promise<boolean> {
    const now = await unlessFailed(listOpenOrders())
    return money.namedOrders().some(({ ordersSn, receiptRemain }) => {
      const order = now?.find((listed) => listed.ordersSn === ordersSn)
      return Math.abs(order?.receiptRemain ?? 0) < Math.abs(receiptRemain)
    })
  }

  /** Also orders that she has not named, where the money settles them: they would still ask for it. */
  async function findClosed(): Promise<OpenOrder[]> {
    const { payOrCharge: isRefund, receiptOrders: named } = amounts.value
    const left = after.value
    // Where no money moves, the user alone says what it settles.
    if (left === undefined || left === party.balance() || (left > 0 && !isRefund)) return named
    return settledBy(named, (await unlessFailed(listOpenOrders())) ?? [], left)
  }

  let lastAttempt: { contents: string; closed: OpenOrder[] } | undefined

  /** An attempt without an answer may have closed its orders already. The same entry names them again. */
  async function closedOrders(ticket?: SaveTicket): Promise<OpenOrder[]> {
    const contents = JSON.stringify([party.partyId(), money.said])
    if (ticket?.pendingKey === undefined || lastAttempt?.contents !== contents)
      lastAttempt = { contents, closed: await findClosed() }
    return lastAttempt.closed
  }

  const confirmShortfall = () =>
    showConfirm(
      `${texts.value.amountLabel}比核销合计少 ${lbMoney(-money.surplus.value)}，单据仍会按所填的核销金额结清。`,
      { title: '核销金额大于实际金额', buttons: ['返回修改', '继续保存'] },
    )

  /** What to send, at the clock time of `moment`; nothing when it will not do (the user is told). */
  async function toRequest(moment: number, ticket?: SaveTicket) {
    const entered: MoneyEntry = { ...entry, ...amounts.value }
    const problem = findEntryProblem(entered, party.balance() ?? 0, texts.value.nothingEntered)
    if (problem) return void showAlert(problem)
    if (money.isShort.value && !(await confirmShortfall())) return undefined
    const { imgIds, ...request } = toMoneyRequest(
      { ...entered, receiptOrders: await closedOrders(ticket) },
      { oppositeSideId: party.partyId(), moment, places },
    )
    // Money without pictures goes in the form that every back end knows.
    return imgIds?.length || hadPictures ? { ...request, imgIds } : request
  }

  return {
    ...money,
    kind,
    places,
    entry,
    texts,
    mayChooseOrders: computed(() => !!openOrders?.canBeSettled()),
    offersOrders: computed(
      () => hasOrders.value || (!amounts.value.payOrCharge && !!openOrders?.canBeSettled()),
    ),
    keepWithinLimit,
    switchDirection,
    chooseOrders,
    settleAll,
    chooseAccount,
    readAgain,
    mayBePaid,
    toRequest,
  }
}

export type MoneyForm = ReturnType<typeof useMoneyForm>
