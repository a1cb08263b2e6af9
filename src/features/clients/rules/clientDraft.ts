import type { PhoneContact } from '@/foundation/services'
import type { ParsedAddress } from '@/foundation/services/address/parseAddress'
import { contactDetails } from '@/foundation/services/address/contactDetails'
import { areaFields } from '@/foundation/core/places/areaFields'
import type { ClientVO } from '../types'

const TITLES: Record<number, string> = { 1: '先生', 2: '女士' }

/** How text messages address her. */
export const smCallOf = ({ clientName, gender = 0 }: ClientVO) =>
  clientName.trim() + (TITLES[gender] ?? '')

/** What a contact or a pasted text does not say leaves the client's field as it is. */
const withoutBlanks = (fields: Partial<ClientVO>): Partial<ClientVO> =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => value))

export function fieldsOfContact(contact: PhoneContact, isIOS: boolean) {
  const { name, record } = contact
  const birthday = record.birthday ? new Date(record.birthday).getTime() : ''
  return withoutBlanks({
    contacts: name,
    ...contactDetails(contact, isIOS),
    ...(!isIOS && { clientName: name, birthday }),
  })
}

/** Area and street are one place, and come together: neither is joined to what stood there before. */
export function fieldsOfPaste(paste: ParsedAddress): Partial<ClientVO> {
  const { name, phone, detail, provinceCode, cityCode, areaCode } = paste
  const hasPlace = detail || provinceCode
  return {
    ...withoutBlanks({ clientName: name, cellphone: phone }),
    ...(hasPlace && { address: detail, ...areaFields([provinceCode, cityCode, areaCode]) }),
  }
}
