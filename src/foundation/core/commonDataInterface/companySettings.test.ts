/*
 * Checks how stored texts become settings and which precisions are accepted: a text turns into a
 * number only if that number prints back identically.
 */
import { expect, it } from 'vitest'
import { companySettingsOf, numberFormatsOf } from './companySettings'

it.each([
  ['1', 1],
  ['false', false],
  ['mwa', 'mwa'],
  ['{"enable":2}', { enable: 2 }],
  ['007', '007'],
  ['6222020200112233445', '6222020200112233445'],
  ['null', undefined],
])('reads the setting %j as %j', (configValue, value) => {
  // "null" decodes to undefined and is skipped, so its key is missing.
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
