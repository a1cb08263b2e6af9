/*
 * Runs two actions against a fake phone and checks which calls reach its plugins. Each test starts
 * the phone with scripted answers before it imports the action, then polls for the calls that may
 * come after the action has returned.
 */
import { expect, it, vi } from 'vitest'
import { startOnPhone } from '@/foundation/plugins/phone/startOnPhone'

it.each([
  [{ result: null }, ' "商品简介" 复制到粘贴板成功！'],
  [{ error: 'denied' }, ' "商品简介" 复制到粘贴板失败！'],
])('names what it has copied, or could not copy', async (answer, message) => {
  const answers = { 'Clipboard.copy': answer }
  const { phone } = await startOnPhone({ services: ['Clipboard', 'Toast'], answers })
  const { copyByClipBoard } = await import('./copyByClipBoard')
  // An empty text is skipped without a call, while the number 0 is copied as "0": the test is for
  // emptiness, not for a falsy value.
  await copyByClipBoard('')
  await copyByClipBoard('纯棉', '商品简介')
  await copyByClipBoard(0)
  expect(phone.callsOf('Clipboard.copy')).toEqual([['纯棉'], ['0']])
  await vi.waitFor(() => expect(phone.callsOf('Toast.show')[0]?.[0]).toBe(message))
})

it('saves a goods picture with the watermark that it is shown with', async () => {
  const { phone } = await startOnPhone({ services: ['Album'] })
  const { watermark, WatermarkUse } = await import('./pictures/watermark')
  const { saveGoodImage } = await import('./pictures/saveGoodImage')
  Object.assign(watermark, { watermarkApplyConfig: [WatermarkUse.show], watermarkStyle: 'mark' })
  void saveGoodImage('https://img.example/a.jpg')
  await vi.waitFor(() =>
    expect(phone.callsOf('Album.saveImage')).toEqual([['https://img.example/a.jpg?mark']]),
  )
})
