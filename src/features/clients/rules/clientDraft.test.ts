/*
 * Checks which client fields are filled from a phone contact and from a pasted text. Fields that
 * the source does not give must be absent from the result, since a blank one would overwrite what
 * the client already has.
 */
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
  // The numbers are told apart by `type` and lose their spaces and dashes. The missing birthday
  // leaves no key behind.
  expect(fieldsOfContact(contact, false)).toEqual({
    clientName: '老周',
    contacts: '老周',
    cellphone: '13800138000',
    phone: '057188001122',
  })
  expect(fieldsOfContact(contact, true)).toEqual({ contacts: '老周', cellphone: '057188001122' })
})

const NO_AREA = { provinceId: '', cityId: '', countyId: '' }

// An area without a street still brings an empty `address` and `countyId`, which clear the old
// ones. 北京路 is a street and must not be read as the city. A phone number alone touches no part of
// the place.
it.each([
  [
    '广东省深圳市南山区科技园路1号',
    { provinceId: 440000, cityId: 440300, countyId: 440305, address: '科技园路1号' },
  ],
  ['广东省深圳市', { provinceId: 440000, cityId: 440300, countyId: '', address: '' }],
  ['北京路12号', { ...NO_AREA, address: '北京路12号' }],
  ['13800138000', { cellphone: '13800138000' }],
])('takes from the paste %s a whole place or none, and no blank name', async (text, fields) => {
  expect(fieldsOfPaste(parseAddress(text, await loadAreas()))).toEqual(fields)
})
