import { showConfirm, toastShow } from '@/foundation/platform'
import { goBluetoothPrintList } from './BluetoothPrintService'

/** For the documents ticked in a list. Answers whether they were handed to the printer list. */
export async function batchPrint(orderType: number, numbers: readonly string[]): Promise<boolean> {
  const sn = [...new Set(numbers)]
  if (sn.length === 0) {
    toastShow('请选择需要打印的单据！')
    return false
  }
  const isConfirmed = await showConfirm(`已选择单据数：${sn.length}\n打印时请保持网络顺畅！`, {
    title: '批量打印详情',
    buttons: ['取消打印', '确定打印'],
  })
  if (isConfirmed) await goBluetoothPrintList({ orderType, sn })
  return isConfirmed
}
