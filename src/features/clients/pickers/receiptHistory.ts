/*
 * Shows which receipts settled an order, choosing the shortest way by how many there are. The
 * history window gets the same `openReceipt` that is used here directly, so both lead to the same
 * detail screen.
 */
import { checkRight, defineWindow, go, toastShow, whileHere } from '@/foundation/platform'
import { getOrderReceipts } from '../ledger/api'

const openHistory = defineWindow(() => import('../ledger/ReceiptHistory.vue'))

/** The receipts that settled an order. A single one is opened at once. */
export async function openReceiptHistory({
  ordersSn,
  clientId,
}: {
  ordersSn: string
  clientId: number
}) {
  if (!checkRight('clientFinanceManView')) return
  const openReceipt = (businessSn: string) =>
    go('eventmenu.financeRecordDetail', { item: { businessSn, oppositeSideId: clientId } })

  // Two rows are enough to decide: a second one calls for the list, a lone first is opened, and
  // none gives a toast.
  const [first, second] = (await whileHere(getOrderReceipts(1, ordersSn))).rows
  if (second) await openHistory({ ordersSn, openReceipt })
  else if (first) await openReceipt(first.receiptSn)
  else toastShow('该单据还没有收款记录')
}
