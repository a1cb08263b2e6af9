import type { Call } from '../frame/area'
import { paging } from '../frame/replies'
import { keywordClauses } from './search'

/** The cloud's names for the quantity end in a blank. */
const ORDERS = new Map([
  ['goodsSn', 'goodsSn'],
  ['tradePrice', 'salePrice'],
  ['factoryPrice', 'factoryPrice'],
  ['businessTime', 'businessTime'],
  ['saleQuantity ', 'quantity'],
  ['purchaseQuantity ', 'quantity'],
])

const PARTY_OF = { sale: 'clientId', purchase: 'supplierId' }

/**
 * One page of the SKUs on sale that were traded with a party, the latest first unless sorted. The
 * anonymous client has bought what was sold to nobody on file.
 */
export function findRecords({ db, input }: Call, kind: keyof typeof PARTY_OF) {
  const party = PARTY_OF[kind]
  const page = paging(input.number('page'), input.number('pageSize') ?? 10)
  const column = ORDERS.get(input.text('sortParams'))
  const order = column
    ? `${column} ${input.text('sidx') === 'asc' ? 'ASC' : 'DESC'}`
    : 'businessTime DESC'
  const words = keywordClauses(input)
  const sql = `
    SELECT goodsSn, spuId, businessTime, count(*) OVER () AS count
    FROM (
      SELECT goodsId AS boughtId, max(businessTime) AS businessTime, sum(quantity) AS quantity
      FROM documents CROSS JOIN documentLines ON documents.id = documentId
      WHERE ${party} IS ? AND +kind = '${kind}' AND state = 2 AND businessTime BETWEEN ? AND ?
      GROUP BY goodsId)
    JOIN skus ON skus.id = boughtId JOIN spus ON spus.id = skus.spuId
    JOIN goodsUnits ON goodsUnits.goodsId = skus.id AND main = 1
    WHERE isOnSale = 1 ${words.map(([test]) => `AND (${test})`).join(' ')}
    ORDER BY ${order}, skus.id LIMIT ? OFFSET ?`
  const found = db.all<{ goodsSn: string; spuId: number; businessTime: number; count: number }>(
    sql,
    input.number(party) || null,
    input.number('createTimeBegin') ?? 0,
    input.number('createTimeEnd') ?? Number.MAX_SAFE_INTEGER,
    ...words.flatMap(([, ...marks]) => marks),
    page.size,
    page.offset,
  )
  return {
    rows: found.map(({ count, ...record }) => record),
    total: Math.ceil((found[0]?.count ?? 0) / page.size),
  }
}
