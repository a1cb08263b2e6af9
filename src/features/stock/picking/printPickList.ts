/*
 * Prints the pick list of several orders as one Bluetooth job, once its size is confirmed.
 */
import { confirmBatchPrint } from '@/domain/printing/batchPrint'
import { goBluetoothPrintList } from '@/domain/printing/BluetoothPrintService'
import { uniqueArray } from '@/foundation/core/collections/collections'
import { OrderType } from '@/foundation/core/constants/orderType'

export interface PrintedOrder {
  sn: string
  lineIds: number[]
}

/** All the orders come out on one paper. */
export async function printPickList(orders: PrintedOrder[]): Promise<void> {
  // Repeats are dropped before the count: orders A, A and B ask to confirm 2, and print as `A,B`.
  const numbers = uniqueArray(orders.map(({ sn }) => sn))
  if (!(await confirmBatchPrint(numbers.length))) return
  await goBluetoothPrintList({
    orderType: OrderType.pickGoodsOrder,
    sn: numbers.join(),
    orderDetailIds: uniqueArray(orders.flatMap(({ lineIds }) => lineIds)),
  })
}
