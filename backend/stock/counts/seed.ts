/*
 * Gives the sample shop two committed counts, an open one with two sub-orders, and a keeper who
 * counts but may not commit. Shops of the kinds retail and warehouse get none of it. countShelf
 * enters figures as unsaved changes; the first two counts go from there straight to commit, while
 * the third is saved by keepChanges and stays a draft. The keeper must be hired first, since his
 * role and his sub-order refer to him.
 */
import type { Right } from '@/foundation/core/constants/rights'
import { BOOKS_AGE_IN_DAYS, DAY, LAST_FIXED_GOODS_ID, STOREHOUSES } from '../../books/seed/fixed'
import type { Actor } from '../../books/types'
import type { SeedOptions } from '../../frame/area'
import type { Database } from '../../frame/database'
import { ACCOUNTS } from '../../session/accounts'
import { assignRoles } from '../../session/rights'
import { hireSample } from '../../session/seed'
import { commit } from './commit'
import { addSubOrder, beginCount, changeHolding, keepChanges } from './records'

/** He counts, but only the owner commits. */
const KEEPER_RIGHTS: Right[] = ['storehouse', 'storeOrderEdit', 'goods', 'goodsManView']

const { main, south } = STOREHOUSES

/** Plain goods from the shelves, each counted with a small difference. */
function countShelf(
  db: Database,
  subOrderId: number,
  from: number,
  differences: number[],
  storehouseId = main.id,
) {
  // Goods with specs, serial numbers or batches are left out because the lines below name none of
  // these. More than 10 in stock keeps the figures positive, the largest shortage used here being
  // 3. The fixed order makes the offset pick the same goods for the same stock.
  const sql = `
    SELECT goods.id, unitId, number FROM goods JOIN stock ON goodsId = goods.id
    WHERE goods.id > ? AND storehouseId = ? AND number > 10
      AND NOT (skuEnable OR serialnoEnable OR batchEnable)
    ORDER BY goods.id LIMIT ? OFFSET ?`
  type Row = { id: number; unitId: number; number: number }
  const shelf = db.all<Row>(sql, LAST_FIXED_GOODS_ID, storehouseId, differences.length, from)
  for (const [position, { id, unitId, number }] of shelf.entries()) {
    // With 40 in stock and a difference of -2, the line says 38.
    const unitNumber = number + (differences[position] ?? 0)
    const lines = [{ unitId, rate: 1, unitNumber, batchId: null }]
    changeHolding(db, subOrderId, id, () => ({ lines }))
  }
}

export function seedCounts(db: Database, { shop }: SeedOptions): void {
  if (shop === 'retail' || shop === 'warehouse') return
  hireSample(db, ACCOUNTS.keeper)
  const role = {
    name: '盘点员',
    remark: '盘点库存，不能提交',
    rights: JSON.stringify(KEEPER_RIGHTS),
  }
  assignRoles(db, ACCOUNTS.keeper.id, [db.insert('roles', role)])
  // Days may be fractions: 0.9 lies 2.4 hours after 1.
  const ago = (id: number, days: number): Actor => ({ id, time: Date.now() - days * DAY })

  const atOpening = ago(ACCOUNTS.owner.id, BOOKS_AGE_IN_DAYS - 1)
  const first = beginCount(db, main.id, '开业复核', atOpening)
  countShelf(db, first.subOrderId, 0, [0, -2, 0, 1, -1])
  commit(db, first.count, { storehouseId: main.id, remark: first.count.remark }, atOpening)

  const lately = ago(ACCOUNTS.owner.id, 12)
  const second = beginCount(db, south.id, '城南店抽盘', lately)
  countShelf(db, second.subOrderId, 0, [-2, 1, 0], south.id)
  commit(db, second.count, { storehouseId: south.id, remark: second.count.remark }, lately)

  const [owner, keeper] = [ago(ACCOUNTS.owner.id, 1), ago(ACCOUNTS.keeper.id, 0.9)]
  const { count, subOrderId } = beginCount(db, main.id, '月底盘点', owner)
  const keepers = addSubOrder(db, count.id, keeper)
  // The owner takes the 6th to 8th goods of the shelf and the keeper the 9th to 12th, so the
  // sub-orders share no SKU.
  countShelf(db, subOrderId, 5, [0, -1, 0])
  countShelf(db, keepers, 8, [0, 0, 2, -3])
  // The keeper's sub-order, created at K, is already the latest, so the owner's save gets K + 1
  // and the keeper's K + 2.
  keepChanges(db, count.id, subOrderId, owner.time)
  keepChanges(db, count.id, keepers, keeper.time)
}
