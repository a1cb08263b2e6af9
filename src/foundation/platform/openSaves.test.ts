/*
 * Follows a save whose answer was lost until the user is told how it ended. `loseAnswer` leaves
 * such a save behind; then either `settleEarlierRuns` or the next `run` asks for the outcome
 * through the stubbed `fetch`. The mocked `showAlert` collects the messages, and an empty
 * `localStorage` shows that nothing is left to settle.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { endSession } from '@/foundation/core/appContext'
import { diraServices } from '@/foundation/core/http'
import { settleEarlierRuns } from './openSaves'
import { useSave } from './useSave'
import { visits } from './visits'
import { showAlert } from './windows/dialogs'

vi.mock('./windows/dialogs', () => ({ showAlert: vi.fn(async () => undefined) }))

const fetch = vi.fn<(address: string) => Promise<Response>>()
const json = (body: unknown, status = 200) => new Response(JSON.stringify(body), { status })
const goOffline = () => fetch.mockRejectedValue(new TypeError('Failed to fetch'))

const shown = () => vi.mocked(showAlert).mock.calls.map(([message]) => message)

/** Sends a message of which neither the answer nor the outcome gets through, and leaves its screen. */
async function loseAnswer() {
  // The scope takes the place of a component: stopping it is how the screen is left.
  const screen = effectScope()
  goOffline()
  const save = screen.run(() => useSave({ part: () => '前2位' }))
  await save?.run((ticket) => diraServices.post('/sms.ac', {}, { ticket, ignoreError: true }))
  screen.stop()
  // Drops what was said during the loss, so that tests count only later messages.
  vi.mocked(showAlert).mockClear()
}

beforeEach(() => {
  vi.stubGlobal('fetch', fetch)
  vi.mocked(showAlert).mockClear()
  endSession()
  localStorage.clear()
})
afterEach(() => void fetch.mockReset())

/**
 * Each reply is a function, because the body of a `Response` can be read only once.
 */
const OUTCOMES = [
  ['booked', () => json({ statusCode: 1, object: { booked: true, reply: {} } }), '已经成功'],
  ['not booked', () => json({ statusCode: 1, object: { booked: false } }), '没有成功'],
  ['unknown to the cloud', () => json({}, 404), '无法确认是否成功'],
] as const

it.each(OUTCOMES)('a save whose page went is told of once, as %s', async (_name, reply, words) => {
  await loseAnswer()
  endSession()
  // Still offline, so this attempt must tell nothing and keep the save for the next one.
  await settleEarlierRuns()
  endSession()
  fetch.mockImplementation(async () => reply())
  await settleEarlierRuns()
  await vi.waitFor(() => expect(shown()).toEqual([expect.stringContaining(`（前2位）${words}`)]))

  await vi.waitFor(() => expect(localStorage).toHaveLength(0))
  endSession()
  await settleEarlierRuns()
  expect(shown()).toHaveLength(1)
})

it.each(OUTCOMES)(
  'nothing new leaves a screen before the last is told of, as %s',
  async (...row) => {
    const [, reply, words] = row
    await loseAnswer()
    const { run } = useSave()
    const task = vi.fn(async () => 'sent')
    // Still offline, so the new task is held back. The next `run` tells the outcome but does not
    // start the task either; only the third one does.
    await run(task)
    expect(shown()).toEqual([expect.stringContaining('还不能确认')])

    fetch.mockImplementation(async () => reply())
    expect(await run(task)).toBeUndefined()
    expect(shown()[1]).toContain(words)
    expect(task).not.toHaveBeenCalled()
    expect(await run(task)).toBe('sent')
  },
)

it('an order that the user has begun is not interrupted', async () => {
  await loseAnswer()
  endSession()
  const guards = new Set([() => true])
  const params = {}
  // While this visit is in the history the message waits, and it comes once the visit is removed.
  visits.push({ id: 1, name: 'eventmenu.saleEdit', params, component: {}, guards, windows: [] })
  fetch.mockImplementation(async () => OUTCOMES[0][1]())
  await settleEarlierRuns()
  // Leaves time for a message that should not come.
  await new Promise((goOn) => setTimeout(goOn, 50))
  expect(shown()).toEqual([])
  visits.pop()
  await vi.waitFor(() => expect(shown()).toEqual([expect.stringContaining('已经成功')]))
})
