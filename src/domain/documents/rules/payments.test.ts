/*
 * Checks the rules for at most two payments on an order: how a wanted total is spread over them,
 * which ones must not change, and what is sent to the back end and taken over from its answer.
 * Small factories build the payments, and the results are mostly compared as lists of amounts in
 * their order. The last part tests the checks before a save.
 */
import { describe, expect, it } from 'vitest'
import { accountsOfStore } from '@/domain/accounts/rules/accounts'
import type { SettlementAccount } from '@/domain/accounts/types'
import {
  type CombinedPay,
  getCombinedPays,
  payDifference,
  payByFirst,
  staysAsIs,
  updateCombinedSn,
  withOfferedAccounts,
  withPrepaid,
} from './payments'
import { stillToCollect } from './payWays'
import { checkBasicIsEmpty, type OrderBasics, passesDebtLimit } from './saveChecks'

const cash = (amount: number, accountId: CombinedPay['accountId'] = 1): CombinedPay => ({
  accountId,
  accountName: '',
  type: 'cash',
  amount,
  combinedSn: '',
})
/**
 * Success without payType 'cash' makes isCollected true, so its 30 has to survive whatever total
 * is wanted.
 */
const collected: CombinedPay = { ...cash(30, 2), type: 'barpay', tradeStatus: 'success' }
const amountsOf = (payments: CombinedPay[]) => payments.map(({ amount }) => amount)

describe('payments', () => {
  // Collected money counts first: 30.1 leaves 0.1 for the other payment, and 20 leaves it 0 rather
  // than a negative amount.
  it.each([
    [[cash(60), cash(40)], 250, [250, 0]],
    [[collected, cash(0)], 30.1, [30, 0.1]],
    [[collected, cash(5)], 20, [30, 0]],
  ])('pays what is wanted with the first payment that can change', (payments, wanted, amounts) => {
    expect(amountsOf(payByFirst(payments, wanted))).toEqual(amounts)
  })

  // For 20.1 out of 30 + 28, 37.9 has to go: the first gives its 30 and the second the other 7.9.
  // A success with payType 'cash' is not collected, so it can still drop to 20.
  it.each([
    [[cash(30), cash(28)], 51.5, [23.5, 28]],
    [[cash(30), cash(28)], 20.1, [0, 20.1]],
    [[collected, cash(28)], 64.5, [30, 34.5]],
    [[{ ...cash(30), payType: 'cash', tradeStatus: 'success' }], 20, [20]],
    [[collected, cash(28)], 20, [30, 0]],
  ])('changes no more of what was paid than it must', (payments, wanted, amounts) => {
    expect(amountsOf(payDifference(payments, wanted))).toEqual(amounts)
  })

  it('takes no scan or card that still waits for its money for what a buyer has paid', () => {
    const scan: CombinedPay = {
      ...cash(18),
      type: 'barpay',
      payType: 'cash',
      tradeStatus: 'success',
    }
    // Only the 34 gets marked: the scan is not of type 'cash', and the last payment has no amount.
    const stored = withPrepaid([cash(34), scan, cash(0)])
    expect(amountsOf(stored.filter(staysAsIs))).toEqual([34])
    expect(amountsOf(stillToCollect(stored))).toEqual([18])
  })

  it('sends the payments with money, and gives each its own number back', () => {
    const payments = [cash(0), cash(40, 2)]
    expect(amountsOf(getCombinedPays(payments))).toEqual([40])
    expect(amountsOf(getCombinedPays([cash(0), cash(0)]))).toEqual([0])
    // Numbers are matched by place among the payments sent. The empty first one was not sent and
    // gets '', so 'P2' belongs to the second.
    const numbered = updateCombinedSn(payments, [{ ...cash(40, 2), combinedSn: 'P2' }])
    expect(numbered.map(({ combinedSn }) => combinedSn)).toEqual(['', 'P2'])
    expect(updateCombinedSn(numbered, [])).toEqual(numbered)
  })

  it.each([
    [0, [1, 2]],
    [2, [2, 2]],
    [3, ['', '']],
  ])('keeps only accounts that shop %i can use', (storeId, accountIds) => {
    // Each account belongs to the shop with its own id, so shop 3 has none and the payments end up
    // with an empty account.
    const accounts = [1, 2].map((id): SettlementAccount => ({
      id,
      storeId: id,
      name: '',
      accountType: 1,
      status: 1,
      showOrder: 0,
    }))
    const mended = withOfferedAccounts([cash(1, 1), cash(1, 2)], accountsOfStore(accounts, storeId))
    expect(mended.map(({ accountId }) => accountId)).toEqual(accountIds)
  })
})

describe('before a save', () => {
  // The amounts are chosen so that plain floating-point addition gives slightly more than 0.3, yet
  // the unchanged order must pass.
  const order: OrderBasics = {
    depotId: 1,
    lineCount: 1,
    clientName: '',
    clientBanlance: 0,
    payments: [cash(0.1), cash(0.2)],
    totalInvoiceAmount: 0.3,
  }

  it.each<[Partial<OrderBasics>, string | undefined]>([
    [{}, undefined],
    [{ depotId: undefined, lineCount: 0 }, '请选择仓库！'],
    [{ lineCount: 0 }, '请选择商品！'],
    [{ payments: [cash(0.3, '')] }, '结算账户不能为空'],
    [{ payments: [cash(0.3), { ...cash(0), type: 'pos' }] }, '在线支付金额必须大于0'],
    [{ payments: [cash(0.29)] }, '匿名客户实收合计应等于单据合计'],
    [{ payments: [cash(0, '')], clientName: '新客户' }, undefined],
    [
      { clientName: '张丽', clientBanlance: 9_999_999_999 },
      '输入金额与已有欠款累计不能超过9999999999！',
    ],
  ])('judges %o', (changes, message) => {
    expect(checkBasicIsEmpty({ ...order, ...changes })).toBe(message)
  })

  // Here true means that the debt goes over the limit. 800 + 200 just reaches 1000 and gives
  // false. A limit of 0 is a real limit, a left out one is none, and adding nothing to a debt
  // already over it gives false.
  it.each([
    [{ banlance: 800, added: 200, limit: 1000 }, false],
    [{ banlance: 800, added: 200.01, limit: 1000 }, true],
    [{ banlance: 0, added: 1, limit: 0 }, true],
    [{ banlance: 1200, added: 0, limit: 1000 }, false],
    [{ banlance: 1200, added: 5 }, false],
  ])('holds %o against the credit limit', (debt, passes) => {
    expect(passesDebtLimit(debt)).toBe(passes)
  })
})
