import { BOOKED_BY } from '../books/operations'
import type { Call, User } from '../frame/area'
import { ITEM, seenRecords, SUMS } from './flow'

interface FlowFilters {
  begin: number
  end?: number
  storeId?: number
  /** Who took the money, as a JSON list. */
  takerIds?: string
}

type FlowSums = Record<'inAmountSum' | 'outAmountSum', number>

/** Money counts for its document's store, but each end of a transfer for that of its account. */
const STORE_ID = `coalesce((SELECT nullif(accounts.storeId, 0) FROM accounts
  WHERE accounts.id = accountId AND kind = 'accountTransfer'), storeId)`

/** The owner's own money is neither earned nor spent, unless another store than the one asked for has it now. */
const IS_OWN_MONEY = `(kind = 'openingBalance' OR kind = 'accountTransfer' AND NOT EXISTS (
  SELECT 1 FROM documentPayments AS end JOIN accounts ON accounts.id = end.accountId
  WHERE end.documentId = flow.documentId
    AND coalesce(nullif(accounts.storeId, 0), flow.storeId) != :storeId))`

/** Of the movements that the flow lists for those days, those that are income or expense. */
const movements = (user: User) => `${seenRecords(user)} AND NOT ${IS_OWN_MONEY}
  AND (:storeId IS NULL OR ${STORE_ID} = :storeId)
  AND (:takerIds IS NULL OR ${BOOKED_BY} IN (SELECT value FROM json_each(:takerIds)))`

const valuesOf = ({ begin, end = Number.MAX_SAFE_INTEGER, storeId, takerIds }: FlowFilters) => ({
  begin,
  end,
  storeId,
  takerIds,
  itemId: undefined,
})

/** What came in and what went out. */
export const sumFlow = ({ db, user }: Call, filters: FlowFilters) =>
  db.get<FlowSums>(`SELECT ${SUMS} ${movements(user)}`, valuesOf(filters)) ?? {
    inAmountSum: 0,
    outAmountSum: 0,
  }

const GROUPS = {
  account: { by: 'accountId', table: 'accounts' },
  accountItem: { by: ITEM, table: 'accountItems' },
}

/** The same for each account, or for each account item, that has moved. */
export function sumFlowBy({ db, user }: Call, group: keyof typeof GROUPS, filters: FlowFilters) {
  const { by, table } = GROUPS[group]
  const sql = `
    SELECT id, name, inAmountSum, outAmountSum
    FROM (SELECT ${by} AS groupId, ${SUMS} ${movements(user)} GROUP BY 1)
    JOIN ${table} ON id = groupId ORDER BY inAmountSum + outAmountSum DESC, id`
  return db.all<FlowSums & { id: number; name: string }>(sql, valuesOf(filters))
}
