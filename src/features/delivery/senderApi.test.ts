/*
 * Checks that a success without an object gives no sender, and that a found sender gets the asked
 * id when the reply omits it.
 */
import { expect, it, vi } from 'vitest'
import { diraServices } from '@/foundation/core/http'
import { getSender } from './senderApi'

it('finds no nameless sender in a reply without one', async () => {
  const post = vi.spyOn(diraServices, 'post').mockResolvedValue({ statusCode: 1 })
  expect(await getSender(3)).toBeUndefined()
  post.mockResolvedValue({ statusCode: 1, object: { senderName: '王强' } })
  expect(await getSender(3)).toEqual({ id: 3, senderName: '王强' })
})
