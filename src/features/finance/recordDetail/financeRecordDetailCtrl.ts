/*
 * Loads a client's stored receipt and runs the screen on which it is corrected. The receipt is
 * joined with its account and turned into the starting entry of a money form, which later builds
 * the request. The client is held beside the form, so the guard watches both, and a change of
 * client empties the orders and reloads the balance. Printing works by the receipt's number and is
 * held back while there are unsaved changes.
 */
import { computed, shallowRef } from 'vue'
import { pickClient } from '@/features/clients/pickers/clients'
import { RIGHT_REFUSED } from '@/foundation/core/appContext'
import { OrderType } from '@/foundation/core/constants/orderType'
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
} from '@/foundation/platform'
import { showMenu, useUnsavedGuard } from '@/foundation/widgets'
import { getAccounts, getAllAccounts } from '@/domain/accounts/api'
import { useMoneyForm } from '@/domain/ledger/money/useMoneyForm'
import { CLIENT_DEPOSIT, CLIENT_RECEIPT } from '@/domain/ledger/moneyKinds'
import { pickAccountItem } from '@/domain/accounts/pickers'
import { correctReceipt, getReceipt, type ReceiptReference } from '@/domain/ledger/receiptApi'
import {
  isDeposit,
  isRefund,
  type MoneyEntry,
  withSettledAmounts,
} from '@/domain/ledger/rules/moneyEntry'

export async function loadStoredReceipt(reference: ReceiptReference) {
  // The three requests run side by side, and the failure of one fails the whole load.
  const [receipt, ownAccounts, allAccounts] = await Promise.all([
    getReceipt(reference),
    getAccounts(),
    getAllAccounts(),
  ])
  const isItsAccount = ({ id }: { id: number }) => id === receipt.clientRecord.accountId
  // If no account has this id, the account is undefined and isOfOtherStore comes out false.
  const account = allAccounts.find(isItsAccount)
  // A disabled account is missing from the user's own, whichever store it belongs to.
  return {
    ...receipt,
    account,
    isOfOtherStore: account?.status === 1 && !ownAccounts.some(isItsAccount),
  }
}

export type StoredReceipt = Awaited<ReturnType<typeof loadStoredReceipt>>

function entryOf(receipt: StoredReceipt): MoneyEntry {
  const { clientRecord, receiptWholesales, pictures, account } = receipt
  const { realAmount, createTime, remark } = clientRecord
  // A refund is marked by 1 and shown as a positive amount: a stored -80 becomes 80 in the entry.
  // Other receipts keep their sign. A discount of 0 becomes undefined, which leaves the field
  // empty.
  const payOrCharge = isRefund(receipt) ? 1 : 0
  return {
    payOrCharge,
    receiptAmount: payOrCharge ? Math.abs(realAmount) : realAmount,
    discountAmount: clientRecord.discountAmount || undefined,
    account,
    accountItem: { id: clientRecord.businessItem, name: clientRecord.businessItemName },
    createTime,
    remark,
    receiptOrders: withSettledAmounts(receiptWholesales),
    pictures,
  }
}

function useReceiptPrinting(sn: string, isDirty: () => boolean) {
  const right = 'clientFinanceManPrint'
  const job = { orderType: OrderType.receiptOrder, sn }

  function printBy(way: (job: PrintJob) => Promise<unknown>) {
    if (!checkRight(right)) return undefined
    // The job carries the number and nothing of the entry, so changes not yet saved could not
    // appear on paper.
    return isDirty() ? toastShow('请先保存修改，再打印') : way(job)
  }

  return {
    printReceipt: () => printBy(print),
    showOperations: (tap: Event) =>
      showMenu(tap, [
        { text: '选择打印机', run: () => printBy(goBluetoothPrintList) },
        { text: '打印预览', run: () => printBy(printPreview) },
        { text: '打印设置', run: () => gotoPrintSetting(job.orderType) },
      ]),
  }
}

export function useReceiptCorrection(receipt: StoredReceipt) {
  // The stored time is taken out under another name because the request needs the original day,
  // whatever the entry's own createTime has become.
  const {
    businessSn,
    optimisticLockVersion,
    createTime: businessDay,
    ...record
  } = receipt.clientRecord
  const kind = isDeposit(receipt) ? CLIENT_DEPOSIT : CLIENT_RECEIPT
  const client = shallowRef({ id: record.oppositeSideId, name: record.oppositeSideName })
  const form = useMoneyForm({
    kind,
    initial: entryOf(receipt),
    // A function rather than a value, so that the form sees the client chosen last.
    partyId: () => client.value.id,
    businessSn,
  })
  const { entry } = form
  // The client is no part of the entry. Without it in this list, a change of client alone would
  // not count as unsaved.
  const { isDirty, markSaved } = useUnsavedGuard(() => [client.value, entry])
  const { saving, run } = useSave()

  const balance = useLoad(() => kind.getBalance(client.value.id))
  useScreen().onStale('balances', balance.reload)

  async function chooseClient() {
    const picked = await pickClient({ selectedId: client.value.id })
    // Cancelling, or picking the same client again, must not cost the user the orders already
    // entered.
    if (!picked || picked.val === client.value.id) return
    client.value = { id: picked.val, name: picked.text }
    // The orders belong to the former client. The balance is emptied too, so that the old client's
    // figure is not shown while the new one loads.
    entry.receiptOrders = []
    balance.data.value = undefined
    await balance.reload()
  }

  async function chooseAccountItem() {
    entry.accountItem =
      (await pickAccountItem({ selectedId: entry.accountItem?.id })) ?? entry.accountItem
  }

  const confirmReceipt = () =>
    run(async (ticket) => {
      if (!checkRight('clientFinanceManEdit', { toast: `${RIGHT_REFUSED}!` })) return
      if (receipt.isOfOtherStore) return showAlert('不允许修改或更新其他门店结算账户的收款单')
      const request = form.toRequest(balance.data.value ?? 0, businessDay)
      // Without a request nothing is sent, and the entry stays unsaved.
      if (!request) return
      // The number says which receipt is replaced, and the version is the one it was loaded with.
      await correctReceipt({ ...request, businessSn, optimisticLockVersion }, ticket)
      markSaved()
      toastShow(`更新${kind.typeTitle}成功`, { duration: 'short' })
    })

  return {
    form,
    client,
    balance: computed(() => kind.describeBalance(balance.data.value)),
    chooseClient,
    chooseAccountItem,
    isDirty,
    saving,
    confirmReceipt,
    ...useReceiptPrinting(businessSn, () => isDirty.value),
  }
}
