/*
 * Checks which arriving numbers may be used and which may merely be shown, by passing each through
 * `phoneNumber` and then both readers.
 */
import { expect, it } from 'vitest'
import { phoneNumber, shownNumber, usableNumber } from './phoneNumbers'

// An explicit flag outranks the asterisks, which decide only when it is missing. Hidden numbers
// are never usable, not even an empty one or one that arrives unmasked.
it.each([
  ['13900000003', undefined, '13900000003', '13900000003'],
  ['13900000003', false, '13900000003', '13900000003'],
  ['139****0003', undefined, undefined, '139****0003'],
  ['139****0003', true, undefined, '139****0003'],
  ['13900000003', true, undefined, '13900000003'],
  ['', undefined, '', ''],
  ['', true, undefined, ''],
  [null, undefined, undefined, ''],
] as const)(
  'a number that arrives as %s, hidden: %s, can be used as %s',
  (text, flag, used, shown) => {
    const number = phoneNumber(text, flag)
    expect([usableNumber(number), shownNumber(number)]).toEqual([used, shown])
  },
)
