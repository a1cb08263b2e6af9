import type { OrderPage } from '@/features/sales/orderTypes'
import type { DocumentKind } from '../books/types'
import { findOrders } from '../documents/findOrders'
import type { Call } from '../frame/area'
import { rowsPage } from '../frame/replies'
import { IN_LIST } from '../frame/database'
import { readCombinedPays, SALE_ORDERS, type SaleOrderRow, toSaleOrder } from './readOrder'

export function listOrders({ db, input }: Call, kind: DocumentKind): OrderPage {
  const { ids, records, page } = findOrders({ db, input }, kind)
  const rows = db
    .all<SaleOrderRow>(
      `${SALE_ORDERS} WHERE orders.id ${IN_LIST} ORDER BY businessTime DESC, orders.id DESC`,
      JSON.stringify(ids),
    )
    .map((row) => ({ ...toSaleOrder(row), saleCombinedPays: readCombinedPays(db, row) }))
  return { ...rowsPage(rows, records, page), records }
}
