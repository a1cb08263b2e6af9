import { showConfirm, toastShow } from '@/foundation/platform'
import { goBluetoothPrintList } from './BluetoothPrintService'
import type { PrintJob } from './types'

export async function confirmBatchPrint(count: number): Promise<boolean> {
  if (count === 0) {
    toastShow('请选择需要打印的单据！')
    return false
  }
  return showConfirm(`已选择单据数：${count}\n打印时请保持网络顺畅！`, {
    title: '批量打印详情',
    buttons: ['取消打印', '确定打印'],
  })
}

/** For the documents ticked in a list. Answers whether they were handed to the printer list. */
export async function batchPrint(
  orderType: number,
  numbers: readonly string[],
  orderDetailIds?: PrintJob['orderDetailIds'],
): Promise<boolean> {
  const sn = [...new Set(numbers)]
  const isConfirmed = await confirmBatchPrint(sn.length)
  if (isConfirmed) await goBluetoothPrintList({ orderType, sn, orderDetailIds })
  return isConfirmed
}
