/*
 * Feeds small replies to toOrderDetail and checks what it fills in or works out: the place of a
 * line, its unit and direction, the members of a payment, the shop orders behind a sale, and what
 * receipts have settled.
 */
import { expect, test } from 'vitest'
import { toOrderDetail } from './orderWire'
import { isFromShop } from './rules/savedOrders'
import { shopOrdersOf } from './shopOrderLink'

/**
 * An `order` in the reply replaces the default one whole, so such a case has only the members it
 * names and the blanks for the rest.
 */
function detailOf(reply: object, itemType = 1) {
  const order = { id: 1, ordersSn: 'XS1', state: 2, depotId: 7, trueTotalAmount: 50 } as const
  return toOrderDetail({ order, ...reply }, itemType, { staff: new Map(), accountItems: [] })
}

const place = (storehouseId: number, name: string) => ({
  storehouseId,
  storageLocationNames: [name],
})

// The order's warehouse is 7: of A1, A2 and B1 the last one there is A2. With B1 alone, or no
// places, the line's own name stands.
test.each([
  [[place(7, 'A1'), place(7, 'A2'), place(8, 'B1')], 'A2'],
  [[place(8, 'B1')], '门口'],
  [null, '门口'],
])('a line is found at the last of %j in the order’s warehouse', (storageLocations, name) => {
  const { orderGood } = detailOf({ orderGood: [{ storageLocations, storageLocationName: '门口' }] })
  expect(orderGood[0]?.storageLocationName).toBe(name)
})

test('a box is not taken for the main unit, and a payment has all its members', () => {
  const detail = detailOf({
    orderGood: [{ rate: 24, main: null }, { rate: 1 }],
    saleCombinedPays: [{ amount: 20, accountName: null }],
  })
  expect(detail.orderGood.map((line) => line.main)).toEqual([0, 1])
  expect(detail.saleCombinedPays).toMatchObject([{ amount: 20, accountName: '', type: 'cash' }])
})

// The line with type 1 keeps it in a return too, as goods going the other way in an exchange do.
test.each([1, 2])(
  'in an order of kind %i, a line that does not tell its way goes that way',
  (kind) => {
    const { orderGood } = detailOf({ orderGood: [{}, { type: null }, { type: 1 }] }, kind)
    expect(orderGood.map((line) => line.type)).toEqual([kind, kind, 1])
  },
)

test.each([
  ['one order', { preOrdersType: 1, preOrdersSn: 'WD1' }, [], ['WD1']],
  ['several merged orders', {}, ['WD1', 'WD2'], ['WD1', 'WD2']],
  ['none', {}, [], []],
])(
  'a sale that was made from %s of the shop is known as such',
  (_from, order, merged, expected) => {
    const memberOrdersRelationshipList = merged.map((memberOrdersSn) => ({ memberOrdersSn }))
    const detail = detailOf({ order, memberOrdersRelationshipList })
    expect(isFromShop(detail.order)).toBe(expected.length > 0)
    expect(shopOrdersOf(detail.order)).toEqual(expected)
  },
)

// Each row gives the amount paid, the remainder the cloud tells and the sum settled, for a total
// of 50. Paid 20 leaves 30 open; with 10 remaining, receipts have settled 20. Paid 70 leaves -20
// open, and the result stays at 0.
test.each([
  ['what is left', 20, 10, 20],
  ['what was paid too much', 70, -20, 0],
  ['that nothing is left, as too much was paid', 70, 0, 0],
  ['nothing of it', 70, undefined, 0],
])('where the cloud tells %s, receipts have settled no more than was open', (...figures) => {
  const [, amount, receiptRemain, settled] = figures
  const saleCombinedPays = [{ amount }]
  const order = { state: 2, trueTotalAmount: 50, receiptRemain }
  expect(detailOf({ order, saleCombinedPays }).order.receiptFinished).toBe(settled)
})
