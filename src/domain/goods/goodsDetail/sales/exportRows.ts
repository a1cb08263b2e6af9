/*
 * Prepares the two export tables of the buyers view, one row for each client or one for each
 * order. getClientStatisticsData picks the columns and collects the rows, and clientRow or
 * orderRow turns them into cells. Precision comes from ServerConfig at the time of the export.
 */
import { cut, roundHalfUp, toFixed } from '@/foundation/core/numbers/exact'
import type { TableColumn, TableRow } from '@/foundation/core/export/types'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { DATE_MINUTE, dateFormat } from '@/foundation/core/time/dates'
import {
  type ClientSales,
  getSalesByClient,
  getSoldOrders,
  type SoldOrder,
  type StatisticsQuery,
} from '../../api/statistics'

const column = (value: string, key: string): TableColumn => ({ key, value })

/**
 * The keys have to match the fields that clientRow fills, or a column stays without values.
 * BY_ORDER and orderRow belong together in the same way.
 */
const BY_CLIENT = [
  column('客户名称', 'clientName'),
  column('总单数', 'orderCount'),
  column('总数量', 'quantity'),
  column('总金额', 'trueAmount'),
  column('销售金额', 'saleAmount'),
  column('销售数量', 'saleQuantity'),
  column('退货金额', 'rejectAmount'),
  column('退货数量', 'rejectQuantity'),
  column('上次拿货时间', 'lastSaleTime'),
  column('上次退货时间', 'lastRejectTime'),
]

const BY_ORDER = [
  column('客户名称', 'clientName'),
  column('数量', 'quantity'),
  column('金额', 'trueAmount'),
  column('单号', 'ordersSn'),
  column('单据欠款状态', 'debtStatusDesc'),
  column('单据欠款金额', 'debtAmount'),
  column('单据时间', 'businessTime'),
]

/** "-1234.50": neither sign of the currency nor groups. */
export function moneyText(amount?: number): string {
  // A missing amount gives an empty cell, but a real 0 is written out, as "0.00" at two places.
  const places = ServerConfig.pricePrecision
  return amount === undefined ? '' : toFixed(roundHalfUp(amount, places), places)
}

/**
 * Cut and not rounded, and left as a number, whereas amounts become text with fixed decimals.
 */
const quantityOf = (quantity?: number) =>
  quantity === undefined ? '' : cut(quantity, ServerConfig.quantityPrecision)
const timeOf = (time?: number | string) => dateFormat(time, DATE_MINUTE)

const clientRow = (row: ClientSales): TableRow => ({
  clientName: row.clientName,
  orderCount: row.orderCount,
  quantity: quantityOf(row.quantity),
  trueAmount: moneyText(row.trueAmount),
  saleAmount: moneyText(row.saleAmount),
  saleQuantity: quantityOf(row.saleQuantity),
  rejectAmount: moneyText(row.rejectAmount),
  rejectQuantity: quantityOf(row.rejectQuantity),
  lastSaleTime: timeOf(row.lastSaleTime),
  lastRejectTime: timeOf(row.lastRejectTime),
})

const orderRow = (row: SoldOrder): TableRow => ({
  clientName: row.clientName,
  ordersSn: row.ordersSn,
  debtStatusDesc: row.debtStatusDesc,
  quantity: quantityOf(row.quantity),
  trueAmount: moneyText(row.trueAmount),
  debtAmount: moneyText(row.debtAmount),
  businessTime: timeOf(row.businessTime),
})

async function allClients(query: StatisticsQuery): Promise<ClientSales[]> {
  const rows: ClientSales[] = []
  // total counts pages, not rows. It starts at 1 so that the first page is asked for at all, and
  // each answer then corrects it: 3 leads to pages 1, 2 and 3, and 0 ends the loop after the
  // first.
  for (let page = 1, total = 1; page <= total; page++) {
    // The pages are read one after another, and a failure on any of them rejects the whole call,
    // so no table comes out with clients missing.
    const next = await getSalesByClient(page, query)
    rows.push(...next.rows)
    total = next.total
  }
  return rows
}

/** All rows of a view, not only those on the page, ready to be written. */
export async function getClientStatisticsData(type: 'all' | 'order', query: StatisticsQuery) {
  // Without a clientId in the query, the orders of all clients come in a single request.
  if (type === 'order') {
    return { columns: BY_ORDER, datas: (await getSoldOrders(query)).map(orderRow) }
  }
  return { columns: BY_CLIENT, datas: (await allClients(query)).map(clientRow) }
}
