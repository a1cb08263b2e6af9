/*
 * Runs the plugin proxy on a fake phone to pin down what screens rely on: absent services, waiting
 * for the shell, argument order, failure texts, the serial number's time limit and released
 * listeners. Each of these tests begins with `startOnPhone`, which resets the modules, so anything
 * else it needs is imported afterwards. A separate table checks the versions read from user
 * agents.
 */
import { describe, expect, it, vi } from 'vitest'
import { startOnPhone } from './phone/startOnPhone'

describe('the phone driver', () => {
  it('describes the device and offers only what the shell has', async () => {
    const { pluginProxy } = await startOnPhone({ version: '5.1.1', services: ['StatusBar'] })
    // Imported after the start so that it comes from the fresh modules; a static import at the top
    // would belong to those from before the reset.
    const { getDeviceInfo, isPdaDevice } = await import('./deviceFacts')
    expect(getDeviceInfo()).toBe('TZ-M9 Android 5.1.1')
    expect(isPdaDevice(['TZ-M9 Android 5.1.1'])).toBe(true)
    expect(pluginProxy.statusBar).toBeDefined()
    expect(pluginProxy.bluetoothPrinter).toBeUndefined()

    await pluginProxy.secureStorage.set('digest', 'secret')
    expect(await pluginProxy.secureStorage.get('digest')).toBe('secret')
    // `startOnPhone` emptied this storage, so a length of 0 shows that the secret was not left
    // there.
    expect(localStorage).toHaveLength(0)
  })

  it('calls nothing before the shell is ready', async () => {
    // This answer also makes `startOnPhone` skip its wait for `app.ready()`, which would otherwise
    // hang the test.
    const answers = { 'App.ready': 'never' } as const
    const { phone, pluginProxy } = await startOnPhone({ services: ['Push'], answers })
    vi.useFakeTimers()
    void pluginProxy.push?.init()
    // Runs every pending timer, to show that no timeout lets the call through either.
    await vi.runAllTimersAsync()
    expect(phone.callsOf('Push.init')).toEqual([])
  })

  it('forwards arguments in their order, and a failure with its text', async () => {
    const { phone, pluginProxy } = await startOnPhone({
      services: ['BluetoothPrinter'],
      answers: { 'BluetoothPrinter.open': { error: '打印机未开机' } },
    })
    // Called on `sheetPrinter` but recorded under 'BluetoothPrinter', the service that both
    // printer plugins share.
    await pluginProxy.sheetPrinter?.printExpressArray([{ CPCL: '! 0' }], '2', true, 1)
    expect(phone.callsOf('BluetoothPrinter.printExpressArray')).toEqual([
      [[{ CPCL: '! 0' }], '2', true, 1],
    ])
    await expect(pluginProxy.bluetoothPrinter?.open('AA:BB', 2)).rejects.toThrow('打印机未开机')
  })

  it('goes on without a serial number that does not come within five seconds', async () => {
    const answers = { 'BluetoothPrinter.readDeviceSn': 'never' } as const
    const { pluginProxy } = await startOnPhone({ services: ['BluetoothPrinter'], answers })
    vi.useFakeTimers()
    const answered = vi.fn()
    void pluginProxy.bluetoothPrinter?.readDeviceSn().then(answered)
    // One millisecond short of the 5000 allowed; the next step of 1 fires the timer. The async
    // form also lets promise callbacks run, without which `answered` would not be called in time.
    await vi.advanceTimersByTimeAsync(4999)
    expect(answered).not.toHaveBeenCalled()
    await vi.advanceTimersByTimeAsync(1)
    expect(answered).toHaveBeenCalledWith(undefined)
  })

  it('tells a screen that has left nothing more of printers nearby', async () => {
    const { phone, pluginProxy } = await startOnPhone({ services: ['BluetoothPrinter'] })
    const bleDeviceslist = vi.fn()
    const release = pluginProxy.bluetoothPrinter?.onDiscovery({ bleDeviceslist })
    phone.emit('BluetoothPrinter.bleDeviceslist', [{ id: 'A', name: '一' }])
    release?.()
    // Sent after the release: a listener still in place would add a second call, with printer 'B'.
    phone.emit('BluetoothPrinter.bleDeviceslist', [{ id: 'B', name: '二' }])
    expect(bleDeviceslist.mock.calls).toEqual([[[{ id: 'A', name: '一' }]]])
  })
})

// Only the major version counts, so 15_4 gives 15. The Mac row guards against taking 'Mac OS X'
// alone, which an iPhone also sends, for a sign of iOS.
it.each([
  ['Mozilla/5.0 (Linux; Android 10; SM-A105F)', 10, undefined],
  ['Mozilla/5.0 (iPhone; CPU iPhone OS 15_4 like Mac OS X)', undefined, 15],
  ['Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7)', undefined, undefined],
])('reads the system version of %s', async (userAgent, android, ios) => {
  const { getAndroidVerion, getIOSersion } = await import('./deviceFacts')
  // Stubbed after the import, so the row passes only if the user agent is read when the functions
  // are called.
  vi.stubGlobal('navigator', { userAgent })
  expect([getAndroidVerion(), getIOSersion()]).toEqual([android, ios])
})
