import { add } from '../books/amounts'
import { balanceAccountId, readDocument } from '../books/documents'
import type { DocumentKind, DocumentRow, Payment, StoredDocument } from '../books/types'
import type { User } from '../frame/area'
import type { Database } from '../frame/database'
import { checkLockVersion, refuse } from '../frame/replies'
import { readSetting } from '../frame/settings'

const DAY = 24 * 60 * 60 * 1000

export const isAmount = (value: unknown) =>
  typeof value === 'number' && value >= 0 && value < 10 ** 11

/** The document that a save names, unless it is a new one. Refuses when it was changed meanwhile. */
export function readForChange(
  db: Database,
  sent: { ordersSn?: string; optimisticLockVersion?: number },
  kind: DocumentKind,
): StoredDocument | undefined {
  if (!sent.ordersSn) return undefined
  const stored = readDocument(db, sent.ordersSn, kind)
  checkLockVersion(stored.optimisticLockVersion, sent.optimisticLockVersion)
  return stored
}

/** A day's grace allows for the phone's time zone and for an order that was begun before midnight. */
export function checkBusinessTime(
  db: Database,
  time: number,
  user: User,
  stored?: DocumentRow,
): void {
  if (stored && time === stored.businessTime) return
  if (!Number.isSafeInteger(time)) refuse('业务日期不正确')
  if (time < Date.now() - DAY && !user.can('changeBusinessTime')) {
    refuse('没有补录权限，选择的日期必须为今天')
  }
  const mayDateAhead =
    Number(readSetting(db, 'futureDateOrdersEnabled')) === 1 && user.can('changeFutureBusinessTime')
  if (time > Date.now() + (mayDateAhead ? 31 : 1) * DAY) refuse('业务日期超出允许的范围')
}

interface SentPayment {
  accountId?: number | ''
  amount: number
  type?: string
}

interface PaidOrder {
  storehouseId: number
  isDraft: boolean
  /** -1 where the shop pays: a purchase, or a sale's return. */
  sign?: 1 | -1
  /** Its money may be collected by scan or card. */
  isOnline?: boolean
  /**
   * As it was sold, if it was: its own warehouse and accounts may have been stopped or moved since.
   * Such an account keeps what was paid there, and takes no more.
   */
  held?: StoredDocument
}

/**
 * An order's payments, each from an account that is in use and serves the warehouse's shop. A client's
 * balance can pay wherever she buys, also where the shop has stopped offering it since.
 */
export function paymentsOf(
  db: Database,
  sent: SentPayment[],
  { storehouseId, isDraft, sign = 1, isOnline, held }: PaidOrder,
): Payment[] {
  const storeSql = 'SELECT storeId FROM storehouses WHERE id = ? AND (status = 1 OR id = ?)'
  const storeId =
    db.value<number>(storeSql, storehouseId, held?.storehouseId) ?? refuse('请选择仓库！')

  function checkOnline(way: string, amount: number, accountId: SentPayment['accountId']) {
    if (!isOnline || amount < 0 || !['barpay', 'pos'].includes(way)) refuse('收款方式不正确')
    if (way === 'barpay' && !readSetting(db, 'barpayAppOpen')) refuse('尚未开通扫码收款')
    if (sent.filter((pay) => pay.type === way && pay.amount).length > 1) refuse('收款方式不能重复')
    if (accountId === balanceAccountId(db)) refuse('余额支付不能在线收款')
  }

  const paidInto = (payments: SentPayment[], accountId: number) =>
    add(...payments.flatMap((pay) => (Number(pay.accountId) === accountId ? pay.amount : [])))

  const keepsAccount = (accountId: number) =>
    held?.payments.some((paid) => paid.accountId === accountId) &&
    sign * paidInto(sent, accountId) <= paidInto(held.payments, accountId)

  function toPayment({ accountId, amount, type = 'cash' }: SentPayment): Payment {
    if (!isAmount(Math.abs(amount))) refuse('实收金额不正确')
    const payType = amount === 0 ? 'cash' : type
    if (payType !== 'cash') checkOnline(payType, amount, accountId)
    const payment = { accountId: Number(accountId), amount: sign * amount || 0, payType }
    if (payment.accountId === balanceAccountId(db)) return payment
    if (keepsAccount(payment.accountId)) return payment
    const sql = 'SELECT coalesce(storeId, 0) FROM accounts WHERE id = ? AND status = 1'
    const accountStore =
      db.value<number>(sql, accountId) ??
      refuse(accountId ? '结算账户已停用，请重新选择' : '结算账户不能为空')
    if (accountStore && storeId && accountStore !== storeId) {
      refuse('结算账户必须与所选仓库属于同个门店')
    }
    return payment
  }

  // A draft also remembers an account into which nothing is paid yet.
  return sent.filter((pay) => pay.amount !== 0 || (isDraft && pay.accountId)).map(toPayment)
}
