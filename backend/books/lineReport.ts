import type { User } from '../frame/area'
import type { Database, SqlValue } from '../frame/database'
import type { Input } from '../frame/input'
import { maySeePurchasePrices } from './catalogue/read'
import type { DocumentKind } from './kinds'
import { within } from './scope'
import { STATE } from './types'

// Every report on documents is one grouping of the books' lines, so their figures always agree. What
// a report lacks is a row more in one of these tables.

const foundBy = (name: string) => `skus.id IN (
  SELECT id FROM goods WHERE instr(lower(name || ' ' || goodsSn), lower(:${name}))
  UNION SELECT goodsId FROM goodsUnits WHERE barCode = :${name})`

// A filter without a value narrows nothing.

const OF_DOCUMENTS = {
  begin: 'businessTime >= :begin',
  /** The first moment that does not belong to the period. */
  end: 'businessTime < :end',
  clientId: 'clientId = :clientId',
  clientIsNull: 'clientId IS NULL',
  supplierId: 'supplierId = :supplierId',
  storehouseId: 'lineStorehouseId = :storehouseId',
  /** 0 finds what nobody is credited with. */
  salerId: 'coalesce(salerId, 0) = :salerId',
  /** A JSON list. */
  salerIds: 'salerId IN (SELECT value FROM json_each(:salerIds))',
  /** 0 finds the staff that belong to no store. */
  salerStoreId: 'coalesce((SELECT homeStoreId FROM staff WHERE id = salerId), 0) = :salerStoreId',
  handlerId: 'handlerId = :handlerId',
  accountId:
    'documents.id IN (SELECT documentId FROM documentPayments WHERE accountId = :accountId)',
  ordersSn: 'instr(ordersSn, upper(:ordersSn))',
  orderRemark: 'instr(lower(documents.remark), lower(:orderRemark))',
  lineRemark: 'instr(lower(line.remark), lower(:lineRemark))',
  /** Goods by name, number or barcode, or a document by the start of its number. */
  searchKey: `(instr(ordersSn, upper(:searchKey)) = 1 OR ${foundBy('searchKey')})`,
}

const OF_GOODS = {
  goodsId: 'skus.id = :goodsId',
  /** Bought from him at some time. */
  fromSupplier: `skus.id IN (SELECT bought.goodsId FROM documentLines AS bought
    JOIN documents AS purchase ON purchase.id = bought.documentId
    WHERE purchase.supplierId = :fromSupplier AND purchase.state = 2)`,
  goodsSn: 'skus.goodsSn = :goodsSn',
  isOnSale: 'skus.isOnSale = :isOnSale',
  blandId: 'spus.blandId = :blandId',
  /** A JSON list. */
  categoryIds: `spus.id IN (SELECT spuId FROM spuCategories
    WHERE categoryId IN (SELECT value FROM json_each(:categoryIds)))`,
  specs: 'instr(lower(spus.specs), lower(:specs))',
  goodsRemark: 'instr(lower(spus.remark), lower(:goodsRemark))',
  createdFrom: 'spus.createTime >= :createdFrom',
  createdUntil: 'spus.createTime <= :createdUntil',
  updatedFrom: 'spus.updateTime >= :updatedFrom',
  updatedUntil: 'spus.updateTime <= :updatedUntil',
  /** In any of what follows. */
  goodsKey: foundBy('goodsKey'),
  goodsName: 'instr(lower(spus.name), lower(:goodsName))',
  goodsSnPart: 'instr(lower(skus.goodsSn), lower(:goodsSnPart))',
  barCode: 'skus.id IN (SELECT goodsId FROM goodsUnits WHERE instr(barCode, :barCode))',
  skuProperty: `skus.id IN (SELECT goodsId FROM skuSpecValues
    JOIN specValues ON specValues.id = propertyValueId WHERE instr(lower(name), lower(:skuProperty)))`,
}

const FILTERS: Record<string, string> = { ...OF_DOCUMENTS, ...OF_GOODS }

export type LineFilters = Partial<
  Record<'storeId' | keyof typeof OF_DOCUMENTS | keyof typeof OF_GOODS, SqlValue>
>

/** In what follows, `MOVED` is 1 for a line that counts and -1 for one that counts against it. */
const MEASURES = {
  /** In main units. */
  quantity: 'total(MOVED * line.quantity)',
  trueAmount: 'total(MOVED * line.trueAmount)',
  /** Before returns. What went out in exchange for them is sold like any other. */
  saleGoodsCount: 'total(max(MOVED, 0) * line.quantity)',
  /** What came back, above 0. */
  rejectQuantity: 'total(min(MOVED, 0) * -line.quantity)',
  rejectAmount: 'total(min(MOVED, 0) * -line.trueAmount)',
  cost: 'total(MOVED * line.quantity * costPrice)',
  grossProfit: 'total(MOVED * (line.trueAmount - line.quantity * costPrice))',
  /** In percent; 0 where nothing was taken. */
  grossProfitRate: `coalesce(100 * total(MOVED * (line.trueAmount - line.quantity * costPrice))
    / nullif(round(total(MOVED * line.trueAmount), 6), 0), 0)`,
  /** What came back is no order of its own. */
  orderCount: `count(DISTINCT iif(kind LIKE '%Return', NULL, documents.id))`,
  documentCount: 'count(DISTINCT documents.id)',
  clientCount: 'count(DISTINCT clientId)',
  lastBusinessTime: 'max(businessTime)',
}

export type Measure = keyof typeof MEASURES

const COSTS: readonly Measure[] = ['cost', 'grossProfit', 'grossProfitRate']

export interface Group {
  /** The value that the lines of one row share. */
  by: string
  /** Finds the record behind that value, which is `groupId` here. */
  join: string
  /** The members that tell what the row stands for. A list may be sorted by each. */
  names: Record<string, string>
}

/** How the app calls whoever buys without a record: that depends on the shop's trade. */
export const NO_CLIENT_NAME = `iif((SELECT json FROM companyConfig
  WHERE configKey = 'showRetailInterface') = '1', '散客', '匿名客户')`

export const nameIn = (table: string, id: string) =>
  `coalesce((SELECT name FROM ${table} WHERE id = ${id}), '')`

const DOCUMENT = {
  ordersSn: 'ordersSn',
  businessTime: 'businessTime',
  clientId: 'clientId',
  clientName: `coalesce((SELECT clientName FROM clients WHERE id = clientId),
    iif(kind LIKE 'sale%', ${NO_CLIENT_NAME}, ''))`,
  supplierId: 'supplierId',
  supplierName: `coalesce((SELECT supplierName FROM suppliers WHERE id = supplierId), '')`,
  salerName: nameIn('staff', 'salerId'),
  handlerName: nameIn('staff', 'handlerId'),
  storehouseName: nameIn('storehouses', 'documents.storehouseId'),
}

export const GOODS = {
  goodsId: 'goods.id',
  goodsSn: 'goodsSn',
  goodsName: 'goods.name',
  imgUrl: 'imgUrl',
  unitName: 'goods.unit',
  spuId: 'spuId',
  skuEnable: 'skuEnable',
}

const STORE: Omit<Group, 'by'> = {
  join: 'LEFT JOIN stores ON stores.id = groupId',
  names: {
    storeId: 'nullif(groupId, 0)',
    storeName: `iif(coalesce(groupId, 0) = 0, '公共', stores.name)`,
  },
}

const staff = (role: 'saler' | 'handler'): Group => ({
  by: `${role}Id`,
  join: 'LEFT JOIN staff ON staff.id = groupId',
  names: { [`${role}Id`]: 'groupId', [`${role}Name`]: `coalesce(staff.name, '')` },
})

const GROUPS = {
  line: {
    by: 'line.id',
    join: `JOIN documentLines AS line ON line.id = groupId JOIN documents ON documents.id = documentId
      JOIN goods ON goods.id = line.goodsId`,
    names: {
      ...DOCUMENT,
      ...GOODS,
      // As it was sold: so many of that unit at that price.
      unitQuantity: 'MOVED * unitQuantity',
      lineUnitName: nameIn('units', 'line.unitId'),
      truePrice: 'truePrice',
    },
  },
  order: {
    by: 'documents.id',
    join: 'JOIN documents ON documents.id = groupId',
    // The document's own total, which alone knows of coupons and points. A return's is below 0.
    names: { ...DOCUMENT, trueTotalAmount: `iif(kind LIKE '%Return', -1, 1) * trueTotalAmount` },
  },
  /** Goods with all their specs, shown by the first. */
  spu: {
    by: 'spus.id',
    join: `JOIN goods ON goods.id = (
      SELECT id FROM skus WHERE spuId = groupId ORDER BY position, id LIMIT 1)`,
    names: { ...GOODS, goodsName: 'originalName', goodsSn: `iif(skuEnable, '', goodsSn)` },
  },
  goods: { by: 'skus.id', join: 'JOIN goods ON goods.id = groupId', names: GOODS },
  client: {
    by: 'clientId',
    join: 'LEFT JOIN clients ON clients.id = groupId',
    names: { clientId: 'groupId', clientName: `coalesce(clientName, ${NO_CLIENT_NAME})` },
  },
  supplier: {
    by: 'supplierId',
    join: 'LEFT JOIN suppliers ON suppliers.id = groupId',
    names: { supplierId: 'groupId', supplierName: `coalesce(supplierName, '')` },
  },
  saler: staff('saler'),
  handler: staff('handler'),
  salerStore: { by: '(SELECT homeStoreId FROM staff WHERE id = salerId)', ...STORE },
  store: { by: 'documents.storeId', ...STORE },
  storehouse: {
    by: 'lineStorehouseId',
    join: 'JOIN storehouses ON storehouses.id = groupId',
    names: { storehouseId: 'groupId', storehouseName: 'storehouses.name' },
  },
  /** The first, where goods are in several. */
  category: {
    by: '(SELECT categoryId FROM spuCategories WHERE spuId = spus.id ORDER BY position LIMIT 1)',
    join: 'LEFT JOIN categories ON categories.id = groupId',
    names: { categoryId: 'groupId', categoryName: `coalesce(categories.name, '未分类')` },
  },
  brand: {
    by: 'spus.blandId',
    join: 'LEFT JOIN brands ON brands.id = groupId',
    names: { blandId: 'groupId', blandName: `coalesce(brands.name, '无品牌')` },
  },
  /** The shop's day, as "yyyy-MM-dd". */
  day: {
    by: `date(businessTime / 1000, 'unixepoch', '+8 hours')`,
    join: '',
    names: { day: 'groupId' },
  },
} satisfies Record<string, Group>

/** The goods' number is `sn` in the tables about goods. */
function inTable({ names: { goodsSn = '', ...names }, ...group }: Group): Group {
  return { ...group, names: { ...names, sn: goodsSn } }
}

export const TABLE_GROUPS = { goods: inTable(GROUPS.goods), spu: inTable(GROUPS.spu) }

export interface LineQuery {
  kinds: readonly DocumentKind[]
  /** Lines that go this way count, and those that come back count against them. */
  counts: 'out' | 'in'
  user: User
  /** Drafts and revoked documents count only when they are asked for. */
  state?: number
  filters?: LineFilters
  /** Goods that no such line names count too, with 0 in every measure. */
  withUnmoved?: boolean
  /** How a line finds the stores that it counts for. Usually that is its document's. */
  ofStore?: (test: (storeId: string) => string) => string
  /** A condition on the documents of one report alone, with values of its own. */
  where?: string
  /** Measures of one report alone, by the members that carry them. */
  own?: Record<string, string>
  values?: Record<string, SqlValue>
}

/** For lines that count where their goods come and go, whichever store's document they are on. */
export const ofStorehouse: LineQuery['ofStore'] = (test) =>
  `lineStorehouseId IN (SELECT id FROM storehouses WHERE ${test('storeId')})`

const isGiven = (value: SqlValue) => !['', null, undefined, false].includes(value as string)

const signed = (sql: string, { counts }: LineQuery) =>
  sql.replaceAll('MOVED', counts === 'out' ? '-direction' : 'direction')

/** The lines that count, for what no grouping can tell, such as which goods are sold together. */
export function countedLines(query: LineQuery) {
  const { kinds, user, state = STATE.booked, filters = {}, where = '1' } = query
  const { ofStore = (test) => test('documents.storeId') } = query
  const given = Object.entries(filters).filter(([, value]) => isGiven(value))
  const conditions = (table: object) =>
    given.flatMap(([name]) => (name in table ? [FILTERS[name] ?? ''] : []))
  const counted = [
    `state = :state AND kind IN (${kinds.map((kind) => `'${kind}'`).join()})`,
    ofStore((storeId) => within(user.scope.view, storeId)),
    isGiven(filters.storeId) ? ofStore((storeId) => `${storeId} = :storeId`) : '1',
    ...[...conditions(OF_DOCUMENTS), where],
  ].join(' AND ')
  const goods = ['1', ...conditions(OF_GOODS)].join(' AND ')
  const lines = 'documentLines AS line'
  const from = query.withUnmoved
    ? `skus JOIN spus ON spus.id = skus.spuId LEFT JOIN (${lines} JOIN documents ON documents.id = documentId)
      ON line.goodsId = skus.id AND ${counted} WHERE ${goods}`
    : `documents CROSS JOIN ${lines} ON documentId = documents.id
      JOIN skus ON skus.id = line.goodsId JOIN spus ON spus.id = skus.spuId
      WHERE ${counted} AND ${goods}`
  return { from, values: { ...Object.fromEntries(given), ...query.values, state } }
}

function figuresOf(query: LineQuery, measures: readonly Measure[], by: string) {
  const { from, values } = countedLines(query)
  const columns = measures.map((name) => {
    const isHidden = COSTS.includes(name) && !maySeePurchasePrices(query.user)
    return `${isHidden ? 'NULL' : `round(${signed(MEASURES[name], query)}, 6) + 0`} AS ${name}`
  })
  const own = Object.entries(query.own ?? {}).map(
    ([name, sql]) => `round(${signed(sql, query)}, 6) + 0 AS ${name}`,
  )
  return { sql: `SELECT ${[`${by} AS groupId`, ...columns, ...own].join()} FROM ${from}`, values }
}

export interface SortKey {
  column: string
  descending: boolean
}

/**
 * The order that a list asks for. `sidx` may hold several columns, each but the last with its
 * direction: "clientName desc, quantity".
 */
export function askedOrder(input: Input): SortKey[] {
  const last = input.text('sord') || input.text('sort')
  const keys = input.text('sidx').split(',')
  return keys.map((key, index) => {
    const [column = '', direction = ''] = key.trim().split(/\s+/)
    return { column, descending: (index < keys.length - 1 ? direction : last) === 'desc' }
  })
}

/** What a list asks for is free text, so only known columns sort. The usual order closes. */
export const orderBy = (order: readonly SortKey[], known: readonly string[], ...usual: string[]) =>
  `ORDER BY ${[
    ...order
      .filter(({ column }) => known.includes(column))
      .map(({ column, descending }) => `${column} ${descending ? 'DESC' : 'ASC'}`),
    ...usual,
  ].join()}`

/** A row for each group: its names and the measures, usually the newest or largest first. */
export function groupLines(
  query: LineQuery,
  group: keyof typeof GROUPS | Group,
  measures: readonly Measure[],
  order: readonly SortKey[] = [],
) {
  const { by, join, names }: Group = typeof group === 'string' ? GROUPS[group] : group
  const figures = [...measures, ...Object.keys(query.own ?? {})]
  const { sql, values } = figuresOf(query, measures, by)
  const columns = [
    ...Object.entries(names).map(([name, column]) => `${signed(column, query)} AS ${name}`),
    ...figures.map((name) => `figures.${name} AS ${name}`),
  ]
  const known = [...Object.keys(names), ...figures]
  const usual = ['businessTime', 'trueAmount', 'quantity'].find((column) => known.includes(column))
  return {
    sql: `SELECT ${columns.join()} FROM (${sql} GROUP BY groupId) AS figures ${join}
      ${orderBy(order, known, ...(usual ? [`${usual} DESC`] : []), 'groupId DESC')}`,
    values,
  }
}

/** The same measures over all of it. */
export function sumLines<Name extends Measure>(
  db: Database,
  query: LineQuery,
  ...measures: Name[]
) {
  const { sql, values } = figuresOf(query, measures, 'NULL')
  const { groupId, ...sums } = db.get<Record<string, number | null>>(sql, values) ?? {}
  return sums as Record<Name, number>
}
