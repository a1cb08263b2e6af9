import type { Database } from '../frame/database'
import { refuse } from '../frame/replies'

/** A row of the view `clientBooks`: a client with what her documents come to. */
export interface ClientRow {
  id: number
  clientName: string
  contacts: string
  cellphone: string
  phone: string
  email: string
  birthday: number | null
  gender: number
  clientItem: number | null
  clientItemName: string
  pointRuleId: number | null
  userId: number | null
  storeId: number
  status: number
  discount: number
  showOrder: number
  viewShopState: number
  clientDebtLimit: number | null
  creditPeriodMode: number
  creditPeriodDays: number | null
  creditPeriodStartDay: number | null
  creditPeriodMonths: number | null
  creditSettlementMonthType: number | null
  creditSettlementDay: number | null
  provinceId: number | null
  cityId: number | null
  countyId: number | null
  address: string
  addressDetail: string
  remark: string
  headImg: string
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
