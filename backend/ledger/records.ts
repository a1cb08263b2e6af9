/*
 * Reads the ledger of a client or a supplier, with the differences between the two taken from a
 * LedgerParty. Its column, sign and kinds are written into the SQL text, while the values of the
 * request are bound as named parameters. The page, the list of one item and the full list share
 * the same columns and filters; the debt before a moment uses only the choice of records. Single
 * money documents are found by their number and can be read with their pictures.
 */
import { DEBT_STATUS, type WireRecord } from '@/domain/ledger/types'
import type { AttachedPicture } from '@/foundation/services/attachments/types'
import { readAsked } from '../books/documents'
import { kindIs, PARTIES } from '../books/kinds'
import type { Call } from '../frame/area'
import type { Database } from '../frame/database'
import { IN_PERIOD, readPeriod } from '../frame/days'
import type { Input } from '../frame/input'
import { readPage } from '../frame/pages'
import { refuse } from '../frame/replies'
import type { LedgerParty } from './party'

/**
 * A piece of SQL that is pasted after NOT and beside AND and OR, so it must hold together as one
 * condition.
 */
export const IS_ORDER = kindIs((kind) => kind.isOrder)

/** The columns of a `WireRecord`, from `documentAmounts AS record`. Its amounts are the party's. */
function recordColumns({ party, orderTypes }: LedgerParty) {
  // With a sign of -1 a stored need of -50 is shown as 50; adding 0 turns a negative zero into a
  // plain one. The real amount is the part of the need that did not become debt: a need of 100
  // with a debtChange of 30 gives 70.
  const { column, sign } = PARTIES[party]
  // An entry of 31 for sale becomes WHEN 'sale' THEN 31. Kinds without an entry fall back to their
  // account item. At least one entry is needed, as CASE without WHEN is not valid SQL.
  const types = Object.entries(orderTypes).map(([kind, type]) => `WHEN '${kind}' THEN ${type}`)
  return `
    record.id, ordersSn AS businessSn, ${column} AS oppositeSideId, businessTime AS createTime,
    ${sign} * needAmount + 0 AS needAmount, round(${sign} * needAmount - debtChange, 6) + 0 AS realAmount,
    discountAmount, record.remark, handlerId, optimisticLockVersion,
    CASE kind ${types.join(' ')} ELSE accountItemId END AS businessItem,
    (SELECT payType FROM documentPayments JOIN accounts ON accounts.id = accountId
      WHERE documentId = record.id AND kind = 'receipt' AND (payType != 'cash' OR accountType = 1)) AS payType,
    (SELECT accountId FROM documentPayments WHERE documentId = record.id) AS accountId`
}

/** The records of the party `:partyId` that count in her balance. */
export const recordsOf = ({ party, moneyKinds }: LedgerParty) => `
  FROM documentAmounts AS record
  WHERE ${PARTIES[party].column} = :partyId AND state = 2 AND (
    ${IS_ORDER} OR +kind IN (${moneyKinds.map((kind) => `'${kind}'`).join()}) OR needAmount != 0)`

/** The filters that all lists of a ledger have; `commonFilters` gives two of their values. */
export const commonConditions = ({ party }: LedgerParty) => `${IN_PERIOD}
  AND instr(ordersSn, upper(:sn)) AND (:handlerId IS NULL OR handlerId = :handlerId)
  AND (:accountId IS NULL OR EXISTS (
    SELECT 1 FROM documentPayments WHERE documentId = record.id AND accountId = :accountId))
  AND (:debtStatus IS NULL OR
    ${IS_ORDER} AND (:debtStatus = ${DEBT_STATUS.open}) = (id IN (
      SELECT id FROM openOrders WHERE ${PARTIES[party].column} = :partyId AND asked != 0)))`

/**
 * The other parameters of commonConditions, among them :partyId inside the debt status test, come
 * from ledgerFilters or from the caller of readLedger.
 */
export const commonFilters = (input: Input) => ({
  handlerId: input.number('handlerId'),
  accountId: input.number('accountId'),
})

/**
 * Orders match the party's orderItemId whatever account item they hold; other records match only
 * by accountItemId.
 */
const filtered = (side: LedgerParty) => `${recordsOf(side)} AND ${commonConditions(side)}
  AND (:kind IS NULL OR +kind = :kind)
  AND (:itemId IS NULL OR accountItemId = :itemId OR :itemId = ${side.orderItemId} AND ${IS_ORDER})`

const NEWEST_FIRST = 'ORDER BY businessTime DESC, record.id DESC'
const LEDGER_PAGE_SIZE = 50

/**
 * A party without recordKinds gets an empty table, so orderItemType has no effect for it.
 */
export function ledgerFilters({ recordKinds = {} }: LedgerParty, input: Input) {
  const orderItemType = input.number('orderItemType')
  return {
    ...readPeriod(input),
    ...commonFilters(input),
    partyId: input.requiredNumber('oppositeSideId'),
    sn: input.text('businessSn'),
    debtStatus: input.number('showDebtType'),
    itemId: input.number('businessItem'),
    kind: Object.entries(recordKinds).find(([, value]) => value === orderItemType)?.[0],
  }
}

export function readLedgerPage(call: Call, side: LedgerParty) {
  const filters = ledgerFilters(side, call.input)
  // The same sign as in recordColumns, so that the totals agree with the amounts in the rows.
  const need = `${PARTIES[side.party].sign} * needAmount`
  const totalsSql = `
    SELECT count(*) AS count, round(total(${need}), 6) + 0 AS totalNeedAmount,
      round(total(${need} - debtChange), 6) + 0 AS totalRealAmount ${filtered(side)}`
  // The fallback to an empty object leaves count undefined and adds no totals.
  const { count, ...totals } = call.db.get<{ count: number }>(totalsSql, filters) ?? {}
  const sql = `SELECT ${recordColumns(side)} ${filtered(side)} ${NEWEST_FIRST}`
  const data = readPage<WireRecord>(call, sql, filters, { count, size: LEDGER_PAGE_SIZE })
  return { data, ...totals }
}

/** A page of the movements of money that were booked to that item. */
export function readItemPage(call: Call, side: LedgerParty, itemId: number) {
  // Orders are excluded outright, because the item filter lets them through when itemId equals the
  // party's orderItemId.
  const sql = `SELECT ${recordColumns(side)} ${filtered(side)} AND NOT ${IS_ORDER} ${NEWEST_FIRST}`
  // The given item comes last and overrides the businessItem of the request.
  return readPage<WireRecord>(call, sql, { ...ledgerFilters(side, call.input), itemId })
}

type AllFilters = ReturnType<typeof ledgerFilters>
/**
 * The party and the period are required, since readLedger has no default for them.
 */
export type LedgerFilters = Pick<AllFilters, 'partyId' | 'begin' | 'end'> & Partial<AllFilters>

/**
 * Marks as present the fields that readers of a whole ledger count on. This is a promise to the
 * type checker only; nothing tests the rows.
 */
type FullRecord = WireRecord &
  Required<Pick<WireRecord, 'id' | 'createTime' | 'needAmount' | 'realAmount' | 'remark'>>

/** Every record of the party that passes the filters, oldest first. */
export function readLedger(db: Database, side: LedgerParty, filters: LedgerFilters) {
  const sql = `SELECT ${recordColumns(side)} ${filtered(side)} ORDER BY businessTime, id`
  // Every optional parameter of the filters needs an entry here. Null turns a condition off, but a
  // null sn would make instr yield NULL and empty the list.
  const none = {
    sn: '',
    handlerId: null,
    accountId: null,
    debtStatus: null,
    itemId: null,
    kind: null,
  }
  return db.all<FullRecord>(sql, { ...none, ...filters })
}

/** What was owed before that moment. */
export function debtBefore(db: Database, side: LedgerParty, partyId: number, time: number): number {
  // debtChange is summed without the party's sign, just as recordColumns subtracts it without one.
  // A record at exactly that moment does not count.
  const sql = `SELECT round(total(debtChange), 6) ${recordsOf(side)} AND businessTime < :time`
  return db.value<number>(sql, { partyId, time }) ?? 0
}

/** The payment, refund or deposit that the request names by `businessSn`. */
const readMoney = ({ db, input, user }: Call, side: LedgerParty) =>
  readAsked({ db, user }, input.text('businessSn'), ...side.moneyKinds)

/** It is found only under its own party, `oppositeSideId`. */
export function readMoneyRecord(call: Call, side: LedgerParty): WireRecord {
  const partyId = call.input.requiredNumber('oppositeSideId')
  const sql = `
    SELECT ${recordColumns(side)} FROM documentAmounts AS record
    WHERE record.id = :id AND ${PARTIES[side.party].column} = :partyId`
  // Two steps: the number is looked up among the party's money kinds, then the row is read by id
  // together with the party. A receipt of party 5 asked for under party 6 finds no row and is
  // refused.
  const found = call.db.get<WireRecord>(sql, { id: readMoney(call, side).id, partyId })
  return found ?? refuse('单据不存在或已被删除')
}

export function readMoneyPictures(call: Call, side: LedgerParty) {
  // Sorted by the id of the link and not of the picture, so the order follows the attaching.
  const sql = `
    SELECT imgId, url AS imgUrl FROM documentImages JOIN pictures ON pictures.id = imgId
    WHERE documentId = ? ORDER BY documentImages.id`
  return { rows: call.db.all<AttachedPicture>(sql, readMoney(call, side).id) }
}
