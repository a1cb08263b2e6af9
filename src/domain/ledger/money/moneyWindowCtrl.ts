/*
 * Drives the window in which money is booked for one party, perhaps for one order. Loading brings
 * the balance, the usual account and item, and the order, which then fill the form. `choices.data`
 * holds the latest balance; `knownBalance` derives from it and feeds the form, the before and
 * after figures and the checks. Saving first lets `mayBook` compare that balance with a fresh one,
 * then builds the request, books it and closes the window. `run` supplies the ticket that ties
 * these steps together.
 */
import {
  isRefused,
  momentOf,
  type SaveTicket,
  settleTicket,
  unlessFailed,
} from '@/foundation/core/http'
import { computed, onScopeDispose, watch } from 'vue'
import {
  ConfigDevice,
  saveOrUpdateUserConfig,
  userConfigRecord,
} from '@/foundation/core/commonDataInterface/userConfig'
import { lbMoney } from '@/foundation/core/numbers/money'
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
import { followClock } from '@/domain/accounts/followClock'
import { getBalance } from '../api'
import { bookMoney } from '../moneyApi'
import type { MoneyKind, OrderToSettle, Party, PartyKind } from '../partyKind'
import { pickAccountItem } from '@/domain/accounts/pickers'
import { accountsOfStore } from '@/domain/accounts/rules/accounts'
import { amountToClear, exceedsDebt, type MoneyEntry } from '../rules/moneyEntry'
import { type Amounts, balanceAfter } from '../rules/shares'
import { ACCOUNT_ITEM_ID } from '@/domain/accounts/types'
import { moneyAccounts } from '@/domain/documents/rules/payWays'
import { confirmNewBalance } from '../newBalance'
import type { Named, OpenOrder } from '../types'
import { blankEntry, useMoneyForm } from './useMoneyForm'

export interface MoneyWindowProps {
  partyKind: PartyKind
  kind: MoneyKind
  party: Party
  order?: OrderToSettle
  /** The window starts with what this holds, and leaves its own choices in it. */
  lastChoices?: Partial<Pick<MoneyEntry, 'payOrCharge' | 'account' | 'accountItem'>>
}

async function rememberItem(configKey: string, { id, name }: Named) {
  // A deposit is never stored as the usual item, so the one stored before stays.
  if (id === ACCOUNT_ITEM_ID.deposit) return
  const options = { device: ConfigDevice.shared, ignoreError: true }
  // A failure is only mentioned: the item is already set in the entry, and the booking does not
  // depend on its being remembered.
  try {
    await saveOrUpdateUserConfig(configKey, { val: id, id, text: name, name }, options)
  } catch {
    toastShow('服务器开了个小差！')
  }
}

const NEVER_FOR_AN_ORDER: number[] = [ACCOUNT_ITEM_ID.retail, ACCOUNT_ITEM_ID.deposit]

async function offeredItems({ order }: MoneyWindowProps) {
  const items = await getOfferedAccountItems()
  // Without an order all items are offered; with one, retail and deposit drop out.
  return items.filter(({ id }) => !order || !NEVER_FOR_AN_ORDER.includes(id))
}

async function loadUsualChoices(props: MoneyWindowProps) {
  const { itemConfigKey, fixedItemId } = props.kind
  // What could not be suggested is chosen by hand. A fixed item is neither shown nor chosen.
  const [accounts = [], items = []] = await Promise.all([
    unlessFailed(getAccounts()),
    fixedItemId ? [{ id: fixedItemId, name: '' }] : unlessFailed(offeredItems(props)),
  ])
  // With no stored id this is NaN or undefined, which matches no item, so the first one offered is
  // taken. A fixed item is the only one in its list and is taken the same way.
  const usualId = itemConfigKey && Number(userConfigRecord(itemConfigKey).id)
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
    // Must stay a function that is called later: `knownBalance` is declared further down, and
    // reading it before then would throw.
    balance: () => knownBalance.value,
  })
  const { entry, said, amounts } = form
  // The clock is followed only while neither amount has been entered; an amount of 0 counts as
  // none.
  followClock(entry, () => !said.receiptAmount && !said.discountAmount)
  const { saving, run } = useSave()

  useWindow().beforeDismiss(async () => !saving.value)
  // `payOrCharge` is levelled to 0, so that switching the direction alone does not count as
  // unsaved work.
  const { markSaved } = useUnsavedGuard(
    () => [{ ...said, payOrCharge: 0 }, entry.remark, entry.pictures],
    `本次${kind.name}还未保存，确定离开吗？`,
  )

  function attachOrder(order: OpenOrder | undefined) {
    if (!order) return toastShow('该单据已结清')
    // Whatever else receipts may settle: an order that is not named would ask for the money again.
    form.setOrders([order])
    // Attaching the order fills in amounts that the user did not type. Marking them as saved keeps
    // the window from warning about them.
    markSaved()
  }

  const choices = useLoad(async () => {
    // The suggestions and the balance may fail and are then missing. A failing search for the
    // order fails the whole load.
    const [usual, balance, order] = await Promise.all([
      loadUsualChoices(props),
      unlessFailed(getBalance(partyKind, party.id)),
      props.order && partyKind.openOrders?.find(props.order),
    ])
    if (props.order) attachOrder(order)
    // What was chosen the last time goes before the usual choices.
    said.payOrCharge = lastChoices.payOrCharge ?? 0
    entry.account = lastChoices.account ?? usual.account
    entry.accountItem = lastChoices.accountItem ?? usual.accountItem
    return { balance }
  })
  onScopeDispose(() => {
    const { account, accountItem } = entry
    const { payOrCharge } = amounts.value
    // Only after a finished load: before that, the empty account and item would overwrite what the
    // caller's object still holds.
    if (choices.data.value) Object.assign(lastChoices, { payOrCharge, account, accountItem })
  })
  // While loading, and when the balance could not be read, the balance handed in with the party
  // stands in.
  const knownBalance = computed(() => choices.data.value?.balance ?? party.balance)
  // The list behind the window still shows what another phone has changed.
  watch(knownBalance, (now, shown) => {
    // From undefined to a number is no change, as no balance had been shown.
    if (shown !== undefined && now !== shown) markStale('balances')
  })

  // Offered only for a refund without orders; 0 otherwise.
  const wholeAmount = computed(() =>
    kind.refund && !form.hasOrders.value
      ? amountToClear(knownBalance.value ?? 0, amounts.value)
      : 0,
  )

  async function chooseAccountItem() {
    const item = await pickAccountItem({
      selectedId: entry.accountItem?.id,
      items: () => offeredItems(props),
    })
    // Cancelling, or picking the same item again, changes and stores nothing.
    if (!item || item.id === entry.accountItem?.id) return
    entry.accountItem = item
    if (kind.itemConfigKey) await rememberItem(kind.itemConfigKey, item)
  }

  /** Somebody else may have booked money for the same party meanwhile. */
  async function readAgain() {
    // The new balance goes in first, as the form reads it through its `balance` function.
    choices.data.value = { balance: await getBalance(partyKind, party.id) }
    await form.readAgain()
  }

  function confirmMoney(now: number, money: Amounts) {
    const { name } = form.texts.value
    const { owed, amount } = partyKind.describeBalance(balanceAfter(now, money))
    const left = `${name}后${owed ? '欠款' : '余额'}为 ${lbMoney(amount)}`
    return confirmNewBalance(partyKind, now, {
      effect: `${left}。请核对本次${name}，以免重复登记。是否继续？`,
      action: name,
    })
  }

  /**
   * The same money may have been booked meanwhile. Of an order the back end knows only what was
   * received under its number, so more than is owed is asked about as well.
   */
  async function mayBook(ticket: SaveTicket): Promise<boolean> {
    // What her own lost attempt has booked is told with the next one.
    if (ticket.pendingKey) await settleTicket(ticket)
    // With a key still pending the checks below are skipped, and the booking goes on under the
    // same ticket.
    if (ticket.pendingKey) return true
    // Kept before the requests below, which may outlast a change in the form: the question has to
    // be about the figures that she saw.
    const [before, seen] = [knownBalance.value, amounts.value]
    const hasOrders = seen.receiptOrders.length > 0
    // True where the money goes to named orders with nothing left over. A changed balance then
    // matters only if `form.mayBePaid` says so.
    const isForOrders = hasOrders && !!said.settles && form.surplus.value === 0
    const now = await unlessFailed(getBalance(partyKind, party.id))
    // A balance that cannot be read does not hold up the booking.
    if (now === undefined) return true
    // With 600 known and 500 read now, money without orders is asked about at once. Where it is
    // all for orders, `form.mayBePaid` is asked first, and only when the balance differs.
    const hasChanged =
      before !== undefined && now !== before && (!isForOrders || (await form.mayBePaid()))
    // More than is owed raises the question only where orders are involved.
    const isTooMuch = (hasOrders || !!props.order) && exceedsDebt(now, seen)
    const isAsked = hasChanged || isTooMuch
    const isWanted = !isAsked || (await confirmMoney(now, seen))
    // What she insists on counts as typed. Otherwise it follows what is owed now.
    if (isAsked && isWanted) said.receiptAmount = seen.receiptAmount
    // Set whatever she answered, so the window shows the new balance if she stays. It has to
    // follow the line above, which fixes the amount she confirmed before the form can adapt it.
    choices.data.value = { balance: now }
    // The orders are read again only after a question, and a failure there does not undo her
    // answer.
    if (isAsked) await withSpinner(unlessFailed(form.readAgain()))
    return isWanted
  }

  const save = () =>
    run(async (ticket) => {
      // A no ends the save without an error, and the window stays open with the entry in it.
      if (!(await mayBook(ticket))) return
      // Built only now, since `mayBook` may have changed the amounts. No request means that there
      // is nothing to book.
      const request = await form.toRequest(momentOf(ticket), ticket)
      if (!request) return
      try {
        await bookMoney(partyKind, request, ticket)
      } catch (error) {
        // After a refusal the figures may be outdated. A failure to read them again is swallowed,
        // so that the refusal itself is what gets thrown.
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
    after: computed(() => partyKind.describeBalance(form.after.value)),
    wholeAmount,
    chooseAccountItem,
    saving,
    save,
  }
}
