/*
 * Checks that a 0 is sent only where it is a choice. `toEqual` passes over undefined keys, so
 * those left out need no mention.
 */
import { expect, it } from 'vitest'
import { ANY_CLIENT, filterQuery } from './listQuery'

it('sends 0 for salesperson and store, and for nothing else', () => {
  const none = { val: 0, text: '' }
  const filters = { tags: [], area: '', enabled: 0, ...ANY_CLIENT }
  expect(filterQuery({ ...filters, saler: none, storeUser: none })).toEqual({
    clientTagIds: [],
    userId: 0,
    storeId: 0,
  })
})
