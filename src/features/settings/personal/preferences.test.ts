/*
 * Checks what a save sends after a change to the sharing settings, running `preferencesOf` and
 * `changedPreferences` together on plain objects. The first table covers settings that are sent
 * together, the second changes that go alone.
 */
import { expect, it } from 'vitest'
import { changedPreferences, preferencesOf } from './preferences'

const defaults = { shareElectronicTicket: 'common', wxaType: 'wxaType' }
const own = { shareElectronicTicket: 'deposit', wxaType: 'deposit' }
const chosenApart = { shareElectronicTicket: 'common', wxaType: 'deposit' }

// In the second row `wxaType` becomes "deposit" while the ticket setting is untouched, so the
// choice is carried over to both, and `orderShareType` is sent along with its usual value.
it.each([
  [{}, { orderShareType: 'shareOrder' }, { orderShareType: 'shareOrder', ...defaults }],
  [{}, { wxaType: 'deposit' }, { orderShareType: 'eachTime', ...own }],
  [{}, { shareElectronicTicket: 'deposit' }, { orderShareType: 'eachTime', ...own }],
  [{}, { shareElectronicTicket: 'web' }, { shareElectronicTicket: 'web', wxaType: 'wxaType' }],
  [{ shareElectronicTicket: 'web' }, { shareElectronicTicket: 'common' }, defaults],
  [own, { wxaType: 'common' }, { shareElectronicTicket: 'common', wxaType: 'common' }],
  [own, { wxaType: 'wxaType' }, { shareElectronicTicket: 'deposit', wxaType: 'wxaType' }],
  [chosenApart, { orderShareType: 'shareOrder' }, chosenApart],
  // With a web page its row does not show.
  [{ shareElectronicTicket: 'web' }, { wxaType: 'deposit' }, { shareElectronicTicket: 'web' }],
])('where %j is stored, a save after the change %j sends %j', (stored, change, sent) => {
  const before = preferencesOf(stored)
  // `toMatchObject` checks only the members named in `sent`; further ones would pass.
  expect(changedPreferences(before, { ...before, ...change })).toMatchObject(sent)
})

// Here `toEqual` is needed, as an additional member with a value must fail the test.
it.each([
  // The other two do not show then.
  [{ orderShareType: 'shareTavrel' }],
  [{ zeroPaid: true }],
  [{}],
])('a save after the change %j sends nothing else', (change) => {
  const neverStored = preferencesOf({})
  expect(changedPreferences(neverStored, { ...neverStored, ...change })).toEqual(change)
})
