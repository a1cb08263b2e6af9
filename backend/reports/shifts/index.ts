/*
 * Lets employees take over a warehouse's goods at the start of a shift and hand them over at its
 * end. Taking over stores a shift with a count of the stock, and handing over stamps its end and
 * counts again; both can be corrected later. The pages in between read either that stored count or
 * the present stock, through the functions of ./goods. Changes to shifts and to exception reports
 * carry a lock version, so a request based on an outdated view is refused.
 */
import type { ExceptionReport } from '@/features/reports/shifts/types'
import { readClient } from '../../books/clients'
import { type Area, type Call, endpoint } from '../../frame/area'
import { checkLockVersion, refuse } from '../../frame/replies'
import { writeSetting } from '../../frame/settings'
import { askedStorehouseId, recordGoods, shiftGoodsPage, shiftTotals } from './goods'
import { reconciliationEndpoints } from './reconciliation'
import { scheduler } from './scheduler'
import { done, findShift, isScheduled, scheduleOf, type Shift, shiftSchema } from './shifts'

/**
 * A request that sends no number gets undefined, which the goods functions take to mean that no
 * shift exists yet.
 */
const shiftNamed = ({ db, input }: Call, field: string) => {
  const id = input.number(field)
  return id === undefined ? undefined : db.get<Shift>('SELECT * FROM shifts WHERE id = ?', id)
}

function shownShift(isHandOver: boolean) {
  return (call: Call) => {
    const shift = findShift(call, isHandOver)
    if (!shift) return done()
    const { id, optimisticLockVersion, storehouseId, clientId } = shift
    const page = shiftGoodsPage(call, { storehouseId, shift, isHandOver, isRecord: true })
    // The shift's id is also sent as groupId, the name under which later requests for goods and
    // reports give it back.
    const ids = { id, optimisticLockVersion, groupId: id, storehouseId, clientId }
    return done({ ...ids, pageRotaRecordDt: page })
  }
}

/** A finished take-over that is adjusted keeps its count, unless another warehouse is chosen. */
const isStillCounted = (isHandOver: boolean, storehouseId: number, shift?: Shift) =>
  !isHandOver && shift?.storehouseId === storehouseId

/** The shift that a request may change: it is the user's own, and as she last saw it. */
function changedShift(call: Call, isHandedOver: boolean): Shift {
  const { input } = call
  const shift = findShift(call, isHandedOver)
  // Without a shift and without an id both sides are undefined and this check passes, so the
  // missing shift is refused only at the end.
  if (shift?.id !== input.number('id')) refuse('该班次已变化，请重新打开后再试')
  checkLockVersion(shift?.optimisticLockVersion ?? 0, input.number('optimisticLockVersion'))
  return shift ?? refuse('没有可以交接的班次')
}

function checkIsOnDuty(call: Call): void {
  // Where no schedule is in use, anybody with the right to the endpoint may take over.
  if (isScheduled(call) && scheduleOf(call).scheduleStatus !== 1) refuse('仅餐服长可接班')
}

function takeOver(call: Call) {
  const { db, input, user } = call
  checkIsOnDuty(call)
  const storehouseId = askedStorehouseId(call)
  const askedClientId = input.number('clientId')
  // Neither a missing client nor 0 is looked up; both are stored as null.
  const clientId = askedClientId ? readClient(db, askedClientId).id : null
  // An id means that a take-over already made is being adjusted; without one a new shift begins.
  if (input.number('id') !== undefined) {
    const shift = changedShift(call, false)
    // The sales of a shift are counted from takenAt, so another warehouse starts both the time and
    // the count anew. If only the client changes, both stay as they were.
    const isRecounted = shift.storehouseId !== storehouseId
    const changed = {
      ...shift,
      storehouseId,
      clientId,
      takenAt: isRecounted ? Date.now() : shift.takenAt,
      optimisticLockVersion: shift.optimisticLockVersion + 1,
    }
    db.update('shifts', shift.id, changed)
    // Needs the changed shift, because recordGoods takes the warehouse from it. With the old one
    // it would count the goods that were left behind.
    if (isRecounted) recordGoods(call, changed, false)
    return done(null, '接班成功')
  }
  // A user has one open shift at a time, so the last one must be handed over first.
  if (findShift(call, false)) refuse('您已接班，请先交班')
  const record = { userId: user.id, storehouseId, clientId, takenAt: Date.now() }
  const id = db.insert('shifts', record)
  // Comes after the insert, since the counted goods are stored under the new shift's id.
  recordGoods(call, { ...record, id, handedAt: null, optimisticLockVersion: 0 }, false)
  // Reports made while taking over had no shift to belong to. They join it now, because the lists
  // look for a shift's reports by its id. Those on another warehouse stay behind.
  db.run(
    'UPDATE shiftExceptions SET shiftId = ? WHERE shiftId IS NULL AND userId = ? AND storehouseId = ?',
    id,
    user.id,
    storehouseId,
  )
  return done(null, '接班成功')
}

function handOver(call: Call) {
  // The flag selects the shift already handed over, to correct it, instead of the open one.
  const shift = changedShift(call, call.input.flag('isUpdataHandOver'))
  const optimisticLockVersion = shift.optimisticLockVersion + 1
  // A correction also moves the end to the present, which fits the new count below with its sales
  // up to now.
  call.db.update('shifts', shift.id, { handedAt: Date.now(), optimisticLockVersion })
  // The shift as read before the update will do: a live count uses its id, warehouse and takenAt,
  // but not handedAt.
  recordGoods(call, shift, true)
  return done(null, '交班成功')
}

interface SentReport extends ExceptionReport {
  goodsSn?: string
  beforeNumber?: number
  storehouseId?: number
  handOverShiftStatus?: number
  groupId?: number | null
}

function reportException(call: Call) {
  const { db, input, user } = call
  const sent = input.jsonWith<SentReport>(
    {
      goodsSn: 'text',
      beforeNumber: 'number',
      type: 'number',
      handOverShiftStatus: 'number',
      groupId: 'number',
      id: 'number',
      optimisticLockVersion: 'number',
      actualGoodsSn: 'text',
      actualGoodsName: 'text',
      actualSkuProperty: 'text',
      actualNumber: 'number',
      storehouseId: 'number',
    },
    'goodsSn',
    'type',
  )
  const storehouseId = askedStorehouseId(call)
  // The status 2 stands for the hand-over side; anything else, or nothing, is the take-over.
  const isHandOver = sent.handOverShiftStatus === 2
  const reported = {
    type: sent.type ?? 0,
    beforeNumber: sent.beforeNumber ?? 0,
    actualGoodsSn: sent.actualGoodsSn,
    actualGoodsName: sent.actualGoodsName,
    actualSkuProperty: sent.actualSkuProperty,
    actualNumber: sent.actualNumber,
  }
  // These five members together identify a report. The shiftId is null until the take-over is
  // finished, and the query compares it with IS, because = never matches null in SQL.
  const place = {
    storehouseId,
    isHandOver,
    goodsSn: sent.goodsSn ?? '',
    userId: user.id,
    shiftId: shiftNamed(call, 'groupId')?.id ?? null,
  }
  const stored = db.get<{ id: number; handleStatus: number; optimisticLockVersion: number }>(
    `SELECT * FROM shiftExceptions WHERE storehouseId = :storehouseId AND isHandOver = :isHandOver
      AND goodsSn = :goodsSn AND userId = :userId AND shiftId IS :shiftId`,
    place,
  )
  // Both must be missing or both the same. If another window has stored report 7 meanwhile, a
  // request without an id is refused here instead of adding a second report or overwriting that
  // one.
  if (stored?.id !== (sent.id ?? undefined)) refuse('该商品的异常已变化，请查看后再提报')
  if (!stored) {
    db.insert('shiftExceptions', { ...place, ...reported })
    return done(null, '提报成功')
  }
  // Once a report is handled, what it says is fixed.
  if (stored.handleStatus === 1) refuse('该异常已处理，不能再修改')
  checkLockVersion(stored.optimisticLockVersion, sent.optimisticLockVersion ?? undefined)
  const optimisticLockVersion = stored.optimisticLockVersion + 1
  // Only what was reported changes; the place that identifies the report stays.
  db.update('shiftExceptions', stored.id, { ...reported, optimisticLockVersion })
  return done(null, '提报成功')
}

/** Remembers for everybody on the schedule what the shift sells from, and to whom. */
function saveForAll(call: Call) {
  const { db, input, user } = call
  interface SentConfigs {
    userIdList: number[]
    configList: { configKey: string; configValue: string }[]
  }
  const { userIdList, configList } = input.jsonWith<SentConfigs>(
    { userIdList: ['number'], configList: [{ configKey: 'text', configValue: 'text' }] },
    'userIdList',
    'configList',
  )
  // Without a schedule there are no colleagues, so any user named in the list is refused below.
  const colleagues = isScheduled(call) ? scheduleOf(call).scheduleUserIdList : []
  // Only these two settings may be written for others: the client and the warehouse that a sale
  // starts with.
  const isShared = (key: string) =>
    ['lastSaleOrder.client', 'wholesaleOrdersList.depot'].includes(key)
  if (!userIdList.every((id) => colleagues.includes(Number(id)))) refuse('只能设置同班员工')
  if (!configList.every(({ configKey }) => isShared(configKey))) refuse('不能设置该参数')
  // Both checks above cover the whole request before the first write, so a refused request leaves
  // nobody's settings half changed.
  for (const userId of userIdList) {
    for (const { configKey, configValue } of configList)
      db.run('INSERT OR REPLACE INTO userConfig VALUES (?, ?, ?)', userId, configKey, configValue)
  }
  // The settings are sent back only if the user is in the list herself, as only then do her own
  // change.
  const own = userIdList.some((id) => Number(id) === user.id)
  return { statusCode: 1, content: '保存成功', object: own ? configList : [] }
}

const ROTA = '/rota-zel/rota'

export const shiftsArea: Area = {
  schema: shiftSchema,
  // Turns shifts on for the shop and gives the menu setting to all staff present when this runs.
  seed(db) {
    writeSetting(db, 'shiftAndTrainAccounting', 1)
    db.run(`INSERT INTO userConfig SELECT id, 'trainAccountingMenu', '1' FROM staff`)
  },
  outside: [scheduler],
  resets: [{ businessRecord: ['shiftExceptions', 'shifts'] }],
  endpoints: [
    endpoint('/rota-zel/rotaEmployeeSchedule/getCurrentUserEmployeeScheduleDt.ac', 'sale', (call) =>
      done(scheduleOf(call)),
    ),
    endpoint(`${ROTA}/getCurrentTakeOverShiftInfo.ac`, 'sale', shownShift(false)),
    endpoint(`${ROTA}/getLastHandOverShiftInfo.ac`, 'sale', shownShift(true)),
    endpoint(
      '/rota-zel/rotaExceptionReport/getSkuGoodsListWithExceptionInfo.ac',
      'sale',
      (call) => {
        const storehouseId = askedStorehouseId(call)
        const shift = shiftNamed(call, 'groupId')
        const isHandOver = call.input.flag('handStatus')
        // While shop 1's goods are being adjusted, warehouse 1 shows the count kept at the
        // take-over and a switch to warehouse 2 shows its present stock. A hand-over always shows
        // present stock here.
        const isRecord = isStillCounted(isHandOver, storehouseId, shift)
        return done(shiftGoodsPage(call, { storehouseId, shift, isHandOver, isRecord }))
      },
    ),
    endpoint(`${ROTA}/getGoodsListSummaryData.ac`, 'sale', (call) => {
      const storehouseId = askedStorehouseId(call)
      const shift = shiftNamed(call, 'groupId')
      const isHandOver = call.input.flag('handOverShiftFlag')
      // Without the flag the sums come from the stored count. With it the shift is still being
      // worked on, and the same rule as for the list applies, so that sums and rows agree.
      const isRecord =
        !call.input.flag('intermediateStateFlag') || isStillCounted(isHandOver, storehouseId, shift)
      return done(shiftTotals(call, { storehouseId, shift, isHandOver, isRecord }))
    }),
    endpoint(`${ROTA}/takeOverShift.ac`, 'sale', takeOver),
    endpoint(`${ROTA}/handOverShift.ac`, 'sale', handOver),
    endpoint(
      '/rota-zel/rotaExceptionReport/saveOrUpdateReportException.ac',
      'sale',
      reportException,
    ),
    endpoint('/admin/pubuser/batchSaveUserConfig.ac', 'sale', saveForAll),
    ...reconciliationEndpoints,
  ],
}
