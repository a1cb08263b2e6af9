/*
 * Finds suppliers by words, for the supplier list and for the box in which one is chosen. The rows
 * are read whole and filtered in memory, where initialsOf can work out the initials of a name.
 * Sorting and the filter on status come before the page is cut, so the totals count everything
 * found and not just the page.
 */
import type { SupplierRow } from '../books/suppliers'
import { type Call, endpoint } from '../frame/area'
import type { Database } from '../frame/database'
import { optionListPage, paging, rowsPage, sliceOf } from '../frame/replies'
import { holds, initialsOf, pinyinOrder } from '../frame/words'
import { toSupplier } from './records'

type Words = Record<'supplierName' | 'supplierNamePy' | 'cellphone', string>

function matching(db: Database, { supplierName, supplierNamePy, cellphone }: Words) {
  const all = db.all<SupplierRow>('SELECT * FROM supplierBooks ORDER BY showOrder, id')
  if (!supplierName && !supplierNamePy && !cellphone) return all
  // One hit is enough. The name's word is also looked for in handler, and the number's in both
  // phone fields.
  return all.filter(
    (supplier) =>
      [supplier.supplierName, supplier.handler].some((name) => holds(name, supplierName)) ||
      [supplier.cellphone, supplier.phone].some((number) => holds(number, cellphone)) ||
      holds(initialsOf(supplier.supplierName), supplierNamePy),
  )
}

/** Those whom the request's three search fields find, in the order that it asks for. */
export function findSuppliers({ db, input }: Call): SupplierRow[] {
  const found = matching(db, {
    supplierName: input.text('supplierName'),
    supplierNamePy: input.text('supplierNamePy'),
    cellphone: input.text('cellphone'),
  })
  const field = input.text('sortField')
  // Any other sortField keeps the order by showOrder and id. 'desc' turns the whole list round,
  // that default order included.
  if (field === 'balance') found.sort((a, b) => a.balance - b.balance)
  if (field === 'supplierName') {
    found.sort((a, b) => pinyinOrder.compare(a.supplierName, b.supplierName))
  }
  return input.text('sortType') === 'desc' ? found.reverse() : found
}

export const searchEndpoints = [
  endpoint('/admin/inner/supplier/supplierListJSON.ac', 'purchase', (call) => {
    const found = findSuppliers(call)
    const page = paging(call.input.number('page'))
    // The page is cut first because toSupplier runs a query of its own for each row.
    const rows = sliceOf(found, page).map((supplier) => toSupplier(call.db, supplier))
    return { ...rowsPage(rows, found.length, page), records: found.length }
  }),

  // It needs no right: whoever writes an order or filters a list chooses from it.
  endpoint('/admin/inner/supplier/supplierSelectJSON.ac', ({ db, input }) => {
    const words = input.text('searchKey')
    // The same words are tried as a name, as initials and as a number, so one search box does for
    // the three.
    const found = matching(db, {
      supplierName: words,
      supplierNamePy: words,
      cellphone: words,
    }).filter(({ status }) => status === 1 || !input.flag('showDisable'))
    const page = paging(input.number('page'))
    const options = sliceOf(found, page).map(({ id, supplierName, discount }) => ({
      id,
      text: supplierName,
      supplierName,
      discount,
    }))
    return { ...optionListPage(options, found.length, page), currentPage: page.page }
  }),
]
