/*
 * Runs scanners inside a really mounted screen stack. The tests open screens and windows, feed in
 * codes through `deliverCodes` or as timed key presses, and compare what the handlers heard, and
 * in which order. Timers are fake, so a test has to advance them, mostly through `settle`, before
 * it checks what is handled asynchronously.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { createApp, defineComponent, h, nextTick, shallowRef, type App, type Component } from 'vue'
import {
  defineWindow,
  fromHere,
  goByName,
  pressBack,
  showConfirm,
  showPrompt,
  withSpinner,
} from '@/foundation/platform'
import { registerScreens } from '@/foundation/platform/screens'
import ScreenStack from '@/foundation/platform/stack/ScreenStack.vue'
import { visits } from '@/foundation/platform/visits'
import { createConfirm } from '@/foundation/widgets/notices/createConfirm'
import { deliverCodes } from './codeReceivers'
import { useEarlyCodes } from './useCodesFirst'
import { useScanner } from './useScanner'

/**
 * Without `handle` the component does not call `useScanner` at all, so it registers no receiver.
 * That is not the same as `useScanner()`, which registers one that ignores codes.
 */
const listening = (handle?: (code: string) => unknown) =>
  defineComponent(() => {
    if (handle) useScanner(handle)
    return () => h('input')
  })

async function openScreen(component: Component) {
  registerScreens({ trial: { load: async () => ({ default: component }), isOpen: true } })
  await goByName('trial')
  await nextTick()
}

/** Gives the scanner of a screen that handles its codes so. */
async function openScanning(handle: (code: string) => unknown) {
  let scanner: ReturnType<typeof useScanner> | undefined
  await openScreen(
    defineComponent(() => {
      scanner = useScanner(handle)
      return () => h('input')
    }),
  )
  return scanner!
}

const openWindow = (component: Component) => defineWindow(async () => ({ default: component }))()
/**
 * Advancing by zero runs the timers that are due and lets pending promises go on, without moving
 * the clock.
 */
const settle = () => vi.advanceTimersByTimeAsync(0)

/**
 * Stamps the keys by hand, because the gap between them is what tells a scanner from a person.
 * With a gap of 10, the keys 6, 9, 0 and Enter get 0, 10, 20 and 30.
 */
function press(target: HTMLElement, keys: string[], gapMs: number, startsAt = 0): void {
  for (const [position, key] of keys.entries()) {
    const event = new KeyboardEvent('keydown', { key, bubbles: true })
    const value = startsAt + position * gapMs
    target.dispatchEvent(Object.defineProperty(event, 'timeStamp', { value }))
    // A dispatched key event types nothing by itself, so the character is added here, after the
    // listeners have run. Names such as Enter are longer than one character and add none.
    if (target instanceof HTMLInputElement && key.length === 1) target.value += key
  }
}

let app: App
beforeEach(() => {
  vi.useFakeTimers()
  app = createApp(ScreenStack)
  app.mount(document.body.appendChild(document.createElement('div')))
})
afterEach(() => {
  // This list belongs to the module and outlives the app, so screens left in it would still be
  // there in the next test.
  visits.length = 0
  app.unmount()
  vi.useRealTimers()
})

it('tells of a code that is being looked up, until it is found or something is asked', async () => {
  let find = () => {}
  await openScreen(listening(() => new Promise<void>((found) => (find = found))))
  async function notice() {
    // It leaves out what is found at once.
    await vi.advanceTimersByTimeAsync(500)
    return document.querySelector('[role="status"]') !== null
  }
  deliverCodes('1')
  expect(await notice()).toBe(true)
  // The look-up goes on under the window, but `isOnTop` turns false there, which takes it off
  // `codeLookUps`. Closing the window counts it again.
  void openWindow(listening())
  expect(await notice()).toBe(false)
  await pressBack()
  expect(await notice()).toBe(true)
  find()
  expect(await notice()).toBe(false)
})

it('gives codes to the screen or window on top, and to no other', async () => {
  const heard: string[] = []
  await openScreen(listening((code) => heard.push(`list ${code}`)))
  await openScreen(listening((code) => heard.push(`order ${code}`)))
  deliverCodes('1')
  void openWindow(listening((code) => heard.push(`window ${code}`)))
  await settle()
  deliverCodes('2')
  await pressBack()
  // This screen has no scanner. Code 3 is lost here rather than kept for the listening screens
  // beneath it.
  await openScreen(listening())
  deliverCodes('3')
  await fromHere().back()
  await fromHere().back()
  deliverCodes('4')
  await settle()
  expect(heard).toEqual(['order 1', 'window 2', 'list 4'])
})

it('gives codes past a notice, and says so when anything else keeps one away', async () => {
  const heard: string[] = []
  await openScreen(listening((code) => heard.push(code)))
  const scan = () => press(document.body, [...'690', 'Enter'], 10)
  const notices = createConfirm()
  const notice = notices.show({ content: '收到新订单' })
  scan()
  await settle()
  expect(heard).toEqual(['690'])
  // Unlike the notice, a question counts as a layer in `useIsOnTop`, so the screen is no longer on
  // top and the second scan is refused.
  const question = showConfirm('清空？')
  scan()
  await settle()
  expect(heard).toHaveLength(1)
  expect(document.querySelector('.van-toast')?.textContent).toBe('请先关闭当前窗口再扫码')
  await pressBack()
  await pressBack()
  await expect(Promise.all([notice, question])).resolves.toEqual([undefined, false])
})

describe('a code that is read while a screen is being opened', () => {
  const heard: string[] = []
  const hears = (name: string) => listening((code) => heard.push(`${name} ${code}`))
  // The handlers made by `hears` push into this very array, so it is emptied in place.
  beforeEach(() => void (heard.length = 0))

  it('waits for it, and goes to the present one if it does not open', async () => {
    vi.spyOn(console, 'warn').mockImplementation(() => undefined)
    await openScreen(hears('home'))
    // Each run of `load` puts its own resolver here, so the first attempt can fail and the second
    // succeed.
    let finish: (opened: Component | Promise<never>) => void = () => {}
    const load = async () => ({
      default: await new Promise<Component>((resolve) => (finish = resolve)),
    })
    registerScreens({ till: { load, isOpen: true } })
    const refused = goByName('till')
    await settle()
    deliverCodes('1')
    finish(Promise.reject(new Error('no network')))
    await expect(refused).rejects.toThrow()
    await settle()
    expect(heard).toEqual(['home 1'])

    const opened = goByName('till')
    await settle()
    // The line break makes two codes of one delivery, and both wait for the screen in their order.
    deliverCodes('2\n3')
    finish(hears('till'))
    await opened
    await settle()
    expect(heard).toEqual(['home 1', 'till 2', 'till 3'])
  })

  it('waits while it is asked whether it may open', async () => {
    // The present screen ignores codes, so 690 can only be heard if it is held back until the next
    // screen is open.
    await openScreen(defineComponent(() => (useScanner(), () => h('button'))))
    let answer = () => {}
    const asked = withSpinner(new Promise<void>((resolve) => (answer = resolve)))
    const opened = asked.then(() => openScreen(hears('order')))
    press(document.body, [...'690', 'Enter'], 10)
    answer()
    await opened
    await settle()
    expect(heard).toEqual(['order 690'])
  })

  it('waits until it has loaded, whatever the user is asked meanwhile', async () => {
    const page = shallowRef<Component>()
    await openScreen(hears('home'))
    await openScreen(
      defineComponent(() => {
        useEarlyCodes(() => !!page.value)
        return () => page.value && h(page.value)
      }),
    )
    // This window lies on top and has a scanner of its own, yet code 1 passes it by: the receiver
    // of `useEarlyCodes` comes first until the page is ready.
    void openWindow(hears('question'))
    await settle()
    deliverCodes('1')
    await pressBack()
    expect(heard).toEqual([])
    // Makes the page ready and mounts its component. The early codes are delivered after that
    // render, when the new scanner is already registered; code 2 then goes to it directly.
    page.value = hears('order')
    await settle()
    deliverCodes('2')
    await settle()
    expect(heard).toEqual(['order 1', 'order 2'])
  })
})

it('keeps codes in order while one asks the user and another fails', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
  const handled: string[] = []
  await openScreen(
    listening(async (code) => {
      // The handler stays pending until this window closes, which holds up the codes behind it.
      if (code === 'twins') await openWindow(listening())
      if (code === 'broken') throw new Error(code)
      handled.push(code)
    }),
  )
  deliverCodes('twins\nbroken')
  await settle()
  // Arrives while the window covers the screen, and still joins the queue behind the other two.
  // The error of "broken" is reported, and the queue moves on to this one.
  deliverCodes('last')
  await settle()
  expect(handled).toEqual([])
  await pressBack()
  await settle()
  expect(handled).toEqual(['twins', 'last'])
})

it('opens the last window asked for once the codes before it are handled, and gives it those that come later', async () => {
  const heard: string[] = []
  const waits = () => {
    let end = () => {}
    const ended = new Promise<void>((resolve) => (end = resolve))
    return { ended, end }
  }
  const [lookUp, load] = [waits(), waits()]
  const { openAfterCodes } = await openScanning((code) =>
    lookUp.ended.then(() => heard.push(`list ${code}`)),
  )
  deliverCodes('1\n2')
  const picker = listening((code) => heard.push(`picker ${code}`))
  // The next request replaces this one as `lastAsked`, so this one ends without opening its
  // window.
  void openAfterCodes(() => openWindow(listening()))
  void openAfterCodes(defineWindow(() => load.ended.then(() => ({ default: picker }))))
  // The look-up is still running, so this code belongs to the list and is handled before the
  // picker opens.
  deliverCodes('3')
  lookUp.end()
  await settle()
  // The list is done and the picker is still loading. Codes that come now are held for it,
  // although the list is the window's only listening neighbour.
  deliverCodes('4\n5')
  load.end()
  await settle()
  expect(heard).toEqual(['list 1', 'list 2', 'list 3', 'picker 4', 'picker 5'])
})

it('opens no window over another opened while codes were looked up, and counts those that wait under it', async () => {
  let endLookUp = () => {}
  const lookedUp = new Promise<void>((resolve) => (endLookUp = resolve))
  const { openAfterCodes, isHandling } = await openScanning(() => lookedUp)
  // Both codes need the same promise: the first is being handled and the second waits in the
  // queue.
  deliverCodes('1\n2')
  const picker = openAfterCodes(() => openWindow(listening()))
  // Covers the screen after the picker was asked for. When the look-up ends, `openAfterCodes`
  // finds that the screen was on top before and no longer is, and gives up the picker.
  void openWindow(listening())
  await settle()
  endLookUp()
  await settle()
  expect(visits[0]?.windows).toHaveLength(1)
  await expect(picker).resolves.toBeUndefined()
  // A save from that window would leave the second code out.
  expect(isHandling.value).toBe(true)
  // With the screen on top again the second code is handled, at once because its look-up has
  // already ended.
  await pressBack()
  await settle()
  expect(isHandling.value).toBe(false)
})

// Keys 10 ms apart make the code "Ab69" and leave the field as it was; at 120 ms they stay in the
// field as text. Shift and Enter show up in neither result.
it.each([
  ['a scanner', 10, ['Ab69'], '可乐'],
  ['a person', 120, [], '可乐Ab69'],
])('tells %s who types into a field', async (_who, gapMs, codes, text) => {
  const handle = vi.fn()
  await openScreen(listening(handle))
  const field = document.body.appendChild(document.createElement('input'))
  field.value = '可乐'
  press(field, ['Shift', 'A', 'b', '6', '9', 'Enter'], gapMs)
  expect([handle.mock.calls.map(([code]) => code), field.value]).toEqual([codes, text])
})

// The field starts with 3. A number prompt keeps it unless `takesCodes` is set; where codes are
// welcome, 690 is appended to give 3690.
it.each([
  [{ inputmode: 'decimal' }, '3'],
  [{ inputmode: 'numeric' }, '3'],
  [{ inputmode: 'numeric', takesCodes: true }, '3690'],
  [{}, '3690'],
] as const)('puts a code into a prompt only where it may be wanted: %o', async (options, text) => {
  await openScreen(listening(vi.fn()))
  void showPrompt('数量', { defaultText: '3', ...options })
  await settle()
  const field = document.querySelector<HTMLInputElement>('.prompt-field')!
  press(field, [...'690', 'Enter'], 10)
  await pressBack()
  expect(field.value).toBe(text)
})

it('keeps what was typed into a field out of the code that is scanned beside it', async () => {
  const handle = vi.fn()
  await openScreen(listening(handle))
  const field = document.body.appendChild(document.createElement('input'))
  press(field, ['x'], 0)
  // The code's keys are stamped from 500 to 530, well apart from the x at 0, and go to the page
  // instead of the field.
  press(document.body, [...'690', 'Enter'], 10, 500)
  expect([handle.mock.calls.map(([code]) => code), field.value]).toEqual([['690'], 'x'])
})

it('leaves a typed quantity to the window that a scan opened, but not the next scan', async () => {
  // Only "first" returns a promise that lasts until its window closes; other codes return false
  // and are done at once.
  const handle = vi.fn((code: string) => code === 'first' && openWindow(listening()))
  await openScreen(listening(handle))
  deliverCodes('first')
  await settle()
  // At 200 ms between keys this counts as typing and never reaches the handler. The quick 690
  // after it does, but waits behind "first" until the window is closed.
  press(document.body, [...'100', 'Enter'], 200)
  press(document.body, [...'690', 'Enter'], 10)
  await pressBack()
  await settle()
  expect(handle.mock.calls.map(([code]) => code)).toEqual(['first', '690'])
})
