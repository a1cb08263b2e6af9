import { getObject } from '@/foundation/core/collections/collections'
import { usableNumber } from '@/foundation/core/text/phoneNumbers'
import type { Addressee } from '@/domain/documents/delivery/addressee'
import { DeliveryServiceType } from '@/domain/documents/delivery/types'
import type { ClientVO } from '@/features/clients/types'
import {
  BUSINESS_STATUS,
  type ExpressOrder,
  type LinkedOrder,
  type Recipient,
  type References,
} from '../expressTypes'

export const NO_RECIPIENT = {
  recipientName: '',
  recipientCellphone: '',
  recipientProvincesId: '',
  recipientCityId: '',
  recipientCountyId: '',
  recipientDetailsAddr: '',
} satisfies Recipient

export const areaIdsOf = (to: Recipient) => [
  to.recipientProvincesId,
  to.recipientCityId,
  to.recipientCountyId,
]

/**
 * A client as the receiver. What her record does not say is emptied: it would belong to the receiver
 * before. No courier can call a number that is hidden from this user.
 */
export const addresseeOf = (client: ClientVO): Required<Addressee> => ({
  name: client.clientName,
  phone: usableNumber(client.cellphone) ?? '',
  provinceId: client.provinceId ?? '',
  cityId: client.cityId ?? '',
  countyId: client.countyId ?? '',
  street: client.address ?? '',
})

export const isWaybill = (order: Pick<ExpressOrder, 'deliveryType'>) =>
  order.deliveryType === DeliveryServiceType.cainiao

export const isRevoked = (order: ExpressOrder) => order.businessStatus === BUSINESS_STATUS.revoked

export function linked(order: LinkedOrder, references?: References): LinkedOrder {
  const { companies, senders, carriers } = references ?? {}
  return {
    ...order,
    deliveryCompanies: getObject(companies, 'id', order.deliveryCompanyId),
    deliverySender: getObject(senders, 'id', order.deliverySenderId),
    logisticsCompany: getObject(carriers, 'id', order.logisticsCompanyId),
  }
}

/** What an editor still lacks. A haulier of the shop's own need not be a known carrier. */
export function missingOf(order: ExpressOrder): string | undefined {
  const needed = [
    [order.deliveryCompanyId, '物流'],
    [order.logisticsCompanyId || !isWaybill(order), '快递'],
    [order.deliverySenderId, '发件信息'],
    [order.recipientName?.trim(), '收件人'],
    [order.recipientCellphone?.trim(), '收件人联系电话'],
    [order.recipientProvincesId, '地区'],
    [order.recipientDetailsAddr?.trim(), '详细地址'],
  ]
  const missing = needed.find(([value]) => !value)
  return missing && `${missing[1]}不能为空`
}
