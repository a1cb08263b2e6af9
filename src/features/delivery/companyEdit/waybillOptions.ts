/*
 * Supplies the fixed choices for a company's kind, its waybill network and its print and shipping
 * settings, each a stored value with the text to show.
 */
import { DeliveryServiceType, DeliveryTypes } from '@/domain/documents/delivery/types'
import type { Option } from '@/foundation/widgets/chooser/option'

/**
 * Admits null and undefined, so that a field not yet filled in fits the same list.
 */
type Options<Value> = Option<Value | null | undefined>[]

export const COMPANY_KINDS: Option<number>[] = [
  { value: DeliveryServiceType.normal, text: '普通物流', note: '单号自己填写或扫描' },
  { value: DeliveryServiceType.cainiao, text: '电子面单', note: '订阅后自动取得单号' },
]

export const WAYBILL_KINDS: Options<number> = [
  { value: DeliveryTypes.CAINIAO, text: '菜鸟电子面单' },
  { value: DeliveryTypes.SFORDERONLINE, text: '顺丰在线下单' },
]

/**
 * The stored value has a plain `*`; the `×` is only for display.
 */
export const PrintTemplateSize: Options<string> = [
  { value: '76*130', text: '76 × 130 毫米' },
  { value: '100*150', text: '100 × 150 毫米' },
  { value: '100*180', text: '100 × 180 毫米' },
]

export const SFPaymentType: Options<number> = [
  { value: 1, text: '寄方付' },
  { value: 2, text: '收方付' },
  { value: 3, text: '第三方付' },
]

export const SFExpTypes: Options<number> = [
  { value: 1, text: '顺丰特快' },
  { value: 2, text: '顺丰标快' },
  { value: 6, text: '顺丰即日' },
]
