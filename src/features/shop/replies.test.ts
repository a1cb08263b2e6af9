/*
 * Checks through a stubbed fetch that odd replies still leave free shipping, that a template
 * without an id is dropped, and that the id "2" becomes a number.
 */
import { expect, test, vi } from 'vitest'
import { FREE_SHIPPING, getFreightChoices } from './freightApi'

test.each([
  ['{}', []],
  ['null', []],
  ['[{"templetName":"无号"},{"id":"2","templetName":"普通快递"}]', [2]],
])('the freight templates %s offer %o beside free shipping', async (reply, ids) => {
  vi.stubGlobal('fetch', async () => new Response(reply))
  const choices = await getFreightChoices()
  expect(choices.map(({ id }) => id)).toEqual([FREE_SHIPPING.id, ...ids])
})
