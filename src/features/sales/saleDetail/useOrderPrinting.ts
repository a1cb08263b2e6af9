/*
 * Sends the shown order to a printer, the printer list or a preview. All three go through
 * handOver, which checks the right, logs, and saves the line order first, because the receipt
 * follows it.
 */
import { setAliLog } from '@/foundation/core/log'
import { dateFormat } from '@/foundation/core/time/dates'
import {
  goBluetoothPrintList,
  print,
  type PrintJob,
  printPreview,
} from '@/domain/printing/BluetoothPrintService'
import { useSave, useScreen, checkRight } from '@/foundation/platform'
import type { GoodsOrder } from './useGoodsOrder'
import type { ShownOrder } from './useShownOrder'

export function useOrderPrinting({ kind, ordersSn, printCounts }: ShownOrder, goods: GoodsOrder) {
  const { isShown } = useScreen()
  const { saving: isPrinting, run } = useSave()

  function log(action: string) {
    const key = `sale_order_set_print_counts_${dateFormat(Date.now(), 'yyyy-MM-dd_hh:mm:ss')}`
    setAliLog(key, `${action}${ordersSn}上次打印次数：${printCounts.value || ''}`)
  }

  async function handOver(way: (job: PrintJob) => Promise<unknown>, action?: string) {
    if (!checkRight(kind.rights.print)) return
    if (action) log(action)
    await goods.saveSortOrder()
    // The user may have left the screen during the save, and nothing should open or print then.
    if (isShown.value) await way({ orderType: kind.orderType, sn: ordersSn })
  }

  return {
    isPrinting,
    // Only direct printing goes through run, so isPrinting tells nothing of the other two.
    bluetoothPrint: () => run(() => handOver(print, '销售单打印，单号：')),
    bluetooth: () => handOver(goBluetoothPrintList, '销售单蓝牙打印，单号：'),
    preview: () => handOver(printPreview),
  }
}
