/*
 * The stubbed `fetch` hands out its replies in order: the refusal must reject with its own
 * message, and the next call yields the picture.
 */
import { expect, test, vi } from 'vitest'
import { getOwnQrCode } from './api'

test('a refusal to show her record does not say that she has no QR code', async () => {
  const replies = [{ statusCode: 0, content: '权限不足' }, { user: { contactImg: '//img/qr.png' } }]
  vi.stubGlobal('fetch', async () => Response.json(replies.shift()))
  await expect(getOwnQrCode()).rejects.toMatchObject({ kind: 'refused', message: '权限不足' })
  expect(await getOwnQrCode()).toBe('//img/qr.png')
})
