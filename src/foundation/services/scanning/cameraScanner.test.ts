/*
 * Tests camera scanning on a simulated phone, with fake timers standing for the waits. The first
 * two cases check how a single scan treats the back button and further scans, the last one when
 * the continuous camera passes codes on. Modules are imported after the phone has started, so that
 * they meet its plugins.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { createApp, h, reactive } from 'vue'
import { startOnPhone } from '@/foundation/plugins/phone/startOnPhone'

it('swallows the back press that closed the scanner, and no later one', async () => {
  const answers = { 'BarcodeScanner.scan': { result: { text: '', cancelled: true } } }
  await startOnPhone({ services: ['BarcodeScanner'], answers })
  const { onBackButton, pressBack, Priority } = await import('@/foundation/platform')
  const { scanCode } = await import('./cameraScanner')
  const leave = vi.fn()
  onBackButton(Priority.app, leave)
  vi.useFakeTimers()

  // The cancelled scan answers undefined. The press right after it is swallowed; once the timers
  // have run, the second press reaches `leave`.
  expect(await scanCode()).toBeUndefined()
  await pressBack()
  await vi.runAllTimersAsync()
  await pressBack()
  expect(leave).toHaveBeenCalledTimes(1)
})

it('a scanner that never answers holds up neither the back button nor the next scan', async () => {
  const answers = { 'BarcodeScanner.scan': 'never' } as const
  const { phone } = await startOnPhone({ services: ['BarcodeScanner'], answers })
  const { onBackButton, pressBack, Priority } = await import('@/foundation/platform')
  const { scanCode } = await import('./cameraScanner')
  const leave = vi.fn()
  onBackButton(Priority.app, leave)
  vi.useFakeTimers()

  void scanCode()
  // Dropped, because the first scan has only just opened. Ten seconds later the third is let
  // through, which makes two calls in all.
  void scanCode()
  await vi.advanceTimersByTimeAsync(10_000)
  void scanCode()
  await vi.advanceTimersByTimeAsync(0)
  expect(phone.callsOf('BarcodeScanner.scan')).toHaveLength(2)
  // The two unanswered scans each swallow one press, so only the third of the three leaves.
  for (let press = 0; press < 3; press++) await pressBack()
  expect(leave).toHaveBeenCalledOnce()
})

it('runs the continuous camera only while nothing covers it, and drops reads while busy', async () => {
  const { phone } = await startOnPhone({ services: ['TavrelQrcodeScan'] })
  const { pressBack, showAlert } = await import('@/foundation/platform')
  const { default: ScanCamera } = await import('./ScanCamera.vue')
  const props = reactive({ busy: false, onCode: vi.fn() })
  // The props are read inside the render function, so a later change of `busy` reaches the camera.
  const app = createApp(() => h(ScanCamera, { ...props }))
  vi.useFakeTimers()
  app.mount(document.createElement('div'))
  onTestFinished(() => app.unmount())

  async function read(text: string) {
    await vi.runAllTimersAsync()
    phone.emit('TavrelQrcodeScan.result', { text })
  }
  await read('first')
  void showAlert('没有这个商品')
  // The alert covers the camera, so this code is dropped. The back press then closes the alert and
  // reading resumes.
  await read('covered')
  expect(phone.callsOf('TavrelQrcodeScan.hideScan')).toHaveLength(1)
  await pressBack()
  await read('second')
  props.busy = true
  await read('again')
  expect(props.onCode.mock.calls.flat()).toEqual(['first', 'second'])
})
