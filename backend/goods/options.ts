/*
 * Serves the SKU picker: finds all SKUs on sale that match the search text, then cuts out the page
 * asked for.
 */
import type { GoodsOption } from '@/domain/goods/pickers/goods'
import { maySeePurchasePrices } from '../books/catalogue/read'
import { type Area, endpoint } from '../frame/area'
import { optionListPage, paging, sliceOf } from '../frame/replies'

/** The SKUs on sale, each in its main unit, for those who choose one. */
export const goodsOptionsArea: Area = {
  endpoints: [
    endpoint('/admin/inner/goods/goodsSelectForOrder.ac', ({ db, input, user }) => {
      const sql = `
        SELECT id, goodsSn, name, unit, barCode, tradePrice, factoryPrice FROM goods
        WHERE isOnSale AND instr(lower(name || ' ' || goodsSn || ' ' || barCode), lower(?)) ORDER BY id`
      // An empty search text is found in every name, so it lists all SKUs on sale.
      const found = db.all<GoodsOption>(sql, input.text('searchKey'))
      const asked = paging(input.number('page'))
      // An undefined price is dropped when the reply becomes JSON, so the key itself is missing.
      const rows = sliceOf(found, asked).map((goods) =>
        maySeePurchasePrices(user) ? goods : { ...goods, factoryPrice: undefined },
      )
      return { ...optionListPage(rows, found.length, asked), currentPage: asked.page }
    }),
  ],
}
