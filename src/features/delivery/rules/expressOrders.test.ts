/*
 * Checks that a plain number reaches the receiver, while a masked or missing one does not, and
 * that no field is left undefined.
 */
import { expect, it } from 'vitest'
import { addresseeOf } from './expressOrders'

it.each([
  ['13900000001', '13900000001'],
  [{ masked: '139****0001' }, ''],
  [undefined, ''],
])('of a client with the number %j, the receiver has %j', (cellphone, phone) => {
  expect(addresseeOf({ clientName: '王姐', cellphone })).toEqual({
    name: '王姐',
    phone,
    street: '',
    provinceId: '',
    cityId: '',
    countyId: '',
  })
})
