// The frame loads the page from the project's own folder, without its script.
// @vitest-environment-options {"settings": {"enableIframePageLoading": true, "handleDisabledFileLoadingAsSuccess": true, "fetch": {"virtualServers": [{"url": "http://localhost:3000/", "directory": "."}]}}}
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { MINUTE } from '@/foundation/core/time/clock'
import { initSaleDetailShareImg } from './saleDetailShareImg'

beforeEach(() => void vi.stubGlobal('fetch', async () => Response.json({ order: {} })))
// Restored here rather than in the test, so a failed expectation can't leave fake timers to the
// next one.
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

/**
 * Stands for a screen that stays open.
 */
const never = new Promise<void>(() => undefined)

/**
 * Starts a drawing and returns once its frame has loaded, with the picture still pending. `load`
 * doesn't bubble, so the document hears it only in the capture phase, and the listener has to be
 * there before the frame is.
 */
async function ask(gone = never) {
  // A frame that is taken away while its page still loads prints an error.
  const loaded = new Promise((resolve) =>
    document.addEventListener('load', resolve, { capture: true, once: true }),
  )
  const picture = initSaleDetailShareImg(
    { ordersSn: 'XS1', printConfigData: {}, promotions: {} },
    gone,
  )
  // Marks a rejection as handled before the test gets to await it; `picture` itself still rejects.
  picture.catch(() => undefined)
  await loaded
  const frame = document.querySelector('iframe')!
  // The defaults make a genuine message; passing undefined as the source keeps the frame as
  // sender.
  const say = (data: unknown, source: unknown = frame.contentWindow, origin = location.origin) =>
    window.dispatchEvent(new MessageEvent('message', { data, source: source as Window, origin }))
  return { picture, say }
}

it('hears only the framed page, and only its first picture', async () => {
  const { picture, say } = await ask()
  const answer = (data: string) => ({ type: 'invoiceImage', data })
  // The first four messages each fail on one point: the source, the origin, the shape of the data,
  // then its type.
  say(answer('same origin'), window)
  say(answer('other origin'), undefined, 'https://elsewhere.example')
  say('text')
  say({ type: 'other', data: 'x' })
  say(answer('first'))
  say(answer('second'))
  expect(await picture).toBe('first')
  expect(document.querySelector('iframe')).toBeNull()
})

it('gives up when its screen goes, and on a page that never answers', async () => {
  let leave = () => undefined as void
  const left = await ask(new Promise((resolve) => (leave = resolve)))
  leave()
  await expect(left.picture).rejects.toThrow('页面销毁，未获取到图片链接')

  // Faked before the second drawing starts, so that its time limit runs on the fake clock.
  vi.useFakeTimers()
  const { picture } = await ask()
  await vi.advanceTimersByTimeAsync(MINUTE)
  await expect(picture).rejects.toThrow()
  expect(document.querySelector('iframe')).toBeNull()
})
