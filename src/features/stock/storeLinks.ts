import { setting } from '@/domain/company/settings'
import { unlessFailed } from '@/foundation/core/http'
import { withSpinner } from '@/foundation/platform'
import type { MenuItem } from '@/foundation/widgets'
import { findStoreOrder } from './storeDocuments/api'
import { IN, OUT } from './storeDocuments/doors'
import { mayOpenStoreList, openStoreList, openStoreOrder } from './storeDocuments/open'
import { STORE_STATUS } from './storeDocuments/types'

// From an order's detail to the documents by which its goods leave or come.

const { partly, done } = STORE_STATUS

/** A sale leads straight to its pending document, where that has something to show. */
async function goStoreOut(orderNo: string, status?: number) {
  if (!mayOpenStoreList(OUT, status)) return
  const found = await withSpinner(unlessFailed(findStoreOrder(OUT, 'pending', orderNo)))
  const isListed = !found || (status && (found.status === partly || found.status === done))
  await (isListed ? openStoreList(OUT, orderNo, status) : openStoreOrder(OUT, found))
}

/** Goods that wait must still pass the door after the company has stopped making such documents. */
function items(
  word: string,
  open: (status?: number) => unknown,
  hasDocuments: boolean,
): MenuItem[] {
  if (!hasDocuments && !setting('woutOrWinStore')) return []
  return [
    { text: `待${word}单`, icon: 'logistics', run: () => open() },
    { text: `已${word}单`, icon: 'orders-o', run: () => open(done) },
  ]
}

/** For a sale that is linked to a store-out. */
export const saleStoreOutItems = (ordersSn: string) =>
  items(OUT.word, (status) => goStoreOut(ordersSn, status), true)

export const storeOutItems = (orderNo: string, isWaiting: boolean) =>
  items(OUT.word, (status) => openStoreList(OUT, orderNo, status), isWaiting)

export const storeInItems = (orderNo: string, isWaiting: boolean) =>
  items(IN.word, (status) => openStoreList(IN, orderNo, status), isWaiting)
