/*
 * Pins down how a scanned code becomes order lines, and above all what the order then costs. A
 * code is read against the store's line for its unit, and the outcome is added at once or staged
 * with others first. The tests compare quantities, prices and totals, several of them both where a
 * unit may have more than one line and where it has only one. They share `store` and the global
 * `ServerConfig`, so both are set anew before each test, and a test that needs other rules
 * replaces them before it scans.
 */
import { afterAll, beforeEach, describe, expect, it } from 'vitest'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { LineStore } from '../store/lineStore'
import { CLASSIC, SUPPLIER_PARTY } from './policy'
import { isLessLimitPrice } from './prices'
import { OUT_OF_STOCK } from './quantities'
import { SAMPLE_BOX, SAMPLE_POLICY, sampleLine, sampleRow } from './sampleGoods'
import { asBooked } from './scaleLabels'
import {
  addAllScanned,
  addAsOwnLine,
  addScanned,
  projectedLines,
  readScan,
  refusalOfScans,
  type Scanned,
  type ScanType,
  stage,
} from './scanned'
import { isRefusal } from './types'

/**
 * The helpers look this up when they are called, so a test may put another store here.
 */
let store: LineStore

beforeEach(() => {
  ServerConfig.quantityPrecision = 2
  ServerConfig.companyConfigData = {
    electronicWeigher: { enable: 1, bacodeType: 'FFWWWWWEEEEENNNNNC' },
  }
  store = new LineStore({ ...SAMPLE_POLICY, isSaleSetGift: true, mayChangePrice: false })
  store.addGoods([sampleRow(), sampleRow(SAMPLE_BOX)])
})

// The tests of rules share their modules, and another one expects a company without a scale.
afterAll(() => void (ServerConfig.companyConfigData = {}))

/**
 * Five digits of cents, then five of grams, to fit the layout set above: `label('01600', '02000')`
 * costs 16.00 and adds 2.
 */
const label = (cents: string, grams: string) => `2100007${cents}${grams}0`

/**
 * Reads against the line as it stands now, so call it after the steps that the code should see. A
 * refusal becomes an error, so that no test adds one by mistake.
 */
function scan(type: ScanType, code = '', unitId = 1): Scanned {
  const scanned = readScan(store.lineOfUnit('A', unitId) ?? sampleLine(), type, code, store)
  if (isRefusal(scanned)) throw new Error(scanned.message)
  return scanned
}

/**
 * Shows the true price, after any discount. Units that are only on offer, at 0, do not appear.
 */
const picked = () => store.lines.map((line) => `${line.quantity}${line.unitName}@${line.truePrice}`)

// The box is scanned first but listed second: lines keep the order of their units, not that of the
// scans.
it('adds 1 to the line of the scanned unit', () => {
  for (const unitId of [2, 1, 2]) addScanned(store, scan('barcode', '', unitId))
  expect(picked()).toEqual(['1瓶@10', '2箱@100'])
})

// The gift stays as it is and costs nothing, so the total of 10 is the new line's alone.
it('charges for a scan of goods that are in the order only as a gift', () => {
  store.load([sampleLine({ isGift: 1, quantity: 2 })])
  addScanned(store, scan('barcode'))
  expect(store.sums).toMatchObject({ lineCount: 2, totalAmount: 10 })
})

// 15.00 for 1.5 and 5.00 for 0.5 both make 10 a unit and join, while 16.00 for 2 makes 8 and stays
// apart.
it('keeps weighed goods apart by the price on their labels, without the right to change prices', () => {
  const labels = [label('01500', '01500'), label('01600', '02000'), label('00500', '00500')]
  for (const code of labels) addScanned(store, scan('scale', code))
  expect(picked()).toEqual(['2瓶@10', '2瓶@8'])
})

// The first three labels cost 15 + 4 + 6 = 25 for 2.5, which is 10 each. The fourth adds 10 for
// another 2.5, so the price becomes 35 / 5 = 7.
it('charges what the labels say where a unit has only one line', () => {
  store = new LineStore({ ...SAMPLE_POLICY, ...CLASSIC })
  store.addGoods([sampleRow()])
  const labels = [label('01500', '01500'), label('00400', '00500'), label('00600', '00500')]
  for (const code of labels) addScanned(store, scan('scale', code))
  expect([picked(), store.sums.totalAmount]).toEqual([['2.5瓶@10'], 25])
  addScanned(store, scan('scale', label('01000', '02500')))
  expect([picked(), store.sums.totalAmount]).toEqual([['5瓶@7'], 35])
})

// 0.33 at 9.99 rounds to the 3.30 of the label, but 0.66 at 9.99 comes to 6.59, a cent short of
// both. So the lines stay apart, or the only line gets the price 6.60 / 0.66 = 10.
it.each([
  ['where lines may stand apart', {}, ['0.33瓶@9.99', '0.33瓶@9.99']],
  ['where a unit has only one line', CLASSIC, ['0.66瓶@10']],
])('charges two labels to the cent %s', (_case, policy, lines) => {
  store = new LineStore({ ...SAMPLE_POLICY, ...policy })
  store.addGoods([sampleRow({ tradePrice: 9.99 })])
  for (let i = 0; i < 2; i++) addScanned(store, scan('scale', label('00330', '00330')))
  expect([picked(), store.sums.totalAmount]).toEqual([lines, 6.6])
})

// Both codes add 1.5 to the 1 at hand. The second holds no weight, so its 15.00 is divided by the
// sale price of 10, never by the purchase price of 6.
it.each([
  ['FFWWWWWEEEEENNNNNC', label('01500', '01500')],
  ['FFWWWWWEEEEEC', '2100007015000'],
])('a purchase takes the weight of a label, and not its sale price (%s)', (bacodeType, code) => {
  ServerConfig.companyConfigData = { electronicWeigher: { enable: 1, bacodeType } }
  store = new LineStore({ ...SAMPLE_POLICY, ...CLASSIC, source: { party: SUPPLIER_PARTY } })
  store.load([sampleLine({ quantity: 1, price: 6, truePrice: 6 })])
  addScanned(store, scan('scale', code))
  expect(picked()).toEqual(['2.5瓶@6'])
})

// The scale's price of 5.8 makes the weight, whatever the client's own price is. 7.16 / 5.8 is cut
// to 1.23, so the price must move to 5.82 for the line to come to 7.16 again.
it.each([
  { of: 'at the price of the scale', own: 5.8, cents: '00580', line: [1, 5.8] },
  { of: 'for a client with a price of her own', own: 4, cents: '00580', line: [1, 5.8] },
  { of: 'of a weight that is no round one', own: 5.8, cents: '00716', line: [1.23, 5.82] },
])('charges what a label without a weight says $of', ({ own, cents, line }) => {
  ServerConfig.companyConfigData = { electronicWeigher: { enable: 1, bacodeType: 'FFWWWWWEEEEEC' } }
  store = new LineStore({
    ...SAMPLE_POLICY,
    pricing: { quote: () => ({ price: own, discount: 100 }) },
  })
  store.addGoods([sampleRow({ tradePrice: 5.8 })])
  addScanned(store, scan('scale', `2100007${cents}0`))
  expect(store.lines.map(({ quantity, price }) => [quantity, price])).toEqual([line])
  expect(store.sums.totalAmount).toBe(Number(cents) / 100)
})

it("takes the client's discount off the amount on a label", () => {
  store.setPricing({ quote: (line) => ({ price: line.tradePrice, discount: 90 }) })
  addScanned(store, scan('scale', label('01600', '02000')))
  expect(store.lines).toMatchObject([{ price: 8, discount: 90, truePrice: 7.2 }])
})

// The first label's 20.00 is lowered by hand to 10, and the second costs 20 less 10% = 18. On the
// only line that makes 28 / 4 = 7: the discounts differ, so the price comes from what both lines
// cost.
it.each([
  ['where lines may stand apart', {}, ['2瓶@5', '2瓶@9']],
  ['where a unit has only one line', CLASSIC, ['4瓶@7']],
])(
  "takes no discount that was given on another label, only the client's (%s)",
  (_, policy, lines) => {
    store = new LineStore({ ...SAMPLE_POLICY, ...policy })
    store.addGoods([sampleRow()])
    addScanned(store, scan('scale', label('02000', '02000')))
    store.enter(store.lines[0]!, 'trueAmount', 10)
    store.setPricing({ quote: (line) => ({ price: line.tradePrice, discount: 90 }) })
    addScanned(store, scan('scale', label('02000', '02000')))
    expect([picked(), store.sums.totalAmount]).toEqual([lines, 28])
  },
)

// Without an amount the line gets no `labels`, so the scan joins at the typed 8 and not at the 10
// that the goods cost anew.
it('adds the weight of a label without an amount at the price that the only line has', () => {
  ServerConfig.companyConfigData = { electronicWeigher: { enable: 1, bacodeType: 'FFWWWWWNNNNNC' } }
  store = new LineStore({ ...SAMPLE_POLICY, ...CLASSIC })
  store.addGoods([sampleRow()])
  addScanned(store, scan('barcode'))
  store.enter(store.lines[0]!, 'price', 8)
  for (const type of ['scale', 'barcode'] as const) addScanned(store, scan(type, '2100007010000'))
  expect(picked()).toEqual(['3瓶@8'])
})

// The weight of 0.115 is finer than the two decimals of a quantity, so quantity times 120 would
// miss the 13.80. The steps check that the label's amount survives whatever comes before or after
// it.
describe.each([
  ['where lines may stand apart', {}],
  ['where a unit has only one line', CLASSIC],
])('a label of 13.80 for goods at 120, %s', (_case, policy) => {
  const taps = {
    label: () => addScanned(store, scan('scale', label('01380', '00115'))),
    piece: () => addScanned(store, scan('barcode')),
    client: () =>
      store.setPricing({ quote: () => ({ price: 100, discount: 90 }) }, undefined, true),
    more: () => store.stepQuantity(store.lines[0]!, 1),
    less: () => store.stepQuantity(store.lines[0]!, -1),
  }

  beforeEach(() => {
    store = new LineStore({ ...SAMPLE_POLICY, ...policy })
    store.addGoods([sampleRow({ tradePrice: 120 })])
  })

  // A piece costs 120, or 100 less 10% = 90 for the client, whose discount also turns 13.80 into
  // 12.42. The order of the steps must not matter: 90 + 12.42 = 102.42 each time.
  it.each<[number, (keyof typeof taps)[]]>([
    [133.8, ['label', 'piece']],
    [133.8, ['piece', 'label']],
    [133.8, ['label', 'more']],
    [13.8, ['label', 'more', 'less']],
    [120, ['label', 'less', 'piece']],
    [12.42, ['label', 'client']],
    [12.42, ['client', 'label']],
    [102.42, ['label', 'piece', 'client']],
    [102.42, ['piece', 'client', 'label']],
    [102.42, ['client', 'label', 'more']],
    [102.42, ['label', 'client', 'piece']],
  ])('comes to %d after %j', (total, steps) => {
    for (const step of steps) taps[step]()
    expect(store.sums.totalAmount).toBe(total)
  })

  // The quantity counts as 0.11, so the true price is 13.80 / 0.11 = 125.45, which is 104.54% of
  // 120.
  it("is booked at the goods' own price, less or more what the label makes of it", () => {
    taps.label()
    expect(store.lines.map((line) => asBooked(line, store.policy))).toMatchObject([
      { price: 120, discount: 104.54, truePrice: 125.45 },
    ])
  })
})

// 13.80 / 120 = 0.115 is rounded to 0.12, which lowers the price to 115, under the floor of 120.
// Only rounding did that, so it is let pass, but a discount typed on top is not.
it('finds no label too cheap for a weight that the document rounds', () => {
  ServerConfig.companyConfigData = { electronicWeigher: { enable: 1, bacodeType: 'FFWWWWWEEEEEC' } }
  const pricing = { quote: () => ({ price: 120, discount: 100 }), floorOf: () => 120 }
  store = new LineStore({ ...SAMPLE_POLICY, pricing })
  store.addGoods([sampleRow({ tradePrice: 120 })])
  addScanned(store, scan('scale', '2100007013800'))
  expect([picked(), isLessLimitPrice(store.lines[0]!, store)]).toEqual([['0.12瓶@115'], false])
  store.enter(store.lines[0]!, 'discount', 99)
  expect(isLessLimitPrice(store.lines[0]!, store)).toBe(true)
})

it('refuses a label that weighs nothing', () => {
  expect(() => scan('scale', label('00000', '00004'))).toThrow('数量为0')
})

// The new line must not inherit the id 7 or the number S1 from the line that it was read against.
it('gives each serial number a line of its own, with no tie to the saved order', () => {
  store.load([
    sampleLine({ orderGoodsId: 7, outUnitNumber: 1, saleSerialNos: [{ serialNo: 'S1' }] }),
  ])
  addAsOwnLine(store, scan('serial', 'S2'))
  expect(store.lines.map((line) => [line.orderGoodsId, line.saleSerialNos])).toEqual([
    [7, [{ serialNo: 'S1' }]],
    [undefined, [{ serialNo: 'S2' }]],
  ])
})

// Staging keeps barcodes and serial numbers apart, but in the order they share a line: 1 + 2 + 2 =
// 5. The label's line at 8 goes right after the last line of its unit, so before the box.
it('stages by unit and kind of code, and foresees the lines that the order gets', () => {
  addScanned(store, scan('barcode'))
  const scans = [
    ...[scan('barcode'), scan('barcode'), scan('serial', 'S1'), scan('serial', 'S2')],
    ...[scan('barcode', '', 2), scan('scale', label('01600', '02000'))],
  ]
  const staged = scans.reduce<Scanned[]>((all, one) => stage(all, one, store.policy), [])
  expect(staged.map(({ type, line }) => `${type} ${line.quantity}`)).toEqual([
    'barcode 2',
    'serial 2',
    'barcode 1',
    'scale 2',
  ])
  expect(projectedLines(store, staged).map((line) => line.quantity)).toEqual([5, 2, 1])
  // Foreseeing the lines has left the store as it was.
  expect(picked()).toEqual(['1瓶@10'])

  expect(addAllScanned(store, staged).refused).toEqual([])
  expect(picked()).toEqual(['5瓶@10', '2瓶@8', '1箱@100'])
  expect(store.lines[0]?.saleSerialNos).toHaveLength(2)
})

it('adds all staged scans but those that the document refuses', () => {
  store = new LineStore({ ...SAMPLE_POLICY, ...CLASSIC, stopsAtStock: true })
  store.addGoods([sampleRow({ number: 0 }), sampleRow({ goodsSn: 'B' })])
  // Built by hand, because `scan` reads only against goods A.
  const ofB: Scanned = { type: 'barcode', line: { ...store.lineOfUnit('B')!, quantity: 1 } }
  const short = scan('barcode')
  expect(['A', 'B'].map((goodsSn) => refusalOfScans(store, [short, ofB], goodsSn))).toEqual([
    OUT_OF_STOCK,
    undefined,
  ])
  const { refused, refusal } = addAllScanned(store, [short, ofB])
  expect([refused, refusal]).toEqual([[short], OUT_OF_STOCK])
  expect(store.lines.map(({ goodsSn }) => goodsSn)).toEqual(['B'])
})

// A barcode takes the line on offer at the price it has, so `renewGoods` itself must reprice that
// line: 80% of 10 is 8.
it('offers goods that were loaded earlier at a limited-time discount that has begun since', () => {
  store.setPricing({ quote: (line) => ({ price: 10, discount: 'activityId' in line ? 80 : 100 }) })
  const discounted = { ...sampleRow(), activityId: 1 }
  store.renewGoods([discounted, sampleRow(SAMPLE_BOX)])
  addScanned(store, scan('barcode'))
  expect(picked()).toEqual(['1瓶@8'])
})

// A line at 0 is only on offer and takes the new 12, while a picked one keeps its 10. Stock and
// the unpicked box are renewed either way.
it.each([
  [0, 12],
  [1, 10],
])(
  'takes edited prices for goods read anew, but for a line that is picked (%d)',
  (quantity, price) => {
    const bottle = store.lineOfUnit('A') ?? sampleLine()
    store.setQuantity(bottle, quantity)
    const box = { ...SAMPLE_BOX, tradePrice: 120 }
    store.renewGoods([sampleRow({ tradePrice: 12, number: 7 }), sampleRow(box)])
    expect(store.entryOf('A')).toMatchObject({
      number: 7,
      unitList: [
        { quantity, price },
        { ...box, price: 120 },
      ],
    })
    // A serial number may get a line of its own, so it costs what the goods cost now, even beside
    // a line at 10.
    expect(scan('serial', 'S1').line.price).toBe(12)
    store.removeGoods('A')
    expect(store.lineOfUnit('A')?.price).toBe(12)
  },
)
