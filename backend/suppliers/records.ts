/*
 * Reads, saves, imports and deletes suppliers, and turns a stored row into the record that is sent
 * back. A save goes through storeSupplier, which brings the fields into column form and checks
 * them before it writes; the single save then hands the new or known id to storeOpeningDebt. The
 * opening debt is no column of the supplier, so toSupplier looks it up separately. The checks rely
 * on refuse not returning, as the code after them would otherwise go on to write.
 */
import type { SupplierVO } from '@/features/suppliers/types'
import { findSupplierOpeningDebt, setSupplierOpeningDebt } from '../books/money'
import { readSupplier, SUPPLIER_COLUMNS, type SupplierRow } from '../books/suppliers'
import { type Call, endpoint } from '../frame/area'
import { type RowOf, shapeOf, textsOf, trimmed } from '../frame/columns'
import type { Database } from '../frame/database'
import { ok, refuse } from '../frame/replies'
import type { Shape } from '../frame/shapes'
import { sentOpeningDebt } from '../ledger/openingDebt'

const MAX_NAME_LENGTH = 50

/**
 * The two phone entries stand after the spread, so they win over what shapeOf gives for the same
 * names.
 */
const SUPPLIER_SHAPE: Required<Shape<SupplierVO>> = {
  id: 'number',
  ...shapeOf(SUPPLIER_COLUMNS),
  cellphone: 'value',
  phone: 'value',
}

/**
 * Serves both what is sent and what is stored. A missing discount or showOrder becomes 100, while
 * a discount of 0 stays 0. A missing status counts as 1, and anything but the number 1 becomes 0.
 * A region id that is missing, 0 or no number becomes null.
 */
const columnsOf = (supplier: SupplierVO | SupplierRow): RowOf<typeof SUPPLIER_COLUMNS> => ({
  ...textsOf(SUPPLIER_COLUMNS, supplier),
  discount: Number(supplier.discount ?? 100),
  showOrder: Number(supplier.showOrder ?? 100),
  status: Number((supplier.status ?? 1) === 1),
  provinceId: Number(supplier.provinceId) || null,
  cityId: Number(supplier.cityId) || null,
  countyId: Number(supplier.countyId) || null,
})

export function toSupplier(db: Database, row: SupplierRow) {
  const opening = findSupplierOpeningDebt(db, row.id)
  return {
    id: row.id,
    ...columnsOf(row),
    balance: row.balance,
    initDebtAmount: opening?.debtChange ?? null,
    initDebtTime: opening?.businessTime ?? null,
    initDebtRemark: opening?.remark ?? null,
  }
}

/**
 * The name is trimmed before it is compared. The id keeps a supplier from clashing with himself
 * when he is saved again; without one, 0 is compared, which leaves no row out as long as ids start
 * at 1.
 */
const isNameTaken = (db: Database, name: string, id = 0) =>
  !!db.value('SELECT 1 FROM suppliers WHERE supplierName = ? AND id <> ?', trimmed(name), id)

/** Gives his id. */
function storeSupplier(db: Database, sent: SupplierVO): number {
  // A missing id, or 0, means a new supplier; columns are then inserted instead of updated.
  const id = sent.id ? readSupplier(db, sent.id).id : undefined
  const columns = columnsOf(sent)
  const { supplierName, discount } = columns
  if (!supplierName) refuse('请填写供应商名称')
  if (supplierName.length > MAX_NAME_LENGTH) refuse(`供应商名称不能超过${MAX_NAME_LENGTH}个字符`)
  if (isNameTaken(db, supplierName, id)) refuse('供应商名称已存在')
  if (discount < 0 || discount > 100) refuse('默认折扣应在0到100之间')
  if (id) db.update('suppliers', id, columns)
  return id ?? db.insert('suppliers', { ...columns, createTime: Date.now() })
}

export function storeOpeningDebt(call: Call, supplierId: number): void {
  const sent = sentOpeningDebt(call, 'supplierFinanceManPay')
  if (!sent) return
  const { amount, ...debt } = sent
  // A debt of 0 where none is booked would add an entry that says nothing, so it is skipped. Where
  // one is booked, 0 goes through, so that a debt of 50 can be brought down to 0.
  if (amount === 0 && !findSupplierOpeningDebt(call.db, supplierId)) return
  setSupplierOpeningDebt(call.db, { ...debt, supplierId, owed: amount }, call.user)
}

const findSupplier = (db: Database, id?: number) =>
  db.get<SupplierRow>('SELECT * FROM supplierBooks WHERE id = ?', id)

/**
 * An unknown supplier is no error here: the balance is undefined, and JSON then leaves the member
 * out.
 */
export const answerBalance = ({ db, input }: Call) => ({
  banlance: findSupplier(db, input.number('supplierId'))?.balance,
})

export const recordEndpoints = [
  endpoint('/admin/inner/supplier/supplierGet.ac', ({ db, input }) => {
    const row = findSupplier(db, input.number('id'))
    return { objSupplier: row ? toSupplier(db, row) : null }
  }),

  endpoint('/admin/inner/finance/banlance/getBanlanceSupplierFromPurchase.ac', answerBalance),

  endpoint('/admin/inner/supplier/supplierBaseInfoSave.ac', 'purchase', (call) => {
    const { db, input } = call
    // The supplier is stored first because a new one has no id for his debt before that. He is
    // read again for the answer, so that it carries what both steps have written.
    const id = storeSupplier(db, input.json<SupplierVO>(SUPPLIER_SHAPE, 'supplierVO'))
    storeOpeningDebt(call, id)
    return { ...ok(), objSupplier: toSupplier(db, readSupplier(db, id)) }
  }),

  // Those whose name is known already are passed over.
  endpoint('/admin/inner/supplier/supplierBaseInfoListSave.ac', 'purchase', ({ db, input }) => {
    let created = 0
    for (const supplier of input.jsonList<SupplierVO>(SUPPLIER_SHAPE, 'supplierList')) {
      // The database is asked anew for each entry, so a name that stands twice in the list is
      // created once.
      if (isNameTaken(db, supplier.supplierName)) continue
      // A sent id is dropped, so an entry of the list cannot overwrite a stored supplier.
      storeSupplier(db, { ...supplier, id: undefined })
      created++
    }
    return created > 0 ? ok(created) : refuse('供应商名称已存在')
  }),

  endpoint('/admin/inner/supplier/supplierDelete.ac', 'purchase', ({ db, input }) => {
    const id = input.requiredNumber('id')
    if (db.value('SELECT 1 FROM documents WHERE supplierId = ?', id)) {
      refuse('删除失败，不能删除已发生业务来往的供应商')
    }
    db.run('DELETE FROM suppliers WHERE id = ?', id)
    return ok()
  }),
]
