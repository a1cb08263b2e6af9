/*
 * Checks which objection, if any, meets a way of paying, given the other payment and the kind of
 * terminal.
 */
import { expect, it } from 'vitest'
import { type CombinedPay, newPayment, type PayWay } from './payments'
import { payWayObjection } from './payWays'

const pay = (amount: number, type: PayWay = 'cash', tradeStatus?: string): CombinedPay => ({
  ...newPayment(undefined),
  amount,
  type,
  tradeStatus,
})

// A second barpay is refused even at 0, and before the amount is looked at. Otherwise another
// payment of 0 does not count, so pos passes on a box terminal beside an empty barpay. Rows
// without a text expect undefined.
it.each<[PayWay, CombinedPay, CombinedPay | undefined, boolean, string?]>([
  ['barpay', pay(5), pay(5, 'pos'), false],
  ['barpay', pay(0), pay(0, 'barpay'), false, "组合收款不支持同时选择'扫码收款'"],
  ['barpay', pay(0), undefined, false, '使用扫码收款时实收金额须大于零！'],
  ['barpay', pay(5), pay(5, 'pos'), true, '盒子机器不支持扫码和POS同时支付'],
  ['pos', pay(-1), undefined, false, '实收金额不能小于等于0，无法使用POS收款'],
  ['pos', pay(5), pay(5, 'pos'), false, '不能重复选择POS刷卡支付'],
  ['pos', pay(5), pay(0, 'barpay'), true],
  ['cash', pay(5, 'barpay', 'success'), undefined, false, '已收款不能修改'],
  ['cash', pay(5, 'pos'), pay(5, 'barpay'), true],
])('case %#: the way %s', (way, payment, other, isBoxTerminal, objection) => {
  expect(payWayObjection(way, payment, other, isBoxTerminal)).toBe(objection)
})
