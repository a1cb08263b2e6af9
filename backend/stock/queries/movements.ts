/*
 * Answers what moved stock and what was left afterwards: the journal of goods with its sums and
 * export, the flow of batches, and the movements of serial numbers. `runningMoves` gives a
 * subquery named `moves` with the balance after each movement, and the shared SQL pieces refer to
 * that name. The period is filtered outside it, so a balance still counts what happened before the
 * period. `journalQuery` serves the list, its count and the sums alike, which keeps them about the
 * same rows.
 */
import {
  EXPORT_PAGE_SIZE,
  type JournalRecord,
  type JournalStatistics,
} from '@/features/stock/journal/types'
import {
  type BatchMovement,
  BUSINESS_ITEMS,
  type SerialMovement,
} from '@/features/stock/queries/types'
import { add, multiply, wholeTimes } from '../../books/amounts'
import { readUnits, type UnitRow } from '../../books/catalogue/read'
import { askedStorehouse, stockWithin } from '../../books/scope'
import { type Call, endpoint } from '../../frame/area'
import { IN_PERIOD, periodOf, readTime } from '../../frame/days'
import { readPage } from '../../frame/pages'
import { ok, paging } from '../../frame/replies'
import { GOODS_PASS, goodsFilters, namedStorehouse, seesCosts } from './stockList'

/**
 * Writes the items into SQL as a CASE. `JSON.stringify` leaves a number bare and puts text in
 * double quotes, which become the single quotes of an SQL string; so no text may hold a quote
 * itself. A kind outside `BUSINESS_ITEMS` gives null.
 */
const ofKind = (member: 'value' | 'text') =>
  `CASE kind ${Object.entries(BUSINESS_ITEMS)
    .map(([kind, item]) => `WHEN '${kind}' THEN ${JSON.stringify(item[member]).replace(/"/g, "'")}`)
    .join(' ')} END`

const MOVEMENT = `businessTime AS createTime, goods.name AS goodsName, goodsSn,
  iif(kind = 'openingStock', '', ordersSn) AS ordersSn, ${ofKind('text')} AS businessItemName,
  (SELECT name FROM storehouses WHERE id = moves.storehouseId) AS storehouseName`

const WITH_NAMES = `JOIN documents ON documents.id = moves.documentId
  JOIN goods ON goods.id = moves.goodsId`

/**
 * The same `lineId` tie-break as in the window of `runningMoves`, so balances of one moment read
 * in the right order.
 */
const NEWEST_FIRST = 'ORDER BY businessTime DESC, lineId DESC'

const inStorehouse = ({ user }: Call) =>
  `moves.storehouseId = coalesce(:storehouseId, moves.storehouseId)
    AND ${stockWithin(user.scope.stock, 'moves.storehouseId')}`

/**
 * The lines that have moved stock, each with what its warehouse held of `stockOf` afterwards. A count's
 * lines are one movement of a batch: some only give or take serial numbers, and even out.
 */
const runningMoves = (call: Call, stockOf: 'goodsId' | 'batchId') => `(
  SELECT *, round(sum(number) OVER (
    PARTITION BY ${stockOf}, storehouseId ORDER BY movedTime, lineId), 6) AS numberStored
  FROM (
    SELECT max(lineId) AS lineId, documentId, goodsId, moves.storehouseId, batchId,
      businessTime AS movedTime, round(sum(number), 6) AS number
    FROM stockMoves AS moves JOIN documents ON documents.id = documentId
    WHERE ${stockOf} IS NOT NULL AND ${inStorehouse(call)}
      AND (:goodsSn = '' OR goodsId = (SELECT id FROM skus WHERE goodsSn = :goodsSn))
    GROUP BY documentId, goodsId, batchId, iif(kind = 'count', 0, lineId)
  ) WHERE number != 0
) AS moves`

function journalQuery(call: Call) {
  const { input } = call
  // What passes the warehouse's door has price and cost of its order.
  const sql = `
    SELECT ${MOVEMENT}, moves.goodsId, number, numberStored, unit, line.costPrice,
      (SELECT name FROM staff WHERE id = handlerId) AS operatorName,
      round(line.truePrice / line.rate, 6) AS businessPrice
    FROM ${runningMoves(call, 'goodsId')} ${WITH_NAMES} JOIN documentLines AS own ON own.id = lineId
    JOIN documentLines AS line ON line.id = coalesce(own.sourceLineId, own.id)
    WHERE ${IN_PERIOD} AND handlerId = coalesce(:operatorId, handlerId)
      AND (:businessItem IS NULL OR ${ofKind('value')} = :businessItem) ${NEWEST_FIRST}`
  // The SQL takes a null value, and an empty `goodsSn`, as no filter.
  const values = {
    ...periodOf(readTime(input, 'updateTimeBegin'), readTime(input, 'updateTimeEnd')),
    storehouseId: namedStorehouse(call),
    goodsSn: input.text('goodsSn'),
    operatorId: input.number('operatorId'),
    businessItem: input.number('businessItem'),
  }
  return { sql, values }
}

/**
 * Spells a number of main units in the largest units that fit, and the rest in the main unit. With
 * 24 瓶 to a 箱, 500 gives 20箱20瓶, 480 gives 20箱, 0 gives 0瓶 and -30 gives -1箱6瓶.
 */
export function spellOut(number: number, units: UnitRow[]): string {
  let [text, left] = ['', Math.abs(number)]
  for (const { unitName, rate } of units.toSorted((a, b) => b.rate - a.rate)) {
    // Units with a rate of 1 or less take nothing here, so the remainder stays for the main unit.
    const count = rate > 1 ? wholeTimes(left, rate) : 0
    if (count > 0) text += `${count}${unitName}`
    left = add(left, -multiply(count, rate))
  }
  if (left > 0 || !text) text += `${left}${units.find(({ main }) => main)?.unitName ?? ''}`
  return number < 0 ? `-${text}` : text
}

type JournalRow = JournalRecord &
  Record<'goodsId' | 'costPrice' | 'number' | 'numberStored', number>

function readJournal(call: Call, size?: number) {
  const { db } = call
  const { sql, values } = journalQuery(call)
  const records = db.value<number>(`SELECT count(*) FROM (${sql})`, values) ?? 0
  const page = readPage<JournalRow>(call, sql, values, { count: records, size })
  // One read covers the page, however often the same goods appear on it.
  const unitsOf = readUnits(db, [...new Set(page.rows.map(({ goodsId }) => goodsId))])
  const showsCosts = seesCosts(call)
  // Both prices are taken out of `row` first, so they reach the reply only through the last
  // spread, which adds nothing when `showsCosts` is false. `totalCost` has the sign of the
  // movement: -4 at 6 gives -24.
  const rows = page.rows.map(({ goodsId, businessPrice, costPrice, ...row }): JournalRecord => ({
    ...row,
    numberAndUnit: spellOut(row.number, unitsOf(goodsId)),
    numberStoredAndUnit: spellOut(row.numberStored, unitsOf(goodsId)),
    ...(showsCosts && { businessPrice, costPrice, totalCost: multiply(row.number, costPrice, 2) }),
  }))
  // `rows` has to follow `...page`, or the raw rows with their costs would be sent.
  return { ...page, rows, records }
}

function sumJournal(call: Call) {
  const { sql, values } = journalQuery(call)
  // With two arguments `max` compares within a row, so +50 and -4 give an increase of 50, a
  // decrease of 4 and a change of 46. `total` gives 0 for no rows, where `sum` would give null.
  const sums = `
    SELECT round(total(max(number, 0)), 6) AS inventoryIncrease,
      round(total(max(-number, 0)), 6) AS inventoryDecrease, round(total(number), 6) AS changeNumber
    FROM (${sql})`
  return ok(call.db.get<JournalStatistics>(sums, values))
}

const askedSize = ({ input }: Call) => ({ size: paging(1, input.number('pageSize')).size })

function readBatchFlow(call: Call) {
  const { input } = call
  // Balances run per batch here, so moves without a batch are left out; an empty `batchSn` matches
  // each batch.
  const sql = `
    SELECT ${MOVEMENT}, batchSn, number, numberStored, unit
    FROM ${runningMoves(call, 'batchId')} ${WITH_NAMES} JOIN batches ON batches.id = batchId
    WHERE ${IN_PERIOD} AND :batchSn IN ('', batchSn) ${NEWEST_FIRST}`
  // The end is the last moment that belongs to the period.
  const period = periodOf(input.requiredNumber('beginTime'), input.requiredNumber('endTime') + 1)
  const [goodsSn, batchSn] = [input.text('goodsSn'), input.text('batchSn')]
  const values = { ...period, storehouseId: askedStorehouse(call), goodsSn, batchSn }
  return readPage<BatchMovement>(call, sql, values, askedSize(call))
}

function readBatchesOfGoods(call: Call) {
  const sql = `
    SELECT batchSn, number FROM batchStock JOIN batches ON batches.id = batchId
    JOIN skus ON skus.id = batches.goodsId
    WHERE goodsSn = :goodsSn AND storehouseId = :storehouseId ORDER BY produceDate DESC, batchId`
  const values = { goodsSn: call.input.text('goodsSn'), storehouseId: askedStorehouse(call) }
  return readPage(call, sql, values, askedSize(call))
}

function readSerialMovements(call: Call) {
  const { input } = call
  // There is no balance here, so the plain `stockMoves` takes the name `moves` that the shared
  // pieces expect. One line can have several serial numbers, hence `serialNo` as the last sort
  // key.
  const sql = `
    SELECT ${MOVEMENT}, serialNo, (SELECT direction FROM documentLines WHERE id = lineId) AS direction
    FROM documentSerialNos JOIN stockMoves AS moves USING (lineId) ${WITH_NAMES}
    WHERE ${inStorehouse(call)} AND ${GOODS_PASS} AND instr(lower(serialNo), lower(:serialNo))
      AND instr(ordersSn, upper(:ordersSn)) AND (:type IS NULL OR ${ofKind('value')} = :type)
    ${NEWEST_FIRST}, serialNo`
  return ok(
    readPage<SerialMovement>(call, sql, {
      ...goodsFilters(call, 'categoryIdsStr'),
      storehouseId: namedStorehouse(call),
      serialNo: input.text('serialNo'),
      ordersSn: input.text('ordersSn'),
      type: input.number('type'),
    }),
  )
}

const RIGHT = 'goodsStoredView'
const JOURNAL = '/admin/inner/storehouse/record/goodsStoredRecord'

export const movementEndpoints = [
  endpoint(`${JOURNAL}ListJSONNew.ac`, RIGHT, (call) => readJournal(call)),
  endpoint(`${JOURNAL}StatisticsJSON.ac`, RIGHT, sumJournal),
  endpoint(`${JOURNAL}ExportDataJSON.ac`, RIGHT, (call) =>
    ok(readJournal(call, EXPORT_PAGE_SIZE).rows),
  ),
  endpoint('/admin/inner/batch/getBatchGoodsStoredRecordList.ac', RIGHT, readBatchFlow),
  endpoint('/admin/inner/batch/queryGoodsBatchPage.ac', RIGHT, readBatchesOfGoods),
  endpoint('/admin/inner/goods/goodssn/goodsSnRecordListJSON.ac', readSerialMovements),
]
