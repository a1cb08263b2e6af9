/*
 * Checks that a preview once read survives refused, empty and failed replies, and goes away when
 * its template is reported off. Only `fetch` is replaced, so the HTTP helpers take part in the
 * test.
 */
import { expect, it, vi } from 'vitest'
import { createSmsPreview } from './smsReminder'

it('keeps the message that was read before, until the cloud tells that it is off', async () => {
  const config = { type: 'outStoreTips', state: 1, templateContent: '${name}，您的货已发出' }
  const answer = (body: object, status = 200) =>
    vi.stubGlobal('fetch', async () => new Response(JSON.stringify(body), { status }))
  // One getter serves all steps, because the remembered message lives in its closure.
  const getPreview = createSmsPreview('outStoreTips')
  answer({ statusCode: 1, object: [config] })
  expect(await getPreview()).toBe('xx，您的货已发出')
  for (const untold of [
    { statusCode: 0, content: '请稍后再试' },
    { statusCode: 1, object: [] },
  ]) {
    answer(untold)
    expect(await getPreview()).toBe('xx，您的货已发出')
  }
  answer({}, 502)
  expect(await getPreview()).toBe('xx，您的货已发出')
  answer({ statusCode: 1, object: [{ ...config, state: 0 }] })
  expect(await getPreview()).toBeUndefined()
})
