import { type LineQuery, sumLines } from '../../books/lineReport'
import { within } from '../../books/scope'
import type { Call } from '../../frame/area'

const HAS_BOUGHT_BEFORE = `EXISTS (SELECT 1 FROM documents AS earlier
  WHERE earlier.clientId = documents.clientId AND +earlier.kind = 'sale' AND earlier.state = 2
    AND (earlier.businessTime, earlier.id) < (documents.businessTime, documents.id))`
const WAS_CLIENT_BEFORE = '(SELECT createTime FROM clients WHERE id = documents.clientId) < :begin'

interface ClientFilters {
  begin: number
  end?: number
  storeId?: number
  /** A JSON list of the staff who sold, or who look after the clients that are new. */
  salerIds?: string
}

/** One client counts once, however often she buys. Sales to nobody in particular count no client. */
export function countClients({ db, user }: Call, filters: ClientFilters) {
  const sales: LineQuery = { kinds: ['sale'], counts: 'out', user, filters }
  const count = (where?: string) => sumLines(db, { ...sales, where }, 'clientCount').clientCount
  const ofClients: LineQuery = { ...sales, where: 'clientId IS NOT NULL' }
  const withReturns: LineQuery = { ...ofClients, kinds: ['sale', 'saleReturn'] }
  const { begin, end, storeId, salerIds } = filters
  const created = `
    SELECT count(*) FROM clients
    WHERE ${within(user.scope.view)} AND createTime >= :begin AND createTime < coalesce(:end, 9e15)
      AND (:storeId IS NULL OR storeId = :storeId)
      AND (:salerIds IS NULL OR userId IN (SELECT value FROM json_each(:salerIds)))`
  return {
    newClients: db.value<number>(created, { begin, end, storeId, salerIds }) ?? 0,
    consumers: count(),
    /** Those consumers who are not new. Some buy for the first time. */
    earlierClients: count(WAS_CLIENT_BEFORE),
    /** It was at least their second order. */
    reConsumers: count(HAS_BOUGHT_BEFORE),
    ...sumLines(db, ofClients, 'orderCount'),
    ...sumLines(db, withReturns, 'trueAmount', 'quantity'),
  }
}
