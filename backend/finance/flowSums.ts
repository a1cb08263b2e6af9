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

/** The movements that the flow lists for those days, but for what an account held when it was entered. */
const movements = (user: User) => `${seenRecords(user)} AND kind != 'openingBalance'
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
