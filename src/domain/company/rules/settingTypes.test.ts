/*
 * Checks how setting types turn unset, malformed or differently typed stored values into usable
 * ones, and which text a switch writes when it is off.
 */
import { expect, it } from 'vitest'
import { figure, oneOf, record, text, toggle, type SettingType } from './settingTypes'

/**
 * On unless the stored value equals 2 as a number: unset and 0 both read as true, while '2' reads
 * as false.
 */
const onUnlessTwo = toggle({ off: 2, usual: true })

it.each<[SettingType<unknown>, unknown, unknown]>([
  [toggle(), true, true],
  [toggle(), 2, false],
  [toggle(), undefined, false],
  [onUnlessTwo, undefined, true],
  [onUnlessTwo, 0, true],
  [onUnlessTwo, '2', false],
  [figure(), '', undefined],
  [figure(), 0, 0],
  [figure(365), 'null', 365],
  [text(), 12, '12'],
  [oneOf('currentNumber', 'availableNumber'), 'newer', 'currentNumber'],
  [record({ enable: 0, prefix: '' }), { enable: 2, later: 1 }, { enable: 2, prefix: '', later: 1 }],
  [record({ enable: 0 }), 'broken', { enable: 0 }],
])('reads what is stored (%#)', (type, stored, value) => {
  expect(type.read(stored)).toEqual(value)
})

it('writes the "off" that the back end knows for that switch', () => {
  expect([toggle().write(false), onUnlessTwo.write(false)]).toEqual(['0', '2'])
})
