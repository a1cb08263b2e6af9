import { expect, it } from 'vitest'
import { changedPreferences, preferencesOf } from './preferences'

it.each([
  [{ orderShareType: 'shareOrder' }, ['orderShareType', 'shareElectronicTicket', 'wxaType']],
  [{ wxaType: 'common' }, ['orderShareType', 'shareElectronicTicket', 'wxaType']],
  // The other two do not show then.
  [{ orderShareType: 'shareTavrel' }, ['orderShareType']],
  [{ zeroPaid: true }, ['zeroPaid']],
  [{}, []],
])('a save after the change %j sends %j', (change, sent) => {
  const neverStored = preferencesOf({})
  const changed = changedPreferences(neverStored, { ...neverStored, ...change })
  expect(Object.keys(changed).sort()).toEqual(sent)
})
