/*
 * Checks signing in and the separation of user settings through the app's own routes. All tests
 * share one shop and its database, so what one test writes is still there for the next.
 */
import { expect, it } from 'vitest'
import { passwordDigest, standInPasswordForm } from '@/foundation/core/password'
import { testShop } from '../testShop'
import { ACCOUNTS } from './accounts'

const { app, asOwner, asSalesperson } = testShop()
/**
 * Returns the raw response, so that tests can look at headers and status. Without a body argument
 * the request is sent with none.
 */
const post = (path: string, body?: object) =>
  app.request(`/zel${path}`, { method: 'POST', body: JSON.stringify(body) })

const { userName, password } = ACCOUNTS.owner
const digest = passwordDigest(password)

it.each([
  ['the final form', { userName, password: standInPasswordForm(digest) }, true],
  ['the digest that a phone remembers', { userName, password: digest }, false],
  ['no password', { userName }, false],
  ['an unknown account', { userName: 'x', password: standInPasswordForm(digest) }, false],
])('opens a session for %s: %j', async (_case, login, isAdmitted) => {
  // admit sets this header only after its checks, so its presence tells admission from refusal.
  expect((await post('/admin/login.ac', login)).headers.has('ZELSessionSID')).toBe(isAdmitted)
})

it('lets neither the demonstration nor a stranger into a real shop', async () => {
  // seedStaff hires VISITOR only in the 'experience' shop; elsewhere the lookup finds nobody and
  // refuses.
  expect((await post('/admin/expLoginForMobile.ac')).headers.has('ZELSessionSID')).toBe(false)
  expect((await post('/admin/system/companyConfig/getCompanyConfigJson.ac')).status).toBe(401)
})

it("keeps a user's documents apart from those of others, and the same on every device", async () => {
  const saved = { configKey: 'note', configValue: 'mine' }
  const read = '/admin/pubuser/getUserConfig.ac'
  await asOwner('/admin/pubuser/saveOrUpdateUserConfigNew.ac', saved)
  expect((await asOwner(read, { configKey: 'note' })).object).toEqual(saved)
  // The extra device must make no difference, because documents are stored by user and key alone.
  expect((await asOwner(read, { configKey: 'note', device: 3 })).object).toEqual(saved)
  expect((await asSalesperson(read, { configKey: 'note' })).object).toBeUndefined()
})
