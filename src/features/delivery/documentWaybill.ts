import {
  type Delivery,
  DeliveryServiceType,
  DeliveryTypes,
} from '@/domain/documents/delivery/types'
import { goBluetoothPrintList } from '@/domain/printing/BluetoothPrintService'
import { eorderBluetooth } from '@/domain/printing/parcels/parcelPrints'
import type { SheetReceiver } from '@/domain/printing/parcels/types'
import { OrderType } from '@/foundation/core/constants/orderType'
import { go, showAlert } from '@/foundation/platform'
import { showActions } from '@/foundation/widgets'
import { isWaybill } from './rules/expressOrders'

// What the detail of a sale or a store-out does with its parcel. `sn` is the document's number.

/**
 * Prints the waybill, or else an express sheet, on a printer that the user chooses. A document
 * that is neither a sale nor a return brings its `receivers` along. Only a waybill that is known to be
 * of another kind cannot be printed.
 */
export function bluetoothForExpress(sn: string, delivery?: Delivery, receivers?: SheetReceiver[]) {
  if (!delivery || !isWaybill(delivery)) {
    return goBluetoothPrintList({ orderType: OrderType.logisticsOrder, sn, receivers })
  }
  if (!delivery.deliverySn) return showAlert('未订阅，不存在电子面单单号，无法打印电子面单')
  const issuer = delivery.orderOnlineType ?? DeliveryTypes.CAINIAO
  const isPrinted = Object.values(DeliveryTypes).some((known) => known === issuer)
  return isPrinted ? eorderBluetooth(sn) : showAlert('该类型的单据不支持打印')
}

export const goDeliveryService = (businessSn: string, { deliveryType }: Delivery) =>
  go('eventmenu.deliveryService', { businessSn, deliveryType })

/** The menu of a subscribed waybill. */
export function deliveryMoreOperation(businessSn: string, cancelWaybill: () => unknown) {
  const deliveryType = DeliveryServiceType.cainiao
  return showActions([
    {
      text: '批量打印',
      run: () => go('eventmenu.deliveryService', { deliveryType, isShowBatchEdit: true }),
    },
    {
      text: '编辑物流',
      run: () => go('eventmenu.deliveryService', { businessSn, deliveryType, isEdit: true }),
    },
    { text: '取消订阅', run: cancelWaybill },
  ])
}
