/*
 * Keeps the account of money collected online for the shop and lets the owner withdraw from it.
 * Income and refunds arrive through triggers on trades, so code that writes a trade need not know
 * about this account. The balance is not stored but is the sum of signed records. A withdrawal
 * starts as new through the endpoints, and the outside section then moves it to cashing, done or
 * failed. While it is new or cashing the account is locked against another one.
 */
import { html } from 'hono/html'
import {
  CASH_STATUS,
  type ProxyAccount,
  type ProxyRecord,
  type Withdrawal,
  type WithdrawalRequest,
} from '@/features/finance/proxyTypes'
import { multiply } from '../books/amounts'
import { DAY } from '../books/seed/fixed'
import {
  type Area,
  type Call,
  endpoint,
  type OutsideSection,
  type SeedOptions,
} from '../frame/area'
import type { Database } from '../frame/database'
import { readTime, wallClock } from '../frame/days'
import type { Input } from '../frame/input'
import { readPage } from '../frame/pages'
import { passesPictureCode } from '../frame/pictureCode'
import { ok, Refusal, refuse } from '../frame/replies'
import { checkSmsCode, sendSmsCode } from '../frame/sms'
import { ACCOUNTS } from '../session/accounts'
import { registrantOf } from '../session/staff'

/** What a customer gets back has no type of its own. */
const ITEM = { income: 1, refunded: 2, withdrawal: 11, returned: 12 }
/**
 * Both states lock the account in readAccount, and applyCash refuses while it is locked. So at
 * most one withdrawal is open, and findOpen can read a single row.
 */
const IS_OPEN = `status IN ('new', 'cashing')`

/** The account is registered to the owner's number, whoever withdraws. */
const addresseeOf = (db: Database) => ({ phone: registrantOf(db).cellphone, purpose: '提现' })

/**
 * This speaks of the row being written, so it can stand only in a trigger on trades.
 */
const COLLECTED = "new.tradeStatus = 'success' AND new.payType != 'pos'"
// Trades are numbered anew after a reset of the system, this account's records are not.
const recordOf = (item: number, amount: string) => `
    INSERT INTO proxyRecords SELECT 'LS' || substr(new.tradeSn, 2, 8) || printf('%04d', count(*) + 1),
      ${item}, ${amount}, new.updateTime FROM proxyRecords;`

/**
 * The triggers fire only on the step into success or refund_success, so a later write of the same
 * status adds no second record. IS NOT is needed for the refund because the old status may be
 * NULL, and != would then never be true. A record takes its date from the trade's number:
 * T20261227000001 with four records present gives LS202612270005.
 */
const schema = `
  CREATE TABLE proxyRecords (
    recordSn TEXT PRIMARY KEY,
    businessItem INTEGER NOT NULL,
    amount REAL NOT NULL,
    createTime INTEGER NOT NULL
  );
  CREATE TABLE proxyWithdrawals (
    cashSn TEXT PRIMARY KEY,
    status TEXT NOT NULL,
    amount REAL NOT NULL,
    cashAccount TEXT NOT NULL,
    cashName TEXT NOT NULL,
    createTime INTEGER NOT NULL
  );

  -- What was paid online, whoever sold. A card's money goes to the shop's bank.
  CREATE TRIGGER paidAtOnce AFTER INSERT ON trades WHEN ${COLLECTED}
  BEGIN ${recordOf(ITEM.income, 'new.amount')} END;
  CREATE TRIGGER paidLater AFTER UPDATE OF tradeStatus ON trades WHEN ${COLLECTED} AND old.tradeStatus != 'success'
  BEGIN ${recordOf(ITEM.income, 'new.amount')} END;
  CREATE TRIGGER refundedOnline AFTER UPDATE OF refundStatus ON trades
  WHEN ${COLLECTED} AND new.refundStatus = 'refund_success' AND old.refundStatus IS NOT 'refund_success'
  BEGIN ${recordOf(ITEM.refunded, '-new.amount')} END;`

/**
 * The place counts the whole table and does not restart each day: with two withdrawals present the
 * next number ends in 0003. Rows must therefore never be deleted, or a number could come up again
 * and break the primary key.
 */
function nextNumber(db: Database, table: string, prefix: string, time: number): string {
  const place = db.value<number>(`SELECT count(*) + 1 FROM ${table}`)
  return prefix + wallClock(time).format('YYYYMMDD') + String(place).padStart(4, '0')
}

/**
 * Amounts are signed, negative for money that leaves, because readAccount simply adds them up.
 */
function addRecord(db: Database, businessItem: number, amount: number, createTime = Date.now()) {
  const recordSn = nextNumber(db, 'proxyRecords', 'LS', createTime)
  db.insert('proxyRecords', { recordSn, businessItem, amount, createTime })
}

type Payout = Required<Pick<WithdrawalRequest, 'cashAccount' | 'cashName' | 'amount'>>

/** The money leaves the balance when it is applied for. */
function addWithdrawal(db: Database, payout: Payout, status = 'new', createTime = Date.now()) {
  const cashSn = nextNumber(db, 'proxyWithdrawals', 'TX', createTime)
  db.insert('proxyWithdrawals', { ...payout, cashSn, status, createTime })
  // This is written whatever the status, so a withdrawal seeded as done lowers the balance too.
  addRecord(db, ITEM.withdrawal, -payout.amount, createTime)
}

/**
 * A failed withdrawal cancels itself in totalCash. With 100 paid out and 50 failed, the records
 * are -100, -50 and +50, which add up to -100 and are shown as 100.
 */
export function readAccount(db: Database): ProxyAccount {
  const total = (condition: string) =>
    db.value<number>(`SELECT round(total(amount), 2) FROM proxyRecords WHERE ${condition}`) ?? 0
  return {
    totalIncome: total(`businessItem IN (${ITEM.income}, ${ITEM.refunded})`),
    totalCash: Math.abs(total(`businessItem IN (${ITEM.withdrawal}, ${ITEM.returned})`)),
    balance: total('true'),
    isLock: !!db.value(`SELECT 1 FROM proxyWithdrawals WHERE ${IS_OPEN}`),
  }
}

/**
 * The code is checked last, so it is reached only with a payout that could be booked.
 */
function applyCash({ db, input }: Call) {
  const payout = {
    cashAccount: input.text('cashAccount').trim() || refuse('请输入收款账号！'),
    cashName: input.text('cashName').trim() || refuse('请输入收款人姓名！'),
    amount: input.requiredNumber('amount'),
  }
  const { isLock, balance } = readAccount(db)
  if (isLock) refuse('账户已锁定，提现处理完成后才能再次提现！')
  // An amount finer than a cent, such as 0.001, differs from itself at two decimals and is
  // refused.
  if (payout.amount <= 0 || multiply(payout.amount, 1, 2) !== payout.amount) refuse('金额不正确')
  // The whole balance may be withdrawn, since only more than that is refused.
  if (payout.amount > balance) refuse('超过可提现的最大金额！')
  try {
    checkSmsCode(db, addresseeOf(db), input.text('smsCode'))
  } catch (error) {
    // Only a refusal gets the status that marks a wrong code, so the caller can tell it from the
    // other refusals. Any other error goes on as it is.
    if (!(error instanceof Refusal)) throw error
    refuse(error.message, { statusCode: CASH_STATUS.wrongCode })
  }
  addWithdrawal(db, payout)
  return ok()
}

/**
 * It ends in ORDER BY, so it has to be the last piece of a statement. Both ends of the period are
 * included, and rowid puts the later of two entries with the same time first.
 */
const IN_TIME = 'createTime BETWEEN :begin AND :end ORDER BY createTime DESC, rowid DESC'
const timesOf = (input: Input) => ({
  begin: readTime(input, 'createTimeBegin') ?? 0,
  end: readTime(input, 'createTimeEnd') ?? Number.MAX_SAFE_INTEGER,
})

const CASH = '/admin/inner/finance/cash'
const RIGHT = 'proxyAccountCashView'

const endpoints = [
  endpoint(`${CASH}/getProxyAccountInfo.ac`, RIGHT, ({ db }) =>
    ok({ proxyAccountVO: readAccount(db) }),
  ),
  endpoint(`${CASH}/proxyAccountCashListJSON.ac`, RIGHT, (call) => {
    const { input } = call
    // Numbers are stored with a capital prefix, so raising the search text lets tx2026 find
    // TX2026.
    const sql = `
      SELECT * FROM proxyWithdrawals
      WHERE instr(cashSn, upper(:sn)) AND :status IN ('', status) AND ${IN_TIME}`
    const filters = { ...timesOf(input), sn: input.text('cashSn'), status: input.text('status') }
    return readPage<Withdrawal>(call, sql, filters)
  }),
  endpoint(`${CASH}/proxyAccountRecordListJSON.ac`, RIGHT, (call) => {
    const { input } = call
    const sql = `
      SELECT * FROM proxyRecords
      WHERE instr(recordSn, upper(:sn)) AND (:item IS NULL OR businessItem = :item) AND ${IN_TIME}`
    const filters = { sn: input.text('recordSn'), item: input.number('businessItem') }
    return readPage<ProxyRecord>(call, sql, { ...timesOf(input), ...filters })
  }),
  endpoint(`${CASH}/cashValidate.ac`, RIGHT, ({ db }) =>
    ok({ validateCellphone: addresseeOf(db).phone.replace(/\d{4}(?=\d{4}$)/, '****') }),
  ),
  endpoint(`${CASH}/getValidateSMS.ac`, RIGHT, ({ db, input }) => {
    if (!passesPictureCode(db, input.text('verifyCode'))) {
      refuse('图片验证码不正确', { statusCode: CASH_STATUS.wrongCode })
    }
    // The lock is checked here as well, so that no code is sent for a withdrawal that applyCash
    // would refuse.
    if (readAccount(db).isLock)
      refuse('账户已锁定，暂不能提现', { statusCode: CASH_STATUS.notSent })
    sendSmsCode(db, addresseeOf(db))
    return ok()
  }),
  endpoint(`${CASH}/applyCashWithSmsCode.ac`, RIGHT, applyCash),
]

const findOpen = (db: Database) =>
  db.get<Payout & { cashSn: string; status: string }>(
    `SELECT * FROM proxyWithdrawals WHERE ${IS_OPEN}`,
  )

/**
 * Builds the action behind one button. It takes the open withdrawal from the database and refuses
 * when there is none.
 */
const moveOn =
  (status: string, outcome: string) =>
  ({ db }: { db: Database }) => {
    const { cashSn, amount } = findOpen(db) ?? refuse('没有处理中的提现')
    // With done or failed the withdrawal is no longer open, which unlocks the account; with
    // cashing it stays locked.
    db.run('UPDATE proxyWithdrawals SET status = ? WHERE cashSn = ?', status, cashSn)
    // The amount left the balance on application, so only a failure needs a record: -1000 is met
    // by +1000. Completion adds nothing.
    if (status === 'failed') addRecord(db, ITEM.returned, amount)
    return `${cashSn} ${outcome}`
  }

const review: OutsideSection = {
  id: 'withdrawals',
  title: '代收账户提现',
  render({ db, form }) {
    const open = findOpen(db)
    if (!open)
      return html`<p>没有处理中的提现。在“结算账户”的“代收账户”里申请后，可以在这里审核。</p>`
    return html`<p>
        ${open.cashSn}：¥${open.amount.toFixed(2)}，付给 ${open.cashName} ${open.cashAccount}
      </p>
      ${open.status === 'new' ? form('approve', '审核通过') : form('pay', '银行已付款')}
      ${form('fail', '提现失败')}`
  },
  actions: {
    approve: moveOn('cashing', '已交银行处理'),
    pay: moveOn('done', '已完成'),
    fail: moveOn('failed', '提现失败，金额已退回'),
  },
}

/** What came in is that of the micro-shop's sample orders, which only the two wholesalers have. */
function seed(db: Database, { shop }: SeedOptions): void {
  if (shop === 'retail' || shop === 'warehouse') return
  const payee = { cashAccount: '6222021202000012345', cashName: ACCOUNTS.owner.name }
  // The sample income must cover these 1000, or the balance would start below zero, which the
  // tests check.
  addWithdrawal(db, { ...payee, amount: 1000 }, 'done', Date.now() - 3 * DAY)
}

/** What the maker has collected online for the shop. It is the maker's account, apart from the books. */
export const proxyAccountArea: Area = { schema, seed, endpoints, outside: [review] }
