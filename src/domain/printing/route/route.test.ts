/*
 * Pins down the decisions on the way to a printer: which route a print takes, who builds its
 * commands, how long to wait after it, which Bluetooth names are accepted and how a batch
 * proceeds. All but the batch are plain tables of input and result. The batch tests replace
 * sending and sleeping with fakes that write to one log, so they check the order of the steps
 * without real delays.
 */
import { expect, test } from 'vitest'
import { checkBlePrinter } from './bleRules'
import { chooseRoute, isServerBuilt } from './chooseRoute'
import { getPrintTime } from './pacing'
import { type Outcome, runBatch } from './runBatch'

const printer = { id: 'AA', name: '前台', bleType: 2 } as const

test.each([
  [true, '', printer, 'inner'],
  [true, 'shangmi-Channel', printer, 'bluetooth'],
  [true, 'shangmi-Channel', undefined, 'printerList'],
  [false, '', printer, 'bluetooth'],
  [false, '', undefined, 'printerList'],
])(
  'terminal %s of channel "%s" with %o prints by %s',
  (isPosDevice, androidChannel, printer, way) => {
    expect(chooseRoute({ isPosDevice, androidChannel, printer }).way).toBe(way)
  },
)

// Type 2 matches although its id and mode are strings, because both sides are converted before
// they are compared. Type 1 has no mode and type 4 no entry, and both parse to NaN, which is not
// 1.
test('only print mode 1 of the order type lets the server build the commands', () => {
  const configs = [
    { typeId: 1, name: '销售单' },
    { typeId: '2', name: '销售退货单', printMode: '1' },
    { typeId: 3, name: '采购单', printMode: 2 },
  ]
  expect([1, 2, 3, 4].filter((orderType) => isServerBuilt(configs, orderType))).toEqual([2])
})

const pace = {
  isAndroid: { defaultTimeOut: 1000, factor: 3 },
  isIOS: { defaultTimeOut: 2000, factor: 2 },
}

// The waits are for two copies. Android rounds 100 / 3 down to 33, so (1000 + 33) * 2 = 2066, and
// its DM paper costs nothing extra. On iOS the same paper adds 25000 to each copy: (2000 + 50 +
// 25000) * 2 = 54100. A config without the platform's own pace falls back to 5000 per copy.
test.each([
  ['android', undefined, 'RT80', 10_000],
  ['android', pace, 'DM140', 2066],
  ['ios', pace, 'RT80', 4100],
  ['ios', pace, 'DM140', 54_100],
  ['ios', { isAndroid: pace.isAndroid }, 'RT80', 10_000],
  ['harmony', pace, 'RT80', 0],
])('two copies of 100 characters on %s, %o, %s need %i ms', (platform, config, paper, wait) => {
  const object = { cmdContent: 'x'.repeat(100), printCopy: 2, paper }
  expect(getPrintTime({ object }, platform, config)).toBe(wait)
})

// P58 also begins with P5, but the first rule settles it, and that one has no isShow. P58-2 is not
// equal to the first name and so gets to the second rule.
test('the first rule that knows a name decides', () => {
  const rules = [
    { name: 'P58', isNameEqual: true },
    { name: 'P5', isShow: true },
  ]
  const names = ['P58', 'P58-2', 'TV', '', undefined]
  expect(names.filter((name) => checkBlePrinter(rules, name, 'isShow'))).toEqual(['P58-2'])
})

/**
 * The keys give the order of sending. They must not look like whole numbers, which JavaScript
 * would move to the front in ascending order.
 */
async function run(outcomes: Record<string, Outcome>) {
  const steps: string[] = []
  const summary = await runBatch({
    orderSns: Object.keys(outcomes),
    onProgress: (place) => steps.push(`#${place}`),
    sleep: async (milliseconds) => void steps.push(`${milliseconds}ms`),
    send: async (orderSn) => (steps.push(orderSn), outcomes[orderSn]!),
  })
  return { steps: steps.join(' '), ...summary }
}

// B and C carry no wait, so the next step follows them at once.
test('a batch passes over a failed order and waits where it is told to', async () => {
  expect(
    await run({
      A: { result: 'printed', wait: 50 },
      B: { result: 'failed' },
      C: { result: 'printed' },
    }),
  ).toEqual({ steps: '#1 A 50ms #2 B #3 C', successNumber: 2, failNumber: 1 })
})

test('a batch ends at a refusal', async () => {
  const refusal = { result: 'refused', message: '缺纸' } as const
  // The log ends at A: B is neither announced nor sent.
  expect(await run({ A: refusal, B: { result: 'printed' } })).toMatchObject({
    steps: '#1 A',
    refusal,
  })
})
