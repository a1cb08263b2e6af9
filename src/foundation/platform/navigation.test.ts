/*
 * Mounts the real screen stack once and drives it through the navigation functions, checking the
 * names of the live visits and what the page draws. The screens all use one component; a test
 * hands in its behaviour as a `setUp` function among the params, which runs inside that screen's
 * setup. App, visits and session are shared, so each test starts from a lone `list` that
 * `beforeEach` opens. Many tests start a move without awaiting it, change the history meanwhile,
 * and only then look at its answer.
 */
import { afterAll, beforeEach, describe, expect, it, vi } from 'vitest'
import { createApp, defineComponent, h, nextTick, ref } from 'vue'
import { AppContext, endSession, RIGHT_REFUSED } from '@/foundation/core/appContext'
import { sleep } from '@/foundation/core/time/clock'
import { onBackButton, pressBack, Priority } from './backButton'
import { showAlert } from './windows/dialogs'
import { markStale } from './events'
import { fromHere, goByName, liveStates, type Moves, whileHere } from './navigation'
import { registerScreens } from './screens'
import ScreenStack from './stack/ScreenStack.vue'
import { useSave } from './useSave'
import { useScreen } from './useScreen'
import { partShownKey, visits } from './visits'
import { defineWindow } from './windows/windows'

/**
 * Adds a mark to the interface, so that `onStale` and `markStale` accept its name here.
 */
declare module './events' {
  interface StaleMarks {
    markOfTest: number
  }
}

type SetUp = (screen: ReturnType<typeof useScreen>) => void

/** A screen that runs what its visit was given. */
const Screen = defineComponent(() => {
  // `setUp` runs during setup, so guards, back handlers and readers are in place before the screen
  // is drawn, and an error thrown by a test counts as a failed setup.
  const screen = useScreen()
  const params: { setUp?: SetUp } = screen.params
  params.setUp?.(screen)
  return () => h('p')
})
/**
 * Loaded components are remembered by their load function. As the four screens share this one,
 * only the first visit really loads.
 */
const load = async () => ({ default: Screen })
const openWindow = defineWindow(async () => ({ default: defineComponent(() => () => h('dialog')) }))

// `lock` is open, so it is admitted even while `isLocked` is on; the others are refused then.
registerScreens({
  list: { load },
  editor: { load },
  guarded: { load, right: 'goodsManEdit' },
  lock: { load, isOpen: true },
})
onBackButton(Priority.app, () => fromHere().back())

/**
 * Never attached to the document, so what is drawn must be looked up in `page`.
 */
const page = document.createElement('div')
const app = createApp(ScreenStack)
app.config.errorHandler = () => undefined
app.config.warnHandler = () => undefined
/**
 * Shared by all tests: one that hides the part must show it again before it ends.
 */
const isPartShown = ref(true)
app.provide(partShownKey, isPartShown)
app.mount(page)
afterAll(() => app.unmount())

/**
 * Waits one tick after the move so that the new screen has run its `setUp`. The answer of the move
 * is dropped, so a refused visit shows only in `liveStates()`.
 */
async function visit(name: string, setUp?: SetUp) {
  await goByName(name, { setUp })
  await nextTick()
}

// Emptying `visits` directly asks no guard, so one that refuses cannot hold up the next test.
// `isSignedIn` must be on before the visit, or `list` would be refused.
beforeEach(async () => {
  endSession()
  visits.length = 0
  AppContext.isSignedIn = true
  await visit('list')
})

describe('a visit', () => {
  it('is refused without its right, with a message', async () => {
    await visit('guarded')
    expect(liveStates()).toEqual(['list'])
    expect(page.textContent).toContain(RIGHT_REFUSED)
  })

  it('does not pass the gesture lock, forward or back', async () => {
    AppContext.isLocked = true
    await visit('lock')
    await visit('editor')
    // Not awaited: while `isLocked` is on, the move waits, and its promise stays pending.
    void fromHere().home()
    await nextTick()
    expect(liveStates()).toEqual(['list', 'lock'])
  })

  it('that ends behind the gesture lock leaves once the lock has gone', async () => {
    await visit('editor')
    // Taken while the editor is current, which ties the move to the editor. Taken later, it would
    // belong to `lock`.
    const { replaceByName } = fromHere()
    AppContext.isLocked = true
    await visit('lock')
    // Switching `isLocked` off is not enough, as `lock` still covers the editor. Once `back()` has
    // dropped it, two visits are left and the editor at position 1 is replaced.
    const leaving = replaceByName('list')
    AppContext.isLocked = false
    await fromHere().back()
    expect(await leaving).toBe(true)
    expect(liveStates()).toEqual(['list', 'list'])
  })

  it('whose question was answered after the gesture lock leaves, once', async () => {
    const asked: { answer?: (mayLeave: boolean) => void } = {}
    const asks = () => new Promise<boolean>((answer) => (asked.answer = answer))
    await visit('editor')
    await visit('editor', (screen) => screen.beforeLeave(asks))
    // With three visits, the position to return to is fixed at 1 before the question is asked. The
    // lock that comes and goes meanwhile therefore cannot make the late answer drop more than the
    // upper editor.
    const leaving = fromHere().back()
    AppContext.isLocked = true
    await visit('lock')
    AppContext.isLocked = false
    await fromHere().back()
    asked.answer?.(true)
    expect(await leaving).toBe(true)
    expect(liveStates()).toEqual(['list', 'editor'])
  })

  it.each([
    ['back', (screen: Moves) => screen.back()],
    ['home', (screen: Moves) => screen.home()],
    ['a replacement', (screen: Moves) => screen.replaceByName('editor')],
  ])('that was left while its work went on moves no other: %s', async (_name, move) => {
    const given: { screen?: Moves } = {}
    await visit('editor')
    await visit('editor', (screen) => (given.screen = screen))
    await pressBack()
    // The moves belong to the upper editor, which is gone. Without that tie, `back` would close
    // the lower editor, which looks just the same by name.
    expect(await move(given.screen!)).toBe(false)
    expect(liveStates()).toEqual(['list', 'editor'])
  })

  it.each([
    ['stays', false, 'picture'],
    ['is left', true, 'dropped'],
  ])(
    'that %s after a question: what a window was to be made of',
    async (_case, leaves, outcome) => {
      const asked: { leave?: (answer: boolean) => void } = {}
      await visit('editor', (screen) =>
        screen.beforeLeave(() => new Promise((answer) => (asked.leave = answer))),
      )
      const opened = vi.fn()
      // Called before the back button, so it notes 0 open questions. The guard then raises the
      // count to 1, which holds the result back although the work is done. A rejection is turned
      // into its `kind`, so that both rows compare plain strings.
      const prepared = whileHere(sleep(0).then(() => 'picture')).catch(({ kind }) => kind)
      void prepared.then(opened)
      const leaving = pressBack()
      await sleep(10)
      expect(opened).not.toHaveBeenCalled()
      asked.leave?.(leaves)
      await leaving
      expect(await prepared).toBe(outcome)
    },
  )

  it('that is covered leaves when it is shown again', async () => {
    await visit('editor')
    // `back` stays tied to the editor when `list` covers it. One press then removes two screens:
    // `list` at once, and the editor by the move that was waiting.
    const { back } = fromHere()
    await visit('list')
    const later = back()
    expect(liveStates()).toEqual(['list', 'editor', 'list'])
    await pressBack()
    expect(await later).toBe(true)
    expect(liveStates()).toEqual(['list'])
  })

  it('may go home without being asked itself, but not past unsaved work beneath', async () => {
    await visit('editor', (screen) => screen.beforeLeave(() => false))
    expect(await fromHere().home()).toBe(false)
    // The visits to ask are `slice(1, -1)`. Of list and editor that leaves none, so the refusing
    // guard is not heard. With another list on top it leaves the editor, which refuses.
    expect(await fromHere().home({ asksItself: false })).toBe(true)

    await visit('editor', (screen) => screen.beforeLeave(() => false))
    await visit('list')
    expect(await fromHere().home({ asksItself: false })).toBe(false)
    expect(liveStates()).toEqual(['list', 'editor', 'list'])
  })

  it('is not left by the back button while its save is under way', async () => {
    await visit('editor')
    await useSave().run(async (ticket) => {
      ticket.pendingKey = 'sent'
      // Pressed from inside the task, while `run` has not settled. The same press afterwards goes
      // through.
      await pressBack()
    })
    expect(liveStates()).toEqual(['list', 'editor'])
    await pressBack()
    expect(liveStates()).toEqual(['list'])
  })

  it('is made once by a double tap', async () => {
    // Both calls raise `moveNumber` before either has its screen, so the first finds itself
    // overtaken and answers false. Only the second opens an editor.
    await Promise.all([visit('editor'), visit('editor')])
    expect(liveStates()).toEqual(['list', 'editor'])
  })

  it('stays when its guard says so, also under another screen', async () => {
    await visit('editor', (screen) => screen.beforeLeave(() => false))
    await visit('list')
    expect(await fromHere().home()).toBe(false)
    expect(liveStates()).toEqual(['list', 'editor', 'list'])
  })

  it('shows a way back when it cannot be drawn', async () => {
    await visit('editor', () => {
      throw new Error('damaged')
    })
    await nextTick()
    expect(page.querySelector('.screen--shown')?.textContent).toContain('无法显示')
  })
})

it('gives the back button to the window, then the search, then the history', async () => {
  await visit('editor', (screen) => {
    // The handler removes itself when it is used, so it takes one press and leaves the next to the
    // history.
    const release = screen.onBack(Priority.search, () => release())
  })
  const answer = openWindow()
  await vi.waitFor(() => expect(page.querySelector('dialog')).not.toBeNull())

  await pressBack()
  expect(await answer).toBeUndefined()
  await pressBack()
  expect(liveStates()).toEqual(['list', 'editor'])
  await pressBack()
  expect(liveStates()).toEqual(['list'])
})

it('leaves no window, back handler or reader behind a screen that is gone', async () => {
  const heard = vi.fn()
  await visit('editor', (screen) => {
    screen.onBack(Priority.scanner, heard)
    screen.onStale('markOfTest', heard)
  })
  const answer = openWindow()
  await vi.waitFor(() => expect(page.querySelector('dialog')).not.toBeNull())

  // Dropping the editor answers its windows with undefined, which settles `answer`. The mark and
  // the press that follow must find nothing of the editor left to call.
  await fromHere().home()
  expect(await answer).toBeUndefined()
  markStale('markOfTest', 1)
  await pressBack()
  expect(heard).not.toHaveBeenCalled()
  expect(page.querySelector('dialog')).toBeNull()
})

it('tells every reader of a stale mark, once, when it is shown again', async () => {
  const [first, second] = [vi.fn(), vi.fn()]
  await visit('list', (screen) => screen.onStale('markOfTest', first))
  await visit('list', (screen) => screen.onStale('markOfTest', second))
  await visit('editor')
  markStale('markOfTest', 1)
  markStale('markOfTest', 2)

  await fromHere().back()
  await nextTick()
  // The outer list holds the calls, the next one the arguments: one call with both marks together.
  // The first reader has heard nothing yet, because its screen is still covered.
  expect([first.mock.calls, second.mock.calls]).toEqual([[], [[[1, 2]]]])
  await fromHere().back()
  await nextTick()
  expect(first.mock.calls).toEqual([[[1, 2]]])
})

it('reads a tab anew each time it is shown again, with the marks that it has missed', async () => {
  const heard = vi.fn()
  const show = async (shown: boolean) => {
    isPartShown.value = shown
    await nextTick()
  }
  await visit('list', (screen) => screen.onStale('markOfTest', heard))
  await show(false)
  markStale('markOfTest', 1)
  await show(true)
  await show(false)
  await show(true)
  // The second return brings no new mark, yet the reader is called again, with an empty list.
  expect(heard.mock.calls).toEqual([[[1]], [[]]])
})

it('hides an open dialog for as long as the gesture lock is up', async () => {
  // Gives undefined when there is no frame, so the last check for false also proves that the
  // dialog is still there.
  const isHidden = () => page.querySelector('.window-frame')?.matches('[style*="none"]')
  void showAlert('王老板欠款 800 元')
  AppContext.isLocked = true
  await nextTick()
  expect(isHidden()).toBe(true)
  AppContext.isLocked = false
  await nextTick()
  expect(isHidden()).toBe(false)
})
