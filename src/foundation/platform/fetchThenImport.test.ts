/*
 * Runs the loader on fake timers against a stubbed `fetch`, once with a reply that stays out and
 * once with one that comes in pieces.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { fetchThenImport } from './fetchThenImport'

afterEach(() => void vi.useRealTimers())

it('ends a request that got stuck, and sends a new one for the next tap', async () => {
  vi.useFakeTimers()
  const stuck: AbortSignal[] = []
  const request = vi.fn((_address: string, { signal }: { signal: AbortSignal }) => {
    stuck.push(signal)
    return new Promise<Response>(() => undefined)
  })
  vi.stubGlobal('fetch', request)
  const open = () =>
    fetchThenImport(async () => 'screen', ['screen.js'], 'http://localhost/assets/')

  // The expectation is attached before the clock moves, so that the rejection finds a handler.
  const first = expect(open()).rejects.toThrow('页面加载失败')
  await vi.advanceTimersByTimeAsync(30_000)
  await first
  expect(stuck.map(({ aborted }) => aborted)).toEqual([true])

  vi.stubGlobal('fetch', async () => new Response('export {}'))
  await expect(open()).resolves.toBe('screen')
})

// Pieces come at 20 s and 40 s, and each restarts the 30 s wait of the download. The first caller
// gives up at 30 s, the second joins the same download and has its screen at 40 s.
it('lets a slow file arrive, though the user has her screen back meanwhile', async () => {
  vi.useFakeTimers()
  const body = new ReadableStream<Uint8Array>({
    async start(pieces) {
      for (let piece = 0; piece < 2; piece++) {
        await new Promise((resolve) => setTimeout(resolve, 20_000))
        pieces.enqueue(new Uint8Array(1))
      }
      pieces.close()
    },
  })
  const request = vi.fn(async () => new Response(body))
  vi.stubGlobal('fetch', request)
  const open = () => fetchThenImport(async () => 'screen', ['slow.js'], 'http://localhost/assets/')

  const first = expect(open()).rejects.toThrow('页面加载失败')
  await vi.advanceTimersByTimeAsync(30_000)
  await first
  const second = expect(open()).resolves.toBe('screen')
  await vi.advanceTimersByTimeAsync(30_000)
  await second
  expect(request).toHaveBeenCalledTimes(1)
})
