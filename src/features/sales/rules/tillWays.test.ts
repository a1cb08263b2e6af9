/*
 * Checks the rules for paying at the till with one or two accounts: entering an amount, tapping an
 * account, following a changed total, and what is finally refused or sent. The cases share four
 * accounts, whose ids fix the expected order of the ways. The last two tables check wiping small
 * change and the debt left after a charge.
 */
import { describe, expect, it } from 'vitest'
import type { SettlementAccount } from '@/domain/accounts/types'
import {
  debtAfter,
  enterAmount,
  followDue,
  getLsCombinedPays,
  payButtonMsg,
  smallChangeOf,
  tapAccount,
  toPayments,
  TWO_AT_MOST,
  waysObjection,
} from './tillWays'

const named = (id: number, name: string) => ({ id, name, storeId: 0 }) as SettlementAccount
const cash = named(1, '现金')
const bank = named(2, '银行')
const balance = named(3, '余额支付')
/**
 * The name matters: an account counts as paid by scan only when its name equals ONLINE_ACCOUNT.
 */
const scan = named(4, 'Tavrel支付')
const way = (account: SettlementAccount, amount: number) => ({ account, amount })
const both = [way(cash, 40), way(bank, 60)]

describe('the ways to pay 100', () => {
  // Results are sorted by account id, so cash stands before the bank even when it was entered
  // second. The other way takes the remainder, but never less than 0: with 120 of 100 typed, cash
  // gets 0.
  it.each([
    ['a second one', [way(bank, 100)], cash, 40, both],
    ['a changed one', both, bank, 0.1, [way(cash, 99.9), way(bank, 0.1)]],
    ['one taken out', both, bank, undefined, [way(cash, 100)]],
    ['too much', both, bank, 120, [way(cash, 0), way(bank, 120)]],
    ['too little, alone', [way(cash, 100)], cash, 80, [way(cash, 80)]],
  ])('take an amount: %s', (_, ways, account, amount, after) => {
    expect(enterAmount(ways, account, amount, 100)).toEqual(after)
  })

  // A tap carries the single way's amount along. An amount of 0 counts as none, so the full 100 is
  // filled in, unless `isClearPay` asks for 0.
  it.each([
    ['with its amount', [way(cash, 80)], false, [way(bank, 80)]],
    ['in full from 0', [way(cash, 0)], false, [way(bank, 100)]],
    ['at 0 once two were zeroed', [], true, [way(bank, 0)]],
    ['not while there are two', both, false, TWO_AT_MOST],
  ])('move by a tap %s', (_, ways, isClearPay, after) => {
    expect(tapAccount(ways, bank, 100, isClearPay)).toEqual(after)
  })

  // The bank is the typed account in each case. With 90 due it keeps its 60 and cash takes 30;
  // with 50 due it is cut to 50 and cash gets 0.
  it.each([
    [90, [way(cash, 80)], false, [way(cash, 90)]],
    [90, [way(cash, 80)], true, [way(cash, 90)]],
    [90, [way(cash, 0)], true, [way(cash, 0)]],
    [90, both, false, [way(cash, 30), way(bank, 60)]],
    [50, both, true, [way(cash, 0), way(bank, 50)]],
  ])('follow the new amount %d: %j', (due, ways, zeroPaid, after) => {
    expect(followDue(ways, due, zeroPaid, bank)).toEqual(after)
  })

  it('name what stays owed', () => {
    expect(payButtonMsg([way(cash, 80)], 100)).toBe('现金¥80.00  欠款¥20.00')
    expect(payButtonMsg(both, 100)).toBe('现金¥40.00  银行¥60.00')
  })

  // The wording depends on the place of the empty scan way: the first text when it comes first,
  // the second when it follows another account.
  it.each([
    [[], '请选择支付方式'],
    [[way(scan, 0)], '扫码收银金额必须大于零'],
    [[way(cash, 100), way(scan, 0)], '收银金额必须大于零'],
    [[way(cash, 0), way(scan, 100)], undefined],
  ])('are refused: %j', (ways, objection) => {
    expect(waysObjection(ways)).toBe(objection)
  })

  // A first way at 0 is dropped only if the second brings money, so that at least one payment is
  // sent. The client's balance is sent even at 0.
  it.each([
    [[way(cash, 0), way(bank, 100)], [2]],
    [[way(cash, 0), way(bank, 0)], [1]],
    [
      [way(cash, 100), way(balance, 0)],
      [1, 3],
    ],
  ])('are sent: %j', (ways, accountIds) => {
    expect(getLsCombinedPays(toPayments(ways, [])).map((pay) => pay.accountId)).toEqual(accountIds)
  })
})

// Wiping rounds down to one place, to whole units or to tens: 128.56 becomes 128.5, 128 or 120,
// and the difference is what was taken.
it.each([
  ['fen', 0.06],
  ['jiao', 0.56],
  ['yuan', 8.56],
] as const)('wiping the %s of 128.56 takes %d', (coin, wiped) => {
  expect(smallChangeOf(128.56, coin)).toBe(wiped)
})

// A negative balance is the client's credit: -50 + 30 stays below 0, so nothing is owed, while -50
// + 80 leaves 30.
it.each([
  [-50, 30, undefined],
  [-50, 80, 30],
  [20, 30, 50],
])('a balance of %d, charged %d, leaves the debt %s', (banlance, amount, debt) => {
  expect(debtAfter(banlance, amount)).toBe(debt)
})
