/*
 * Drives `print`, `autoPrint` and `cloudPrint` from the tap to the print count, with the printer
 * plugin, the cloud requests and the platform's windows replaced by mocks. Remembered printers and
 * channels go through the real device settings into local storage, which is emptied before each
 * test. Time is faked, so delays and silent printers cost nothing, but a print that waits for a
 * timer moves on only when a test advances the clock. Outcomes are read from the plugin's calls,
 * the orders counted, the messages shown and the stored `isBLEPrinted` flag.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { device } from '@/foundation/core/device'
import { RequestError } from '@/foundation/core/http'
import { localStore } from '@/foundation/core/keyValueStore'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { broadcast, go, markStale, showAlert, toastShow } from '@/foundation/platform'
import { registerRooms } from '@/foundation/platform/rooms'
import { installPlugins, PluginError } from '@/foundation/plugins'
import * as api from './api'
import { autoPrint, cloudPrint, print } from './BluetoothPrintService'
import { getCloutPrintList, sendToPrinter } from './cloudApi'
import type { PrintKind } from './kinds'
import { layOutReceipt } from './layout/receipt'
import { rememberChannel, rememberPrinter, setAutoPrint } from './settings/deviceSettings'

// Mocked without a factory, so the functions of both modules return undefined until `beforeEach`
// or a test gives them an answer.
vi.mock('./api')
vi.mock('./cloudApi')
vi.mock('./settings/qrCodeStore', () => ({ getQrCodeSetting: async () => undefined }))
vi.mock('./settings/printConfigs', () => ({
  getPrintModeConfigs: async () => [{ typeId: 2, printMode: 1 }],
  getPrintFields: async () => [],
  getBlePrinterList: async () => [],
}))
vi.mock('@/foundation/services', () => ({
  withProgress: (_: string, work: (report: () => void) => unknown) => work(() => undefined),
}))
/**
 * `vi.mock` is hoisted above this line. That works because the counter is touched only when
 * `withSpinner` runs, not when the factory does. It is a plain function, so resetting the mocks
 * leaves it intact.
 */
let spinners = 0
vi.mock('@/foundation/platform', () => ({
  async withSpinner(work: Promise<unknown>) {
    spinners++
    return work.finally(() => spinners--)
  },
  defineWindow: vi.fn(),
  broadcast: vi.fn(),
  go: vi.fn(),
  markStale: vi.fn(),
  reportFailure: vi.fn(),
  showAlert: vi.fn(),
  toastShow: vi.fn(),
}))

const plugin = {
  list: vi.fn(),
  onDiscovery: vi.fn(),
  connect: vi.fn(),
  open: vi.fn(),
  close: vi.fn(),
  print: vi.fn(),
  innerPrint: vi.fn(),
  printInstructions: vi.fn(),
  readDeviceSn: vi.fn(),
}
// Installed once for all tests, which then change the behaviour of the functions on this same
// object.
installPlugins({ bluetoothPrinter: plugin })

const kindOf = (orderType: number): PrintKind => ({
  orderType,
  countPath: '/count',
  // The receipt's only content is the order's number, so no document has to be fetched.
  loadDocument: async (sn) => (context) =>
    layOutReceipt(context, { kindName: '单据', content: [sn], total: [], hasRule: false }),
})
registerRooms([{ prints: [kindOf(1), kindOf(2)] }])

const printer = { id: 'AA:BB', name: '柜台', bleType: 1 } as const
const sale = { orderType: 1, sn: 'XS1' }

/**
 * The second argument of `addPrintCounts` is the order's number. An order that is missing here was
 * not counted as printed.
 */
const counted = () => vi.mocked(api.addPrintCounts).mock.calls.map(([, sn]) => sn)

/**
 * The timers must run before the prints are awaited, as nothing else moves the faked clock. A
 * print that may never settle is started with `void` and not passed in, or the wait would hang.
 */
async function finish(...prints: Promise<void>[]) {
  await vi.runAllTimersAsync()
  await Promise.all(prints)
}

beforeEach(() => {
  // Comes first, since it would also wipe the answers that are set below.
  vi.resetAllMocks()
  vi.useFakeTimers()
  localStorage.clear()
  Object.assign(device, { platform: 'android', description: '' })
  // The two copy counts differ on purpose of route: `printTimes` 3 reaches `plugin.print` as '3',
  // while `printCopy` 2 makes `printInstructions` run twice for an order.
  vi.mocked(api.getTemplate).mockResolvedValue({ orderType: 1, printTimes: 3 })
  vi.mocked(api.getExistPrinterByMac).mockResolvedValue({ brand: 'Jolimark' })
  vi.mocked(api.getPrintInstruct).mockResolvedValue({ object: { cmdContent: '…', printCopy: 2 } })
  vi.mocked(api.addPrintCounts).mockResolvedValue()
  vi.mocked(api.saveUserBluetoothInfo).mockResolvedValue({ object: undefined })
})
afterEach(() => vi.useRealTimers())

test('taps while the remembered printer is opening give one print, with its copies', async () => {
  rememberPrinter(1, printer)
  plugin.open.mockImplementation(() => new Promise((resolve) => setTimeout(resolve, 2000)))
  await finish(print(sale), print(sale))

  expect(plugin.open).toHaveBeenCalledExactlyOnceWith('AA:BB', 1)
  // The printer is looked up by its address without the colons, though it is opened with them.
  expect(api.getExistPrinterByMac).toHaveBeenCalledWith('AABB')
  expect(plugin.print).toHaveBeenCalledExactlyOnceWith(expect.anything(), '3')
  expect(plugin.print.mock.calls[0]![0][0].printerBrand).toBe('JOLIMARK')
  expect(counted()).toEqual(['XS1'])
  expect(broadcast).toHaveBeenCalledWith('refreshSaleOrderPrintCounts', { sn: 'XS1' })
})

test('a refused print is not counted and can be started again', async () => {
  rememberPrinter(1, printer)
  // Only the first call is refused. The second falls back to the mock's plain undefined, which
  // counts as success.
  plugin.print.mockRejectedValueOnce(new PluginError('缺纸'))
  await finish(print(sale))
  expect(toastShow).toHaveBeenCalledWith('缺纸')
  expect(counted()).toEqual([])
  await finish(print(sale))
  expect(counted()).toEqual(['XS1'])
})

test('a printer that never answers covers nothing, and the receipt can be printed again', async () => {
  rememberPrinter(1, printer)
  plugin.print.mockReturnValue(new Promise(() => undefined))
  void print(sale)
  await finish()
  // The plugin's promise never settles, so the spinner can only have gone because the wait for it
  // was given up.
  expect(spinners).toBe(0)
  void print(sale)
  await finish()
  expect(plugin.print).toHaveBeenCalledTimes(2)
  expect(counted()).toEqual([])
})

test('a receipt that is asked for anew while its printer is silent is printed once', async () => {
  rememberPrinter(1, printer)
  // The printer takes 30 s to open. The request at 9 s joins the one under way, and `first` has to
  // settle by 11 s, long before the printer answers. The request after that opens the printer
  // again, yet one receipt comes out and one is counted.
  plugin.open.mockImplementation(() => new Promise((resolve) => setTimeout(resolve, 30_000)))
  const first = print(sale)
  await vi.advanceTimersByTimeAsync(9000)
  void print(sale)
  expect(plugin.open).toHaveBeenCalledOnce()
  await vi.advanceTimersByTimeAsync(2000)
  await first
  void print(sale)
  await finish()
  expect(plugin.open).toHaveBeenCalledTimes(2)
  expect(plugin.print).toHaveBeenCalledOnce()
  expect(counted()).toEqual(['XS1'])
})

test('a batch goes on with its own printer, which home leaves alone until the last order', async () => {
  rememberPrinter(1, { ...printer, id: 'other' })
  rememberPrinter(2, printer)
  const batch = print({ orderType: 2, sn: ['XT1', 'XT2'] })
  await vi.advanceTimersByTimeAsync(1000)
  await print(sale)
  // The sale is finished, but the batch still has an order to go, so the flag must not yet let
  // home close the printer.
  expect(localStore.get('isBLEPrinted')).toBe('0')
  await finish(batch)
  // The batch opens its printer for XT1, the sale opens the other one in between, and XT2 needs
  // the batch's own printer opened again.
  expect(plugin.open.mock.calls.map(([id]) => id)).toEqual(['AA:BB', 'other', 'AA:BB'])
  expect(localStore.get('isBLEPrinted')).toBe('1')
})

// The answers are functions, so that the rejection arises only when the template is asked for and
// not while the table is built.
test.each([
  ['has arrived', () => ({ orderType: 1, printTimes: 1 })],
  ['has failed', () => Promise.reject(new RequestError('noReply'))],
])('home may close the printer once the data of the latest print %s', async (_, answer) => {
  rememberPrinter(1, printer)
  await finish(print(sale))
  const mayClose = () => localStore.get('isBLEPrinted') === '1'
  expect(mayClose()).toBe(true)

  // The template takes 5 s. At 4 s the printer is already open for the second time while its data
  // is still under way, which is when closing it would break the print.
  vi.mocked(api.getTemplate).mockImplementation(async () => {
    await new Promise((resolve) => setTimeout(resolve, 5000))
    return answer()
  })
  const printing = print(sale)
  await vi.advanceTimersByTimeAsync(4000)
  expect(plugin.open).toHaveBeenCalledTimes(2)
  expect(mayClose()).toBe(false)
  await finish(printing)
  expect(mayClose()).toBe(true)
})

test('the printer list opens without a printer, and without a word when it is out of reach', async () => {
  await finish(print(sale))
  rememberPrinter(1, printer)
  plugin.open.mockRejectedValue(new PluginError('timeout'))
  await finish(print(sale))

  // Both visits carry the job along. Only the first, where no printer was remembered, comes with
  // the toast.
  const visit = ['eventmenu.bluetoothPrintList', { job: sale }]
  expect(vi.mocked(go).mock.calls).toEqual([visit, visit])
  expect(toastShow).toHaveBeenCalledExactlyOnceWith('请选择您的蓝牙打印机')
  expect(showAlert).not.toHaveBeenCalled()
})

test('a terminal prints on its own printer, after a save only when switched on', async () => {
  device.description = 'POS 1'
  // This setting outlives the test, whereas `beforeEach` clears the device's description again.
  ServerConfig.commonConfig = { posDevice: ['POS 1'] }
  rememberPrinter(1, printer)
  await finish(autoPrint(sale))
  expect(counted()).toEqual([])

  setAutoPrint(1, true)
  await finish(autoPrint(sale))
  expect(plugin.innerPrint).toHaveBeenCalledOnce()
  expect(counted()).toEqual(['XS1'])
})

test('in a batch of server-built commands, an order with a refused copy has failed', async () => {
  rememberPrinter(2, printer)
  // The first copy of XT1 succeeds and its second is refused. The batch still goes on to XT2, so
  // two orders of two copies make four calls.
  plugin.printInstructions.mockResolvedValueOnce('').mockRejectedValueOnce(new PluginError())
  await finish(print({ orderType: 2, sn: ['XT1', 'XT2'] }))

  expect(plugin.printInstructions).toHaveBeenCalledTimes(4)
  expect(counted()).toEqual(['XT2'])
  expect(showAlert).toHaveBeenCalledWith(expect.stringContaining('成功「1」条，失败「1」条'))
  expect(markStale).toHaveBeenCalledWith('documents')
})

test('a cloud batch passes over a failed request, 3 s apart, and ends at a refusal', async () => {
  // Sends the receipts of type 1 to the cloud instead of a Bluetooth printer.
  rememberChannel(1, 2)
  const enabled = [{ deviceId: '1', checkCode: '1', name: '云' }]
  vi.mocked(getCloutPrintList).mockResolvedValue({ enabled, others: [] })
  vi.mocked(sendToPrinter)
    .mockRejectedValueOnce(new RequestError('noReply'))
    .mockResolvedValueOnce({ statusCode: 1, object: undefined })
    .mockResolvedValueOnce({ statusCode: 0, content: '欠费', object: undefined })
  const startedAt = Date.now()
  await finish(print({ orderType: 1, sn: ['XS1', 'XS2', 'XS3', 'XS4'] }))

  // XS1 gets no reply, XS2 is printed and XS3 is refused, so XS4 is not sent. Three requests have
  // two pauses of 3000 ms between them, and the faked clock also drives `Date.now`.
  expect(Date.now() - startedAt).toBe(6000)
  expect(sendToPrinter).toHaveBeenCalledTimes(3)
  expect(counted()).toEqual(['XS2'])
  expect(showAlert).toHaveBeenCalledExactlyOnceWith('打印失败,请检查后重试！欠费')
})

test('a cloud printer is told the chosen lines only of what has yet to leave the store', async () => {
  const enabled = [{ deviceId: '1', name: '云' }]
  vi.mocked(getCloutPrintList).mockResolvedValue({ enabled, others: [] })
  vi.mocked(sendToPrinter).mockResolvedValue({ statusCode: 1, object: undefined })
  const orderDetailIds = { CK1: [7] }
  await finish(
    ...[9, 10].map((orderType) => cloudPrint({ orderType, sn: ['CK1'], orderDetailIds })),
  )
  const sent = vi.mocked(sendToPrinter).mock.calls.map(([request]) => request)
  expect(sent.map((request) => [request.orderType, request.orderDetailIds])).toEqual([
    [9, undefined],
    [10, [7]],
  ])
  // Only the list of printers decides where the next ones go.
  expect(localStore.get('orderPrintType9')).toBeUndefined()
})
