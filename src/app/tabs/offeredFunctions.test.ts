/*
 * Checks the function menu as a whole, with the rooms of the entire source tree registered: the
 * numbers are unique, the default shortcuts exist, and one function appears only under the right
 * configuration.
 */
import { expect, it } from 'vitest'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { registerRooms, type Room } from '@/foundation/platform/rooms'
import { allFunctions, findFunction } from '@/foundation/session/menu'
import { mayBeShortcut } from '../home/main/useShortcuts'
import { certificateDefaults, industryDefaults } from '../home/rules/shortcuts'
import { offeredFunctions } from './offeredFunctions'

/**
 * The glob is eager because the rooms must be registered before a test asks for the functions.
 */
const rooms = import.meta.glob<Room>('/src/*/*/room.ts', { eager: true, import: 'default' })
registerRooms(Object.values(rooms))

it('gives every function a number of its own, by which shortcuts are stored', () => {
  const numbers = allFunctions().map(({ hashValue }) => hashValue)
  // `indexOf` gives the first place of a number, so only repeats are left over: 5, 7, 5 would
  // leave the second 5. A failure thus names the number in question.
  expect(numbers.filter((number, place) => numbers.indexOf(number) !== place)).toEqual([])
})

it('finds every function that a new user gets as a shortcut', () => {
  const certificates = ['批发', '零售'].map((industryAttribute) => ({
    industry: '百货',
    industryAttribute,
  }))
  // Covers users with and without a known industry, and with no certificate, a wholesale one and a
  // retail one.
  const keys = [
    ...[undefined, 2].flatMap((industry) => industryDefaults(industry, 0)),
    ...[undefined, ...certificates].flatMap((certificate) => certificateDefaults(certificate, 0)),
  ]
  // The keys that lead to no function are listed, so a failure shows which default is out of date.
  expect(keys.filter((key) => !findFunction(key))).toEqual([])
})

// The steps build on each other and their order matters. The company's setting makes the function
// offered, but it becomes a shortcut only once the user's own setting is there as well. Both
// helpers are functions, because the answer must be worked out anew after each change to
// ServerConfig.
it('offers the reconciliation of shifts to all, and as a shortcut to those who settle runs', () => {
  const isOffered = () => offeredFunctions().some(({ key }) => key === 'TRAINRECONCILIATION')
  const isShortcut = () =>
    allFunctions()
      .filter(mayBeShortcut)
      .some(({ hashValue }) => hashValue === '83')
  expect(isOffered()).toBe(false)
  ServerConfig.companyConfigData = { shiftAndTrainAccounting: 1 }
  expect(isOffered()).toBe(true)
  expect(isShortcut()).toBe(false)
  ServerConfig.userConfigData = [{ configKey: 'trainAccountingMenu', configValue: '1' }]
  expect(isShortcut()).toBe(true)
})
