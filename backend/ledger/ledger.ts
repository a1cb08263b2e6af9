/*
 * Reads the ledger of a client from documentAmounts by putting shared pieces of SQL together.
 * CLIENT_RECORDS decides which records count, and FILTERED narrows them by period, number,
 * handler, account, debt status, kind and item. The page, the deposit list and the full list all
 * build on FILTERED, so each must supply its named parameters. The debt before a moment builds on
 * CLIENT_RECORDS alone, so the filters of the screen cannot change it.
 */
import { DEBT_STATUS, type LedgerRecord, RECORD_KIND } from '@/domain/ledger/types'
import { ACCOUNT_ITEM } from '../books/money'
import { type Call, endpoint } from '../frame/area'
import type { Database } from '../frame/database'
import type { Input } from '../frame/input'
import { ok } from '../frame/replies'
import { IN_PERIOD, readPeriod, readTime } from '../frame/days'
import { readPage } from '../frame/pages'

/** The columns of a `LedgerRecord`, from `documentAmounts AS record`. */
export const RECORD_COLUMNS = `
  record.id, ordersSn AS businessSn, clientId AS oppositeSideId, businessTime AS createTime,
  needAmount, realAmount, discountAmount, record.remark,
  CASE kind WHEN 'sale' THEN 31 WHEN 'saleReturn' THEN 32 ELSE accountItemId END AS businessItem,
  CASE kind WHEN 'sale' THEN '销售单' WHEN 'saleReturn' THEN '销售退货' WHEN 'receipt' THEN '收款'
    WHEN 'refund' THEN '退款' WHEN 'deposit' THEN '充值' ELSE '期初欠款' END AS typeName,
  (SELECT payType FROM documentPayments JOIN accounts ON accounts.id = accountId
    WHERE documentId = record.id AND kind = 'receipt' AND (payType != 'cash' OR accountType = 1)) AS payType,
  (SELECT group_concat(name, '、') FROM documentPayments JOIN accounts ON accounts.id = accountId
    WHERE documentId = record.id) AS accountName,
  (SELECT name FROM staff WHERE staff.id = handlerId) AS handlerName`

/** The records of the client `:clientId` that count in her balance. */
export const CLIENT_RECORDS = `
  FROM documentAmounts AS record
  WHERE clientId = :clientId AND state = 2 AND (
    +kind IN ('sale', 'saleReturn', 'receipt', 'refund', 'deposit') OR needAmount != 0)`

/** The filters that both lists of the ledger screen have; `commonFilters` gives their values. */
export const COMMON_FILTERS = `${IN_PERIOD}
  AND instr(ordersSn, upper(:sn)) AND (:handlerId IS NULL OR handlerId = :handlerId)
  AND (:accountId IS NULL OR EXISTS (
    SELECT 1 FROM documentPayments WHERE documentId = record.id AND accountId = :accountId))
  AND (:debtStatus IS NULL OR
    +kind IN ('sale', 'saleReturn') AND (receiptRemain != 0) = (:debtStatus = ${DEBT_STATUS.open}))`

/**
 * Gives only two of the values that COMMON_FILTERS names; sn, debtStatus and the period must be
 * added by the caller, as ledgerFilters does.
 */
export const commonFilters = (input: Input) => ({
  handlerId: input.number('handlerId'),
  accountId: input.number('accountId'),
})

/**
 * Sales and returns are also found under the sales item, whatever accountItemId they hold. The
 * unary plus keeps SQLite from using an index on kind for that condition, which leaves the choice
 * to the other conditions.
 */
const FILTERED = `${CLIENT_RECORDS} AND ${COMMON_FILTERS}
  AND (:kind IS NULL OR +kind = :kind)
  AND (:itemId IS NULL OR accountItemId = :itemId
    OR :itemId = ${ACCOUNT_ITEM.sales} AND +kind IN ('sale', 'saleReturn'))`

/**
 * The id decides between records of the same moment; without it they could change places from one
 * page to the next.
 */
const NEWEST_FIRST = 'ORDER BY businessTime DESC, record.id DESC'
const LEDGER_PAGE_SIZE = 50

/**
 * RECORD_KIND is searched backwards, from the number in the request to the name of the kind. A
 * number that matches none leaves kind undefined, the same as when no kind is asked for.
 */
export function ledgerFilters(input: Input) {
  const orderItemType = input.number('orderItemType')
  return {
    ...readPeriod(input),
    ...commonFilters(input),
    clientId: input.requiredNumber('oppositeSideId'),
    sn: input.text('businessSn'),
    debtStatus: input.number('showDebtType'),
    itemId: input.number('businessItem'),
    kind: Object.entries(RECORD_KIND).find(([, value]) => value === orderItemType)?.[0],
  }
}

function readLedgerPage(call: Call) {
  const filters = ledgerFilters(call.input)
  // The totals cover all filtered records, not just the page. SQLite's total gives 0 where sum
  // would give NULL for no rows, and the rounding removes the residue of adding fractions.
  const totalsSql = `
    SELECT count(*) AS count, round(total(needAmount), 6) AS totalNeedAmount,
      round(total(realAmount), 6) AS totalRealAmount ${FILTERED}`
  // The count goes to readPage, while the two totals are returned beside the page data.
  const { count, ...totals } = call.db.get<{ count: number }>(totalsSql, filters) ?? {}
  const sql = `SELECT ${RECORD_COLUMNS} ${FILTERED} ${NEWEST_FIRST}`
  const data = readPage<LedgerRecord>(call, sql, filters, { count, size: LEDGER_PAGE_SIZE })
  return { data, ...totals }
}

type AllFilters = ReturnType<typeof ledgerFilters>
/**
 * The client and the period have to be given; readLedger has a default for the rest.
 */
export type LedgerFilters = Pick<AllFilters, 'clientId' | 'begin' | 'end'> & Partial<AllFilters>

/** Every record of the client that passes the filters, oldest first. */
export function readLedger(db: Database, filters: LedgerFilters) {
  const sql = `SELECT ${RECORD_COLUMNS} ${FILTERED} ORDER BY businessTime, id`
  // Null switches a condition off, but sn needs a text: instr with NULL yields NULL and would drop
  // every record. The given filters are spread last and so win, and even an explicit undefined
  // replaces its default.
  const none = {
    sn: '',
    handlerId: null,
    accountId: null,
    debtStatus: null,
    itemId: null,
    kind: null,
  }
  return db.all<LedgerRecord>(sql, { ...none, ...filters })
}

/** What the client owed before that moment. */
export function debtBefore(db: Database, clientId: number, time: number): number {
  // A record at exactly that moment is left out. Earlier changes of 100 and -40 give 60.
  const sql = `SELECT round(total(debtChange), 6) ${CLIENT_RECORDS} AND businessTime < :time`
  return db.value<number>(sql, { clientId, time }) ?? 0
}

const RIGHT = 'clientFinanceManView'

export const ledgerEndpoints = [
  endpoint('/admin/inner/finance/banlance/record/clientRecordPageList.ac', RIGHT, readLedgerPage),

  endpoint('/admin/inner/finance/banlance/record/getInitialDebt.ac', RIGHT, ({ db, input }) => {
    const clientId = input.requiredNumber('oppositeSideId')
    // Without a start the moment is 0, so only records dated before the epoch would count.
    return ok(debtBefore(db, clientId, readTime(input, 'createTimeBegin') ?? 0))
  }),

  endpoint('/admin/inner/finance/banlance/record/clientDepositRecordList.ac', RIGHT, (call) => {
    // The item is set after the spread, so a businessItem in the request cannot replace it.
    const filters = { ...ledgerFilters(call.input), itemId: ACCOUNT_ITEM.deposit }
    // A sale is left out even if it carries the deposit item.
    const sql = `SELECT ${RECORD_COLUMNS} ${FILTERED} AND +kind != 'sale' ${NEWEST_FIRST}`
    return readPage<LedgerRecord>(call, sql, filters)
  }),
]
