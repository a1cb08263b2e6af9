/*
 * Keeps goods records on the device, found by bar code, and fills that store from the cloud page
 * by page. `beginLoad` comes first, as it empties the store, and the page it answers is handed to
 * `finishLoad`. Most failures come back as text to show, while errors that `isDropped` recognises
 * are thrown on.
 */
import { chunkArray } from '@/foundation/core/collections/collections'
import { hasStatusCode, isDropped } from '@/foundation/core/http'
import { getAllGoodsSkus } from '../linesApi'
import {
  type OfflineRecord,
  type OfflineRow,
  splitOffLastSku,
  toOfflineRecords,
} from '../rules/offlineGoods'
import { deviceDatabase } from '@/foundation/core/deviceDatabase'

const STORE = 'userOne'
const openStore = deviceDatabase('storeDB', STORE, 'barCode')

const RECORDS_AT_ONCE = 1000
const REFUSED_WITH_REASON = 1401

const MODE_OFF = '离线盘点功能将自动关闭！'
const LOAD_FAILED = '处理离线数据失败，如需开启离线盘点，请重新进入盘点单页面'

export async function findOffline(barCode: string): Promise<OfflineRecord | undefined> {
  return (await openStore()).get(STORE, barCode)
}

async function write(rows: readonly OfflineRow[], storehouseId: number) {
  // Each chunk has its own transaction: 2500 records are written as 1000, 1000 and 500. A failure
  // therefore leaves the earlier chunks in the store.
  for (const records of chunkArray(toOfflineRecords(rows, storehouseId), RECORDS_AT_ONCE)) {
    const transaction = (await openStore()).transaction(STORE, 'readwrite')
    await Promise.all([transaction.done, ...records.map(async (row) => transaction.store.put(row))])
  }
}

type Page = Awaited<ReturnType<typeof getAllGoodsSkus>>

/** Empties the store and reads the first page. Answers the page, or why the load ends here. */
export async function beginLoad(storehouseId: number): Promise<Page | string> {
  try {
    await (await openStore()).clear(STORE)
  } catch {
    return `离线数据初始化失败，${MODE_OFF}`
  }
  try {
    return await getAllGoodsSkus(storehouseId, '')
  } catch (error) {
    if (isDropped(error)) throw error
    // The error's own message is shown for this one status code only; other failures get a fixed
    // text.
    const reason = hasStatusCode(error, REFUSED_WITH_REASON) ? error.message : '服务器开了个小差，'
    return reason + MODE_OFF
  }
}

/** Stores page after page, up to the first empty one. Answers why it has not got that far. */
export async function finishLoad(
  first: Page,
  storehouseId: number,
  { isStopped, report }: { isStopped: () => boolean; report?: (rows: number) => void },
): Promise<string | undefined> {
  let [page, waiting, done] = [first, [] as OfflineRow[], 0]
  try {
    while (page.rows.length > 0) {
      if (isStopped()) return '已终止任务'
      // The rows of a SKU may run on into the next page, so the last SKU is held back and put in
      // front of that page's rows.
      const split = splitOffLastSku([...waiting, ...page.rows])
      done += page.rows.length
      // The next page is requested while this one is being written. `page` is replaced only when
      // both are done, so a failed write ends the load too.
      const next = getAllGoodsSkus(storehouseId, page.scrollId)
      ;[page] = await Promise.all([next, write(split.whole, storehouseId)])
      waiting = split.waiting
      report?.(done)
    }
    // After the empty page nothing can follow, so the SKU held back last is complete and is
    // written now.
    await write(waiting, storehouseId)
    return undefined
  } catch (error) {
    if (isDropped(error)) throw error
    return LOAD_FAILED
  }
}
