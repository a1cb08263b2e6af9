/*
 * Stores the rules by which clients earn points, and applies them to a client's score, category
 * and discount. A rule is spread over three tables: its own row, the categories whose
 * `pointRuleId` names it, and its levels in `clientItemPoints`. `readRule` joins them into one
 * object, the same form in which the endpoints send a rule and take it back, and `storeRule`
 * checks that object and writes it out again. The two recalculating endpoints walk through the
 * clients with `forClientsWithRule` and let `followPoints` set category and discount from the
 * score. So a saved rule changes no client's stored category or discount until one of them is
 * called.
 */
import type { CategoryPointRule, ClientPointRule, PointLevel } from '@/features/clients/types'
import { wholeTimes } from '../../books/amounts'
import {
  clientPointDiscount,
  pointRuleOf,
  readClient,
  setClientScore,
  type ClientRow,
  type PointRule,
} from '../../books/clients'
import { endpoint } from '../../frame/area'
import type { Database } from '../../frame/database'
import { ok, refuse } from '../../frame/replies'
import type { Shape } from '../../frame/shapes'

export const POINT_RIGHT = 'marketingManagement'

/** As it is kept here, and sent whole. */
type StoredRule = Required<ClientPointRule>

/**
 * A rule that no longer exists is refused here, so callers need no check of their own. The levels
 * come highest first, and `followPoints` relies on that order.
 */
export function readRule(db: Database, id: number): StoredRule {
  const rule = db.get<PointRule>('SELECT * FROM pointRules WHERE id = ?', id)
  return {
    ...(rule ?? refuse('该积分规则已被删除')),
    clientItemPointRules: db.all(
      'SELECT id AS clientItem FROM clientItems WHERE pointRuleId = ?',
      id,
    ),
    clientItemPoints: db.all<PointLevel>(
      `SELECT minPoint, discount, clientItem FROM clientItemPoints
       WHERE pointRuleId = ? ORDER BY minPoint DESC`,
      id,
    ),
  }
}

/**
 * A percentage of the price: 100 passes and 0 does not.
 */
const isDiscount = (discount: number) => discount > 0 && discount <= 100

function checkRule(db: Database, rule: StoredRule): void {
  const { consumeAmount, pointIncome, point, amount, clientItemPoints: levels } = rule
  // Points must be whole numbers from 1 up, while the amounts may have fractions.
  const areWhole = [pointIncome, point].every((points) => Number.isInteger(points) && points > 0)
  if (!areWhole || !(consumeAmount > 0 && amount > 0)) refuse('积分和金额应大于0')
  const discounts = [rule.defaultDiscount, ...levels.map((level) => level.discount)]
  if (!discounts.every(isDiscount)) refuse('折扣应在0到100之间')
  // Two levels that start at 500, say, leave one entry in the set for two levels, and are refused.
  if (new Set(levels.map((level) => level.minPoint)).size < levels.length)
    refuse('积分等级不能重复')
  // A level may name no category. It then sets a discount only, and there is nothing to look up.
  const isGone = ({ clientItem }: PointLevel) =>
    clientItem && !db.value('SELECT 1 FROM clientItems WHERE id = ?', clientItem)
  if (levels.some(isGone)) refuse('该客户分类已被删除')
}

/** A category is under one rule: this one takes those that it names from the others. */
function storeRule(db: Database, rule: StoredRule): void {
  // Read before anything is written, so that a deleted rule is refused and not half stored.
  const { id } = readRule(db, rule.id)
  checkRule(db, rule)
  const { consumeAmount, pointIncome, point, amount, defaultDiscount } = rule
  db.update('pointRules', id, {
    consumeAmount,
    pointIncome,
    point,
    amount,
    defaultDiscount,
    cashState: !!rule.cashState,
    discountState: !!rule.discountState,
    defaultDiscountState: !!rule.defaultDiscountState,
    uniformDiscountState: !!rule.uniformDiscountState,
  })
  // All categories are let go first, so one that the sent list leaves out ends under no rule.
  db.run('UPDATE clientItems SET pointRuleId = NULL WHERE pointRuleId = ?', id)
  for (const { clientItem } of rule.clientItemPointRules) {
    db.update('clientItems', clientItem, { pointRuleId: id })
  }
  // The levels are replaced as a whole. The sent list is the complete one, not a list of changes.
  db.run('DELETE FROM clientItemPoints WHERE pointRuleId = ?', id)
  for (const { minPoint, discount, clientItem = null } of rule.clientItemPoints) {
    db.insert('clientItemPoints', { pointRuleId: id, minPoint, discount, clientItem })
  }
}

/** Gives the number of clients who are under a rule. */
function forClientsWithRule(db: Database, work: (client: ClientRow, rule: PointRule) => void) {
  // The list is read in full before the work begins, so clients who change category on the way are
  // neither missed nor met twice.
  const clients = db.all<ClientRow>('SELECT * FROM clientBooks WHERE pointRuleId IS NOT NULL')
  for (const client of clients) {
    const rule = pointRuleOf(db, client)
    if (rule) work(client, rule)
  }
  return clients.length
}

/** She takes the category of the highest level reached that names one, and her level's discount. */
function followPoints(db: Database, clientId: number): void {
  // Read afresh, because the caller may have set the score a moment ago.
  const client = readClient(db, clientId)
  const rule = pointRuleOf(db, client)
  // When the rule has its discount switched off, category and discount both stay as they are.
  if (!rule?.discountState) return
  // With levels at 900, 500 and 100, of which the one at 500 names no category, 500 points pass
  // over it and find the category of the level at 100.
  const reached = readRule(db, rule.id).clientItemPoints.find(
    (level) => level.clientItem && level.minPoint <= client.score,
  )
  // Where no level with a category is reached she keeps her own. The discount is worked out from
  // the row as read above, before the category changes.
  db.update('clients', clientId, {
    clientItem: reached?.clientItem ?? client.clientItem,
    discount: clientPointDiscount(db, client),
  })
}

const CLIENT_POINT_RULE_SHAPE: Shape<StoredRule> = {
  id: 'number',
  clientItemPointRules: [{ clientItem: 'number' }],
  consumeAmount: 'number',
  pointIncome: 'number',
  cashState: 'number',
  point: 'number',
  amount: 'number',
  clientItemPoints: [{ minPoint: 'number', discount: 'number', clientItem: 'number' }],
  discountState: 'number',
  defaultDiscountState: 'number',
  uniformDiscountState: 'number',
  defaultDiscount: 'number',
}

export const pointRuleEndpoints = [
  endpoint('/admin/inner/client/item/getPointRule.ac', ({ db, input }): CategoryPointRule => {
    const sql = 'SELECT pointRuleId FROM clientItems WHERE id = ?'
    // A category under no rule gets an empty reply, not a refusal.
    const id = db.value<number>(sql, input.requiredNumber('clientItemId'))
    if (!id) return {}
    const rule = readRule(db, id)
    const { discountState, defaultDiscountState, uniformDiscountState, defaultDiscount } = rule
    return {
      pointRule: { discountState, defaultDiscountState, uniformDiscountState, defaultDiscount },
      clientItemPoints: rule.clientItemPoints.map(({ minPoint, discount }) => ({
        minPoint,
        discount,
      })),
    }
  }),

  endpoint('/admin/consumerpoint/rule/getPointRules.ac', POINT_RIGHT, ({ db }) => {
    const rules = db.all<{ id: number }>('SELECT id FROM pointRules')
    // Every company may use points, and for ever.
    return ok({
      pointComApp: {},
      isExpired: false,
      clientPointRuleInfos: rules.map(({ id }) => readRule(db, id)),
    })
  }),

  endpoint('/admin/consumerpoint/rule/addPointRule.ac', POINT_RIGHT, ({ db }) =>
    ok(readRule(db, db.insert('pointRules', { cashState: 0 }))),
  ),

  endpoint('/admin/consumerpoint/rule/saveOrUpdatePointRules.ac', POINT_RIGHT, ({ db, input }) => {
    // The rules are stored in the order sent, so a category named by two of them ends under the
    // later one.
    for (const rule of input.jsonList<StoredRule>(CLIENT_POINT_RULE_SHAPE)) storeRule(db, rule)
    return ok()
  }),

  endpoint('/admin/consumerpoint/rule/deletePointRules.ac', POINT_RIGHT, ({ db, input }) => {
    for (const id of input.list('ruleIds'))
      db.run('DELETE FROM pointRules WHERE id = ?', Number(id))
    return ok()
  }),

  endpoint('/admin/consumerpoint/rate/initCustomerPoint.ac', POINT_RIGHT, ({ db }) => {
    // `total` gives 0 where there are no documents, and rounding takes off the binary noise of the
    // sum. Returns that outweigh the sales count as 0, so points never fall below it. The plus
    // before `kind` keeps SQLite from choosing an index on that column.
    const sql = `
      SELECT max(0, round(total(needAmount), 6)) FROM documents
      WHERE clientId = ? AND state = 2 AND +kind IN ('sale', 'saleReturn')`
    // Only full steps earn points: if every 10 spent gives 2 points, then 75.5 spent is 7 steps
    // and gives 14.
    const count = forClientsWithRule(db, ({ id }, { consumeAmount, pointIncome }) => {
      const spent = db.value<number>(sql, id) ?? 0
      // The score has to be stored first, since `followPoints` reads it back from the database.
      setClientScore(db, id, wholeTimes(spent, consumeAmount) * pointIncome)
      followPoints(db, id)
    })
    return ok(undefined, `已为 ${count} 位客户初始化积分`)
  }),

  endpoint('/admin/consumerpoint/rate/refreshClientItemAndDiscount.ac', POINT_RIGHT, ({ db }) => {
    forClientsWithRule(db, ({ id }) => followPoints(db, id))
    return ok(undefined, '已按积分刷新客户的分类和默认折扣')
  }),
]
