/*
 * Checks the pure rules of shareRules with tables of inputs and expected answers; no phone or
 * server is needed.
 */
import { expect, it } from 'vitest'
import { carriesMakersName, coverEnding, isNewEnough } from './shareRules'

// Ids are compared whole, so a white list of "12" does not admit company 2. Harmony obeys
// `closeIos`, since only Android has a closing type of its own.
it.each([
  [{ type: 'open' }, 'android', true],
  [{ type: 'closeIos' }, 'harmony', false],
  [{ type: 'closeIos' }, 'android', true],
  [{ type: 'open', blackList: '1，2' }, 'ios', false],
  [{ type: 'open', blackList: '2', whiteList: '2' }, 'ios', true],
  [{ whiteList: '12' }, 'ios', false],
  [{ whiteList: '2' }, 'ios', true],
] as const)('%j on %s names the maker for company 2: %s', (published, platform, expected) => {
  expect(carriesMakersName(published, 2, platform)).toBe(expected)
})

it.each([
  ['vzel.2.1.0', true],
  ['vzel.2.0.9', false],
  ['2.0.9', true],
])('the release %s serves for 2.1.0: %s', (released, expected) => {
  expect(isNewEnough(released, '2.1.0')).toBe(expected)
})

// 800 × 500 is wider than 5 : 4, so the height stays and the width becomes 500 × 1.25 = 625.
it.each([
  [500, 400, '@!albummwxacover'],
  [800, 500, '@625x500-5rc'],
  [400, 600, '@400x320-5rc'],
  [1000, 800, '@1000x800-5rc'],
])('cuts a cover of %d × %d with %s', (width, height, ending) => {
  expect(coverEnding(width, height)).toBe(ending)
})
