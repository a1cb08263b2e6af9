/*
 * Finds the goods to print labels for, and builds the shop links for their QR codes. With
 * listModel 0 the rows are the lines of one document, filtered and cut into pages in memory;
 * otherwise they come from a search of the goods, where SQL does both. Either way the reply is a
 * page with the total of matching rows.
 */
import type { QrCodeEntry } from '@/domain/printing/labels/types'
import { findGoods, findGoodsBySn, readUnits } from '../../books/catalogue/read'
import { categoryClause, type Clause, holds } from '../../books/catalogue/search'
import { readAsked } from '../../books/documents'
import { type Call, endpoint } from '../../frame/area'
import { ok, paging, rowsPage, sliceOf } from '../../frame/replies'

function linesOfOrder(call: Call) {
  const { db, input } = call
  const { lines } = readAsked(call, input.text('ordersSn'))
  const unitsOf = readUnits(
    db,
    lines.map(({ goodsId }) => goodsId),
  )
  const rows = lines.map(({ id, goodsId, unitId, unitQuantity: number }) => {
    // Goods that are not found leave these fields undefined, and the line stays in the list.
    const { goodsSn, name: goodsName, imgUrl } = findGoods(db, goodsId) ?? {}
    const unit = unitsOf(goodsId).find((candidate) => candidate.unitId === unitId)
    return {
      id,
      goodsSn,
      goodsName,
      imgUrl,
      number,
      unit: unit?.unitName,
      barCode: unit?.barCode ?? '',
    }
  })
  const code = input.text('barCode')
  // A bar code in the request must match exactly, and existsBarcode then plays no part. Without
  // one, rows lacking a code are dropped only when existsBarcode is set.
  const wanted = rows.filter(({ barCode }) =>
    code ? barCode === code : barCode || !input.flag('existsBarcode'),
  )
  const page = paging(input.number('page'))
  return rowsPage(sliceOf(wanted, page), wanted.length, page)
}

function searchedGoods({ db, input, user }: Call) {
  // Without this right the number column is NULL and the filter on stock is skipped, as its effect
  // would show which goods are in stock.
  const seesStock = user.can('goodsStoredView')
  // The storehouse is written into the SQL as a number or NULL, so the subquery can be used in
  // both SELECT and WHERE without adding a bound value. With NULL, coalesce compares the column
  // with itself and the sum covers all storehouses.
  const stock = `(SELECT total(number) FROM stock WHERE goodsId = goods.id
    AND storehouseId = coalesce(${input.number('storehouseId') ?? 'NULL'}, storehouseId))`
  const searched = ['barCode', 'goodsSn', 'name'].filter((field) => input.text(field))
  const categoryIds = input.text('categoryIdsStr')
  // Each clause is an SQL condition followed by its values, or false when the request does not ask
  // for it. The text fields sent are joined by OR among themselves, and the clauses by AND.
  const clauses: (Clause | false)[] = [
    searched.length > 0 && [
      `(${searched.map((field) => holds(`goods.${field}`)).join(' OR ')})`,
      ...searched.map((field) => input.text(field)),
    ],
    categoryIds !== '' && categoryClause(categoryIds),
    input.text('blandId') !== '' && ['goods.blandId = ?', input.number('blandId')],
    input.text('isOnSale') !== '' && ['isOnSale = ?', input.flag('isOnSale')],
    input.flag('existsBarcode') && [`barCode <> ''`],
    seesStock && input.flag('zeroNumber') && [`${stock} > 0`],
  ]
  const given = clauses.filter((clause) => clause !== false)
  const from = `FROM goods JOIN spus ON spus.id = spuId WHERE ${given.map(([sql]) => sql).join(' AND ') || '1'}`
  // Values are flattened in the order of the clauses, which has to match the order of the
  // placeholders. Page size and offset must therefore follow them in the query below.
  const values = given.flatMap(([, ...rest]) => rest)
  const page = paging(input.number('page'))
  const rows = db.all(
    `SELECT goods.id, goodsSn, goods.name AS goodsName, barCode, unit, imgUrl, ${seesStock ? stock : 'NULL'} AS number
    ${from} ORDER BY spuId, position LIMIT ? OFFSET ?`,
    ...[...values, page.size, page.offset],
  )
  // The count uses the same FROM part and values as the rows, so the total fits the filter.
  return rowsPage(rows, db.value<number>(`SELECT count(*) ${from}`, ...values) ?? 0, page)
}

export const goodsListEndpoints = [
  endpoint('/admin/inner/goods/barcode/getPrintGoodsList.ac', 'goodsManPrint', (call) =>
    ok(call.input.number('listModel') === 0 ? linesOfOrder(call) : searchedGoods(call)),
  ),
  endpoint('/admin/inner/goods/barcode/getGoodsQrCodes.ac', ({ db, input, origin }) => {
    const shop = `${origin}/brd/${db.value<number>('SELECT id FROM company')}`
    // An unknown goods number adds no entry, so the reply can be shorter than the list sent.
    const found = input
      .jsonList<string>('text')
      .flatMap((goodsSn) => findGoodsBySn(db, goodsSn) ?? [])
    return ok(
      found.map(({ spuId, goodsSn, originalName, tradePrice }): QrCodeEntry => ({
        goodsName: originalName,
        goodsSn,
        goodsPrice: tradePrice,
        goodsUrl: `${shop}?spuId=${spuId}`,
      })),
    )
  }),
]
