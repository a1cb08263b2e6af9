/*
 * Answers the reports on what has passed a warehouse door and what still waits at it, with one set
 * of requests for the way out and one for the way in. The door steers the work: wordsOf turns it
 * into SQL fragments, askedPassages builds the query for the call's filters from them, and the
 * list requests group that query by line, goods or party. sums runs the same query with totals of
 * its own. Passed lines and waiting order lines share one query, and the fragments tell them apart
 * by the document's kind.
 */
import { BUSINESS_TYPE, PASSAGE_STATUS } from '@/features/reports/storeDocuments/types'
import { multiply } from '../../books/amounts'
import { maySeePurchasePrices, readUnits } from '../../books/catalogue/read'
import {
  GOODS,
  type Group,
  type LineQuery,
  nameIn,
  NO_CLIENT_NAME,
  ofStorehouse,
  sumLines,
} from '../../books/lineReport'
import { DIRECTION } from '../../books/types'
import { type Call, endpoint } from '../../frame/area'
import { readSetting } from '../../frame/settings'
import { spellOut } from '../../stock/queries/movements'
import { type Door, IN, OUT } from '../../stock/storeDocuments/doors'
import { listLines } from '../lists/listLines'
import { askedLines } from './asked'

/** Main units of an order's line that have not passed its door. */
const WAITING = `(
  (SELECT woutNumber + winNumber FROM stockMoves WHERE lineId = line.id)
  - (SELECT outNumber + inNumber FROM orderLines WHERE orderLines.id = line.id))`

/**
 * The column goes into the SQL as it stands, so pass a fixed name and no input. A document without
 * a source gives NULL.
 */
const ofSource = (column: string) =>
  `(SELECT source.${column} FROM documents AS source WHERE source.id = documents.sourceId)`

/**
 * Patterns for LIKE: 'sale%' takes in saleReturn besides sale, while 'transfer' has no wildcard
 * and matches just that kind.
 */
const BUSINESS: Partial<Record<string, string>> = {
  [BUSINESS_TYPE.sale]: 'sale%',
  [BUSINESS_TYPE.purchase]: 'purchase%',
  [BUSINESS_TYPE.transfer]: 'transfer',
}

/** What passed a door is on its documents' lines. What still waits is on those of the orders. */
function wordsOf(door: Door) {
  const isDone = `kind = '${door.done}'`
  // An order can have several pending documents, and the highest id wins: with ids 7 and 9 the
  // number of 9 is shown. Without one the result is NULL.
  const pendingSn = `(SELECT waiting.ordersSn FROM documents AS waiting
    WHERE waiting.sourceId = documents.id AND waiting.kind = '${door.pending}'
    ORDER BY waiting.id DESC LIMIT 1)`
  const { pending, done } = door.quantities
  return {
    isDone,
    orderNo: `iif(${isDone}, ordersSn, ${pendingSn})`,
    business: `iif(${isDone}, ${ofSource('kind')}, kind)`,
    remark: `iif(${isDone} AND documents.remark = '', ${ofSource('remark')}, documents.remark)`,
    quantities: {
      [`${done}Number`]: `total(iif(${isDone}, line.quantity, 0))`,
      [`${pending}Number`]: `total(iif(${isDone}, 0, ${WAITING}))`,
    },
  }
}

function askedPassages(call: Call, door: Door): LineQuery {
  const { input, user } = call
  const { isDone, orderNo, business, remark, quantities } = wordsOf(door)
  // The keys are both the names of the inputs and those of the SQL parameters. Orders still
  // waiting drop out under distributionUserId, because that condition also demands isDone. instr
  // gives 0 for no match, which counts as false, and an order without a pending document gives
  // NULL for its number and drops out too.
  const conditions = {
    orderNo: `instr(${orderNo}, upper(:orderNo))`,
    remark: `instr(lower(${remark}), lower(:remark))`,
    distributionUserId: `${isDone} AND salerId = :distributionUserId`,
    unitId: 'skus.id IN (SELECT id FROM goods WHERE unitId = :unitId)',
  }
  // A filter left blank adds neither its condition nor its value. The names come from the object
  // above, so the user's text reaches the SQL through parameters.
  const asked = Object.keys(conditions).filter((name) => input.text(name))
  // isDone yields 1 or 0 in SQL. The done status asks for 1, and a different non-blank status asks
  // for 0, the waiting lines.
  const status = input.text('status')
  return {
    kinds: [door.done, 'sale', 'saleReturn', 'purchase', 'purchaseReturn', 'transfer'],
    counts: door === OUT ? 'out' : 'in',
    user,
    own: quantities,
    // What another store sends waits at this one's door.
    ofStore: ofStorehouse,
    filters: {
      ...askedLines(call),
      clientId: input.number('clientId'),
      supplierId: input.number('supplierId'),
    },
    where: [
      `line.direction = ${door.direction} AND (${isDone} OR isDeferred AND ${WAITING} > 0)`,
      ...(status ? [`(${isDone}) = ${Number(status === PASSAGE_STATUS.done)}`] : []),
      ...(input.text('orderType') ? [`${business} LIKE :business`] : []),
      ...Object.entries(conditions).flatMap(([name, sql]) => (asked.includes(name) ? [sql] : [])),
    ].join(' AND '),
    values: {
      ...Object.fromEntries(asked.map((name) => [name, input.text(name)])),
      business: BUSINESS[input.text('orderType')] ?? '',
    },
  }
}

function byLine(door: Door): Group {
  const { isDone, orderNo, business, remark } = wordsOf(door)
  return {
    by: 'line.id',
    join: `JOIN documentLines AS line ON line.id = groupId JOIN documents ON documents.id = documentId
      JOIN goods ON goods.id = line.goodsId`,
    names: {
      orderNo,
      remark,
      businessTime: 'businessTime',
      status: `iif(${isDone}, '已${door.noun}', '待${door.noun}')`,
      oppositeName: `coalesce((SELECT clientName FROM clients WHERE id = clientId),
        (SELECT supplierName FROM suppliers WHERE id = supplierId),
        iif(${business} LIKE 'sale%', ${NO_CLIENT_NAME}, ''))`,
      storehouseName: nameIn('storehouses', 'lineStorehouseId'),
      ...GOODS,
    },
  }
}

/** With texts such as "2箱3瓶", whose figures are cut as the app cuts them. */
function listGoods(call: Call, door: Door) {
  const { db } = call
  const page = listLines(call, askedPassages(call, door), 'goods', [])
  const unitsOf = readUnits(
    db,
    page.rows.map(({ goodsId }) => Number(goodsId)),
  )
  // With a precision of 2 the scale is 100: 2.567 becomes 256.7, is cut to 256 and ends as 2.56.
  // Math.trunc cuts towards zero, so negative figures lose their digits in the same way.
  const scale = 10 ** Number(readSetting(db, 'quantityPrecision') ?? 2)
  const textOf = (row: (typeof page.rows)[number], figure: string) => {
    const number = Math.trunc(multiply(Number(row[figure]), scale)) / scale
    return [`${figure}AndUnit`, spellOut(number, unitsOf(Number(row.goodsId)))]
  }
  // These are the same keys that askedPassages gives the query as its own figures. For a figure
  // named x, a text named xAndUnit is added beside it.
  const figures = Object.keys(wordsOf(door).quantities)
  const rows = page.rows.map((row) => ({
    ...row,
    ...Object.fromEntries(figures.map((figure) => textOf(row, figure))),
  }))
  return { ...page, rows }
}

/** Clients are above 0 and suppliers below. The transfers make one row, without a name. */
const byOpposite = (door: Door): Group => ({
  by: `coalesce(clientId, -supplierId, iif(${wordsOf(door).business} = 'transfer', 0, NULL))`,
  join: '',
  names: {
    oppositeName: `CASE WHEN groupId IS NULL THEN ${NO_CLIENT_NAME} WHEN groupId = 0 THEN ''
      WHEN groupId > 0 THEN (SELECT clientName FROM clients WHERE id = groupId)
      ELSE (SELECT supplierName FROM suppliers WHERE id = -groupId) END`,
    ...(door === OUT
      ? { clientId: 'iif(groupId > 0, groupId, NULL)' }
      : { supplierId: 'iif(groupId < 0, -groupId, NULL)' }),
  },
})

function sums(call: Call, door: Door) {
  const { db, user } = call
  const { isDone, business, quantities } = wordsOf(door)
  const party = door === OUT ? 'clientId' : 'supplierId'
  // Price of one unit on the order's line: 10 for 90 gives 9, so 4 that went out add 36. A
  // quantity of zero gives NULL, which total skips.
  const price = `(SELECT ordered.trueAmount / nullif(ordered.quantity, 0)
    FROM documentLines AS ordered WHERE ordered.id = line.sourceLineId)`
  // Without the right to costs the pattern narrows to 'sale%', so purchase lines add 0 to the
  // amount instead of failing the request.
  const seesCosts = maySeePurchasePrices(user)
  // A sale's prices go by the company's choice. Any other price is a cost.
  const isPriced = `${isDone} AND ${business} LIKE '${seesCosts ? '%' : 'sale%'}'
    AND ${business} != 'transfer'`
  const { done, pending } = door.quantities
  // oppositeNumber counts the parties that still wait: a passed line turns into NULL, which count
  // leaves out, and DISTINCT counts a party with three waiting orders once.
  const own = {
    [`${pending}NumCount`]: quantities[`${pending}Number`] ?? '0',
    [`${done}NumCount`]: quantities[`${done}Number`] ?? '0',
    oppositeNumber: `count(DISTINCT iif(${isDone}, NULL, ${party}))`,
    amount: `total(iif(${isPriced}, line.quantity * ${price}, 0))`,
  }
  const query = { ...askedPassages(call, door), own }
  const { amount, ...figures }: Record<string, number> = sumLines(db, query)
  // Goods coming in need the right to costs, goods going out the company's setting. When this is
  // false the spread adds nothing, so the reply lacks the amount's key altogether.
  const shows = door === IN ? seesCosts : Number(readSetting(db, 'showStoreOutPrice')) === 1
  return { ...figures, ...(shows && { [door === OUT ? 'truePriceAmount' : 'inAmount']: amount }) }
}

function endpointsOf(door: Door) {
  const name = door.direction === DIRECTION.out ? 'OutStore' : 'InStore'
  const report = `/admin/inner/report/${door === OUT ? 'out' : 'in'}Store/get${name}`
  const right = door === OUT ? 'outStoreReportView' : 'inStoreReportView'
  const listBy = (group: Group) => (call: Call) =>
    listLines(call, askedPassages(call, door), group, [])
  return [
    endpoint(`${report}DetailListJSON.ac`, right, listBy(byLine(door))),
    endpoint(`${report}GroupByGoodListJSON.ac`, right, (call) => listGoods(call, door)),
    endpoint(`${report}GroupByOppositeListJSON.ac`, right, listBy(byOpposite(door))),
    endpoint(`${report}DetailListSum.ac`, right, (call) => sums(call, door)),
  ]
}

export const storeDocumentReportEndpoints = [...endpointsOf(OUT), ...endpointsOf(IN)]
