/*
 * Pins down the pure rules for delivery numbers, plain text, shipping and express sheets, with no
 * screen or server involved. The tables centre on the edges: numbers beyond the exact range of a
 * JavaScript number, leading zeros, unknown statuses and empty fields.
 */
import { expect, test } from 'vitest'
import { type StoredEshopOrder, TRADE_STATUS } from '../types'
import { asSent, deliveryNumbers } from './deliveryNumbers'
import { awaitsShipping, sheetOf } from './orders'
import { isPlain } from './plainText'

/**
 * Ten digits, put before others to build numbers of 17 or 20 digits.
 */
const A = '1234567890'

// Counting by way of Number would fail here: 9007199254740993 is 2^53 + 1 and would be rounded to
// an even neighbour. The row of nines carries across ten digits into the prefix, and 'SF0999' to
// 'SF1000' leaves the letters alone.
test.each([
  ['1000', 2, ['1000', '1002', '1004']],
  ['0098', 1, ['0098', '0099', '0100']],
  ['9007199254740993', 1, ['9007199254740993', '9007199254740994', '9007199254740995']],
  [`${A}9999999999`, 1, [`${A}9999999999`, '12345678910000000000', '12345678910000000001']],
  [`${A}0000000001`, 1, [`${A}0000000001`, `${A}0000000002`, `${A}0000000003`]],
  ['SF0998', 1, ['SF0998', 'SF0999', 'SF1000']],
])('delivery numbers from %s in steps of %i', (start, step, numbers) => {
  expect(deliveryNumbers(start, step, 3)).toEqual(numbers)
})

// Text stays text where a number would write it differently: '0098' would become 98 and '1e5'
// would become 100000. The 17-digit row is already over the length limit.
test.each([
  ['1000', '1000', 1000],
  ['0098', '0098', '0098'],
  ['9007199254740993', '9007199254740993', '9007199254740993'],
  [`${A}0000001`, `${A}0000001`, `${A}0000001`],
  ['1e5', '1e5', '1e5'],
])('%s goes over the wire as it is', (number, start, sent) => {
  expect(asSent(number, start)).toBe(sent)
})

test.each([
  ['好味来Shop88', true],
  ['', true],
  ['0571-88001234', false],
  ['好 味来', false],
  ['谢谢，请快点', false],
  ['店🎉', false],
])('"%s" is plain: %s', (text, plain) => expect(isPlain(text)).toBe(plain))

// An unknown or absent status still counts as waiting; `isSend` overrules it.
test.each([
  [{ status: TRADE_STATUS.toSend }, true],
  [{ status: 'PARTLY_SENT' }, true],
  [{}, true],
  [{ status: TRADE_STATUS.toPay }, false],
  [{ status: 'PARTLY_SENT', isSend: 1 }, false],
] as const)('the order %o can be shipped: %s', (order, isSo) => {
  expect(awaitsShipping(order)).toBe(isSo)
})

test('a sheet joins the parts of the address, and names the shop as sender only if that is known', () => {
  // The cast allows a partial row: these are the fields that sheetOf reads.
  const row = {
    id: 7,
    consignee: '林小满',
    consigneeCellphone: '13588001201',
    remark: '',
    consigneeProvince: '浙江省',
    consigneeCity: '',
    consigneeDistrict: '上城区',
    consigneeAddress: '近江家园',
    sender: '',
    sendAddress: '',
    sendTelphone: '',
  } as StoredEshopOrder
  // toEqual treats an undefined `sender` like an absent one, so either form passes.
  expect(sheetOf(row)).toEqual({
    orderSn: '7',
    name: '林小满',
    phone: '13588001201',
    address: '浙江省上城区近江家园',
    remark: '',
    sender: undefined,
  })
  // One filled field is enough for a sender, and the empty ones go along as they are.
  const sender = { name: '好味来', address: '', phone: '' }
  expect(sheetOf({ ...row, sender: '好味来' }).sender).toEqual(sender)
})
