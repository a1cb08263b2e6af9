/*
 * Reports what stock counts have found, from single goods up to whole warehouses. A request passes
 * through askedCounts, which turns its filters into one query on the books; the lists differ only
 * in how they group it, and the sums swap in figures of their own. As one count may hold several
 * lines of a SKU, the SQL pieces at the top see to it that the counted number is taken once while
 * the differences add up. The one change that can be made here is to a count's remark.
 */
import { PROFIT_STATUS } from '@/features/reports/counts/types'
import {
  GOODS,
  type Group,
  groupLines,
  type LineFilters,
  type LineQuery,
  nameIn,
  sumLines,
} from '../../books/lineReport'
import { changeHeader } from '../../books/documents'
import { type Call, endpoint } from '../../frame/area'
import { checkLockVersion, ok } from '../../frame/replies'
import { askedCount } from '../../stock/counts/records'
import { listLines } from '../lists/listLines'
import { askedLines } from './asked'

/**
 * A figure over all lines of the same SKU in the same count as the current row. It works only
 * inside a query that has both documents and skus in reach.
 */
const ofCount = (figure: string) => `(SELECT ${figure} FROM documentLines AS own
  WHERE own.documentId = documents.id AND own.goodsId = skus.id)`

/** A count's lines are differences, perhaps several of one SKU. Each tells what was counted of it. */
const FIRST = ofCount('min(own.id)')
/**
 * Keeps the counted number on the first line and gives 0 on the others. Two lines that both say 7
 * add up to 7, not 14.
 */
const COUNTED = `iif(line.id = ${FIRST}, countedNumber, 0)`
const GAIN = ofCount('round(total(own.direction * own.quantity), 6)')

/**
 * Judges the net difference of a SKU within its count. Lines of +3 and -3 make it even, though
 * neither line is 0.
 */
const GAINS: Partial<Record<number, string>> = {
  [PROFIT_STATUS.surplus]: `${GAIN} > 0`,
  [PROFIT_STATUS.missing]: `${GAIN} < 0`,
  [PROFIT_STATUS.even]: `${GAIN} = 0`,
}

/**
 * The number before is worked back from the count. If 7 were counted on two lines of -3 and -2, it
 * is (7 + 3) + (0 + 2) = 12, and the difference is -5.
 */
const NUMBERS = {
  beforeNumber: `total(${COUNTED} - MOVED * line.quantity)`,
  number: `total(${COUNTED})`,
  profitNumber: 'total(MOVED * line.quantity)',
}

const COUNT = {
  orderNo: 'ordersSn',
  businessTime: 'businessTime',
  remark: 'documents.remark',
  optimisticLockVersion: 'documents.optimisticLockVersion',
  handlerName: nameIn('staff', 'handlerId'),
  storehouseName: nameIn('storehouses', 'documents.storehouseId'),
}

/**
 * Groups by the first line's id, which gives one row per SKU and count. The join then goes from
 * that line back to its count and goods for the names.
 */
const COUNTED_GOODS: Group = {
  by: FIRST,
  join: `JOIN documentLines AS line ON line.id = groupId JOIN documents ON documents.id = documentId
    JOIN goods ON goods.id = line.goodsId`,
  names: { ...COUNT, ...GOODS },
}

const BY_COUNT: Group = {
  by: 'documents.id',
  join: 'JOIN documents ON documents.id = groupId',
  names: COUNT,
}

/** Bookings of serial numbers are of the same kind, but count nothing. */
const countsOf = ({ user }: Call, filters: LineFilters) =>
  ({
    kinds: ['count'],
    counts: 'in',
    user,
    filters,
    own: NUMBERS,
    where: 'countedNumber IS NOT NULL',
  }) satisfies LineQuery

function askedCounts(call: Call): LineQuery {
  const { input } = call
  const query = countsOf(call, {
    ...askedLines(call),
    goodsRemark: input.text('goodsRemark'),
    ordersSn: input.text('ordersSn'),
  })
  // A missing or unknown status puts no limit on the difference.
  const gains = GAINS[input.number('profitStatus') ?? 0] ?? '1'
  return { ...query, where: `${query.where} AND ${gains}` }
}

/** What counts have found too much, and what was missing. */
export function countResults(call: Call, filters: LineFilters) {
  // Groups by SKU and count before the signs are parted, so a surplus in one does not hide a loss
  // in another: +2 and -5 give 2 too many and 5 missing, not 3 missing.
  const { sql, values } = groupLines(countsOf(call, filters), COUNTED_GOODS, [])
  const results = call.db.get<{ surplusNumber: number; missingNumber: number }>(
    `SELECT round(total(max(profitNumber, 0)), 6) AS surplusNumber,
      round(total(max(-profitNumber, 0)), 6) AS missingNumber FROM (${sql})`,
    values,
  )
  return results ?? { surplusNumber: 0, missingNumber: 0 }
}

function sums(call: Call) {
  // Replaces the figures of the lists. Goods and warehouses are counted once each, however many
  // lines they have.
  const own = {
    goodsCount: 'count(DISTINCT skus.id)',
    storeHouseCount: 'count(DISTINCT lineStorehouseId)',
    sumprofitNumber: NUMBERS.profitNumber,
  }
  const { cost, ...figures } = sumLines(call.db, { ...askedCounts(call), own }, 'cost')
  return { ...figures, sumProfitAmount: cost }
}

function changeRemark(call: Call) {
  const { db, input, user } = call
  const count = askedCount(call, input.text('orderNo'))
  // Must come before the change: a remark sent with an outdated version is turned away, so it
  // cannot overwrite a newer one.
  checkLockVersion(count.optimisticLockVersion, input.number('optimisticLockVersion'))
  // Its time stays, as it decides which count may still be revoked.
  const actor = { ...user, time: count.updateTime }
  changeHeader(db, count, { remark: input.text('remark') }, actor)
  return ok()
}

/**
 * Makes one handler per grouping, so that all lists share their filters and figures.
 */
const listBy = (group: Group | 'goods' | 'storehouse') => (call: Call) =>
  listLines(call, askedCounts(call), group, [])

const REPORT = '/admin/inner/report/store'
const RIGHT = 'storeReportView'

export const countReportEndpoints = [
  endpoint(`${REPORT}/storeRecordDetailListJSON.ac`, RIGHT, listBy(COUNTED_GOODS)),
  endpoint(`${REPORT}/storeRecordGroupByOrderListJSON.ac`, RIGHT, listBy(BY_COUNT)),
  endpoint(`${REPORT}/storeRecordGroupByGoodListJSON.ac`, RIGHT, listBy('goods')),
  endpoint(`${REPORT}/storeRecordGroupByStorehouseListJSON.ac`, RIGHT, listBy('storehouse')),
  endpoint(`${REPORT}/storeRecordDetailListSum.ac`, RIGHT, sums),
  endpoint(`${REPORT}/updateStoreOrderRemark.ac`, RIGHT, changeRemark),
]
