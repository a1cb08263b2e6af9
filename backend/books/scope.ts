import type { Call, Scope } from '../frame/area'
import { type Database, IN_LIST } from '../frame/database'
import { refuse } from '../frame/replies'
import { KINDS } from './kinds'
import { type Actor, type DocumentRow, type NewDocument, STATE } from './types'

// How a member's store narrows what she sees and changes. What is in the public store, or in none,
// is everybody's.

export const isWithin = (onlyStore: number | undefined, storeId: number | null) =>
  !onlyStore || !storeId || storeId === onlyStore

/** `isWithin` as a condition on a column. */
export const within = (onlyStore: number | undefined, column = 'storeId') =>
  onlyStore ? `coalesce(${column}, 0) IN (0, ${onlyStore})` : '1'

/** The lists ask with `filterComStore` 1 for what she may use, and with 2 for what she may search. */
export function askedScope({ input, user }: Call): number | undefined {
  const filter = input.number('filterComStore')
  return filter ? user.scope[filter === 1 ? 'edit' : 'view'] : undefined
}

/** The warehouses whose stock she may see; nothing when she sees all. */
export function stockScope({ db, user }: Call): number[] | undefined {
  if (!user.scope.stock) return undefined
  const sql = `SELECT id FROM storehouses WHERE ${within(user.scope.stock)}`
  return db.all<{ id: number }>(sql).map(({ id }) => id)
}

/** A condition on a column that names a warehouse: its stock may be seen. */
export const stockWithin = (onlyStore: number | undefined, column = 'storehouseId') =>
  onlyStore ? `${column} IN (SELECT id FROM storehouses WHERE ${within(onlyStore)})` : '1'

/** Gives back a warehouse that she asks about, if she may see its stock. */
export function seenStorehouse(call: Call, storehouseId: number): number {
  const isHidden = stockScope(call)?.includes(storehouseId) === false
  return isHidden ? refuse('没有查看其他门店库存的权限') : storehouseId
}

export const askedStorehouse = (call: Call, field = 'storehouseId') =>
  seenStorehouse(call, call.input.requiredNumber(field))

export function checkMayView(scope: Scope, { storeId }: DocumentRow): void {
  if (!isWithin(scope.view, storeId)) refuse('没有查看其他门店单据的权限')
}

export function checkMayChange({ scope }: Actor, { storeId }: DocumentRow): void {
  if (!isWithin(scope?.edit, storeId)) refuse('没有编辑其他门店单据的权限')
}

/**
 * She moves goods and money only through the warehouses and accounts of her store. What was booked
 * through another store's account may stay there when she corrects it.
 */
export function checkMayBook(
  db: Database,
  { scope }: Actor,
  document: NewDocument,
  stored?: DocumentRow,
): void {
  if (!scope?.edit) return
  const isOutside = (table: string, ids: unknown[]) =>
    db.value(
      `SELECT 1 FROM ${table} WHERE id ${IN_LIST} AND NOT ${within(scope.edit)}`,
      JSON.stringify(ids),
    )
  const { storehouseId, payments = [] } = document
  // A transfer may go to another shop.
  const lines = KINDS[document.kind].carries ? [] : (document.lines ?? [])
  if (isOutside('storehouses', [storehouseId, ...lines.map((line) => line.lineStorehouseId)]))
    refuse('不能使用其他门店的仓库')
  const own = 'SELECT 1 FROM documentPayments WHERE documentId = ? AND accountId = ?'
  const isOwn = (accountId: number) =>
    stored?.state === STATE.booked && db.get(own, stored.id, accountId) !== undefined
  const chosen = payments.map(({ accountId }) => accountId).filter((id) => !isOwn(id))
  if (isOutside('accounts', chosen)) refuse('不能使用其他门店的结算账户')
}
