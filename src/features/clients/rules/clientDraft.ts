import type { PhoneContact } from '@/foundation/services'
import type { ParsedAddress } from '@/foundation/services/address/parseAddress'
import { INTERNATIONALCODES } from '@/foundation/core/constants/internationalCodes'
import type { ClientVO } from '../types'

/** A number is stored with its calling prefix in front; a mainland one without. */
export function splitCellphone(cellphone = '') {
  const whole = cellphone.replace(/^\+/, '00').replace(/^0086/, '')
  const prefix = INTERNATIONALCODES.find(({ val }) => val && whole.startsWith(val))?.val ?? ''
  return { prefix, number: whole.slice(prefix.length) }
}

const TITLES: Record<number, string> = { 1: '先生', 2: '女士' }

/** How text messages address her. */
export const smCallOf = ({ clientName, gender = 0 }: ClientVO) =>
  clientName.trim() + (TITLES[gender] ?? '')

/** What a contact or a pasted text does not say leaves the client's field as it is. */
const withoutBlanks = (fields: Partial<ClientVO>): Partial<ClientVO> =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => value))

export function fieldsOfContact({ name, mobile, record }: PhoneContact, isIOS: boolean) {
  if (isIOS) return withoutBlanks({ contacts: name, cellphone: mobile })
  const lastOf = (...types: string[]) =>
    record.phoneNumbers
      ?.filter(({ type }) => types.includes(type))
      .pop()
      ?.value.replace(/[\s,-]/g, '')
  return withoutBlanks({
    contacts: name,
    clientName: name,
    cellphone: lastOf('mobile'),
    phone: lastOf('home', 'work'),
    email: record.emails?.[0]?.value,
    birthday: record.birthday ? new Date(record.birthday).getTime() : '',
  })
}

export function areaFields([province, city, county]: readonly string[]): Partial<ClientVO> {
  const id = (code?: string) => Number(code) || ''
  return { provinceId: id(province), cityId: id(city), countyId: id(county) }
}

export function fieldsOfPaste(paste: ParsedAddress): Partial<ClientVO> {
  return {
    ...withoutBlanks({ clientName: paste.name, cellphone: paste.phone, address: paste.detail }),
    ...(paste.provinceCode && areaFields([paste.provinceCode, paste.cityCode, paste.areaCode])),
  }
}
