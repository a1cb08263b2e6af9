/*
 * Checks how stored orders are read back: their totals, which payments have really come in, what
 * is still open or waiting, and which store-outs to ask about. The rules are called on small
 * literal objects and share no state, so the tables can be read in any order. The payment
 * constants serve the moneyIn cases, where the same payment counts or not depending on the order's
 * state and origin.
 */
import { expect, it } from 'vitest'
import { getTotalAmount } from '@/domain/documents/rules/savedDocuments'
import {
  askedFor,
  settledSince,
  waitingStatus,
  hasRepeatedUnit,
  moneyIn,
  saleReturnCalcTotalAmount,
  storeOutsToRevoke,
} from './savedOrders'
import type { CombinedPay } from '@/domain/documents/rules/payments'
import {
  getAllPayAmount,
  getCombinedPayType,
  isPartlyPaid,
} from '@/domain/documents/rules/onlinePays'

// A negative total counts by its size, so 100 + 5 - 0.5 gives 104.5. The second row needs exact
// sums, as plain floats make 0.1 + 0.2 slightly more than 0.3.
it.each([
  [{ trueTotalAmount: -100, otherCost: 5, wipeZero: 0.5 }, 104.5],
  [{ trueTotalAmount: 0.1, otherCost: 0.2 }, 0.3],
])('%o comes to %s', (order, amount) => {
  expect(getTotalAmount(order)).toBe(amount)
})

// Each line is rounded before adding: 3.33 × 0.333 is 1.10889, so 1.11, and two of them make 2.22.
// Quantities are not rounded.
it('sums what came back apart from what was given in exchange', () => {
  const lines = [
    { type: 2, truePrice: 3.33, unitQuantity: 0.333 },
    { type: 2, truePrice: 3.33, unitQuantity: 0.333 },
    { type: 1, truePrice: 10, unitQuantity: 2 },
  ] as const
  expect(saleReturnCalcTotalAmount(lines, 2)).toEqual({
    returnTotalQuantity: 0.666,
    returnTotalAmount: 2.22,
    saleTotalQuantity: 2,
    saleTotalAmount: 20,
  })
})

const paid = (payType: string, tradeStatus = 'success') => ({ payType, tradeStatus, amount: 10 })

// Partly paid means that some payments were collected online and others were not. Cash does not
// count as collected, even with the status 'success', and neither does a failed online payment.
it.each([
  [[paid('wxpayScanPay'), paid('cash')], true, 10],
  [[paid('pos'), paid('alipayBarPay', 'failed')], true, 10],
  [[paid('pos'), paid('alipayBarPay')], false, 20],
  [[paid('cash')], false, 0],
])('a draft with %j is partly paid: %s', (pays, isPartly, amount) => {
  expect([isPartlyPaid(pays), getAllPayAmount(pays)]).toEqual([isPartly, amount])
})

const CASH: CombinedPay = {
  accountId: 1,
  accountName: '现金',
  type: 'cash',
  amount: 10,
  combinedSn: '',
}
/**
 * Only planned: without a payType and tradeStatus, a draft does not count it as money that has
 * come in.
 */
const SCAN: CombinedPay = { ...CASH, type: 'barpay' }
const SCANNED: CombinedPay = { ...SCAN, payType: 'wxpayScanPay', tradeStatus: 'success' }

// A sale hands back its stored alreadyPaid, while a draft ignores it and adds up what has come in,
// giving undefined rather than 0 when that is nothing.
it.each([
  ['a sale', { state: 2, alreadyPaid: 20 }, [CASH, SCAN], [CASH, SCAN], 20],
  ['a draft', { state: 1, alreadyPaid: 20 }, [CASH, SCAN], [], undefined],
  ['a draft paid in part', { state: 1, alreadyPaid: 20 }, [CASH, SCANNED], [SCANNED], 10],
  ['a draft of shop orders', { state: 1, preOrdersType: 1 }, [CASH, SCAN], [CASH], 10],
])('of %s only what has come in is paid', (_, order, pays, come, sum) => {
  const money = moneyIn(order, pays)
  expect(money.pays).toMatchObject(come)
  expect([money.pays.length, money.alreadyPaid]).toEqual([come.length, sum])
})

it('names a payment by its way', () => {
  const labels = ['cash', 'pos', 'other'].map((payType) => getCombinedPayType({ payType }))
  expect(labels).toEqual(['收款金额', 'POS支付', '支付金额'])
})

// One receipt or after-sales document is enough to ask about no store-out, while an empty list
// counts as none.
it.each([
  [{ outSnList: ['CK1'], receiptSnList: [] }, ['CK1']],
  [{ outSnList: ['CK1'], receiptSnList: ['SK1'] }, []],
  [{ outSnList: ['CK1'], afterSalesSn: ['XT1'] }, []],
  [undefined, []],
])('with the related documents %j the user is asked about %j', (related, asked) => {
  expect(storeOutsToRevoke(related)).toEqual(asked)
})

// The copy is a separate object, so lines must match by goods and unit and not by identity.
it('finds lines that repeat a unit, but not other units of the same goods', () => {
  const piece = { goodsSn: 'A', unitId: 1 }
  expect(hasRepeatedUnit([piece, { ...piece }])).toBe(true)
  expect(hasRepeatedUnit([piece, { ...piece, unitId: 2 }])).toBe(false)
})

// An unknown quantity out counts as 0. One line still waiting is enough for a status, and its text
// depends on whether anything has left.
it.each([
  [2, 'true', [undefined, 0], '待出库'],
  [2, 'true', [2, 0], '部分出库'],
  [2, 'true', [2, 2], undefined],
  [2, 'false', [0, 0], undefined],
  [9, 'true', [0, 0], undefined],
] as const)('state %s, linked %s, with %j of 2 stored out: %s', (state, linked, out, text) => {
  const orderGood = out.map((outUnitNumber) => ({ unitQuantity: 2, outUnitNumber }))
  expect(waitingStatus({ order: { state, isAssociationWout: linked }, orderGood })?.text).toBe(text)
})

// The stored alreadyPaid of 10 counts only when there are no payments: 195 - 10 - 95 is 90. A
// listed payment of 0 replaces it, so with -28 open the result is 195 + 28 = 223.
it.each([
  [[], 95, 90],
  [[0], 195, 0],
  [[0], -28, 223],
  [[20, 30.5], 144.5, 0],
  [[200], 0, 0],
])('of 195, with %j paid and %s open, receipts have settled %s', (paid, open, settled) => {
  const order = { trueTotalAmount: 195, otherCost: 0, wipeZero: 0, alreadyPaid: 10 }
  const saleCombinedPays = paid.map((amount) => ({ amount }))
  expect(settledSince({ order, saleCombinedPays }, open)).toBe(settled)
})

// A list showing 100 with 60 owed in all asks for 60 and has 40 covered. An unknown balance sets
// no limit, and a negative amount passes through unchanged.
it.each([
  ['is open', 100, 300, 100, 100, 0],
  ['her balance has left, on a list that tells of it', 60, 60, 100, 60, 40],
  ['her balance has left, on a list that does not', 100, 60, 100, 60, 40],
  ['receipts have left, which only the list tells', 70, 300, undefined, 70, 0],
  ['is open while her balance is unknown', 100, undefined, 100, 100, 0],
  ['the shop owes her', -20, -20, -20, -20, 0],
])('an order asks for what %s', (_, listed, owedInAll, left, owed, covered) => {
  expect(askedFor(listed, owedInAll, left)).toMatchObject({ owed, covered })
})
