/*
 * Serves the sale report: sales and returns listed by line, goods, order, client, saler or store,
 * their sums, and statistics per client. Except for those statistics, a request passes through
 * askedSales, which joins the common filters with the conditions that only this report has.
 * maySeeReport settles beforehand whether the caller may ask and whether cost and profit are
 * added. listLines or sumLines then does the reading.
 */
import { REPORT_ORDER_TYPE } from '@/features/clients/parts/buying/types'
import { idsIn } from '../../books/catalogue/search'
import { type LineQuery, type Measure, sumLines } from '../../books/lineReport'
import { clientFilterOf, findClients } from '../../clients/records/search'
import { type Call, endpoint, requireRight } from '../../frame/area'
import { readTime } from '../../frame/days'
import { type LineGroup, listLines } from './listLines'

const { sale, saleReturn, retail } = REPORT_ORDER_TYPE

/** Sales and returns are one shop's business: each caller numbers them in a way of its own. */
function askedKinds({ input }: Call): LineQuery['kinds'] {
  const [orderType, businessType] = [input.number('orderType'), input.number('businessType')]
  // The stand-in books no retail orders.
  if (orderType === retail) return []
  // Each number can rule out a kind by itself, and with neither given both kinds stay. If they
  // contradict each other, as a sale orderType with businessType 2, no kind is left.
  const isLeftOut = {
    sale: orderType === saleReturn || businessType === 2,
    saleReturn: orderType === sale || businessType === 1,
  }
  return (['sale', 'saleReturn'] as const).filter((kind) => !isLeftOut[kind])
}

/** Who may see clients but no reports asks for one client, and learns no cost or profit. */
function maySeeReport({ input, user }: Call): boolean {
  if (user.can('saleReportView')) return true
  requireRight(user, 'clientView')
  return !input.requiredNumber('clientId')
}

/** A part of the name suffices. */
const hasSpec = (spec: string, asked: string) => `line.goodsId IN (
  SELECT skuSpecValues.goodsId FROM skuSpecValues
  JOIN specs ON specs.id = skuSpecValues.propertyId JOIN specValues ON specValues.id = propertyValueId
  WHERE specs.name = '${spec}' AND instr(lower(specValues.name), lower(:${asked})))`

/** Conditions that only the sale report knows, by the members in which they arrive. */
const OWN_CONDITIONS = {
  clientTagId: 'clientId IN (SELECT clientId FROM clientTagRelations WHERE tagId = :clientTagId)',
  payType: `documents.id IN (
    SELECT documentId FROM documentPayments WHERE instr(payType, :payType) = 1)`,
  debtStatus: `(:debtStatus = 1) = (
    documents.id IN (SELECT id FROM openOrders WHERE asked != 0))`,
  sourceTerminal: `CASE :sourceTerminal
    WHEN 1 THEN documents.id NOT IN (SELECT documentId FROM preOrders)
    WHEN 3 THEN documents.id IN (SELECT documentId FROM preOrders) END`,
  color: hasSpec('颜色', 'color'),
  size: hasSpec('尺码', 'size'),
}

function ownConditions({ input }: Call): Pick<LineQuery, 'where' | 'values'> {
  // A condition joins in only when its member holds text. The keys are the names of the input as
  // well, and a new condition also needs its value in the list below. Asking for colour and size
  // together finds goods that match both. debtStatus 1 finds documents with something owed, any
  // other number those without. A sourceTerminal other than 1 or 3 makes the CASE yield NULL, so
  // no row passes.
  const asked = Object.entries(OWN_CONDITIONS).filter(([name]) => input.text(name))
  const from = readTime(input, 'beginPickUpTime')
  const until = readTime(input, 'endPickUpTime')
  // Both ends belong to the period. As soon as one is given, documents without a pickUpTime drop
  // out, since comparing NULL is never true.
  const pickedUp = [
    ...(from ? ['pickUpTime >= :pickUpFrom'] : []),
    ...(until ? ['pickUpTime <= :pickUpUntil'] : []),
  ]
  // The leading 1 is a condition that holds for every row, so the text stays valid SQL when
  // nothing else was asked.
  return {
    where: ['1', ...asked.map(([, sql]) => sql), ...pickedUp].join(' AND '),
    values: {
      clientTagId: input.number('clientTagId'),
      payType: input.text('payType'),
      debtStatus: input.number('debtStatus'),
      sourceTerminal: input.number('sourceTerminal'),
      color: input.text('color'),
      size: input.text('size'),
      pickUpFrom: from,
      pickUpUntil: until,
    },
  }
}

/** The sales that a request of the sale report asks for. */
export function askedSales(call: Call): LineQuery {
  const { input, user } = call
  // businessType 0 is no kind of document but asks for sales without a client, so it acts here and
  // leaves askedKinds unaffected. storehouseStoreId goes before storeId when both arrive.
  return {
    kinds: askedKinds(call),
    counts: 'out',
    user,
    state: input.number('orderStatus'),
    filters: {
      begin: readTime(input, 'beginTime'),
      end: readTime(input, 'endTime'),
      clientId: input.number('clientId'),
      clientIsNull: input.flag('clientIsNull') || input.number('businessType') === 0,
      storeId: input.number('storehouseStoreId') ?? input.number('storeId'),
      storehouseId: input.number('storeHouseId'),
      salerId: input.number('salerId'),
      salerStoreId: input.number('salerStoreId'),
      handlerId: input.number('handlerId'),
      goodsSn: input.text('goodsSn'),
      blandId: input.number('blandId'),
      accountId: input.number('accountId'),
      categoryIds: input.text('categoryId') && idsIn(input.text('categoryId')),
      specs: input.text('specs'),
      goodsRemark: input.text('goodsRemark'),
      ordersSn: input.text('ordersSn'),
      orderRemark: input.text('orderRemark'),
      lineRemark: input.text('orderGoodsRemark'),
      searchKey: input.text('searchKey'),
    },
    ...ownConditions(call),
  }
}

const SOLD: Measure[] = ['quantity', 'trueAmount']
/**
 * Kept apart from SOLD because listBy adds these only as maySeeReport decides.
 */
const EARNED: Measure[] = ['cost', 'grossProfit', 'grossProfitRate']

/** The company's own attributes of a row's goods, each under its column's name. */
function attributesOf({ db }: Call, { goodsId }: Record<string, unknown>): object {
  // Rows grouped by client, saler or store have no goodsId and get no attributes. Otherwise this
  // is one query for each row, so its cost grows with the page size.
  const sql = 'SELECT attributes FROM spus JOIN skus ON spuId = spus.id WHERE skus.id = ?'
  return goodsId ? JSON.parse(db.value<string>(sql, Number(goodsId)) ?? '{}') : {}
}

const listBy =
  (group: LineGroup, ...more: Measure[]) =>
  (call: Call) => {
    // maySeeReport can end the call, so it runs before anything is read. Most lists are registered
    // without a right and depend on this step.
    const measures = [...SOLD, ...more, ...(maySeeReport(call) ? EARNED : [])]
    const page = listLines(call, askedSales(call), group, measures)
    // The row is spread last, so a company attribute that bears the name of a report column can't
    // replace its figure.
    return { ...page, rows: page.rows.map((row) => ({ ...attributesOf(call, row), ...row })) }
  }

function sums(call: Call) {
  // Asked first for the same reason as in listBy: a refusal has to come before the sums are read.
  const mayLearnProfit = maySeeReport(call)
  const query = askedSales(call)
  const { quantity, trueAmount } = sumLines(call.db, query, 'quantity', 'trueAmount')
  const sold = { sumQuantity: quantity, sumTrueAmount: trueAmount }
  if (!mayLearnProfit) return sold
  const earned = sumLines(call.db, query, 'grossProfit', 'grossProfitRate')
  return {
    ...sold,
    sumGrossProfit: earned.grossProfit,
    avgGrossProfitRate: earned.grossProfitRate,
  }
}

/** Here the panel narrows the clients, and not their orders. */
function statisticsByClient(call: Call) {
  const { db, input, user } = call
  const filter = clientFilterOf(input)
  const clients = findClients(db, user, filter).map(({ id }) => id)
  // True as soon as one filter has a value that isn't empty as text; an empty list counts as not
  // set, while 0 or false counts as set.
  const isNarrowed = Object.values(filter).some((value) => value?.toString())
  // The found clients go in as one JSON value, whatever their number. Sales without a client
  // belong to nobody the panel could find, so they appear only while it is empty. AND binds
  // tighter than OR, so NOT :isNarrowed applies to those sales alone. A clientId narrows the
  // result further and also drops them.
  const query: LineQuery = {
    kinds: ['sale', 'saleReturn'],
    counts: 'out',
    user,
    filters: { begin: readTime(input, 'beginTime'), end: readTime(input, 'endTime') },
    where: `(:clientId IS NULL OR clientId = :clientId)
      AND (clientId IN (SELECT value FROM json_each(:clients)) OR clientId IS NULL AND NOT :isNarrowed)`,
    values: {
      clientId: input.number('clientId'),
      clients: JSON.stringify(clients),
      isNarrowed: Number(isNarrowed),
    },
  }
  return listLines(call, query, 'client', [...SOLD, 'orderCount', 'lastBusinessTime'])
}

const SALES = '/admin/inner/report/sale'

/**
 * Only the last entry names a right, as statisticsByClient doesn't call maySeeReport; the others
 * check within their handlers.
 */
export const saleListEndpoints = [
  endpoint(`${SALES}/saleDetailListJSON.ac`, listBy('line')),
  endpoint(`${SALES}/saleGroupByGoodListJSON.ac`, listBy('goods', 'saleGoodsCount')),
  endpoint(`${SALES}/saleGroupByOrderListJSON.ac`, listBy('order')),
  endpoint(`${SALES}/saleGroupByClientListJSON.ac`, listBy('client')),
  endpoint(`${SALES}/saleGroupBySalerListJSON.ac`, listBy('saler')),
  endpoint(`${SALES}/saleGroupBySalerComStoreListJSON.ac`, listBy('salerStore')),
  endpoint(`${SALES}/saleGroupByStorehouseComStoreListJSON.ac`, listBy('store')),
  endpoint(`${SALES}/saleDetailListSum.ac`, sums),
  endpoint(`${SALES}/saleStatisticsByClientListJSON.ac`, 'saleReportView', statisticsByClient),
]
