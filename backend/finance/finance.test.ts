/*
 * Drives the finance endpoints and the collected-money account against seeded shops: refusals, the
 * version check on corrections, the filters of the money flow, and the records that trades leave
 * behind. The endpoint tests share the one shop made at the top, so a charge booked by one test is
 * still there for the next. The tests that read the account directly make a shop of their own.
 */
import { expect, it } from 'vitest'
import type { WireFinanceRecord } from '@/features/finance/types'
import type { Envelope, RowsPage } from '@/foundation/core/http/replies'
import { DAY, FREIGHT_ITEM } from '../books/seed/fixed'
import { testShop } from '../testShop'
import { readAccount } from './proxyAccount'

const { asOwner, asSalesperson } = testShop()
const RECORD = '/admin/inner/finance/banlance/record'

const charge = { accountId: 1, businessItem: FREIGHT_ITEM.id, createTime: Date.now(), outAmount: 5 }
const transfer = { fromAccountId: 1, toAccountId: 4, createTime: Date.now(), amount: 5 }
const withdrawal = { cashAccount: '1', cashName: '陈', amount: 5, smsCode: '0000' }
const APPLY = '/admin/inner/finance/cash/applyCashWithSmsCode.ac'

it.each(['web', 'retail', 'warehouse'] as const)(
  '%s has withdrawn no more than came in',
  (shop) => {
    expect(readAccount(testShop(shop).db).balance).toBeGreaterThanOrEqual(0)
  },
)

const book = async (sent: object) =>
  (await asOwner<Envelope<{ businessSn: string }>>(`${RECORD}/charge.ac`, sent)).object
const flow = async (query: object) =>
  (await asOwner<RowsPage<WireFinanceRecord>>(`${RECORD}/companyRecordListJSON.ac`, query)).rows

it.each([
  [`${RECORD}/charge.ac`, { ...charge, outAmount: -5 }, '金额不允许小于等于0'],
  [`${RECORD}/charge.ac`, { ...charge, outAmount: 0.001 }, '金额不正确'],
  [`${RECORD}/charge.ac`, { ...charge, businessItem: 10 }, '账目类型不可用，请重新选择'],
  [`${RECORD}/charge.ac`, { ...charge, accountId: 99 }, '结算账户不可用，请重新选择'],
  [`${RECORD}/accountTransfer.ac`, { ...transfer, amount: -5 }, '金额不允许小于等于0'],
  [`${RECORD}/accountTransfer.ac`, { ...transfer, toAccountId: 1 }, '相同账户不可转账'],
  [APPLY, { ...withdrawal, amount: 0 }, '金额不正确'],
  [APPLY, { ...withdrawal, amount: 1_000_000 }, '超过可提现的最大金额！'],
  [APPLY, withdrawal, '验证码已失效，请重新获取'],
])('refuses %s %j', async (path, sent, content) => {
  // The handlers stop at their first refusal, so a row spoils one thing and leaves what is checked
  // before it valid. The unchanged withdrawal passes the amount and balance checks and fails only
  // at the code, as none was requested.
  expect(await asOwner(path, sent)).toMatchObject({ content })
  // The right is checked before the content, so the salesperson gets the same refusal for every
  // row.
  expect((await asSalesperson(path, sent)).content).toContain('权限不足')
})

it('refuses to correct a charge that somebody else has corrected meanwhile', async () => {
  // Both sends carry version 0. The first is accepted and moves the stored version on, which makes
  // the second one stale.
  const correction = { ...charge, ...(await book(charge)), optimisticLockVersion: 0 }
  expect((await asOwner(`${RECORD}/updateCharge.ac`, correction)).statusCode).toBe(1)
  expect((await asOwner(`${RECORD}/updateCharge.ac`, correction)).statusCode).toBe(1404)
})

it('finds a charge by each filter, and one that is dated ahead only on its day', async () => {
  const createTime = Date.now() + 9 * DAY
  const remark = '下月房租'
  await book({ ...charge, createTime, remark })
  // The remark belongs to this charge alone, so charges from other tests in the shared shop cannot
  // change the counts.
  const found = async (query: object) => (await flow({ remark, ...query })).length
  expect(await found({ transactionType: 2, handlerId: 1, businessItem: FREIGHT_ITEM.id })).toBe(1)
  for (const query of [
    { createTimeEnd: createTime },
    { transactionType: 1 },
    { handlerId: 2 },
    { businessItem: 2 },
    { accountId: 2 },
    { clientId: 1 },
    { supplierId: 1 },
    { paymentMethod: 'cash' },
  ]) {
    expect(await found(query), JSON.stringify(query)).toBe(0)
  }
})

it('collects what customers pay also on the day of a system reset', () => {
  const { db } = testShop()
  const pay = () => {
    const paid = { tradeSn: 'T20261227000001', businessSn: '', amount: 8, tradeStatus: 'success' }
    db.insert('trades', { ...paid, payType: 'wxpay', createTime: 1, updateTime: 1 })
  }
  db.run('DELETE FROM trades')
  const { totalIncome, balance } = readAccount(db)
  pay()
  // The second payment reuses the first one's tradeSn, yet both must be recorded: 8 + 8 = 16 more
  // than before.
  db.run('DELETE FROM trades')
  pay()
  expect(readAccount(db)).toMatchObject({ totalIncome: totalIncome + 16, balance: balance + 16 })
})
