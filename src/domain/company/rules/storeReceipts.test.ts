/*
 * Checks that empty, broken or non-object input gives the defaults, that the list is also found
 * under its other key, and that numeric strings become numbers.
 */
import { expect, it } from 'vitest'
import { parseStoreSolePayTypeConfigValue } from './storeReceipts'

const none = { status: 0, onlineReceiptType: 1, storeReceiptList: [] }

it.each([
  ['', none],
  ['{broken', none],
  ['7', none],
  ['{"storeOnlineReceiptConfigList":[3]}', { ...none, storeReceiptList: [3] }],
  [
    { status: '1', onlineReceiptType: '2' },
    { ...none, status: 1, onlineReceiptType: 2 },
  ],
])("reads the stores' receipt setting %j", (raw, setting) => {
  expect(parseStoreSolePayTypeConfigValue(raw)).toEqual(setting)
})
