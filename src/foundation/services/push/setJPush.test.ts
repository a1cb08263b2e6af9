/*
 * Follows one user's push setup from sign-in to sign-out on a simulated phone: tags and alias are
 * set, the device is registered after its delay, and the end of the session deletes the alias.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { startOnPhone } from '@/foundation/plugins/phone/startOnPhone'

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

// Tags from the back end are used as they are, an empty list sets none, and a failed reply falls
// back to the company's tag, here made of the prefix and cid 9.
it.each([
  [{ statusCode: 1, object: { tags: ['vip'] } }, [['vip']]],
  [{ statusCode: 1, object: { tags: [] } }, []],
  [{ statusCode: 0 }, [['zel_cid_9']]],
])('after %j sets the tags %j and the alias, which the sign-out deletes', async (reply, tags) => {
  const { phone } = await startOnPhone({
    services: ['Push'],
    answers: { 'Push.getRegistrationID': { result: 'phone-1' } },
  })
  const fetch = vi.fn(async () => Response.json(reply))
  vi.stubGlobal('fetch', fetch)
  const { endSession } = await import('@/foundation/core/appContext')
  const { setJPush } = await import('./setJPush')
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })

  setJPush({ userId: 7, cid: 9 })
  await vi.waitFor(() =>
    expect(phone.callsOf('Push.setAlias')).toEqual([[{ sequence: 2, alias: 'zel_user_7' }]]),
  )
  expect(phone.callsOf('Push.setTags')).toEqual(tags.map((list) => [{ sequence: 1, tags: list }]))
  // Registration waits this long after `setJPush`.
  await vi.advanceTimersByTimeAsync(3000)
  expect(fetch).toHaveBeenLastCalledWith(
    expect.stringContaining('/device/registerDevice.ac'),
    expect.objectContaining({ body: 'registrationId=phone-1' }),
  )

  endSession()
  await vi.waitFor(() => expect(phone.callsOf('Push.deleteAlias')).toEqual([[{ sequence: 2 }]]))
})
