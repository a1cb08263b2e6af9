/*
 * Follows one credit rule through a save with periods off and another with them on, against a
 * stubbed server that remembers what was last saved.
 */
import { expect, it, vi } from 'vitest'
import { useGeneralRule } from './useGeneralRule'

it('brings the rule back when credit periods are switched off, saved and switched on again', async () => {
  let stored: object = { creditPeriodMode: 2, creditPeriodDays: 30 }
  vi.stubGlobal('fetch', async (address: string, { body }: RequestInit) => {
    if (address.includes('saveGeneralRule')) stored = JSON.parse(String(body))
    return Response.json({ statusCode: 1, object: stored })
  })
  const rule = useGeneralRule()
  // Nothing was chosen, so this save loads the stored rule first.
  await rule.save(false)
  expect(stored).toEqual({ creditPeriodMode: 0, clientId: 0 })
  expect(rule.summary.value).toBe('单据日期后30天')
  await rule.save(true)
  expect(stored).toEqual({ creditPeriodMode: 2, creditPeriodDays: 30, clientId: 0 })
})
