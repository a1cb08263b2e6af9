/*
 * Lays down the tables for shifts and the few helpers that the shift endpoints share. A row in
 * shifts is opened by a take-over and closed by filling handedAt; the goods counted at both
 * moments lie in shiftGoods, told apart by isHandOver. The schedule setting decides whose shift
 * counts as the user's own, so findShift asks isScheduled before each search.
 */
import type { Call } from '../../frame/area'
import { readSetting } from '../../frame/settings'

/**
 * The key of shiftGoods allows one number per SKU at each end of a shift, so a second count of the
 * same end cannot be added beside the first. Deleting a shift takes its goods and reports with it.
 * AUTOINCREMENT never gives an id out again, so a higher id means a later shift.
 */
export const shiftSchema = `
  -- From its take-over to its hand-over. What was sold meanwhile is in the books.
  CREATE TABLE shifts (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    userId INTEGER NOT NULL REFERENCES staff,
    storehouseId INTEGER NOT NULL REFERENCES storehouses ON DELETE CASCADE,
    clientId INTEGER REFERENCES clients ON DELETE SET NULL,
    takenAt INTEGER NOT NULL,
    handedAt INTEGER,
    optimisticLockVersion INTEGER NOT NULL DEFAULT 0
  );
  -- What lay in the warehouse when it was taken over, and when it was handed over.
  CREATE TABLE shiftGoods (
    shiftId INTEGER NOT NULL REFERENCES shifts ON DELETE CASCADE,
    isHandOver INTEGER NOT NULL,
    goodsId INTEGER NOT NULL REFERENCES skus ON DELETE CASCADE,
    number REAL NOT NULL,
    PRIMARY KEY (shiftId, isHandOver, goodsId)
  );
  -- Until its take-over is confirmed, a report has no shift.
  CREATE TABLE shiftExceptions (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    shiftId INTEGER REFERENCES shifts ON DELETE CASCADE,
    userId INTEGER NOT NULL REFERENCES staff,
    storehouseId INTEGER NOT NULL REFERENCES storehouses ON DELETE CASCADE,
    isHandOver INTEGER NOT NULL,
    goodsSn TEXT NOT NULL,
    beforeNumber REAL NOT NULL,
    type INTEGER NOT NULL,
    handleStatus INTEGER NOT NULL DEFAULT 0,
    optimisticLockVersion INTEGER NOT NULL DEFAULT 0,
    actualGoodsSn TEXT,
    actualGoodsName TEXT,
    actualSkuProperty TEXT,
    actualNumber REAL
  );
`

/**
 * A row of shifts as the database returns it. While handedAt is null, the shift is under way.
 */
export interface Shift {
  id: number
  userId: number
  storehouseId: number
  clientId: number | null
  takenAt: number
  handedAt: number | null
  optimisticLockVersion: number
}

/** How the service for shifts answers. */
export const done = (data: unknown = null, content = '') => ({ statusCode: 1, content, data })

/** While it is on, the company has one schedule, and its people share a shift. */
export const SCHEDULE_SETTING = 'rotaEmployeeScheduleControl'

/**
 * A setting of 0 and one that was never written both count as off.
 */
export const isScheduled = ({ db }: Pick<Call, 'db'>) => !!readSetting<number>(db, SCHEDULE_SETTING)

/** The sample schedule: all of the staff in the first warehouse, with the owner as the head. */
export function scheduleOf({ db, user }: Call) {
  const [storehouse] = db.all<{ id: number; name: string }>(
    'SELECT id, name FROM storehouses ORDER BY id LIMIT 1',
  )
  const staff = db.all<{ id: number }>('SELECT id FROM staff ORDER BY id').map(({ id }) => id)
  // The head is whoever has the lowest staff id; status 1 tells the user that this is she. Without
  // any warehouse, its id and name are undefined.
  return {
    scheduleStatus: user.id === staff[0] ? 1 : 0,
    storehouseId: storehouse?.id,
    storehouseName: storehouse?.name,
    scheduleUserIdList: staff,
  }
}

/** The user's shift that is under way, or else her last one that was handed over. */
export function findShift(call: Call, isHandedOver: boolean): Shift | undefined {
  // With a schedule, the first condition holds for all rows, so the latest shift of anyone is
  // found; without one, only the user's own. The comparison with handedAt yields 0 or 1: for false
  // it keeps open shifts, for true finished ones. No match gives undefined.
  const sql = `
    SELECT * FROM shifts WHERE (:isShared OR userId = :userId)
      AND (handedAt IS NOT NULL) = :isHandedOver
    ORDER BY id DESC LIMIT 1`
  const values = { isShared: isScheduled(call), userId: call.user.id, isHandedOver }
  return call.db.get<Shift>(sql, values)
}
