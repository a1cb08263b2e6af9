/*
 * Checks what the user entered for a charge or a transfer and turns it into what the back end is
 * sent. The find functions return the first problem or undefined; the to functions do not check
 * again, so a caller has to run the check first. Both sides cut the amount to the same `places`,
 * so that what was checked is what is booked.
 */
import { atTimeOfDay } from '@/domain/accounts/rules/entries'
import { cut } from '@/foundation/core/numbers/exact'
import { preciseBeijingTime } from '@/foundation/core/time/dates'
import { type ChargeEntry, type ChargeRequest, DIRECTION, type TransferEntry } from '../types'

export type Problem = { alert: string } | { toast: string }

export function findChargeProblem(entry: ChargeEntry, places: number): Problem | undefined {
  // The cut amount is tested, not the typed one: 0.009 at 2 places becomes 0 and is refused, at 3
  // places it passes. A missing amount is left to `cut`.
  if (cut(entry.amount, places) <= 0) return { alert: '金额不允许小于等于0' }
  if (!entry.account) return { toast: '请选择账户' }
  return entry.accountItem ? undefined : { toast: '请选择账目类型' }
}

export function findTransferProblem(entry: TransferEntry, places: number): Problem | undefined {
  const { fromAccount, toAccount } = entry
  if (!fromAccount) return { toast: '请选择转出账户' }
  if (!toAccount) return { toast: '请选择转入账户' }
  // Compared by id, since the two may be different objects for the same account.
  if (fromAccount.id === toAccount.id) return { alert: '相同账户不可转账' }
  return cut(entry.amount, places) > 0 ? undefined : { alert: '金额不允许等于0' }
}

/**
 * A missing or zero `createTime` is returned as it is and gets no clock time.
 */
const bookedAt = ({ createTime }: { createTime?: number }, moment: number) =>
  createTime && atTimeOfDay(createTime, moment)

interface Booking {
  /** The chosen day is booked at this moment's clock time. */
  moment: number
  places: number
}

/**
 * The amount lands on one side by `type` and the other side is 0: an expense of 5 gives `inAmount`
 * 0 and `outAmount` 5.
 */
export function toChargeRequest(entry: ChargeEntry, { moment, places }: Booking): ChargeRequest {
  const amount = cut(entry.amount, places)
  return {
    accountId: entry.account?.id,
    businessItem: entry.accountItem?.id,
    createTime: bookedAt(entry, moment),
    inAmount: entry.type === DIRECTION.income ? amount : 0,
    outAmount: entry.type === DIRECTION.expense ? amount : 0,
    remark: entry.remark.trim(),
  }
}

/** `balance` is that of the account which the money leaves, if the user saw it. */
export function toTransferForm(
  entry: TransferEntry,
  balance: number | undefined,
  { moment, places }: Booking,
) {
  // Formatted below only if there is a date, so a missing one stays missing.
  const time = bookedAt(entry, moment)
  return {
    fromAccountId: entry.fromAccount?.id,
    toAccountId: entry.toAccount?.id,
    createTime: time && preciseBeijingTime(time),
    balance,
    amount: cut(entry.amount, places),
    remark: entry.remark.trim(),
  }
}

export type TransferForm = ReturnType<typeof toTransferForm>

export const DIRECTIONS = [
  { value: DIRECTION.income, text: '收入' },
  { value: DIRECTION.expense, text: '支出' },
]

export const amountLabelOf = ({ type }: ChargeEntry) =>
  type === DIRECTION.income ? '收入金额' : '支出金额'

export const MOST_CHARGE_PICTURES = 2
