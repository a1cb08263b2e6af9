/*
 * Asks the sale reports what a client has bought and turns the replies into rows for display. The
 * chosen view picks both the address and the row shape, so the two must stay in step. Her last
 * purchase time is found through the same request, as the newest row of the order report.
 */
import {
  diraServices,
  type RowsPage,
  unlessRefused,
  withoutEmptyFields,
} from '@/foundation/core/http'
import { ORDER_STATE } from '@/domain/documents/types'
import {
  BUYING_VIEW,
  REPORT_ORDER_TYPE,
  type BoughtReply,
  type BoughtRow,
  type BuyingQuery,
  type BuyingView,
} from './buyingTypes'

const REPORTS = {
  [BUYING_VIEW.goods]: '/admin/inner/report/sale/saleGroupByGoodListJSON.ac',
  [BUYING_VIEW.detail]: '/admin/inner/report/sale/saleDetailListJSON.ac',
  [BUYING_VIEW.order]: '/admin/inner/report/sale/saleGroupByOrderListJSON.ac',
}

/** The view decides what a row is, whichever further members it has. */
function toRow(view: BuyingView, key: string, row: BoughtReply): BoughtRow {
  const bought = { key, quantity: row.quantity ?? undefined }
  const order = { ordersSn: row.ordersSn ?? '', businessTime: Number(row.businessTime) }
  if (view === BUYING_VIEW.order) {
    const trueTotalAmount = row.trueTotalAmount ?? 0
    return { ...bought, ...order, salerName: row.salerName ?? '', trueTotalAmount }
  }
  // An empty name also gives way to the goods number, hence `||` there and `??` elsewhere.
  const goods = {
    ...bought,
    goodsId: row.goodsId ?? 0,
    goodsSn: row.goodsSn ?? '',
    goodsName: row.goodsName || (row.goodsSn ?? ''),
    imgUrl: row.imgUrl ?? '',
    unitName: row.unitName ?? '',
    trueAmount: row.trueAmount ?? undefined,
  }
  if (view === BUYING_VIEW.goods) return goods
  // The price is that of the unit in which it was sold, which need not be the main one.
  const { unitQuantity = row.quantity, lineUnitName = row.unitName } = row
  // Spread after `goods`, these replace its quantity and unit: a line with quantity 24,
  // `unitQuantity` 2 and `lineUnitName` 'box' becomes 2 box.
  const sold = { quantity: unitQuantity ?? undefined, unitName: lineUnitName ?? '' }
  return { ...goods, ...sold, ...order, truePrice: row.truePrice ?? undefined }
}

const LATEST_FIRST = { sidx: 'businessTime', sord: 'desc' }

export async function getClientSalesStatisticsList(
  view: BuyingView,
  page: number,
  query: BuyingQuery,
  { ignoreError = false } = {},
) {
  // Goods rows are sums without a time of their own, so only the other two views ask for an order
  // by time.
  const form = { ...query, page, businessType: -1, ...(view !== BUYING_VIEW.goods && LATEST_FIRST) }
  const reply = await diraServices.postEncode<
    Partial<RowsPage<BoughtReply>> & { records?: number }
  >(REPORTS[view], withoutEmptyFields(form), { ignoreError })
  const { rows, total, records } = unlessRefused(reply)
  // Page and index make the key, so rows of later pages do not clash: the first row of page 2 in
  // the detail view gets '1-2-0'.
  return {
    rows: (rows ?? []).map((row, index) => toRow(view, `${view}-${page}-${index}`, row)),
    total: total ?? 0,
    records,
  }
}

/** When she last bought. Her record does not tell. */
export async function getLastBusinessTime(clientId: number): Promise<number | undefined> {
  const query = { clientId, orderStatus: ORDER_STATE.sold, orderType: REPORT_ORDER_TYPE.sale }
  const quiet = { ignoreError: true }
  // Relies on the order view being sorted latest first, so page 1 is enough. An empty page leaves
  // `latest` undefined.
  const [latest] = (await getClientSalesStatisticsList(BUYING_VIEW.order, 1, query, quiet)).rows
  return latest && 'businessTime' in latest ? latest.businessTime : undefined
}
