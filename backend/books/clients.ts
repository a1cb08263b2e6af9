import { type RowOf, TEXT } from '../frame/columns'
import type { Database } from '../frame/database'
import { refuse } from '../frame/replies'

/** What a save writes of a client. */
export const CLIENT_COLUMNS = {
  clientName: TEXT,
  contacts: TEXT,
  cellphone: TEXT,
  phone: TEXT,
  email: TEXT,
  birthday: 'INTEGER',
  gender: 'INTEGER NOT NULL DEFAULT 0',
  clientItem: 'INTEGER REFERENCES clientItems',
  userId: 'INTEGER REFERENCES staff',
  storeId: 'INTEGER NOT NULL DEFAULT 1 REFERENCES stores',
  status: 'INTEGER NOT NULL DEFAULT 1',
  discount: 'REAL NOT NULL DEFAULT 100',
  showOrder: 'INTEGER NOT NULL DEFAULT 100',
  clientDebtLimit: 'REAL',
  creditPeriodMode: 'INTEGER NOT NULL DEFAULT 1',
  creditPeriodDays: 'INTEGER',
  creditPeriodStartDay: 'INTEGER',
  creditPeriodMonths: 'INTEGER',
  creditSettlementMonthType: 'INTEGER',
  creditSettlementDay: 'INTEGER',
  provinceId: 'INTEGER',
  cityId: 'INTEGER',
  countyId: 'INTEGER',
  address: TEXT,
  addressDetail: TEXT,
  remark: TEXT,
  headImg: TEXT,
} as const

/** A row of the view `clientBooks`: a client with what her documents come to. */
export interface ClientRow extends RowOf<typeof CLIENT_COLUMNS> {
  id: number
  clientItemName: string
  pointRuleId: number | null
  /** The part of her points that no document explains. */
  baseScore: number
  viewShopState: number
  serialCardNumber: string
  createTime: number
  /** Above 0 she owes, below 0 she has money in hand. */
  balance: number
  score: number
}

export interface PointRule {
  id: number
  consumeAmount: number
  pointIncome: number
  cashState: 0 | 1
  point: number
  amount: number
  discountState: 0 | 1
  defaultDiscountState: 0 | 1
  uniformDiscountState: 0 | 1
  defaultDiscount: number
}

export const findClient = (db: Database, id: number | undefined) =>
  db.get<ClientRow>('SELECT * FROM clientBooks WHERE id = ?', id)

export const readClient = (db: Database, id: number): ClientRow =>
  findClient(db, id) ?? refuse('客户不存在或已被删除')

export const pointRuleOf = (db: Database, client: ClientRow | undefined) =>
  db.get<PointRule>('SELECT * FROM pointRules WHERE id = ?', client?.pointRuleId)

/** Her own discount, unless her points rule gives all its clients the same. */
export function defaultDiscountOf(db: Database, client: ClientRow): number {
  const rule = pointRuleOf(db, client)
  const isUniform = rule?.defaultDiscountState && rule.uniformDiscountState
  return isUniform ? rule.defaultDiscount : client.discount
}

/** The percentage that her points let her pay. */
export function clientPointDiscount(db: Database, client: ClientRow): number {
  const rule = pointRuleOf(db, client)
  if (!rule?.discountState) return 100
  const sql = `
    SELECT discount FROM clientItemPoints WHERE pointRuleId = ? AND minPoint <= ?
    ORDER BY minPoint DESC LIMIT 1`
  return db.value<number>(sql, rule.id, client.score) ?? 100
}

/** Sets her points by hand; later documents go on from there. */
export function setClientScore(db: Database, clientId: number, score: number): void {
  const sql = 'SELECT total(scoreChange) FROM documents WHERE clientId = ? AND state = 2'
  db.update('clients', clientId, { baseScore: score - (db.value<number>(sql, clientId) ?? 0) })
}
