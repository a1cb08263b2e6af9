import { ORDER_SOURCE, type OrderPage, type OrderQuery } from '@/features/sales/orderTypes'
import { LIST_STATE } from '@/domain/documents/types'
import type { DocumentKind } from '../books/types'
import type { Call } from '../frame/area'
import type { Input } from '../frame/input'
import { paging, refuse, rowsPage } from '../frame/replies'
import { type SqlValue, IN_LIST } from '../frame/database'
import { readCombinedPays, SALE_ORDERS, type SaleOrderRow, toSaleOrder } from './readOrder'

const PAGE_SIZE = 50

type Read = (input: Input, name: string) => SqlValue

const number: Read = (input, name) => input.number(name)
const text: Read = (input, name) => input.text(name) || undefined
const flag: Read = (input, name) => input.flag(name) || undefined

const beijingTime: Read = (input, name) => {
  if (!input.text(name)) return undefined
  return Date.parse(`${input.text(name).replace(' ', 'T')}+08:00`) || refuse(`参数 ${name} 不正确`)
}

const CONDITIONS = {
  state: [
    number,
    `(state = :state OR :state = ${LIST_STATE.all} OR (:state = ${LIST_STATE.notRevoked} AND state != 9))`,
  ],
  createTimeBegin: [beijingTime, 'businessTime >= :createTimeBegin'],
  createTimeEnd: [beijingTime, 'businessTime < :createTimeEnd'],
  clientId: [number, 'clientId = :clientId'],
  clientIsNull: [flag, '(clientId IS NULL) = :clientIsNull'],
  ordersSn: [text, 'instr(ordersSn, upper(:ordersSn))'],
  salerId: [number, 'salerId = :salerId'],
  handlerId: [number, 'handlerId = :handlerId'],
  depotId: [number, 'storehouseId = :depotId'],
  storeId: [number, 'storeId = :storeId'],
  hasRefund: [
    number,
    `EXISTS (SELECT 1 FROM documents
      WHERE sourceId = orders.id AND +kind = 'saleReturn' AND state = 2) = :hasRefund`,
  ],
  // The stand-in has no way to take an order but the app.
  orderSource: [number, `:orderSource = ${ORDER_SOURCE.phone}`],
  usedPromotion: [number, '(promotionAmount + couponPromotionAmount > 0) = :usedPromotion'],
  printStatus: [number, '(printCounts > 0) = :printStatus'],
  debtStatus: [
    number,
    "state = 2 AND (iif(kind = 'sale', receiptRemain, -receiptRemain) > 0) = :debtStatus",
  ],
  remarkKey: [text, 'instr(lower(remark), lower(:remarkKey))'],
} satisfies { [Name in keyof OrderQuery]: [Read, string] }

export function listOrders({ db, input }: Call, kind: DocumentKind): OrderPage {
  const chosen = Object.entries(CONDITIONS)
    .map(([name, [read, sql]]) => ({ name, sql, value: read(input, name) }))
    .filter(({ value }) => value !== undefined)
  const where = ['kind = :kind', ...chosen.map(({ sql }) => sql)].join(' AND ')
  const values = { kind, ...Object.fromEntries(chosen.map(({ name, value }) => [name, value])) }
  const from = `FROM documentAmounts AS orders WHERE ${where}`

  const page = paging(input.number('page'), PAGE_SIZE)
  const records = db.value<number>(`SELECT count(*) ${from}`, values) ?? 0
  const ids = db.all<{ id: number }>(
    `SELECT id ${from} ORDER BY businessTime DESC, id DESC LIMIT :size OFFSET :offset`,
    { ...values, size: page.size, offset: page.offset },
  )
  const rows = db
    .all<SaleOrderRow>(
      `${SALE_ORDERS} WHERE orders.id ${IN_LIST} ORDER BY businessTime DESC, orders.id DESC`,
      JSON.stringify(ids.map(({ id }) => id)),
    )
    .map((row) => ({ ...toSaleOrder(row), saleCombinedPays: readCombinedPays(db, row) }))
  return { ...rowsPage(rows, records, page), records }
}
