/*
 * Holds `isOn` to three answers, so that an untold switch never passes for off.
 */
import { expect, it } from 'vitest'
import { isOn } from './flags'

it('a switch is off where the cloud says so by a text, and unknown where it says nothing', () => {
  expect(['1', '0', true, 0, null, undefined].map(isOn)).toEqual([
    true,
    false,
    true,
    false,
    undefined,
    undefined,
  ])
})
