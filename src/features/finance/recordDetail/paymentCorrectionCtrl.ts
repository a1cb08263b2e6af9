/*
 * Loads a stored payment or deposit of a party and runs its correction, with the party kind
 * supplying the texts, rights and requests. The stored record starts a money form, and then the
 * unsaved changes handed in are connected to it, which may put back another party. Choosing a
 * party or saving reloads the balance before going on, because the amounts that the form works out
 * depend on it. A save passes the right, the store check and the form's own checks before anything
 * is corrected.
 */
import { computed, shallowRef } from 'vue'
import { RIGHT_REFUSED } from '@/foundation/core/appContext'
import { isRefused, unlessFailed } from '@/foundation/core/http'
import {
  goBluetoothPrintList,
  gotoPrintSetting,
  print,
  type PrintJob,
  printPreview,
} from '@/domain/printing/BluetoothPrintService'
import {
  checkRight,
  showAlert,
  toastShow,
  useLoad,
  useSave,
  useScreen,
  withSpinner,
} from '@/foundation/platform'
import { showMenu, useUnsavedGuard } from '@/foundation/widgets'
import { getAccountFinder } from '@/domain/accounts/api'
import { pickAccountItem } from '@/domain/accounts/pickers'
import { getBalance } from '@/domain/ledger/api'
import { useMoneyForm } from '@/domain/ledger/money/useMoneyForm'
import { correctMoney, getStoredMoney } from '@/domain/ledger/moneyApi'
import type { MoneyReference, PartyKind } from '@/domain/ledger/partyKind'
import { isDeposit, isRefund, type MoneyEntry } from '@/domain/ledger/rules/moneyEntry'
import { type Amounts, reopened, type Said } from '@/domain/ledger/rules/shares'
import type { Named, OpenOrder } from '@/domain/ledger/types'
import { unnamed } from '../rules/records'
import { isOfOtherStore } from './isOfOtherStore'
import { keepUnsaved, type UnsavedChanges } from './unsavedChanges'

export async function loadStoredPayment(partyKind: PartyKind, reference: MoneyReference) {
  const [stored, { accountOf, accountItemOf }] = await Promise.all([
    getStoredMoney(partyKind, reference),
    getAccountFinder(),
  ])
  const { accountId, businessItem, oppositeSideId } = stored.record
  // The record is shown also to a user who may not read the party's own.
  const party = await unlessFailed(partyKind.read(oppositeSideId))
  // A party that could not be read is shown as a dash but keeps its id, so the balance can still
  // be asked for. An account or item that is not found is likewise given by unnamed from its id.
  return {
    ...stored,
    party: { id: oppositeSideId, name: party?.name || '—' },
    account: accountOf(accountId) ?? unnamed(accountId),
    accountItem: accountItemOf(businessItem) ?? unnamed(businessItem),
  }
}

export type StoredPayment = Awaited<ReturnType<typeof loadStoredPayment>>

/** All that a correction can change. */
export type PaymentEntry = Omit<MoneyEntry, keyof Amounts> & {
  party: Named
  said: Said
  open: readonly OpenOrder[]
}

function entryOf(stored: StoredPayment): MoneyEntry {
  const { record, orders, pictures, account, accountItem } = stored
  const { realAmount, createTime, remark } = record
  const payOrCharge = isRefund(stored) ? 1 : 0
  // A refund is stored as a negative amount and edited as a positive one, so -80 becomes 80. The
  // orders are copied row by row, which keeps changes to a row's fields in the form out of the
  // stored payment.
  return {
    payOrCharge,
    receiptAmount: payOrCharge ? -realAmount : realAmount,
    discountAmount: record.discountAmount || undefined,
    account,
    accountItem,
    createTime,
    remark,
    receiptOrders: orders.map((order) => ({ ...order })),
    pictures,
  }
}

function usePrinting({ paper }: PartyKind, reference: MoneyReference, isDirty: () => boolean) {
  // A party kind without a paper has no printing at all, so callers must reckon with undefined
  // here.
  if (!paper) return undefined
  const { orderType, right } = paper

  function printBy(way: (job: PrintJob) => Promise<unknown>) {
    // The right is checked first: a user who may not print is not asked to save for it.
    if (!checkRight(right)) return undefined
    if (isDirty()) return toastShow('请先保存修改，再打印')
    const { businessSn: sn, oppositeSideId } = reference
    return way({ orderType, sn, oppositeSideId })
  }

  return {
    print: () => printBy(print),
    showOperations: (tap: Event) =>
      showMenu(tap, [
        { text: '选择打印机', run: () => printBy(goBluetoothPrintList) },
        { text: '打印预览', run: () => printBy(printPreview) },
        { text: '打印设置', run: () => gotoPrintSetting(orderType) },
      ]),
  }
}

export function usePaymentCorrection(
  partyKind: PartyKind,
  reference: MoneyReference,
  stored: StoredPayment,
  unsaved: UnsavedChanges<PaymentEntry>,
) {
  const { optimisticLockVersion, createTime: businessDay = Date.now() } = stored.record
  const { payment, deposit } = partyKind.money
  // A deposit is treated as one only if the party kind has a deposit kind. Otherwise the payment
  // kind serves both.
  const kind = deposit && isDeposit(stored) ? deposit : payment
  const party = shallowRef<Named>(stored.party)
  const balance = useLoad(() => getBalance(partyKind, party.value.id))
  const form = useMoneyForm({
    partyKind,
    kind,
    initial: entryOf(stored),
    // Party and balance are handed over as functions, because both change while the form lives.
    partyId: () => party.value.id,
    balance: () => balance.data.value,
  })
  const { entry, said, open, booked, amounts } = form
  // Party and amounts are watched beside the entry, since a change to either has to count as
  // unsaved too.
  const { isDirty, markSaved } = useUnsavedGuard(() => [party.value, amounts.value, entry])
  keepUnsaved(unsaved, {
    isDirty,
    // This must give the same shape that write takes apart: party, said and open by name, and the
    // rest as the fields of the entry.
    read: () => ({ party: party.value, said, open: open.value, ...entry }),
    write({ party: changedParty, said: changedSaid, open: known, ...changed }) {
      party.value = changedParty
      Object.assign(said, changedSaid)
      // The open orders are not simply overwritten: reopened gets both the kept ones and those
      // that the form holds now.
      open.value = reopened(known, open.value)
      Object.assign(entry, changed)
    },
    groups: [['party', 'said']],
  })
  // keepUnsaved may have put back another party by now. The balance was set up while the stored
  // party was still in place, so it is asked for again.
  if (party.value.id !== stored.party.id) void balance.reload()
  const { saving, run } = useSave()

  useScreen().onStale('balances', balance.reload)

  async function chooseParty() {
    const picked = await partyKind.pick(party.value.id)
    if (!picked || picked.id === party.value.id) return
    party.value = picked
    form.setOrders(booked.value.receiptOrders)
    // Emptied first, so that the former party's balance is not shown for the new one while it
    // loads.
    balance.data.value = undefined
    // What the money closes rests on it, so nothing is saved meanwhile.
    await withSpinner(balance.reload())
  }

  async function chooseAccountItem() {
    entry.accountItem =
      (await pickAccountItem({ selectedId: entry.accountItem?.id })) ?? entry.accountItem
  }

  const save = () =>
    run(async (ticket) => {
      const text = `${RIGHT_REFUSED}!`
      // The same refusal is an alert for suppliers and a toast for other parties.
      const refusal = partyKind.idField === 'supplierId' ? { alert: text } : { toast: text }
      if (!checkRight(partyKind.rights.correct, refusal)) return
      // The account that the payment was stored with decides, even if another has been chosen in
      // the form.
      if (await isOfOtherStore(stored.record.accountId)) {
        return showAlert(partyKind.texts.otherStoreRefused)
      }
      // What the receipt closes rests on it.
      await balance.reload()
      // Runs after the reload, so the request is built on the fresh balance. Without a request the
      // save ends and the entry stays unsaved.
      const request = await form.toRequest(businessDay, ticket)
      if (!request) return
      const { businessSn } = reference
      // A version of null is passed on as undefined.
      const version = { optimisticLockVersion: optimisticLockVersion ?? undefined }
      try {
        await correctMoney(partyKind, reference, { ...request, businessSn, ...version }, ticket)
      } catch (error) {
        // After a refusal the form reads again, so that the next try starts from newer data.
        // unlessFailed keeps a failure of that reading from taking the place of the refusal, which
        // is thrown on either way.
        if (isRefused(error)) await unlessFailed(form.readAgain())
        throw error
      }
      // An error above skips this, so the changes still count as unsaved and can be sent again.
      markSaved()
      toastShow(`更新${kind.typeTitle}成功`, { duration: 'short' })
    })

  return {
    form,
    party,
    balance: computed(() => partyKind.describeBalance(balance.data.value)),
    chooseParty,
    chooseAccountItem,
    isDirty,
    saving,
    save,
    printing: usePrinting(partyKind, reference, () => isDirty.value),
  }
}
