/*
 * Starts a simulated phone with chosen services, then checks which native calls were made and what
 * the app drew itself. Each test imports the code it exercises only after `startOnPhone`, so that
 * the phone is in place first. Where timing matters, fake timers come last, after these awaited
 * steps.
 */
import { expect, it, vi } from 'vitest'
import { startOnPhone } from '@/foundation/plugins/phone/startOnPhone'

// Each row gives the native calls and the number of drawn dialogs to expect. Both platforms offer
// the service, yet only one way is taken on each.
it.each([
  ['android', [['删除吗？', '提示', ['取消', '确定']]], 0],
  ['harmony', [], 1],
] as const)('asks on %s with the dialog that suits it', async (platform, asked, drawn) => {
  const { phone } = await startOnPhone({ platform, services: ['Dialogs'] })
  const { showConfirm } = await import('./windows/dialogs')
  void showConfirm('删除吗？')
  const { dialogs } = await import('./windows/windows')
  expect(phone.callsOf('Dialogs.confirm')).toEqual(asked)
  expect(dialogs).toHaveLength(drawn)
})

it('keeps a double tap on one native dialog from answering the next', async () => {
  const answers = { 'Dialogs.confirm': { result: 2 } }
  const { phone } = await startOnPhone({ services: ['Dialogs'], answers })
  const { showAlert, showConfirm } = await import('./windows/dialogs')
  vi.useFakeTimers()
  await showConfirm('发送吗？')
  void showAlert('短信已发送')
  // The alert is also counted under `Dialogs.confirm`. It is held back after the first answer: 300
  // ms later there is still one call, and at 400 ms there are two.
  await vi.advanceTimersByTimeAsync(300)
  expect(phone.callsOf('Dialogs.confirm')).toHaveLength(1)
  await vi.advanceTimersByTimeAsync(100)
  expect(phone.callsOf('Dialogs.confirm')).toHaveLength(2)
})

it('opens a native prompt again with what is wrong and what was typed', async () => {
  const typed = (input1: string) => ({ result: { buttonIndex: 2, input1 } })
  const answers = { 'Dialogs.prompt': typed('箱') }
  const { phone } = await startOnPhone({ services: ['Dialogs'], answers })
  const { showPrompt } = await import('./windows/dialogs')
  // Refuses the first text and, in passing, sets what the phone answers when the prompt opens
  // again. The second text is accepted and comes back without its spaces.
  function check(text: string) {
    phone.answers['Dialogs.prompt'] = typed(' 盒 ')
    return text === '箱' ? '名称重复' : undefined
  }
  expect(await showPrompt('单位', { check })).toBe('盒')
  expect(phone.callsOf('Dialogs.prompt')[1]).toEqual(['名称重复', '单位', ['取消', '确定'], '箱'])
})

it.each([
  [false, [['已保存', 'long', 'bottom']]],
  [true, []],
])('uses the native toast, but not on a till (%s)', async (isCashRegister, shown) => {
  const { phone } = await startOnPhone({ services: ['Toast'], isCashRegister })
  const { toastShow } = await import('./toast')
  vi.useFakeTimers()
  toastShow('已保存')
  // An empty text must add no call, so even the phone's row expects just one.
  toastShow('')
  await vi.runAllTimersAsync()
  expect(phone.callsOf('Toast.show')).toEqual(shown)
})

it('shows one native spinner for steps that follow each other, and hides it after a failure', async () => {
  const { phone } = await startOnPhone({ services: ['Spinner'] })
  const { withSpinner } = await import('./busy')
  vi.useFakeTimers()
  const step = () => new Promise((resolve) => setTimeout(resolve, 400))
  // Two steps of 400 ms each, the second of which fails. A spinner for each step would give two
  // calls of show and hide.
  const work = withSpinner(step()).then(() => withSpinner(step().then(() => Promise.reject())))
  // Handles the rejection early, so that it is not reported as unhandled while the timers run.
  work.catch(() => undefined)
  await vi.runAllTimersAsync()
  expect([phone.callsOf('Spinner.show'), phone.callsOf('Spinner.hide')]).toEqual([[[true]], [[]]])
})

it('draws a prompt that saves, since a native one would close without saving', async () => {
  await startOnPhone({ services: ['Dialogs'] })
  void (await import('./windows/dialogs')).showPrompt('备注', { save: async () => true })
  expect((await import('./windows/windows')).dialogs).toHaveLength(1)
})

it("hears the phone's keyboard come and go until it is released", async () => {
  const { phone } = await startOnPhone({ services: ['Keyboard'] })
  const hear = vi.fn()
  const release = (await import('./keyboard/keyboard')).onKeyboard(hear)
  phone.emit('Keyboard.show')
  phone.emit('Keyboard.hide')
  release()
  phone.emit('Keyboard.show')
  expect(hear.mock.calls.flat()).toEqual([true, false])
})
