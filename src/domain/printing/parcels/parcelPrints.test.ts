/*
 * Runs waybills and sheets through the real printing code, with the requests, the plugins and the
 * dialogs mocked. Order numbers steer each case: they decide what the cloud answers, and the
 * commands built from them decide whether the printer jams. The clock is fake, so the pauses
 * between waybills can be measured exactly and cost no real time.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { device } from '@/foundation/core/device'
import { RequestError } from '@/foundation/core/http'
import { go, showAlert } from '@/foundation/platform'
import { registerRooms } from '@/foundation/platform/rooms'
import { installPlugins, PluginError, type Plugins } from '@/foundation/plugins'
import * as api from '../api'
import { printOnBluetooth } from '../devices/channels'
import { rememberedPrinter, rememberPrinter } from '../settings/deviceSettings'
import * as parcelApi from './parcelApi'
import { eOrderFastPrint, orderFastPrint, orderOnlineFastPrint } from './parcelPrints'

vi.mock('../api')
vi.mock('./parcelApi')
// A plain function, not a mock, so the reset before each test leaves it working.
vi.mock('@/foundation/services', () => ({
  withProgress: (_: string, work: (report: () => void) => unknown) => work(() => undefined),
}))
vi.mock('@/foundation/platform', async (original) => ({
  ...(await original<object>()),
  withSpinner: (work: unknown) => work,
  go: vi.fn(),
  showAlert: vi.fn(),
  toastShow: vi.fn(),
}))

const open = vi.fn()
const printExpressArray = vi.fn()
installPlugins({
  bluetoothPrinter: { open },
  sheetPrinter: { printExpressArray },
} as unknown as Plugins)

const receiver = { orderSn: 'KD1', name: '张三', phone: '', address: '', remark: '' }
// This kind brings no count of its own, so its sheets are counted through the two mocked requests.
registerRooms([{ prints: [{ orderType: 31, loadReceivers: async () => [receiver] }] }])

const printer = { id: 'aa:bb', name: '面单机', bleType: 1 } as const
const forPrinter = vi.mocked(parcelApi.getOrderOnlinePrinterCommand)
const forIos = vi.mocked(parcelApi.getAppLogisticOrderOnlinePrintData)
/**
 * Each call passes an array, so two levels are flattened: the calls [['a']] and [['b']] become
 * ['a', 'b'].
 */
const counted = () => vi.mocked(parcelApi.eOrderPrintCount).mock.calls.flat(2)
const alerts = () => vi.mocked(showAlert).mock.calls.map(([message]) => message)

/** Gives the seconds that it took. */
async function finish(...work: Promise<unknown>[]) {
  const start = Date.now()
  // Moves the fake clock through every pause, including those scheduled along the way; awaiting
  // the work first would hang on the first pause.
  await vi.runAllTimersAsync()
  await Promise.all(work)
  return (Date.now() - start) / 1000
}

/** An order's number says what becomes of it. */
async function commandsOf(orderSn: string) {
  // "lost" is a request without a reply, "refused" a reply without commands. Other numbers come
  // back as their own commands.
  if (orderSn === 'lost') throw new RequestError('noReply')
  const refusal = { errorCode: 'E1', errorMsg: '未订阅' }
  return { object: orderSn === 'refused' ? refusal : { cmdContent: orderSn } }
}

beforeEach(() => {
  // Comes first, since it would also wipe the implementations set below. `open` gets none, so it
  // resolves at once and the printer counts as reachable.
  vi.resetAllMocks()
  vi.useFakeTimers()
  localStorage.clear()
  device.platform = 'android'
  forPrinter.mockImplementation(commandsOf)
  forIos.mockImplementation(commandsOf)
  printExpressArray.mockImplementation(async ([{ CPCL }]) => {
    // Sheets carry no CPCL, so only a waybill can jam here.
    if (CPCL === 'jam') throw new PluginError('卡纸')
  })
  vi.mocked(api.getTemplate).mockResolvedValue({ orderType: 31, printTimes: 2 })
  vi.mocked(api.saveUserBluetoothInfo).mockResolvedValue({ object: undefined })
})
afterEach(() => vi.useRealTimers())

// Only a printed waybill is followed by a pause, the last one included: 5 s on Android, 2 s on
// iOS. So "a refused b" takes 5 + 0 + 5 = 10 s. A jam ends the run on Android but is merely
// counted on iOS, where "a refused jam b" takes 2 + 0 + 0 + 2 = 4 s. A lost request ends it on
// both.
test.each([
  ['android', 'a refused b', 'a b', 10, '所有数据发送完成,成功2条,失败1条'],
  ['android', 'a jam b', 'a', 5, '卡纸'],
  ['android', 'a lost b', 'a', 5, '打印数据获取失败(getOrderOnlinePrinterCommand),请重试'],
  ['ios', 'a refused jam b', 'a b', 4, '所有数据发送完成,成功2条,失败2条'],
  ['ios', 'a lost b', 'a', 2, '打印过程中出现未知错误,请稍后重试···'],
] as const)('a run on %s over "%s" counts "%s"', async (platform, sns, printed, seconds, alert) => {
  device.platform = platform
  const run = printOnBluetooth({ orderType: 33, sn: sns.split(' ') }, printer)
  expect(await finish(run)).toBe(seconds)
  expect(counted()).toEqual(printed.split(' '))
  expect(alerts()).toEqual([alert])
  expect(platform === 'ios' ? forPrinter : forIos).not.toHaveBeenCalled()
  expect(printExpressArray).toHaveBeenCalledWith(
    [{ CPCL: 'a' }],
    '1',
    platform === 'ios',
    undefined,
  )
})

test('two taps give one waybill, built for the printer that prints it', async () => {
  rememberPrinter(33, printer)
  const known = { brand: 'HPRT', macAddress: 'AABB', modelNumber: 'A300', deviceNumber: '7' }
  vi.mocked(api.getExistPrinterByMac).mockResolvedValue({ ...known, commandType: 'ESC' })
  await finish(orderOnlineFastPrint('KD1'), orderOnlineFastPrint('KD1'))
  expect(api.getExistPrinterByMac).toHaveBeenCalledWith('AABB')
  // The command type of the known printer is not passed on.
  expect(forPrinter).toHaveBeenCalledExactlyOnceWith('KD1', [known])
  expect(printExpressArray).toHaveBeenCalledExactlyOnceWith([{ CPCL: 'KD1' }], '1', false, 1)
  expect(counted()).toEqual(['KD1'])
})

test("on an iPhone a detail's waybill is asked for first, and a refusal opens no printer", async () => {
  device.platform = 'ios'
  rememberPrinter(33, printer)
  await finish(eOrderFastPrint('refused'))
  // No list of printers goes along, since off Android the commands are asked for any printer.
  expect(forPrinter).toHaveBeenCalledExactlyOnceWith('refused')
  expect(open).not.toHaveBeenCalled()
  expect(alerts()).toEqual(['未订阅 E1'])
})

// The printer is stored after the waybill has gone out, unlike with sheets, where that happens
// before.
test('a printer that jams is not remembered for waybills', async () => {
  await finish(printOnBluetooth({ orderType: 33, sn: 'jam' }, printer))
  expect(rememberedPrinter(33)).toBeUndefined()
  expect(counted()).toEqual([])
})

test('only the sheets that came out are counted, in both places', async () => {
  rememberPrinter(31, printer)
  // Fails the first print only. The second one is counted, and "deleted" has no receiver, so it
  // gets neither a sheet nor a count.
  printExpressArray.mockRejectedValueOnce(new PluginError('缺纸'))
  await finish(orderFastPrint(['KD1', 'deleted']))
  await finish(orderFastPrint(['KD1', 'deleted']))
  expect(printExpressArray).toHaveBeenLastCalledWith([expect.anything()], '2', false)
  expect(parcelApi.setExpressPrintCounts).toHaveBeenCalledExactlyOnceWith(['KD1'])
  expect(counted()).toEqual(['KD1'])
})

// Waybills show an alert in this case instead of opening the list.
test('sheets go to the printer list when their printer is off', async () => {
  rememberPrinter(31, printer)
  open.mockRejectedValue(new PluginError())
  await finish(orderFastPrint(['KD1']))
  expect(go).toHaveBeenCalledWith('eventmenu.bluetoothPrintList', {
    job: { orderType: 31, sn: ['KD1'], isOfExpressOrders: true },
  })
})
