/*
 * Checks the rules of a running task: spreading and saving picks, sorting, building the rows,
 * totals and the query. Most tests share the six lines below, which are made so that each rule has
 * a case that sets it apart. The views are compared as one string of words, so a wrong order or a
 * wrong level shows at once.
 */
import { expect, test } from 'vitest'
import type { TaskLine } from '../types'
import { needsSharing, picksToSave, spread, steppedEach, stillPending, toggled } from './picks'
import { SEARCH_ITEMS, taskQuery } from './queries'
import { nextSort, sortedBy, UNSORTED } from './sorting'
import { locationText, shownLines, shownTotals, taskRows, type TaskView } from './taskViews'

const line = (id: number, orderSn: string, goodsSn: string, more: Partial<TaskLine>): TaskLine => ({
  id,
  relatedDtId: id,
  orderSn,
  clientName: '',
  goodsSn,
  goodsName: goodsSn,
  spuId: goodsSn.charCodeAt(0),
  storageLocationNames: [],
  pendingQuantity: 2,
  pickedQuantity: 0,
  ...more,
})
const onA = { storageLocationNames: ['A1'] }
/**
 * Tea waits in two orders and twice within X1, milk lies in two batches, rice is picked and no
 * longer pending, and X1 has no client name.
 */
const LINES = [
  line(1, 'X1', 'tea', { pendingQuantity: 3 }),
  line(2, 'X1', 'tea', {}),
  line(3, 'X2', 'milk', { clientName: '阿芳', batchId: 1, ...onA }),
  line(4, 'X2', 'milk', { clientName: '阿芳', batchId: 2, ...onA }),
  line(5, 'X3', 'tea', { clientName: '张丽', pickedQuantity: 1 }),
  line(6, 'X3', 'rice', {
    clientName: '张丽',
    pendingQuantity: 0,
    pickedQuantity: 4,
    storageLocationNames: ['B1'],
  }),
]
/**
 * The result follows the order of `LINES`, whatever the order of the ids.
 */
const of = (...ids: number[]) => LINES.filter(({ id }) => ids.includes(id))
const NONE = new Map<number, number>()

test.each([
  [4, { 1: 3, 2: 1 }],
  [3.3, { 1: 3, 2: 0.3 }],
  [99, { 1: 3, 2: 2 }],
  [-1, {}],
])('%d is spread over two lines of one SKU, the first first', (quantity, shares) => {
  expect(Object.fromEntries(spread(new Map([[2, 2]]), of(1, 2), quantity))).toEqual(shares)
})

test('each batch is stepped and saved by itself', () => {
  // The step gives each batch 1; then batch 2 alone is set to 2.
  const picks = spread(steppedEach(NONE, of(3, 4), 1), of(4), 2)
  expect(picksToSave(picks, LINES, 'order')).toMatchObject([
    { batchId: 1, unitId: null, relatedDtId: 3, quantity: 1 },
    { batchId: 2, unitId: null, relatedDtId: 4, quantity: 2 },
  ])
  // `JSON.stringify` leaves out undefined members, so a missing unit is absent by goods and null
  // by order.
  expect(JSON.stringify(picksToSave(picks, LINES, 'goods'))).not.toContain('unitId')
})

test('a box takes what is pending, and gives it back', () => {
  const ticked = toggled(new Map([[1, 1]]), of(5, 6))
  expect(Object.fromEntries(ticked)).toEqual({ 1: 1, 5: 2 })
  expect(Object.fromEntries(toggled(ticked, of(5, 6)))).toEqual({ 1: 1 })
})

test('of the picks those stay that an order still waits for', () => {
  const picks = new Map([1, 3, 6, 7].map((id) => [id, 3]))
  expect(Object.fromEntries(stillPending(picks, LINES))).toEqual({ 1: 3, 3: 2 })
})

test('only a part of what several orders wait for has to be shared out', () => {
  // Tea waits for 3 + 2 + 2 = 7, so 7 serves everyone, 0 leaves nothing to share, and 1 has to be
  // divided.
  expect([0, 1, 7].map((quantity) => needsSharing(of(1, 2, 5), quantity))).toEqual([
    false,
    true,
    false,
  ])
  expect(needsSharing(of(1, 2), 1)).toBe(false)
})

// Each word is one row, and a dot is a `sku` row: milk has two batches, so its goods row is
// followed by two dots. With no sort chosen X1 still comes last, as it has no client name.
test.each<[Partial<TaskView>, string]>([
  [{}, 'X2 milk · · X3 tea rice X1 tea'],
  [{ sort: { sortBy: 'clientName', sortType: 'desc' } }, 'X3 tea rice X2 milk · · X1 tea'],
  [{ viewType: 'location' }, 'X2 A1 milk · · X3 B1 rice 无库位 tea X1 无库位 tea'],
  [{ pickType: 'goods', sort: { sortBy: 'spuName', sortType: 'asc' } }, 'milk · · rice tea'],
  [
    { pickType: 'goods', viewType: 'location', sort: { sortBy: 'location', sortType: 'desc' } },
    'B1 rice A1 milk · · 无库位 tea',
  ],
])('the view %j', (view, expected) => {
  const rows = taskRows(LINES, {
    pickType: 'order',
    viewType: 'list',
    sort: UNSORTED,
    distanceTo: () => 0,
    ...view,
  })
  const words = rows.map(({ kind, line }) => {
    const { orderSn: order, goodsName } = line
    return { order, location: locationText(line), goods: goodsName, single: goodsName, sku: '·' }[
      kind
    ]
  })
  expect(words.join(' ')).toBe(expected)
  // Keys must be unique even where the same goods appear under several orders or locations.
  expect(new Set(rows.map(({ key }) => key)).size).toBe(rows.length)
})

test.each([
  ['all', { orderNum: 2, goodsCategoryNum: 3, goodsTotal: 11 }],
  ['unpicked', { orderNum: 2, goodsCategoryNum: 2, goodsTotal: 6 }],
  ['picked', { orderNum: 1, goodsCategoryNum: 2, goodsTotal: 5 }],
] as const)('what is shown under %s', (status, totals) => {
  expect(shownTotals(shownLines(LINES, new Set([3, 4, 5, 6]), status), status)).toEqual(totals)
})

test('a sort goes down, up and back, with what has no value last', () => {
  const down = nextSort(UNSORTED, 'distance')
  const up = nextSort(down, 'distance')
  // The third press returns to the input order, so undefined is first again. 0 is a value and is
  // sorted as one.
  const orders = [down, up, nextSort(up, 'distance')].map(({ sortType }) =>
    sortedBy([undefined, 0, 3], sortType, (distance) => distance),
  )
  expect(orders).toEqual([
    [3, 0, undefined],
    [0, 3, undefined],
    [undefined, 0, 3],
  ])
})

test('the search as the back end takes it', () => {
  // The offset fixes the moments, so the input does not depend on the time zone of the machine.
  const [begin, end] = ['08:15:30', '18:30:00'].map((time) =>
    Date.parse(`2026-03-02T${time}+08:00`),
  )
  expect(
    taskQuery({ period: { begin, end }, isAnonymous: true, status: 0 }, SEARCH_ITEMS[2], ' A1 '),
  ).toMatchObject({
    goodsSn: 'A1',
    goodsName: '',
    clientId: 0,
    status: '0',
    clientTagIds: null,
    businessTimeBegin: '2026-03-02 08:15:00',
    businessTimeEnd: '2026-03-02 18:31:00',
  })
})
