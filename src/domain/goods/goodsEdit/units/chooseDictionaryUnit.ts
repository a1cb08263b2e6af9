import { unlessFailed } from '@/foundation/core/http'
import { getUnits } from '../../api/dictionaries'
import { pickUnit } from '../../pickers'
import { chooseUnit, followDictionary, rowOf, type UnitRow } from '../../rules/unitChain'

/**
 * Lets the user choose the unit of one row. She may also rename and delete units there, so
 * `before` is the rows with only those changes, and `after` has her choice too.
 */
export async function chooseDictionaryUnit(rows: UnitRow[], key: number) {
  const usedIds = rows.flatMap((row) => (row.key !== key && row.unitId) || [])
  const known = unlessFailed(getUnits())
  const unit = await pickUnit({ selectedId: rowOf(rows, key)?.unitId, usedIds })
  const before = followDictionary(rows, (await known) ?? [], await getUnits())
  return { before, after: unit === undefined ? before : chooseUnit(before, key, unit ?? undefined) }
}
