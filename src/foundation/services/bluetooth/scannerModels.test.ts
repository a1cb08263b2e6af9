/*
 * Checks the names shown for scanners and the address taken from manufacturer data.
 */
import { expect, it } from 'vitest'
import { getIosMac, getScannerDeviceName } from './scannerModels'

/**
 * For HS the name is cut from index 3 for 4 characters, so "HS-123456" gives "1234". A bare "HS"
 * has no such part and falls back to the address.
 */
const MODELS = [
  { name: 'HS', showName: '手持', isSubstrName: true, substrStartIndex: 3, substrEndIndex: 4 },
  { name: 'Ring', showName: '指环' },
]

it.each([
  ['Ring-7', '00:11:22:33:1a:2b', '指环_1A2B'],
  ['Ring', '', '指环'],
  ['HS-123456', '00:11', '手持1234'],
  ['HS', '00:11', '手持_0011'],
  ['Headset', '00:11', '无名设备'],
  [undefined, '00:11', '无名设备'],
])('calls the device %s at "%s" %s', (name, address, shown) => {
  expect(getScannerDeviceName({ name, address }, MODELS)).toBe(shown)
})

// At most the last twelve hex digits are kept, shorter data comes back whole, and data that cannot
// be decoded gives undefined.
it.each([
  ['AQIDBAUGBwg=', '030405060708'],
  ['AQID\nBA==', '01020304'],
  ['A', undefined],
])('finds the address in the manufacturer data %j', (data, mac) => {
  expect(getIosMac(data)).toBe(mac)
})
