/*
 * Runs the BLE and classic scanner services against a simulated phone, whose answers and events
 * each test sets and whose recorded calls it then checks. The start function builds the phone,
 * signs in a user and collects the delivered codes. Time is faked from there on, so a test must
 * advance the clock before a delayed scan begins.
 */
import { describe, expect, it, vi } from 'vitest'
import { startOnPhone } from '@/foundation/plugins/phone/startOnPhone'

const SCANNER = { address: 'AA:01', name: 'Ring-1' }
/**
 * Ends in 7, the id of the user whom start signs in, because the BLE address is remembered for
 * each user.
 */
const KEY = 'bluethoothScanerAddress7'
/**
 * One second is well past the 300 ms pause before a scan, and it also lets pending promises
 * finish.
 */
const settle = () => vi.advanceTimersByTimeAsync(1000)

async function start(platform: 'android' | 'ios' = 'android') {
  const { phone } = await startOnPhone({
    platform,
    services: ['Ble', 'ClassicBluetooth', 'Toast'],
    answers: { 'Ble.connect': { result: { characteristic: 'FFF1' } } },
  })
  const { AppContext } = await import('@/foundation/core/appContext')
  const { scanners } = await import('./scannerState')
  const { addReceiver } = await import('../scanning/codeReceivers')
  const services = { ...(await import('./bleScanner')), ...(await import('./classicScanner')) }
  Object.assign(AppContext, { mainUserInfo: { id: 7 }, mainUserConfig: { cid: 1, userId: 7 } })
  // A filled list makes loadBleDevices return at once, so no document is requested. Both test
  // scanners count as supported, since their names contain "Ring".
  scanners.bleDevicesList = [{ name: 'Ring', showName: '指环', isUseForApp: true }]
  const codes: string[] = []
  const yes = () => true
  addReceiver({ isShown: yes, isOnTop: yes, isBusy: yes, take: (code) => codes.push(code) })
  vi.useFakeTimers()
  const toasts = () => phone.callsOf('Toast.show').map(([message]) => message)
  return { phone, codes, toasts, scanners, ...services }
}

describe('a BLE scanner', () => {
  it('is reconnected without a word, also after a loss, and each code arrives once', async () => {
    const { phone, codes, toasts, autoConnect } = await start()
    localStorage.setItem(KEY, SCANNER.address)
    // Both calls pass the first check, but the second looks again after its awaits, finds
    // isAutoConnecting set and gives up. That leaves one scan.
    await Promise.all([autoConnect(), autoConnect()])
    await settle()
    expect(phone.callsOf('Ble.startScan')).toHaveLength(1)

    // Supported but not the remembered address, so it must be passed over without a connection.
    phone.emit('Ble.device', { address: 'AA:02', name: 'Ring-2' })
    phone.emit('Ble.device', SCANNER)
    await settle()
    phone.emit('Ble.connectionLost', { address: SCANNER.address, code: 19 })
    await settle()
    // The loss started a new scan with an empty set of seen addresses, so the same scanner is
    // reported and connected again.
    phone.emit('Ble.device', SCANNER)
    await settle()
    for (const sent of ['0000', ' 123 ', 'A1\r\nB2\r\n']) phone.emit('Ble.notification', btoa(sent))

    expect(phone.callsOf('Ble.connect')).toEqual([['AA:01'], ['AA:01']])
    // Two connections were made, yet each code comes once, because the listeners of the first were
    // released on the loss.
    expect(codes).toEqual(['123', 'A1', 'B2'])
    expect(toasts()).toEqual([])
  })

  it('stays away once the user has disconnected it', async () => {
    const { phone, connect, disconnect, autoConnect } = await start()
    await connect(SCANNER)
    expect(localStorage.getItem(KEY)).toBe('AA:01')
    await disconnect()
    // Disconnecting stored "0" over the address, and that value rules out reconnecting even when
    // Bluetooth is switched on.
    await autoConnect({ isBluetoothOpen: true })
    await settle()
    expect(phone.callsOf('Ble.close')).toEqual([['AA:01']])
    expect(phone.callsOf('Ble.startScan')).toEqual([])
  })

  // 133 and 19 have messages of their own, while 257 is not in the table and gets the general one.
  it.each([
    [133, '蓝牙扫码枪连接失败，请重试！'],
    [19, '蓝牙扫码枪已断开连接'],
    [257, '蓝牙扫码枪连接失败'],
  ])('tells of the failure %i', async (error, message) => {
    const { phone, toasts, scanners, connect } = await start()
    phone.answers['Ble.connect'] = { error }
    await connect(SCANNER)
    await settle()
    // The address is remembered only after a successful connection, so a failed one leaves the
    // storage empty.
    expect([toasts(), scanners.ble, localStorage.getItem(KEY)]).toEqual([
      [message],
      undefined,
      null,
    ])
  })

  it('starts its scan again when another was still running', async () => {
    const { phone, startScan } = await start()
    phone.answers['Ble.startScan'] = { error: 'Scan already in progress' }
    await startScan(vi.fn(), () => true)
    // The first attempt starts at 300 ms and is refused, which schedules a second one 300 ms
    // later. The refusal is lifted in between, so exactly two calls are made.
    await vi.advanceTimersByTimeAsync(300)
    delete phone.answers['Ble.startScan']
    await settle()
    expect(phone.callsOf('Ble.startScan')).toHaveLength(2)
  })
})

it.each([
  ['android', '00001101-0000-1000-8000-00805F9B34FB', null],
  ['ios', null, { service: '18F0', characteristic: '2AF0' }],
] as const)('hears the remembered classic scanner once on %s', async (platform, uuid, source) => {
  const { phone, codes, reconnectClassic } = await start(platform)
  localStorage.setItem('blueScaner', 'BB:01')
  // The first round connects and subscribes. The second finds the scanner connected and only
  // subscribes again, which must replace the old listeners, or the code would arrive twice.
  for (const isConnected of [false, true]) {
    phone.answers['ClassicBluetooth.getDevices'] = {
      result: [{ deviceAddress: 'BB:01', isConnected }],
    }
    await reconnectClassic()
  }
  for (const sent of ['\0', '690123\r']) phone.emit('ClassicBluetooth.data', btoa(sent))
  // The phone records an argument left undefined as null, hence the null for iOS here and for
  // Android in the subscription.
  expect(phone.callsOf('ClassicBluetooth.connect')).toEqual([['BB:01', uuid]])
  expect(phone.callsOf('ClassicBluetooth.subscribe')[0]).toEqual(['BB:01', source])
  expect(codes).toEqual(['690123'])
})
