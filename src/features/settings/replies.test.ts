/*
 * Checks how the settings' API functions cope with sparse or refused replies. `fetch` is replaced
 * by a stub, so the real request and mapping code runs and the tests can look at the form fields
 * it sends. `AppContext` and the stub are shared between tests, so each sets what it needs.
 */
import { expect, it, vi } from 'vitest'
import { AppContext } from '@/foundation/core/appContext'
import { refreshAccRecource } from '@/foundation/session/rights'
import { getStoredConfig } from './companyConfig/api'
import { getRole } from './roles/api'
import { getStaffRecord, saveStaff } from './staff/api'

/**
 * Stands in for the ticket that a save gets, with no earlier key pending.
 */
const ticket = { pendingKey: undefined, confirmResend: vi.fn(), reportBookedEarlier: vi.fn() }

/**
 * Answers requests in the order of the arguments, each wrapped as a success, and returns the list
 * that collects the sent bodies.
 */
function answerWith(...objects: object[]) {
  const sent: URLSearchParams[] = []
  vi.stubGlobal('fetch', async (_address: string, { body }: RequestInit) => {
    sent.push(new URLSearchParams(String(body)))
    return new Response(JSON.stringify({ statusCode: 1, object: objects.shift() }))
  })
  // Still empty at this point; it fills as requests are made, so index 0 is the read and index 1
  // the save.
  return sent
}

it('leaves a member of staff whatever was not told of her', async () => {
  const sent = answerWith({ companyUser: { realName: '林小梅' } }, {})
  await saveStaff(await getStaffRecord(7), undefined, ticket)
  // The comparison covers the whole form, so a field such as `storeId` that the reply never
  // mentioned must not turn up. The id 7 comes from the request, not from the reply.
  expect(Object.fromEntries(sent[1] ?? [])).toEqual({
    companyUser: JSON.stringify({ realName: '林小梅', id: 7 }),
  })
})

it('says so where a member of staff has no store', async () => {
  // `storeUser` is present here but holds no store, unlike in the test above, where it is missing
  // altogether.
  const sent = answerWith({ companyUser: {}, storeUser: {} }, {})
  const member = await getStaffRecord(7)
  expect(member.storeUser).toEqual({ storeId: '' })
  await saveStaff(member, undefined, ticket)
  expect(sent[1]?.get('storeId')).toBe('')
})

it('offers no settings to edit when none have come: a save would write the usual ones', async () => {
  answerWith({ company: { id: 1, comName: '甲' } })
  await expect(getStoredConfig()).rejects.toThrow()
})

it('leaves the rights as they are where the cloud does not rebuild them', async () => {
  // Rights are set beforehand so that an emptied or replaced set would show.
  AppContext.rights = new Set(['userMan'])
  vi.stubGlobal('fetch', async () => Response.json({ statusCode: 0 }))
  await refreshAccRecource()
  expect([...AppContext.rights]).toEqual(['userMan'])
})

it('opens a role whose reply names no rights', async () => {
  vi.stubGlobal('fetch', async () => Response.json({ role: { roleName: '新员工' } }))
  // The reply carries no `roleId` either; the 4 is filled in from the id that was asked for.
  expect(await getRole(4)).toMatchObject({ role: { roleId: 4, roleName: '新员工' } })
})
