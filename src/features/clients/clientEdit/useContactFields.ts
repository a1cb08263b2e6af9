import { reactive, watch } from 'vue'
import { pickContact } from '@/foundation/services'
import { confirmPastedAddress } from '@/foundation/services/address/pasteAddress'
import { device } from '@/foundation/core/device'
import { setAliLogByParams } from '@/foundation/core/log/usageLog'
import { splitCellphone } from '@/foundation/core/places/diallingCodes'
import { isValidCellPhoneNo } from '@/foundation/core/text/validation'
import {
  isHidden,
  phoneNumber,
  shownNumber,
  usableNumber,
} from '@/foundation/core/text/phoneNumbers'
import { fieldsOfContact, fieldsOfPaste } from '../rules/clientDraft'
import type { ClientVO } from '../types'
import type { ClientDraft } from './loadClientEditor'

/** Her mobile number and area, and the ways to fill them in without typing. */
export function useContactFields(client: ClientDraft) {
  const storedNumber = client.id ? client.cellphone : undefined
  const mobile = reactive(splitCellphone(shownNumber(client.cellphone)))
  watch(
    mobile,
    ({ prefix, number }) => (client.cellphone = number.trim() && prefix + number.trim()),
  )

  /** What came in by an import may be of any form, and must not hold up other changes. */
  const mobileRule = (number: string) =>
    client.cellphone !== storedNumber &&
    !isValidCellPhoneNo(number, mobile.prefix, true) &&
    '请输入正确的手机号'

  /** The back end would take such a number for a masked one, and keep the old. */
  const phoneRule = (phone: string) =>
    !isHidden(client.phone) && isHidden(phoneNumber(phone)) && '电话号码不能包含*'

  function fill({ cellphone, phone, ...others }: Partial<ClientVO>) {
    Object.assign(client, others)
    if (isHidden(client.cellphone)) return
    if (cellphone) Object.assign(mobile, splitCellphone(usableNumber(cellphone)))
    if (phone) client.phone = phone
  }

  async function getContact() {
    const contact = await pickContact()
    if (contact) fill(fieldsOfContact(contact, device.platform === 'ios'))
  }

  async function pasteAddress() {
    setAliLogByParams('ADDRESS_PARSE', 'ClientEditCtrl')
    const confirmed = await confirmPastedAddress()
    if (confirmed) fill(fieldsOfPaste(confirmed))
  }

  return { mobile, mobileRule, phoneRule, fill, getContact, pasteAddress }
}
