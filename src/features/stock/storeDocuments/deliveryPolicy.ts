/*
 * Sets the delivery demands for the detail and the editor, which adds number and phone checks and,
 * for goods coming in, words a missing company like a missing contact.
 */
import type { DeliveryPolicy } from '@/domain/documents/rules/delivery'
import { type Door, IN } from './doors'

const texts = { contact: '需要填写收件人', phone: '需要填写收件人联系电话', area: '需要选择地区' }

export const DETAIL_DELIVERY: DeliveryPolicy = {
  logName: 'StoreOutOrderDetailCtrl',
  needsCompany: true,
  texts,
}

export const editorDelivery = (door: Door): DeliveryPolicy => ({
  logName: door.logName,
  needsCompany: true,
  limitsNumber: true,
  checksPhones: true,
  texts: door === IN ? { ...texts, company: texts.contact } : texts,
})
