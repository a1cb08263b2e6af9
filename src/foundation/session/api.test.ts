/*
 * Checks that a login reply yields numeric user and company ids from either of its two records,
 * even when they arrive as text.
 */
import { expect, it, vi } from 'vitest'
import { postExperienceLogin } from './api'

it.each([
  [{ userVO: { id: 7, cid: 3 } }, [7, 3]],
  [{ userVO: { id: '7', cid: '3' } }, [7, 3]],
  [{ userVO: { id: 7 }, userConfigVO: { cid: 3 } }, [7, 3]],
  [{ userConfigVO: { userId: 7, cid: 3 } }, [7, 3]],
  [{ userVO: { id: 7 } }, undefined],
])('from %o signs in the user and company %o', async (object, signedIn) => {
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify({ statusCode: 1, object })))
  // With no company id in either record the login throws, which becomes undefined here.
  const result = await postExperienceLogin().catch(() => undefined)
  expect(result && [result.userVO.id, result.userVO.cid]).toEqual(signedIn)
})
