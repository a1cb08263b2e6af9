/*
 * Runs a LineStore under four kinds of policy (a sale, a return, a purchase and a document without
 * prices) and checks what each makes of prices, signs, types and serial numbers. Most cases start
 * from threeBottles, act through the store's own methods as a screen would, and then read back its
 * lines, its sums or the refusal. A line found once serves on as a key, since the store looks it
 * up again by goodsSn and timeStamp. The exchange cases play lists of taps on a store that a tap
 * may itself replace.
 */
import { describe, expect, it } from 'vitest'
import { type LinePolicy, type LinePricing, PLAIN_POLICY } from '../rules/policy'
import { serialNosOf } from '../rules/lines'
import { canSpreadTotal, ONE_LINE_A_UNIT } from '../rules/quantities'
import { withPaidPrices } from '../rules/prices'
import { SAMPLE_BOX, SAMPLE_POLICY, sampleLine, sampleRow } from '../rules/sampleGoods'
import { addAsOwnLine, addScanned, readScan, type ScanType } from '../rules/scanned'
import { GOODS_TRADE_TYPE, isRefusal, type OrderLine } from '../rules/types'
import { LineStore } from './lineStore'

const { WHOLESALE, REJECT } = GOODS_TRADE_TYPE

/** Three bottles at 10, which cost the shop 6. */
function threeBottles(policy: LinePolicy) {
  // addGoods puts both units on offer at 0, and only the bottle gets a quantity. The box stays in
  // unitList without counting in lines or sums, which lets later cases see what happens to units
  // that are not picked.
  const store = new LineStore(policy)
  store.addGoods([sampleRow({ factoryPrice: 6, serialnoEnable: 1 }), sampleRow(SAMPLE_BOX)])
  const bottle = store.lineOfUnit('A')!
  store.setQuantity(bottle, 3)
  return { store, bottle }
}

const isReturned = (line: OrderLine) => line.type === REJECT
const RETURN: LinePolicy = {
  ...SAMPLE_POLICY,
  newLineType: REJECT,
  // What comes back counts for the client and what goes out against him: 3 returned at 10 and 1
  // handed out at 10 come to 30 - 10 = 20.
  signOf: (line) => (isReturned(line) ? 1 : -1),
}

/**
 * The discount is a percentage of the price still to be paid, so 90 turns 5 into 4.5. Without a
 * supplierPrice the quote falls back on factoryPrice, which is why a new purchase line costs 6 and
 * not 10.
 */
const fromSupplier = (discount: number): LinePricing => ({
  quote: (line: OrderLine & { supplierPrice?: number }) => ({
    price: line.supplierPrice ?? line.factoryPrice ?? 0,
    discount,
  }),
})
const PURCHASE: LinePolicy = {
  ...PLAIN_POLICY,
  newLineType: REJECT,
  linesPerUnit: 'one',
  pricing: fromSupplier(100),
  texts: { ...PLAIN_POLICY.texts, price: '采购价' },
}

// The same three bottles come to 3 × 10 in a sale or return, 3 × 6 in a purchase, and 0 where
// nothing quotes a price.
it.each([
  ['a sale', SAMPLE_POLICY, { type: WHOLESALE, truePrice: 10 }, 30],
  ['a return', RETURN, { type: REJECT, truePrice: 10 }, 30],
  ['a purchase', PURCHASE, { type: REJECT, truePrice: 6 }, 18],
  ['a document without prices', PLAIN_POLICY, { type: WHOLESALE, truePrice: 0 }, 0],
])('starts the lines of %s in its own way', (_, policy, line, totalAmount) => {
  const { store } = threeBottles(policy)
  expect([store.lines, store.sums]).toMatchObject([[line], { totalQuantity: 3, totalAmount }])
})

it('takes no price into a document without prices', () => {
  const { store, bottle } = threeBottles(PLAIN_POLICY)
  expect(store.enter(bottle, 'price', 5)).toBeDefined()
  expect(store.sums.totalAmount).toBe(0)
})

describe('a return', () => {
  it('sets an exchange of 1 against the 3 that come back', () => {
    const { store } = threeBottles(RETURN)
    // Asked for before the load, so the case also shows that a subtotal keeps moving with the
    // store and ignores lines that fail its test.
    const returned = store.subtotal(isReturned)
    store.load([sampleLine({ type: WHOLESALE })])
    expect([store.sums, returned]).toMatchObject([
      { totalQuantity: 4, totalAmount: 20 },
      { totalQuantity: 3, totalAmount: 30 },
    ])
  })

  // A box of 12 was paid with 80, so a bottle is worth 80 / 12 = 6.666…, cut down to 6.66:
  // rounding up would give back more than was paid. The quote of 9 is higher and must not lift it.
  it('gives no more for a bottle than its part of the box that was paid, to whoever returns it', () => {
    const box = sampleLine({ ...SAMPLE_BOX, type: REJECT, price: 80, truePrice: 80 })
    const store = new LineStore(RETURN)
    store.load(withPaidPrices([box], isReturned))
    store.addGoods([sampleRow()])
    const bottle = () => store.lineOfUnit('A', 1)!.truePrice
    expect(bottle()).toBe(6.66)
    store.setPricing({ quote: () => ({ price: 9, discount: 100 }) })
    expect(bottle()).toBe(6.66)

    // Emptying the goods and reading them at a new trade price must not lose the cap. It survives
    // because load keeps paidPrice on the entry, and offerOf hands it to the lines that it makes.
    store.removeGoods('A')
    store.renewGoods([sampleRow({ tradePrice: 12 }), sampleRow(SAMPLE_BOX)])
    expect(store.entryOf('A')?.unitList).toMatchObject([{ truePrice: 6.66 }, { truePrice: 80 }])
  })

  it('copies one unit of a line, until the document is full', () => {
    // The first copy fills the second place. The next is refused although the goods are in the
    // document already, because copyLine calls refusalWhenFull without a goodsSn. The copy also
    // starts without S1, as a serial number belongs to one piece.
    const { store, bottle } = threeBottles({ ...RETURN, limitNum: 2 })
    store.setSerialNos(bottle, [{ serialNo: 'S1' }])
    store.copyLine(bottle)
    expect(store.copyLine(bottle)).toMatchObject({ message: expect.stringContaining('2条') })
    expect(store.lines).toMatchObject([
      { quantity: 3 },
      { quantity: 1, truePrice: 10, rejectSerialNos: undefined },
    ])
  })

  it('gives a discount for the whole document also to units that are added later', () => {
    const { store, bottle } = threeBottles({ ...RETURN, discountsAllUnits: true })
    store.copyLine(bottle)
    store.setType(bottle, WHOLESALE)
    // With discountsAllUnits the discount runs over whole unit lists, so the box at 0 goes from
    // 100 to 80 before it is picked. Both bottle lines go from 10 to 8, whichever way they move.
    store.setOrderDiscount(80)
    store.stepQuantity(store.lineOfUnit('A', 2)!, 1)
    expect(store.lines.map((line) => line.truePrice)).toEqual([8, 8, 80])
  })

  it('takes a total for its lines only while each unit has one, and all go the same way', () => {
    const { store, bottle } = threeBottles(RETURN)
    const canSpread = () => canSpreadTotal(store.entryOf('A')!.unitList)
    // The three answers stand for one line a unit, then a bottle that goes the other way than the
    // box, then two lines of the same unit.
    const answers = [canSpread()]
    store.setType(bottle, WHOLESALE)
    answers.push(canSpread())
    store.setType(bottle, REJECT)
    store.copyLine(bottle)
    expect([...answers, canSpread()]).toEqual([true, false, false])
  })

  it('lets no goods leave from a batch that is not on file yet', () => {
    const store = new LineStore(RETURN)
    const line = sampleLine({ type: REJECT, batch: { batchSn: 'NEW', batchSnNumber: 0 } })
    store.load([line])
    store.setType(line, WHOLESALE)
    expect(store.lines).toMatchObject([{ batch: undefined }])
  })

  it('counts a switched type as a change, and keeps the serial numbers of each type apart', () => {
    const { store, bottle } = threeBottles(RETURN)
    const returned = store.subtotal(isReturned)
    const [one, two, other] = ['S1', 'S2', 'S3'].map((serialNo) => ({ serialNo }))
    store.setSerialNos(bottle, [one!, two!])
    // Read before the switch, since one switch must raise the revision by exactly 1, even though
    // the quantity stays at 3.
    const { revision } = store
    store.setType(bottle, WHOLESALE)
    expect([store.sums.totalAmount, returned.totalAmount]).toEqual([-30, 0])
    expect(store.lines.flatMap(serialNosOf)).toEqual([])
    expect(store.revision).toBe(revision + 1)

    store.setSerialNos(bottle, [other!])
    // Another returned line now holds S2, so switching the bottle back restores S1 alone. S3 waits
    // as the number of the other type until leaveWarehouse clears it, and the last switch
    // therefore finds an empty list.
    store.load([sampleLine({ type: REJECT, timeStamp: 9, rejectSerialNos: [two!] })])
    store.setType(bottle, REJECT)
    expect(store.lineOf(bottle)).toMatchObject({ saleSerialNos: undefined, rejectSerialNos: [one] })
    store.leaveWarehouse()
    store.setType(bottle, WHOLESALE)
    expect(store.lineOf(bottle)).toMatchObject({ saleSerialNos: [], rejectSerialNos: undefined })
  })

  describe('of a bottle that was bought at 5 and costs 10 now', () => {
    const quote = (line: OrderLine) => ({ price: isReturned(line) ? 5 : 10, discount: 100 })
    const policy: LinePolicy = { ...RETURN, incoming: 'return', pricing: { quote } }
    let store: LineStore
    const last = () => store.lines[store.lines.length - 1]!
    function scan(type: ScanType) {
      const scanned = readScan(store.lineOfUnit('A')!, type, 'S1', store)
      if (!isRefusal(scanned)) addScanned(store, scanned)
    }
    const taps = {
      scan: () => scan('barcode'),
      serial: () => scan('serial'),
      switch: () => store.setType(last(), isReturned(last()) ? WHOLESALE : REJECT),
      copy: () => store.copyLine(store.lines[0]!),
      remove: () => store.removeLine(store.lines[0]!),
      less: () => store.stepQuantity(last(), -1),
      more: () => store.stepQuantity(store.lineOfUnit('A')!, 1),
      type: () => store.enter(last(), 'price', 4),
      /** Who has bought none. A copied price stays. */
      client: () =>
        store.setPricing(
          {
            // Picked lines marked notRefreshPrice get no quote and keep their price; the rest go
            // to 10. As freshPrice is true, picked lines are asked too.
            quote: (line) =>
              line.notRefreshPrice && line.quantity > 0 ? undefined : { price: 10, discount: 100 },
          },
          undefined,
          true,
        ),
      // The new store gets lines but no addGoods, so it knows no units and offeredAnew returns a
      // line as it is. A switch in a draft has to find its price without them.
      reopen() {
        const { lines } = store
        store = new LineStore(policy)
        store.load(lines.map((line) => ({ ...line, notRefreshPrice: true })))
      },
    }

    // A lone exchange costs today's 10, but one that stands against a returned bottle takes that
    // bottle's price: scan and copy give 5 + 5, and the switch makes it 5 - 5 = 0. Once the
    // returned line is removed, the other falls back to 10, hence -10.
    it.each<[number, string, (keyof typeof taps)[]]>([
      [-10, 'goes out at what it costs now', ['scan', 'switch']],
      [-10, 'goes out at what it costs now by its serial number', ['serial']],
      [-10, 'goes out at what it costs now from a draft', ['scan', 'reopen', 'switch']],
      [5, 'comes back for what was paid', ['scan', 'switch', 'switch']],
      [5, 'comes back for what was paid in a draft', ['scan', 'reopen', 'switch', 'switch']],
      [5, 'comes back for what was paid after it was emptied', ['scan', 'switch', 'less', 'more']],
      [-4, 'keeps a typed price', ['scan', 'type', 'switch']],
      [0, 'is replaced for nothing by a copy', ['scan', 'copy', 'switch']],
      [0, 'is replaced for nothing by a copy at a typed price', ['scan', 'type', 'copy', 'switch']],
      [0, 'is replaced for nothing by its serial number', ['scan', 'serial']],
      [0, 'is replaced for nothing when it is scanned last', ['scan', 'switch', 'scan']],
      [0, 'is replaced for nothing for a client chosen later', ['scan', 'serial', 'client']],
      [0, 'is so from a draft, too', ['scan', 'reopen', 'serial', 'client']],
      [-10, 'is sold when none comes back after all', ['scan', 'copy', 'switch', 'remove']],
    ])('comes to %d: it %s', (total, _case, steps) => {
      store = new LineStore(policy)
      store.addGoods([sampleRow({ serialnoEnable: 1 })])
      for (const step of steps) taps[step]()
      expect(store.sums.totalAmount).toBe(total)
    })
  })

  it('adds neither a scan nor a line that was emptied to the exchange', () => {
    const { store, bottle } = threeBottles(RETURN)
    store.setType(bottle, WHOLESALE)
    // The scan becomes a returned line of its own: -30 + 10 = -20, where adding to the exchange
    // would give -40. After removeGoods the type starts afresh as well, so one more bottle counts
    // +10.
    addScanned(store, { type: 'barcode', line: sampleLine({ type: REJECT }) })
    expect(store.sums.totalAmount).toBe(-20)
    store.removeGoods('A')
    store.stepQuantity(store.lineOfUnit('A')!, 1)
    expect(store.sums.totalAmount).toBe(10)
  })
})

describe('a purchase', () => {
  it.each([
    [false, 18],
    [true, 13.5],
  ])("takes a new supplier's prices for picked lines on request (%s)", (freshPrice, total) => {
    const { store } = threeBottles(PURCHASE)
    // The bottle is quoted 5 × 90% = 4.5, so three cost 13.5 if picked lines are refreshed and 18
    // if not. The box is not picked and takes 60 × 90% = 54 either way.
    store.setPricing(fromSupplier(90), ({ rate }) => ({ supplierPrice: 5 * rate }), freshPrice)
    expect([store.sums.totalAmount, store.lineOfUnit('A', 2)?.truePrice]).toEqual([total, 54])
  })

  it.each<[ScanType, Partial<OrderLine>]>([
    ['scale', { price: 6, truePrice: 6 }],
    ['serial', { rejectSerialNos: [{ serialNo: 'S1' }] }],
  ])('keeps one line a unit when a %s code is scanned', (type, scanned) => {
    const { store } = threeBottles(PURCHASE)
    addAsOwnLine(store, { type, line: sampleLine({ type: REJECT, ...scanned }) })
    const { rejectSerialNos } = scanned
    expect(store.lines).toMatchObject([{ quantity: 4, truePrice: 6, rejectSerialNos }])
  })

  it('splits no line, and names its own price', () => {
    const { store, bottle } = threeBottles(PURCHASE)
    // The bottle's quantity must be above 1 here, or splitLine would leave the line alone and
    // nothing would be refused.
    expect(store.splitLine(bottle)).toBe(ONE_LINE_A_UNIT)
    // load checks no limit, so the excessive price gets in and is refused only at the next step.
    store.load([sampleLine({ goodsSn: 'B', price: 1e9 })])
    expect(store.stepQuantity(store.lineOfUnit('B')!, 1)?.message).toMatch(/^采购价不可大于/)
  })
})

it.each([
  [SAMPLE_POLICY, 0],
  [RETURN, 1],
])(
  'leaves with a warehouse the serial numbers that were to come out of it (%#)',
  (policy, kept) => {
    // Depends on the serialnoEnable that threeBottles sets, as leaveWarehouse skips goods without
    // batches or serial numbers. A sale's S1 was to leave this warehouse and goes; a return's S1
    // is on goods that come in and stays.
    const { store, bottle } = threeBottles(policy)
    store.setSerialNos(bottle, [{ serialNo: 'S1' }])
    store.leaveWarehouse()
    const [line] = store.lines
    expect((line?.saleSerialNos ?? line?.rejectSerialNos ?? []).length).toBe(kept)
  },
)
