/*
 * Checks which clicks the guard lets through to a button's own handler, with DOM events that carry
 * made-up time stamps. A test runs under a guard of its own, fills the page through `show` and
 * then sends taps. What the module itself holds, the time of the last cover and of the last
 * answered dialog, outlives a test.
 */
import { beforeEach, expect, it } from 'vitest'
import { effectScope } from 'vue'
import { nativeDialogs, noteCover, useDoubleTapGuard } from './doubleTap'

/**
 * The stamps must stay near the real clock: the guard replaces one that is 10 s or more off with
 * the present time.
 */
const start = performance.now()

/** A finger's tap at that height of the page, so long after the start. */
function tap(control: Element | null, y: number, afterMs: number) {
  const event = new MouseEvent('click', { bubbles: true, detail: 1, clientY: y })
  Object.defineProperty(event, 'timeStamp', { value: start + afterMs })
  // Sets the touch flag, which a recorded or dropped click clears again. With `detail` at 1 and no
  // flag, no click would count as a second half.
  window.dispatchEvent(new Event('touchstart'))
  control?.dispatchEvent(event)
}

function show(html: string, hear: (control: Element) => void) {
  document.body.innerHTML = html
  const controls = [...document.querySelectorAll('button')]
  controls.forEach((control) => control.addEventListener('click', () => hear(control)))
  return controls
}

const turn = (control: Element) =>
  control.setAttribute('aria-checked', String(control.getAttribute('aria-checked') !== 'true'))

beforeEach(() => {
  const scope = effectScope()
  scope.run(useDoubleTapGuard)
  return () => scope.stop()
})

it('hears each tap on a key', () => {
  const heard: Element[] = []
  const [key = null] = show('<button>5</button>', (control) => heard.push(control))
  ;[0, 80, 160].forEach((time) => tap(key, 20, time))
  expect(heard).toHaveLength(3)
})

it('hears the tap after one that the spinner held off', () => {
  let heard = 0
  const [key = null] = show('<button>+</button><p role="progressbar"></p>', () => heard++)
  const spinner = document.querySelector('p')
  // This click is not recorded. If it were, the removed spinner would make the key's tap a second
  // half.
  tap(spinner, 20, 0)
  spinner?.remove()
  tap(key, 20, 150)
  expect(heard).toBe(1)
})

// The limits are 350 ms and 32 px: 400 ms is too late and 50 px too far, so those taps remove a
// second row.
it.each([
  ['a row that moves up', 20, 200, 2],
  ['the same place later', 20, 400, 1],
  ['another row', 70, 200, 1],
])('after one row was removed, a tap on %s leaves its rows', (_place, y, time, left) => {
  const rows = show('<button></button>'.repeat(3), (control) => control.remove())
  tap(rows[0] ?? null, 20, 0)
  tap(rows[1] ?? null, y, time)
  expect(document.querySelectorAll('button')).toHaveLength(left)
})

it('leaves the row alone that took over the elements of another', () => {
  const opened: unknown[] = []
  const rowOf = (control: Element) => control.closest('p')
  const [button = null] = show('<p data-key="a"><button></button></p>', (control) => {
    opened.push(rowOf(control)?.dataset.key)
    rowOf(control)?.setAttribute('data-key', 'b')
  })
  tap(button, 20, 0)
  tap(button, 20, 200)
  expect(opened).toEqual(['a'])

  // The finger comes down on row b, which has become c when it lifts. After 1000 ms only the row
  // noted here can stop the tap.
  button?.dispatchEvent(new Event('pointerdown', { bubbles: true }))
  button?.parentElement?.setAttribute('data-key', 'c')
  tap(button, 20, 1000)
  expect(opened).toEqual(['a'])
})

it.each([
  [0, 200, ['true', 'false']],
  [0, 400, ['false', 'false']],
  [1, 200, ['true', 'true']],
])('a second tap on tick %i after %i ms leaves them %j', (second, time, ticks) => {
  const rows = show('<button aria-checked="false"></button>'.repeat(2), turn)
  tap(rows[0] ?? null, 40, 0)
  tap(rows[second] ?? null, 50, time)
  expect(rows.map((row) => row.getAttribute('aria-checked'))).toEqual(ticks)
})

it("rings up once, though the phone's dialler takes a moment to come up", () => {
  let calls = 0
  const [call = null] = show('<button>打电话</button>', () => {
    calls++
    noteCover()
  })
  tap(call, 20, 0)
  tap(call, 20, 200)
  expect(calls).toBe(1)
})

it.each([
  ['the second half of', 150, 0],
  ['a tap after', 400, 1],
])("%s a tap on the phone's own dialog is told apart", (_tap, time, taps) => {
  let heard = 0
  const [sell = null] = show('<button>出售</button>', () => heard++)
  nativeDialogs.answeredAt = start
  tap(sell, 20, time)
  // The module shares this value, so it is put back before the check, which may throw.
  nativeDialogs.answeredAt = -Infinity
  expect(heard).toBe(taps)
})
