import type { SheetReceiver, SheetSender } from '@/domain/printing/parcels/types'
import type { Tone } from '@/foundation/widgets'
import {
  type EshopConsignee,
  type EshopOrderHeader,
  type EshopSender,
  type StoredEshopOrder,
  TRADE_STATUS,
} from '../types'

const { toPay, toSend, sent, finished, closed } = TRADE_STATUS

export const STATUS_OPTIONS = [
  { value: toSend, text: '等待卖家发货' },
  { value: toPay, text: '等待买家付款' },
  { value: sent, text: '等待买家收货' },
  { value: finished, text: '交易成功' },
  { value: closed, text: '交易关闭' },
]

export const statusText = (status?: string) =>
  STATUS_OPTIONS.find(({ value }) => value === status)?.text ?? ''

export function statusTone(status: string): Tone {
  if (status === toSend || status === toPay) return 'warning'
  return status === closed ? 'neutral' : 'good'
}

/** Whether it can be shipped, as far as is known. A marketplace may have more statuses than these. */
export const awaitsShipping = ({ isSend, status }: Pick<EshopOrderHeader, 'isSend' | 'status'>) =>
  !isSend && ![toPay, sent, finished, closed].some((other) => other === status)

export const conversionRefusal = (orderSn: string) => (reason: string) =>
  `订单 ${orderSn} 转销售单时遇到错误:${reason}`

export const shippingRefusal = (orderSn: string) => (reason: string) =>
  `订单 ${orderSn} 发货时遇到错误:${reason}`

export const wholeAddress = ({ province, city, district, address }: EshopConsignee) =>
  [province, city, district, address].join('')

/** Whom a sheet names as its sender. Without one it names the company's usual sender. */
function senderOf(sender: SheetSender): SheetSender | undefined {
  return Object.values(sender).some(Boolean) ? sender : undefined
}

export const senderOfShop = ({ sender, address, telphone }: EshopSender) =>
  senderOf({ name: sender, address, phone: telphone })

/** The express sheet of an order, from what its row tells. The print is counted by the order's id. */
export function sheetOf(row: StoredEshopOrder): SheetReceiver {
  return {
    orderSn: String(row.id),
    name: row.consignee,
    phone: row.consigneeCellphone,
    address:
      row.consigneeProvince + row.consigneeCity + row.consigneeDistrict + row.consigneeAddress,
    remark: row.remark,
    sender: senderOf({ name: row.sender, address: row.sendAddress, phone: row.sendTelphone }),
  }
}
