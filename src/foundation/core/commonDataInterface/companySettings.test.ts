import { expect, it } from 'vitest'
import {
  companySettingsOf,
  numberFormatsOf,
  parseStoreSolePayTypeConfigValue,
} from './companySettings'

it.each([
  ['1', 1],
  ['false', false],
  ['mwa', 'mwa'],
  ['{"enable":2}', { enable: 2 }],
  ['007', '007'],
  ['6222020200112233445', '6222020200112233445'],
  ['null', undefined],
])('reads the setting %j as %j', (configValue, value) => {
  expect(companySettingsOf([{ configKey: 'key', configValue }]).key).toEqual(value)
})

it.each([
  [0, 0],
  [4, 4],
  ['many', 2],
  [-1, 2],
])('takes the precision %j as %i places', (pricePrecision, places) => {
  expect(numberFormatsOf({ pricePrecision }).pricePrecision).toBe(places)
})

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
