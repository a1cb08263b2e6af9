/*
 * Checks how rows sent by the cloud become rows with settled names, prices, stocks and units,
 * mostly where a field is empty, sent as text or at odds with another. The tests are plain calls
 * without shared state, so they can run in any order.
 */
import { expect, test } from 'vitest'
import { toFoundItem, toSavedRow, toUnitRow, toUnitRows } from './wire'

test('without the list of units, a box still holds bottles and not boxes', () => {
  const rows = toUnitRows([
    { goodId: 1, unitName: '箱', rate: 24 },
    { goodId: 1, unitName: '瓶', rate: 1 },
    { goodId: 2, unitName: '箱', rate: 6 },
  ])
  // The row with rate 1 counts as the main unit and lends its name to the box of 24. Goods 2 come
  // without such a row, so their main unit stays unnamed.
  expect(rows.map((row) => row.mainUnitName)).toEqual(['瓶', '瓶', ''])
})

test('the stock of a box is that of its bottles, whichever row comes first', () => {
  const rows = toUnitRows([
    { goodId: 1, rate: 10, number: 10 },
    { goodId: 1, rate: 1, number: 100 },
  ])
  expect(rows.map((row) => [row.number, row.availableNumber])).toEqual(Array(2).fill([100, 100]))
})

test.each([
  [0, 0],
  ['7', 7],
  ['无', undefined],
  [null, undefined],
])('a stock that is sent as %s is read as %s', (sent, number) => {
  // `Number(null)` is 0, so a null has to be dropped before the figure is read, or unknown stock
  // would pass for none.
  expect(toUnitRow({ number: sent })).toMatchObject({ number, availableNumber: number })
})

// The first filled price wins, in the order tradePrice, thisTradePrice, price. Zero counts as
// filled, but null and empty text do not.
test.each([
  [{ tradePrice: 5, thisTradePrice: 6, price: 7 }, 5],
  [{ tradePrice: 0, price: 7 }, 0],
  [{ tradePrice: null, thisTradePrice: '6.50', price: 7 }, 6.5],
  [{ tradePrice: '', price: '7' }, 7],
  [{ factoryPrice: 3 }, 0],
])('goods that come with %o are sold for %s', (sent, tradePrice) => {
  expect(toUnitRow(sent)).toMatchObject({ tradePrice })
})

test('what a saved line was charged at is not what its goods are sold for', () => {
  const line = { goodName: '矿泉水', imgUrl: '', price: 12 }
  expect(toSavedRow(line)).toMatchObject({ name: '矿泉水', tradePrice: 0 })
})

test.each([
  { goodName: '矿泉水' },
  { name: '', goodName: '矿泉水' },
  { name: '矿泉水', goodName: '水' },
])('goods that come with %o are called 矿泉水', (sent) => {
  expect([toUnitRow(sent).name, toFoundItem(sent).spu.name]).toEqual(['矿泉水', '矿泉水'])
})

test('a goods item knows the units that its stock is told in', () => {
  const unitInfoList = [
    { unitName: '瓶', rate: 1, main: '1' },
    { unitName: '箱', rate: 12, main: '0' },
    { unitName: '托' },
  ]
  const bottle = { unitName: '瓶', rate: 1 }
  // 托 has no rate, so stock cannot be converted into it and it is left out.
  expect(toFoundItem({ unitInfoList }).spu.unitList).toEqual([bottle, { unitName: '箱', rate: 12 }])
  expect(toFoundItem({ unit: '瓶' }).spu.unitList).toEqual([bottle])
})

test.each(['短袖T恤', '短袖T恤 红色/M', '短袖T恤（M，红色）'])(
  'a SKU called %s tells its specs',
  (name) => {
    const [size, colour] = [
      { pid: 2, vname: 'M' },
      { pid: 1, vname: '红色' },
    ]
    const { name: shown } = toUnitRow({ name, skuProperty: JSON.stringify([size, colour]) })
    // A name that already holds both values, in either order, gets nothing appended.
    expect(shown).toBe(name === '短袖T恤' ? '短袖T恤 红色/M' : name)
  },
)
