/*
 * Tests the client API against a faked fetch that hands out prepared replies in order, so each
 * test depends on how many requests are made and in which sequence.
 */
import { expect, it, vi } from 'vitest'
import { getClient, getTargetInfo, saveClient } from './api'

it('a save of a client makes up nothing that was not told of her', async () => {
  // The first reply answers the read, the second the save.
  const replies = [
    { objClient: { clientName: '甲', email: null, clientDebtLimit: '' } },
    { statusCode: 1 },
  ]
  const bodies: URLSearchParams[] = []
  vi.stubGlobal('fetch', async (_address: string, { body }: RequestInit) => {
    bodies.push(new URLSearchParams(String(body)))
    return new Response(JSON.stringify(replies.shift()))
  })

  await saveClient(await getClient(7))

  const form = Object.fromEntries(bodies[1] ?? [])
  expect(Object.keys(form)).toEqual(['clientVO'])
  // The null email is left out, the empty debt limit becomes null, and the id comes from the 7
  // asked for, as the reply had none.
  expect(JSON.parse(form.clientVO ?? '')).toEqual({
    id: 7,
    clientName: '甲',
    clientDebtLimit: null,
    // The back end works these out, and reads them from no save.
    balance: 0,
    clientPointDiscount: 100,
  })
})

it('a client without a form of address is no failure', async () => {
  // A null object and a missing one both give undefined; only the refused third reply throws.
  const replies = [{ statusCode: 1, object: null }, { statusCode: 1 }, { statusCode: 0 }]
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify(replies.shift())))
  expect([await getTargetInfo(7), await getTargetInfo(7)]).toEqual([undefined, undefined])
  await expect(getTargetInfo(7)).rejects.toThrow()
})
