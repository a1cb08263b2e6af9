import { expect, it } from 'vitest'
import type { PhoneContact } from '@/foundation/services'
import { parseAddress } from '@/foundation/services/address/parseAddress'
import { loadAreas } from '@/foundation/core/places/areas'
import { fieldsOfContact, fieldsOfPaste } from './clientDraft'

it('takes a contact’s numbers by their kind, but on iOS only the first', () => {
  const contact: PhoneContact = {
    name: '老周',
    mobile: '057188001122',
    record: {
      phoneNumbers: [
        { type: 'work', value: '0571 8800 1122' },
        { type: 'mobile', value: '138-0013-8000' },
      ],
    },
  }
  expect(fieldsOfContact(contact, false)).toEqual({
    clientName: '老周',
    contacts: '老周',
    cellphone: '13800138000',
    phone: '057188001122',
  })
  expect(fieldsOfContact(contact, true)).toEqual({ contacts: '老周', cellphone: '057188001122' })
})

it('leaves name and number alone when only an address is pasted', async () => {
  const paste = parseAddress('广东省深圳市南山区科技园路1号', await loadAreas())
  expect(fieldsOfPaste(paste)).toEqual({
    provinceId: 440000,
    cityId: 440300,
    countyId: 440305,
    address: '科技园路1号',
  })
})
