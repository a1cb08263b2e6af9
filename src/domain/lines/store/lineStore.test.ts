/*
 * Exercises `LineStore` from outside: goods are offered or loaded, lines are changed through its
 * methods, and the answers, lines, sums and `revision` are compared. An accepted change answers
 * undefined and a refused one a `Refusal`. `storeWith` sets up the usual goods, at 10 a bottle and
 * 100 a box. Tests go on passing the line they got at the start, so it has to keep standing for
 * the store's present line after changes. The last test mounts a small Vue app to count redraws.
 */
import { describe, expect, it } from 'vitest'
import { createApp, h, nextTick } from 'vue'
import { type Answer, LineStore } from './lineStore'
import { GOODS_MAX_NUMBER, type LinePolicy } from '../rules/policy'
import { BELOW_STORED_OUT, DRAFT_LINE_STAYS, STORED_OUT_STAYS } from '../rules/quantities'
import { knownPrice } from '../rules/lines'
import { SAMPLE_BOX, SAMPLE_POLICY, sampleLine, sampleRow } from '../rules/sampleGoods'
import type { GoodsEntry, OrderLine, Refusal } from '../rules/types'

/** Goods A in bottles and boxes of 12, and goods B. */
function storeWith(policy: Partial<LinePolicy> = {}, saved: OrderLine[] = []) {
  // Gifts are switched on here for the tests that need them; `policy` comes last so that a test
  // can override this.
  const store = new LineStore({ ...SAMPLE_POLICY, isSaleSetGift: true, ...policy })
  store.load(saved)
  // The box is offered before the bottle, yet lists of A show the bottle first: the order of
  // arrival does not decide the order of units.
  store.addGoods([sampleRow(SAMPLE_BOX), sampleRow(), sampleRow({ goodsSn: 'B', spuId: 2 })])
  const bottle = store.lineOfUnit('A')!
  return { store, bottle, box: store.lineOfUnit('A', 2)!, other: store.lineOfUnit('B')! }
}

/**
 * Includes lines at 0, which are on offer but not picked; 赠 marks a gift.
 */
const linesOfA = (store: LineStore) =>
  store
    .entryOf('A')!
    .unitList.map((line) => `${line.quantity}${line.unitName}${line.isGift ? '赠' : ''}`)
const pickedGoods = (store: LineStore) => store.entries.map((entry) => entry.goodsSn)

describe('picking', () => {
  it('keeps goods in their order of entry, and puts goods that come back at the end', () => {
    const { store, bottle, other } = storeWith()
    // 0.509 is taken as 0.5, which with one of B makes 1.5. The later step of -1 then ends at 0
    // rather than at -0.5.
    store.setQuantity(bottle, '0.509')
    store.stepQuantity(other, 1)
    expect(store.sums).toMatchObject({ lineCount: 2, totalQuantity: 1.5, totalAmount: 15 })
    store.stepQuantity(bottle, -1)
    expect([pickedGoods(store), linesOfA(store)]).toEqual([['B'], ['0瓶', '0箱']])
    store.stepQuantity(bottle, 1)
    expect(pickedGoods(store)).toEqual(['B', 'A'])
  })

  it('forgets price, batch and remark of a deleted line, but not of one stepped down to 0', () => {
    const own = { truePrice: 7, batch: { batchSn: 'B1' }, remark: '送样' }
    const milk = sampleLine({ batchEnable: 1, price: 7, ...own })
    const { store } = storeWith({}, [milk])
    store.stepQuantity(milk, -1)
    store.stepQuantity(milk, 1)
    // Matching against an array also checks its length, so exactly one line may be picked here.
    expect(store.lines).toMatchObject([own])
    store.removeLine(milk)
    store.stepQuantity(milk, 1)
    expect(store.lines).toMatchObject([{ truePrice: 10, batch: undefined, remark: '' }])
  })

  it('never lets a later page replace picked lines', () => {
    const { store, bottle } = storeWith()
    store.stepQuantity(bottle, 2)
    // Had the new price of 99 reached the picked line, the total would be 198 instead of 20.
    store.addGoods([sampleRow({ tradePrice: 99 })])
    expect([linesOfA(store), store.sums.totalAmount]).toEqual([['2瓶', '0箱'], 20])
  })

  it('adds rounded line amounts: 13.95 and 3 × 5.99 at discount 10 come to 3.20', () => {
    const { store, bottle, other } = storeWith()
    store.setQuantity(bottle, 1)
    store.enter(bottle, 'price', '13.95')
    store.setQuantity(other, 3)
    store.enter(other, 'price', '5.99')
    store.setOrderDiscount('10')
    // The lines come to 1.395 and 1.797, rounded to 1.40 and 1.80. Rounding only their sum, 3.192,
    // would give 3.19.
    expect(store.sums.totalAmount).toBe(3.2)
    // The box was never picked, so the discount for the order passes it by.
    expect(store.lineOfUnit('A', 2)!.discount).toBe(100)
  })

  it.each(['0', '', '-50'])(
    'changes nothing at a discount of "%s" for the whole order',
    (typed) => {
      const { store, bottle } = storeWith()
      store.setQuantity(bottle, 1)
      // A valid discount is set first, so that 8 shows the earlier one surviving, not merely a
      // fallback to 100.
      store.setOrderDiscount('80')
      store.setOrderDiscount(typed)
      expect(store.sums.totalAmount).toBe(8)
    },
  )

  it('gives one price to the lines of a unit and one discount to all of a SKU, but none to later ones', () => {
    const { store, bottle, box } = storeWith()
    const prices = () => store.lines.map((line) => [line.price, line.discount, line.truePrice])
    store.setQuantity(bottle, 1)
    store.setCommonPrice(bottle, { price: 7, discount: 90 })
    store.setQuantity(box, 1)
    expect(prices()).toEqual([
      [7, 90, 6.3],
      [100, 100, 100],
    ])
    // The box keeps its price of 100, as it is another unit, but takes the discount of 50 because
    // it is picked by now.
    store.setCommonPrice(bottle, { price: 8, discount: 50 })
    expect(prices()).toEqual([
      [8, 50, 4],
      [100, 50, 50],
    ])
  })

  it('makes up no price for another unit that has none', () => {
    // Only the main unit gets a price. The box must stay without one after the discount, since
    // half of an unknown price is not 0.
    const quote = ({ main, tradePrice }: OrderLine) => ({
      price: main ? tradePrice : undefined,
      discount: 100,
    })
    const { store, bottle, box } = storeWith({ pricing: { quote } })
    store.setQuantity(bottle, 1)
    store.setQuantity(box, 1)
    store.setCommonPrice(bottle, { price: 8, discount: 50 })
    expect(store.lines.map(knownPrice)).toEqual([4, undefined])
  })

  it('stops a step at the largest quantity, and refuses more when it is typed', () => {
    const { NINTH } = GOODS_MAX_NUMBER
    const { store, bottle } = storeWith()
    // A full step would pass the limit by 0.5, so it ends at the limit; the typed number is
    // refused and leaves that quantity alone.
    store.setQuantity(bottle, NINTH - 0.5)
    store.stepQuantity(bottle, 1)
    expect(store.setQuantity(bottle, NINTH + 1)?.message).toBe(`数量不可大于${NINTH}`)
    expect(store.sums.totalQuantity).toBe(NINTH)
  })

  it('refuses new goods in a full order, but not a split or another unit', () => {
    // The limit counts goods, not lines: A ends up with three lines under a limit of 1.
    const { store, bottle, box, other } = storeWith({ limitNum: 1 })
    store.setQuantity(bottle, 2)
    expect(store.stepQuantity(other, 1)?.message).toBe('单据中的商品条数已超出1条的限制！')
    expect([store.splitLine(bottle), store.stepQuantity(box, 1)]).toEqual([undefined, undefined])
    expect(store.sums.lineCount).toBe(3)
  })

  it('counts goods once in each first-level category, and SKUs under their goods item', () => {
    const { store, bottle } = storeWith()
    store.addGoods([sampleRow({ goodsSn: 'C', categoryIds: [11, 12, 21] })])
    store.setQuantity(store.lineOfUnit('C')!, 3)
    store.setQuantity(bottle, 2)
    // Dividing by 10 stands in for the category tree: 11 and 12 both lead to 1, so the 3 of C
    // count there once. A has no category and falls under -1, a key that goes away when A is
    // emptied.
    const counts = () => Object.fromEntries(store.categoryCounts((id) => Math.floor(id / 10)))
    expect(counts()).toEqual({ 1: 3, 2: 3, [-1]: 2 })
    expect(store.quantityOfSpu(1)).toBe(5)
    store.setQuantity(bottle, 0)
    expect(counts()).toEqual({ 1: 3, 2: 3 })
  })

  // The largest unit is filled first: 30 is 2 boxes of 12 and 6 bottles. The 5 bottles from before
  // are replaced, not added to, and text that is no number counts as 0.
  it.each([
    ['30', ['6瓶', '2箱']],
    ['24', ['0瓶', '2箱']],
    ['12.5', ['0.5瓶', '1箱']],
    ['abc', ['0瓶', '0箱']],
  ])('spreads a total of %s into %j', (total, expected) => {
    const { store, bottle } = storeWith()
    store.setQuantity(bottle, 5)
    store.spreadTotal('A', total)
    expect(linesOfA(store)).toEqual(expected)
  })
})

describe('gifts and splits', () => {
  it('splits one unit off, gives it away, and adds further taps to the paid line', () => {
    const { store, bottle } = storeWith()
    store.setQuantity(bottle, 3)
    store.splitLine(bottle)
    // `bottle` is the old line, now at 2, so those two become the gift. `lineOfUnit` then finds
    // the paid line of 1, which the step raises to 2.
    store.setGoodsToGift(bottle, true)
    store.stepQuantity(store.lineOfUnit('A')!, 1)
    expect([linesOfA(store), store.sums.totalAmount]).toEqual([['2瓶赠', '2瓶', '0箱'], 20])
    store.setGoodsToGift(bottle, false)
    expect(store.sums.totalAmount).toBe(40)
    // Another line of the same unit remains, so the emptied one disappears instead of staying on
    // offer at 0.
    store.setQuantity(bottle, 0)
    expect(linesOfA(store)).toEqual(['2瓶', '0箱'])
  })

  // A line at 0 stays on offer and can be picked again, so a gift mark left on it would make the
  // next bottle free.
  it.each<[string, (store: LineStore, line: OrderLine) => Answer]>([
    ['a step', (store, line) => store.stepQuantity(line, -1)],
    ['a spread', (store) => store.spreadTotal('A', 0)],
    ['deleting the line', (store, line) => store.removeLine(line)],
    ['deleting the goods', (store) => store.removeGoods('A')],
  ])('takes the marks of a gift and of a saved price off a line emptied by %s', (_, empty) => {
    const { store, bottle } = storeWith({}, [sampleLine({ quantity: 1, notRefreshPrice: true })])
    store.setGoodsToGift(bottle, true)
    empty(store, bottle)
    store.stepQuantity(bottle, 1)
    expect([linesOfA(store), store.sums.totalAmount]).toEqual([['1瓶', '0箱'], 10])
    expect(store.lines).toMatchObject([{ notRefreshPrice: false }])
  })

  it('leaves the saved id, stored-out quantity and serial numbers with the old line', () => {
    // These belong to one saved line; copied to the new one, the stored-out unit and the serial
    // number would count twice.
    const ties = { orderGoodsId: 1, outUnitNumber: 1, saleSerialNos: [{ serialNo: 'S1' }] }
    const { store, bottle } = storeWith({}, [sampleLine({ quantity: 3, ...ties })])
    store.splitLine(bottle)
    const [old, fresh] = store.lines
    expect(old).toMatchObject({ quantity: 2, ...ties })
    expect([fresh?.orderGoodsId, fresh?.outUnitNumber, fresh?.saleSerialNos]).toEqual(
      Array(3).fill(undefined),
    )
  })
})

describe('a saved order', () => {
  type Way = [string, (store: LineStore, line: OrderLine) => Answer, Refusal]

  // The spread is refused although the total rises from 4 to 13: it would leave 1 bottle beside a
  // box, below the 4 stored out.
  it.each<Way>([
    ['a step', (store, line) => store.stepQuantity(line, -1), BELOW_STORED_OUT],
    ['a typed quantity', (store, line) => store.setQuantity(line, 0), BELOW_STORED_OUT],
    ['a spread', (store) => store.spreadTotal('A', 13), BELOW_STORED_OUT],
    ['a split', (store, line) => store.splitLine(line), BELOW_STORED_OUT],
    ['deleting the line', (store, line) => store.removeLine(line), STORED_OUT_STAYS],
    ['deleting the goods', (store) => store.removeGoods('A'), STORED_OUT_STAYS],
  ])('keeps what is stored out against %s', (_, lower, refusal) => {
    const { store, bottle } = storeWith({}, [sampleLine({ quantity: 4, outUnitNumber: 4 })])
    expect(lower(store, bottle)).toBe(refusal)
    expect(linesOfA(store)).toEqual(['4瓶', '0箱'])
  })

  it('keeps the lines of a draft from a user without the right, but not later ones', () => {
    const { store, bottle, other } = storeWith({ mayDeleteDraftLines: false })
    store.setQuantity(bottle, 2)
    store.markAsDraftLines()
    store.setQuantity(other, 1)
    // Lowering a draft line from 2 to 1 is allowed; what is refused below is emptying it, also by
    // a spread of 12 that would turn it into a box.
    expect([store.stepQuantity(bottle, -1), store.removeGoods('B')]).toEqual([undefined, undefined])
    for (const answer of [
      store.stepQuantity(bottle, -1),
      store.spreadTotal('A', 12),
      store.removeGoods('A'),
    ]) {
      expect(answer).toBe(DRAFT_LINE_STAYS)
    }
    expect(store.lines).toMatchObject([{ quantity: 1 }])
  })

  it('comes back from a backup in place of the goods on offer', () => {
    const { store, bottle, box } = storeWith()
    store.setQuantity(box, 2)
    store.setQuantity(bottle, 1)
    const restored = storeWith().store
    // The round trip through JSON shows that a backup needs nothing but plain data.
    restored.load(JSON.parse(JSON.stringify(store.entries.flatMap((entry) => entry.unitList))))
    expect([linesOfA(restored), restored.sums]).toEqual([['1瓶', '2箱'], store.sums])
  })

  it('does not count as changed when its stock, further units or prices on offer arrive', () => {
    const store = new LineStore(SAMPLE_POLICY)
    store.load([sampleLine()])
    // This copies the number, so it keeps the earlier state for comparison.
    const { revision } = store
    store.addGoods([sampleRow(SAMPLE_BOX)])
    store.refreshStock([sampleRow({ number: 7.129 })])
    store.setPricing({ quote: () => ({ price: 9, discount: 100 }) }, () => ({ tradePrice: 9 }))
    expect([store.revision, store.entryOf('A')?.number]).toEqual([revision, 7.12])
    store.setRemark(store.lines[0]!, '要冰的')
    expect(store.revision).toBe(revision + 1)
  })

  it('counts as changed once a date of its batch is corrected', () => {
    const store = new LineStore(SAMPLE_POLICY)
    const batch = { batchSn: 'B1', produceDate: 1, expireDate: 9 }
    store.load([sampleLine({ batchEnable: 1, batch })])
    const { revision } = store
    // The number in stock of a batch is not part of what a save sends, unlike its dates.
    store.setBatch(store.lines[0]!, { ...batch, batchSnNumber: 3 })
    expect(store.revision).toBe(revision)
    store.setBatch(store.lines[0]!, { ...batch, expireDate: 10 })
    expect(store.revision).toBe(revision + 1)
  })
})

it('draws only one row and the sums again when one of 1,000 quantities changes', async () => {
  const store = new LineStore(SAMPLE_POLICY)
  store.load(
    Array.from({ length: 1000 }, (_, at) => sampleLine({ goodsSn: `G${at}`, timeStamp: at })),
  )
  const drawn: string[] = []
  function draw(name: string, text: unknown) {
    drawn.push(name)
    return h('p', String(text))
  }
  // Each row reads only its own entry, and `Order` only the list, so Vue can redraw one without
  // the others.
  const Row = ({ entry }: { entry: GoodsEntry }) => draw(entry.goodsSn, entry.unitList[0]?.quantity)
  const Sums = () => draw('sums', store.sums.totalAmount)
  function Order() {
    drawn.push('list')
    return [h(Sums), store.entries.map((entry) => h(Row, { key: entry.goodsSn, entry }))]
  }
  const page = document.createElement('div')
  createApp(Order).mount(page)
  // Forgets the first drawing; changes are then drawn together by the next tick.
  drawn.length = 0

  store.stepQuantity(store.lineOfUnit('G500')!, 1)
  await nextTick()
  expect(drawn).toEqual(['sums', 'G500'])
  // The sums are the first paragraph: 999 lines at 10 and one at 20 make 10010.
  expect(page.querySelector('p')?.textContent).toBe('10010')
})
