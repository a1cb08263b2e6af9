/*
 * Reports on goods moved between warehouses, as lists by line, transfer, goods or warehouse and as
 * one set of totals. transfersOf fixes what counts as a transferred line, askedTransfers narrows
 * it by the call's filters, and listBy and sums run the result. transferredNumber starts from the
 * same base with its caller's filters, so its quantity follows the same rules as these reports.
 */
import {
  GOODS,
  type Group,
  type LineFilters,
  type LineQuery,
  nameIn,
  sumLines,
} from '../../books/lineReport'
import { type Call, endpoint } from '../../frame/area'
import { seesPrices } from '../../stock/transfers/read'
import { listLines } from '../lists/listLines'
import { askedLines } from './asked'

/** Its lines leave one warehouse, and a second of each arrives in the other. */
const IN_STOREHOUSE = `(SELECT arriving.lineStorehouseId FROM documentLines AS arriving
  WHERE arriving.documentId = documents.id AND arriving.direction = 1 LIMIT 1)`

/**
 * Used both with and without a line joined, so these names may lean on documents alone. The
 * receiving warehouse therefore comes from a subquery.
 */
const TRANSFER = {
  orderNo: 'ordersSn',
  businessTime: 'businessTime',
  remark: 'documents.remark',
  handlerName: nameIn('staff', 'handlerId'),
  outStorehouseName: nameIn('storehouses', 'documents.storehouseId'),
  inStorehouseName: nameIn('storehouses', IN_STOREHOUSE),
}

const BY_LINE: Group = {
  by: 'line.id',
  join: `JOIN documentLines AS line ON line.id = groupId JOIN documents ON documents.id = documentId
    JOIN goods ON goods.id = line.goodsId`,
  names: { ...TRANSFER, ...GOODS },
}

const BY_TRANSFER: Group = {
  by: 'documents.id',
  join: 'JOIN documents ON documents.id = groupId',
  names: TRANSFER,
}

/** A transfer belongs to the stores of both its warehouses, and counts once, as what has left. */
const transfersOf = ({ user }: Call, filters: LineFilters) =>
  ({
    kinds: ['transfer'],
    counts: 'out',
    user,
    filters,
    // EXISTS keeps one row per line even when both warehouses belong to the store, where a join
    // would double it.
    ofStore: (test) => `EXISTS (SELECT 1 FROM documentLines AS moved
      JOIN storehouses ON storehouses.id = moved.lineStorehouseId
      WHERE moved.documentId = documents.id AND ${test('storehouses.storeId')})`,
    where: 'line.direction = -1',
  }) satisfies LineQuery

export const transferredNumber = (call: Call, filters: LineFilters) =>
  sumLines(call.db, transfersOf(call, filters), 'quantity').quantity

function askedTransfers(call: Call): LineQuery {
  const { input } = call
  // Keys set here win over those of the same name from askedLines, because they come later.
  const query = transfersOf(call, {
    ...askedLines(call),
    storehouseId: input.number('outStoreHouseId'),
    orderRemark: input.text('remark'),
    ordersSn: input.text('orderNo'),
  })
  // Without an asked warehouse the coalesce compares the receiving one with itself, so 3 = 3 lets
  // the line through. Asked for 2, the same line gives 2 = 3 and drops out.
  return {
    ...query,
    state: input.number('status'),
    where: `${query.where} AND coalesce(:inStoreHouseId, ${IN_STOREHOUSE}) = ${IN_STOREHOUSE}`,
    values: { inStoreHouseId: input.number('inStoreHouseId') },
    own: { number: 'total(line.quantity)' },
  }
}

function sums(call: Call) {
  const { db, user } = call
  const own = {
    goodsTransferCount: 'count(DISTINCT skus.id)',
    inStoreHouse: `count(DISTINCT ${IN_STOREHOUSE})`,
    outStoreHouse: 'count(DISTINCT lineStorehouseId)',
    transferAllNumber: 'total(line.quantity)',
    transferCount: 'count(DISTINCT documents.id)',
  }
  // The money is summed regardless and taken out of the figures here, so that a user who may not
  // see prices gets a reply without its key.
  const { trueAmount, ...figures } = sumLines(db, { ...askedTransfers(call), own }, 'trueAmount')
  return { ...figures, ...(seesPrices(db, user) && { transferAmountMoney: trueAmount }) }
}

const listBy = (group: Group | 'goods' | 'storehouse') => (call: Call) =>
  listLines(call, askedTransfers(call), group, [])

const REPORT = '/admin/inner/report/transfers'
const RIGHT = 'tranfersReportView'

export const transferReportEndpoints = [
  endpoint(`${REPORT}/transfersRecordDetailListJSON.ac`, RIGHT, listBy(BY_LINE)),
  endpoint(`${REPORT}/transfersRecordGroupByOrderListJSON.ac`, RIGHT, listBy(BY_TRANSFER)),
  endpoint(`${REPORT}/transfersRecordGroupByGoodListJSON.ac`, RIGHT, listBy('goods')),
  endpoint(`${REPORT}/transfersRecordGroupByStorehouseListJSON.ac`, RIGHT, listBy('storehouse')),
  endpoint(`${REPORT}/transfersRecordDetailListSum.ac`, RIGHT, sums),
]
