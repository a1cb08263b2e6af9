/*
 * Fills a sample shop's accounts with past charges, two transfers and one unassigned receipt. The
 * tables above hold the entries as days ago and amounts, and `seedFlow` books them as the owner
 * through one helper that turns the days into a time.
 */
import { bookDocument } from '../books/documents'
import { ACCOUNT_ITEM, transferDocument } from '../books/money'
import { DAY, SETTLEMENT_ACCOUNTS } from '../books/seed/fixed'
import type { NewDocument } from '../books/types'
import type { Database } from '../frame/database'
import { momentOf, wallClock } from '../frame/days'
import { ACCOUNTS } from '../session/accounts'

const { cash, wechat, bank } = SETTLEMENT_ACCOUNTS

/** Somebody paid this by the shop's QR code yesterday, and is not linked to a client yet. */
const QR_PAYMENT = { accountId: wechat.id, amount: 168, payType: 'wxpayPub' }

/**
 * A negative amount leaves the account and a positive one comes in: -4200 is rent paid, 72 is
 * income.
 */
type Charge = [daysAgo: number, item: string, accountId: number, amount: number, remark: string]

const CHARGES: Charge[] = [
  [86, '房租水电', bank.id, -4200, '门面房租'],
  [56, '房租水电', bank.id, -4200, '门面房租'],
  [41, '包装费', cash.id, -135, '购物袋、封箱胶带'],
  [26, '房租水电', bank.id, -4200, '门面房租'],
  [12, '房租水电', bank.id, -486.3, '上月电费'],
  [6, '其他收入', cash.id, 72, '卖废纸箱'],
  [2, '运费', cash.id, -60, '叫三轮车送货'],
]

const TRANSFERS = [
  { daysAgo: 33, from: bank, to: cash, amount: 1000, remark: '取备用金' },
  { daysAgo: 5, from: cash, to: bank, amount: 1500, remark: '营业款存银行' },
]

export function seedFlow(db: Database): void {
  // Counted back from 15:20 today. The smallest distance used is one day, so no entry lies in the
  // future.
  const afternoon = momentOf(wallClock().startOf('day').hour(15).minute(20))
  const book = (daysAgo: number, document: NewDocument) =>
    bookDocument(db, document, { id: ACCOUNTS.owner.id, time: afternoon - daysAgo * DAY })

  for (const [daysAgo, item, accountId, amount, remark] of CHARGES) {
    // Items are found by name, so they must be in the table before this runs.
    const accountItemId = db.value<number>('SELECT id FROM accountItems WHERE name = ?', item)
    book(daysAgo, { kind: 'charge', accountItemId, remark, payments: [{ accountId, amount }] })
  }
  for (const { daysAgo, from, to, amount, remark } of TRANSFERS) {
    book(daysAgo, { ...transferDocument(from.id, to.id, amount), remark })
  }
  book(1, { kind: 'receipt', accountItemId: ACCOUNT_ITEM.sales, payments: [QR_PAYMENT] })
}
