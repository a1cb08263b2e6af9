/*
 * Checks that a save key books once, shows its outcome only to its sender and can be closed, and
 * that asking needs a session. The booking tests share one shop's database, so each uses a key of
 * its own.
 */
import { expect, it, vi } from 'vitest'
import { ACCOUNTS } from '../session/accounts'
import { testShop } from '../testShop'
import { bookOnce } from './saveKeys'

const { db, app, asOwner, asSalesperson } = testShop()
/**
 * The key enters the address unescaped, which lets `late&keepOpen=1` add a second parameter.
 */
const outcomeOf = async (key: string, call = asOwner) =>
  (await call(`/admin/inner/save/outcome.ac?key=${key}`)).object

it('books a key once, and tells only its sender what became of it', async () => {
  const book = vi.fn(() => ({ id: 5 }))
  bookOnce(db, 'first', ACCOUNTS.owner.id, book)
  expect(bookOnce(db, 'first', ACCOUNTS.owner.id, book)).toEqual({ id: 5 })
  expect(book).toHaveBeenCalledOnce()
  expect(await outcomeOf('first')).toEqual({ booked: true, reply: { id: 5 } })
  expect(await outcomeOf('first', asSalesperson)).toMatchObject({ booked: false })
})

// The order of the calls matters: the first question leaves the key open, the second closes it,
// and the last shows that `keepOpen` does not open it again.
it('closes a key for good that it reports as not booked, unless it is asked to keep it open', async () => {
  const book = () => bookOnce(db, 'late', ACCOUNTS.owner.id, () => ({}))
  expect(await outcomeOf('late&keepOpen=1')).toEqual({ booked: false, closed: false })
  expect(await outcomeOf('late')).toEqual({ booked: false, closed: true })
  expect(book).toThrow('已取消')
  expect(await outcomeOf('late&keepOpen=1')).toEqual({ booked: false, closed: true })
})

it.each(['/zel', '/ex/zel', '/zmc', '/ex/zes', '/cloud', ''])(
  'refuses a request without a session at "%s"',
  async (server) => {
    expect((await app.request(`${server}/admin/inner/save/outcome.ac`)).status).toBe(401)
  },
)
