/*
 * Lists the serial numbers of one SKU per storehouse and stores changes to them. Storing runs in
 * three passes over the same list of changes: removals, additions, then remarks. The additions are
 * checked against the books as the removals have left them, so the order of the passes is part of
 * the rules.
 */
import type { SerialNoChange, SerialRow } from '@/domain/goods/types/stock'
import { stockWithin } from '../../books/scope'
import { bookSerialNos, isHeld, readSerialNos, readStock } from '../../books/stock'
import type { Actor } from '../../books/types'
import type { Database } from '../../frame/database'
import { refuse } from '../../frame/replies'

const MAX_LENGTH = 32

/** A warehouse that has held the SKU has a row even without any serial number. */
export function readSerialRows(
  db: Database,
  goodsId: number,
  storehouseId?: number,
  onlyStore?: number,
) {
  // A storehouseId of 0 makes the IN test true for every storehouse, while 3 keeps only the rows
  // of storehouse 3. A storehouse with two serial numbers yields two rows. Remarks are joined by
  // goods and serial number alone, so a remark stays with a number that moves to another
  // storehouse.
  const sql = `
    SELECT held.storehouseId, storehouses.name AS storehouseName, number, serials.serialNo, remark
    FROM (SELECT * FROM stock WHERE goodsId = :goodsId) AS held
    JOIN storehouses ON storehouses.id = held.storehouseId
    LEFT JOIN (SELECT * FROM serialNoStock WHERE goodsId = :goodsId) AS serials USING (storehouseId)
    LEFT JOIN serialNoRemarks AS remarks
      ON remarks.goodsId = :goodsId AND remarks.serialNo = serials.serialNo
    WHERE :storehouseId IN (0, held.storehouseId) AND ${stockWithin(onlyStore, 'held.storehouseId')}
    ORDER BY showOrder, held.storehouseId, serials.serialNo`
  return db.all<SerialRow>(sql, { goodsId, storehouseId: storehouseId ?? 0 })
}

function checkAdded(db: Database, goodsId: number, storehouseId: number, added: string[]): void {
  for (const [position, serialNo] of added.entries()) {
    // Exactly 32 characters still pass; an empty number is refused with the same message.
    if (!serialNo || serialNo.length > MAX_LENGTH) refuse('序列号长度不能够超过32')
    // indexOf finds the first occurrence: in A, B, A the last A stands at 2 but is found at 0, so
    // it counts as a duplicate.
    if (isHeld(db, goodsId, serialNo) || added.indexOf(serialNo) < position) {
      refuse(`序列号（${serialNo}）已存在`)
    }
  }
  // Has to run before the additions are booked, or they would count twice. With 3 numbers held and
  // 2 added, at least 5 pieces must be available.
  const count = readSerialNos(db, goodsId, storehouseId).length + added.length
  const { availableNumber } = readStock(db, [goodsId], storehouseId)(goodsId)
  if (count > availableNumber) refuse('序列号个数不能超过库存数量')
}

/** Only changes travel, so a piece that was sold while the editor was open stays sold. */
export function storeSerialNos(
  db: Database,
  goodsId: number,
  changes: SerialNoChange[],
  actor: Actor,
): void {
  const storehouseIds = new Set(changes.map((entry) => entry.storehouseId))
  const named = (storehouseId: number, change: SerialNoChange['change']) =>
    changes
      .filter((entry) => entry.storehouseId === storehouseId && entry.change === change)
      .map((entry) => entry.serialNo)

  // All removals come first: a number may move to another warehouse.
  for (const storehouseId of storehouseIds) {
    const held = readSerialNos(db, goodsId, storehouseId)
    // Numbers no longer held are skipped, so the booked quantity fits what really leaves: three
    // asked for with one already gone books -2.
    const serialNos = named(storehouseId, 'removed').filter((serialNo) => held.includes(serialNo))
    bookSerialNos(db, { goodsId, storehouseId, serialNos, number: -serialNos.length }, actor)
  }
  for (const storehouseId of storehouseIds) {
    const serialNos = named(storehouseId, 'added')
    // A storehouse without additions skips the check, so removing numbers or editing remarks is
    // never refused for the count.
    if (serialNos.length > 0) checkAdded(db, goodsId, storehouseId, serialNos)
    bookSerialNos(db, { goodsId, storehouseId, serialNos, number: serialNos.length }, actor)
  }
  // Every change but a removal writes its remark, so an added number gets one as well.
  for (const { serialNo, remark } of changes.filter((entry) => entry.change !== 'removed')) {
    db.run('INSERT OR REPLACE INTO serialNoRemarks VALUES (?, ?, ?)', goodsId, serialNo, remark)
  }
}
