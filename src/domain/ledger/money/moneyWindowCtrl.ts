import {
  isRefused,
  momentOf,
  type SaveTicket,
  settleTicket,
  unlessFailed,
} from '@/foundation/core/http'
import { computed, onScopeDispose, watch } from 'vue'
import {
  markStale,
  toastShow,
  useLoad,
  useSave,
  useWindow,
  withSpinner,
} from '@/foundation/platform'
import { useUnsavedGuard } from '@/foundation/widgets'
import { getAccounts, getOfferedAccountItems } from '@/domain/accounts/api'
import { getBalance } from '../api'
import { bookMoney } from '../moneyApi'
import type { MoneyKind, OrderToSettle, Party, PartyKind } from '../partyKind'
import { pickAccountItem } from '@/domain/accounts/pickers'
import { accountsOfStore } from '@/domain/accounts/rules/accounts'
import { amountToClear, balanceAfter, exceedsDebt, type MoneyEntry } from '../rules/moneyEntry'
import { ACCOUNT_ITEM_ID } from '@/domain/accounts/types'
import { moneyAccounts } from '@/domain/documents/rules/payWays'
import { confirmNewBalance } from '../newBalance'
import type { OpenOrder } from '../types'
import { rememberedItemId, rememberItem } from './rememberedItem'
import { blankEntry, useMoneyForm } from './useMoneyForm'

export interface MoneyWindowProps {
  partyKind: PartyKind
  kind: MoneyKind
  party: Party
  order?: OrderToSettle
  /** The window starts with what this holds, and leaves its own choices in it. */
  lastChoices?: Partial<Pick<MoneyEntry, 'payOrCharge' | 'account' | 'accountItem'>>
}

const NEVER_FOR_AN_ORDER: number[] = [ACCOUNT_ITEM_ID.retail, ACCOUNT_ITEM_ID.deposit]

async function offeredItems({ order }: MoneyWindowProps) {
  const items = await getOfferedAccountItems()
  return items.filter(({ id }) => !order || !NEVER_FOR_AN_ORDER.includes(id))
}

async function loadUsualChoices(props: MoneyWindowProps) {
  const { itemConfigKey, fixedItemId } = props.kind
  // What could not be suggested is chosen by hand. A fixed item is neither shown nor chosen.
  const [accounts = [], items = []] = await Promise.all([
    unlessFailed(getAccounts()),
    fixedItemId ? [{ id: fixedItemId, name: '' }] : unlessFailed(offeredItems(props)),
  ])
  const usualId = itemConfigKey && rememberedItemId(itemConfigKey)
  return {
    account: moneyAccounts(accountsOfStore(accounts))[0],
    accountItem: items.find(({ id }) => id === usualId) ?? items[0],
  }
}

export function useMoneyWindow(props: MoneyWindowProps, close: (isBooked: true) => void) {
  const { partyKind, kind, party, lastChoices = {} } = props
  const form = useMoneyForm({
    partyKind,
    kind,
    initial: blankEntry(),
    partyId: () => party.id,
    balanceAfter: () => after.value,
  })
  const { entry } = form
  const { saving, run } = useSave()

  useWindow().beforeDismiss(async () => !saving.value)
  const { isDirty, markSaved } = useUnsavedGuard(
    () => [
      entry.receiptAmount,
      entry.discountAmount,
      entry.remark,
      entry.receiptOrders,
      entry.pictures,
    ],
    `本次${kind.name}还未保存，确定离开吗？`,
  )

  /** The order with its returns. Nothing where it is settled. */
  async function findOrders(wanted: OrderToSettle): Promise<OpenOrder[]> {
    const returns = (wanted.returnSns ?? []).map((ordersSn) => ({ ordersSn }))
    const [order, ...found] = await Promise.all(
      [wanted, ...returns].map((one) => partyKind.openOrders?.find(one)),
    )
    return order ? [order, ...found.flatMap((one) => one ?? [])] : []
  }

  async function attachOrders(orders: OpenOrder[], balance: number | undefined) {
    if (orders.length === 0) return toastShow('该单据已结清')
    // Whatever else receipts may settle: an order that is not named would ask for the money again.
    await form.settleOrders(orders, balance)
    markSaved()
  }

  const choices = useLoad(async () => {
    const [usual, balance, orders] = await Promise.all([
      loadUsualChoices(props),
      unlessFailed(getBalance(partyKind, party.id)),
      props.order && findOrders(props.order),
    ])
    if (orders) await attachOrders(orders, balance)
    Object.assign(entry, usual, lastChoices)
    return { balance }
  })
  onScopeDispose(() => {
    const { payOrCharge, account, accountItem } = entry
    if (choices.data.value) Object.assign(lastChoices, { payOrCharge, account, accountItem })
  })
  const knownBalance = computed(() => choices.data.value?.balance ?? party.balance)
  const balance = computed(() => knownBalance.value ?? 0)
  const after = computed(() =>
    knownBalance.value === undefined ? undefined : balanceAfter(knownBalance.value, entry),
  )
  // The list behind the window still shows what another phone has changed.
  watch(knownBalance, (now, shown) => {
    if (shown !== undefined && now !== shown) markStale('balances')
  })

  const wholeAmount = computed(() =>
    kind.refund && !form.hasOrders.value ? amountToClear(balance.value, entry) : 0,
  )

  async function chooseAccountItem() {
    const item = await pickAccountItem({
      selectedId: entry.accountItem?.id,
      items: () => offeredItems(props),
    })
    if (!item || item.id === entry.accountItem?.id) return
    entry.accountItem = item
    if (kind.itemConfigKey) await rememberItem(kind.itemConfigKey, item)
  }

  /** Somebody else may have booked money for the same party meanwhile. */
  async function readAgain(known?: number) {
    const hasEntered = isDirty.value
    const now = known ?? (await getBalance(partyKind, party.id))
    choices.data.value = { balance: now }
    await form.readAgain(now)
    if (!hasEntered) markSaved()
  }

  /**
   * The same money may have been booked meanwhile. Of an order the back end knows only what was
   * received under its number, so more than is owed is asked about as well.
   */
  async function mayBook(ticket: SaveTicket): Promise<boolean> {
    // What her own lost attempt has booked is told with the next one.
    if (ticket.pendingKey) await settleTicket(ticket)
    if (ticket.pendingKey) return true
    const seen = knownBalance.value
    const now = await unlessFailed(getBalance(partyKind, party.id))
    if (now === undefined) return true
    const settlesOrders = form.hasOrders.value
    const restsOnBalance = !settlesOrders || form.surplus.value !== 0
    const hasChanged = restsOnBalance && seen !== undefined && now !== seen
    choices.data.value = { balance: now }
    const isTooMuch = (settlesOrders || !!props.order) && exceedsDebt(now, entry)
    if (!hasChanged && !isTooMuch) return true
    const { name } = form.texts.value
    const isTyped = settlesOrders && form.isAmountGiven.value
    const wayOut = isTyped ? '若已登记过，可将金额改为 0，再填核销金额。' : ''
    const isWanted = await confirmNewBalance(partyKind, now, {
      effect: `请核对本次${name}，以免重复登记。${wayOut}是否继续？`,
      action: name,
    })
    if (!isWanted) await withSpinner(unlessFailed(readAgain(now)))
    return isWanted
  }

  const save = () =>
    run(async (ticket) => {
      if (!(await mayBook(ticket))) return
      const request = await form.toRequest(balance.value, momentOf(ticket), ticket)
      if (!request) return
      try {
        await bookMoney(partyKind, request, ticket)
      } catch (error) {
        if (isRefused(error)) await unlessFailed(readAgain())
        throw error
      }
      toastShow(form.texts.value.booked, { duration: 'short' })
      close(true)
    })

  return {
    form,
    choices,
    before: computed(() => partyKind.describeBalance(knownBalance.value)),
    after: computed(() => partyKind.describeBalance(after.value)),
    wholeAmount,
    settleAll: () => form.settleAll(balance.value),
    chooseAccountItem,
    saving,
    save,
  }
}
