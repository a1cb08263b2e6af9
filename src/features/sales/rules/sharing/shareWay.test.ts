/*
 * Checks how a company's settings and the user's registration time decide what the two share
 * actions do. The cases walk through the precedence: a set `orderShareType` first, then the
 * registration time, then the chosen way.
 */
import { expect, it } from 'vitest'
import { directShareWay, mainShareWay } from './shareWay'

/**
 * The cut-off itself already counts as late: at this millisecond the user is asked, one earlier
 * she is not.
 */
const CUT_OFF = 1621958399000

it.each([
  [{}, CUT_OFF, 'ask'],
  [{}, CUT_OFF - 1, 'released'],
  [{}, undefined, 'ask'],
  [{ orderShareType: 'eachTime', shareElectronicTicket: 'web' }, 0, 'ask'],
  [{ orderShareType: 'shareTavrel', shareElectronicTicket: 'web' }, CUT_OFF, 'invite'],
  [{ orderShareType: 'shareOrder', shareElectronicTicket: 'deposit' }, CUT_OFF, 'released'],
  [{ shareElectronicTicket: 'web', wxaType: 'wxaType' }, 0, 'web'],
  [{ shareElectronicTicket: 'common', wxaType: 'wxaType' }, 0, 'serviceCard'],
  [{ shareElectronicTicket: 'common', wxaType: 'common' }, 0, 'publicCard'],
])('shares with %j of a user from %s: %s', (config, createTime, way) => {
  expect(mainShareWay(config, createTime)).toBe(way)
})

// The direct action ignores `orderShareType`, so 'shareTavrel' does not lead to an invitation
// here. Where no way is chosen it falls back to 'own'.
it.each([
  [{ shareElectronicTicket: 'web', wxaType: 'wxaType' }, 'web'],
  [{ wxaType: 'wxaType' }, 'serviceCard'],
  [{ shareElectronicTicket: 'common' }, 'publicCard'],
  [{ orderShareType: 'shareTavrel', shareElectronicTicket: 'deposit' }, 'own'],
])('shares the order itself with %j: %s', (config, way) => {
  expect(directShareWay(config)).toBe(way)
})
