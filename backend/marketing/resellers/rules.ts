/*
 * Reads and writes the settings of the reseller scheme, and the rules for single goods, clients
 * and client categories. Whatever has no rule row takes part, so the lists join the rule tables
 * from the outside and fill in an enabled switch and version 0. Changes arrive as rows of one of
 * three rule tables, each described by a `RuleTable`, and pass through `store`, which checks the
 * lock version, settles the row and writes it anew. The versions in a list or a reply are
 * therefore the ones to send back with the next change.
 */
import type {
  JxDistributionGood,
  JxDistributionMember,
  JxDistributionMemberItem,
  ResellerSettings,
  Switchable,
} from '@/features/marketing/resellers/types'
import { numbersAsSeenBy } from '../../clients/records/read'
import { type Call, endpoint } from '../../frame/area'
import type { Database, SqlValue } from '../../frame/database'
import { checkLockVersion, ok, paging, refuse, rowsPage, sliceOf } from '../../frame/replies'
import type { Shape } from '../../frame/shapes'
import { holds } from '../../frame/words'

export const RESELLERS = '/admin/inner/distribution'
const [VIEW, EDIT] = ['marketingManagementView', 'marketingManagementEdit'] as const

type Stored = ResellerSettings & { optimisticLockVersion: number }

/**
 * Joins the one settings row with two counts of what takes part. A count subtracts the rows
 * switched off from the whole table, since things without a rule row are in: 120 SKUs with 3
 * switched off give 117. Without a settings row the call is refused.
 */
function settingsOf(db: Database) {
  const count = (all: string, off: string) =>
    db.value<number>(`SELECT (SELECT count(*) FROM ${all})
      - (SELECT count(*) FROM ${off} WHERE NOT enable)`) ?? 0
  return {
    ...(db.get<Stored>('SELECT * FROM resellerSettings') ?? refuse('分销设置不存在')),
    goodsCount: count('skus', 'resellerGoods'),
    clientCount: count('clients', 'resellerClients'),
  }
}

/**
 * Takes both ends, 0 and 100. A missing rate becomes NaN, fails both comparisons and is refused,
 * whereas null or a blank counts as 0.
 */
const percent = (sent: number | string | null | undefined) => {
  const rate = Number(sent)
  return rate >= 0 && rate <= 100 ? rate : refuse('佣金率须在0到100之间')
}

function saveSettings({ db, input }: Call) {
  const sent = input.json<Stored>({
    oneLevelInterestRates: 'value',
    twoLevelInterestRates: 'value',
    uniformRate: 'number',
    bindForeverRelation: 'number',
    optimisticLockVersion: 'number',
  })
  const stored = settingsOf(db)
  const { optimisticLockVersion } = stored
  // The check comes before the update, so a request with a stale version changes nothing. The
  // update then raises the version by one for the next sender.
  checkLockVersion(optimisticLockVersion, sent.optimisticLockVersion)
  db.update('resellerSettings', 1, {
    oneLevelInterestRates: percent(sent.oneLevelInterestRates),
    twoLevelInterestRates: percent(sent.twoLevelInterestRates),
    uniformRate: Number(sent.uniformRate ?? stored.uniformRate) === 1,
    bindForeverRelation: Number(sent.bindForeverRelation ?? stored.bindForeverRelation) === 1,
    optimisticLockVersion: optimisticLockVersion + 1,
  })
  return ok(settingsOf(db))
}

/**
 * The columns that each list shows of a rule. A missing row reads as enabled with version 0, the
 * same version that `store` assumes when it finds no row, so a first change passes with the
 * version that was listed.
 */
const RULE = (table: string) => `
  coalesce(${table}.enable, 1) AS enable, coalesce(${table}.optimisticLockVersion, 0) AS optimisticLockVersion`

const GOODS = `
  SELECT goods.id AS goodsId, goodsSn, goods.name AS commodityName, imgUrl AS defaultPic,
    oneLevelInterestRates, twoLevelInterestRates, oneLevelInterestAmount, twoLevelInterestAmount,
    ${RULE('resellerGoods')}
  FROM goods LEFT JOIN resellerGoods ON goodsId = goods.id`

const pagingOf = ({ input }: Call) => paging(input.number('pageNo'), input.number('pageSize') ?? 50)

/**
 * Expects the whole filtered list, because its length is the total in the reply; cutting the rows
 * earlier would make that total wrong.
 */
function page<Row>(call: Call, rows: Row[]) {
  const asked = pagingOf(call)
  return { ...rowsPage(sliceOf(rows, asked), rows.length, asked), records: rows.length }
}

function listGoods(call: Call) {
  const { db, input } = call
  // Splitting an empty text gives one empty string, which would turn into category 0. Once it is
  // filtered out, the list becomes '[]', which the query takes as no filter.
  const categories = input.text('categoryIdsStr').split(',').filter(Boolean).map(Number)
  const sql = `${GOODS}
    WHERE (:blandId IS NULL OR blandId = :blandId)
      AND (:isOnSale IS NULL OR wechatShopOnsaleStatus = :isOnSale)
      AND (:categories = '[]' OR goods.spuId IN (SELECT spuId FROM spuCategories
        WHERE categoryId IN (SELECT value FROM json_each(:categories))))
      AND (:enable IS NULL OR coalesce(resellerGoods.enable, 1) = :enable)
      AND (instr(lower(goods.name), lower(:words)) OR instr(lower(goodsSn), lower(:words)))
    ORDER BY goods.id`
  const rows = db.all<JxDistributionGood>(sql, {
    blandId: input.number('blandId'),
    isOnSale: input.number('isOnSale'),
    categories: JSON.stringify(categories),
    enable: input.number('enable'),
    words: input.text('searchKey'),
  })
  return page(call, rows)
}

const CATEGORIES = `
  SELECT id AS clientItemId, name, ${RULE('resellerClientItems')}
  FROM clientItems LEFT JOIN resellerClientItems ON clientItemId = id ORDER BY showOrder, id`

/**
 * Only clients with status 1 are listed. `phone` and `userId` are read for `numbersAsSeenBy`
 * alone, and `listMembers` drops them from its rows.
 */
const MEMBERS = `
  SELECT clients.id AS clientId, clientName, cellphone, phone, userId, ${RULE('resellerClients')}
  FROM clients LEFT JOIN resellerClients ON clientId = clients.id
  WHERE status = 1 AND (:clientItem IS NULL OR clientItem = :clientItem) ORDER BY clients.id`

type Member = JxDistributionMember & { clientId: number; clientName: string; cellphone: string }

/**
 * The search runs here and not in SQL, because it has to match the cellphone as this user sees it.
 * If the query compared the stored number, a hit could tell the user digits that the reply doesn't
 * show.
 */
function listMembers(call: Call) {
  const { db, input, user } = call
  const words = input.text('searchKey')
  const rows = db
    .all<Member & { phone: string; userId: number | null }>(MEMBERS, {
      clientItem: input.number('clinetItemId'),
    })
    .map(({ phone, userId, ...member }): Member => ({
      ...member,
      cellphone: numbersAsSeenBy(user, { ...member, phone, userId }).cellphone,
    }))
    .filter(({ clientName, cellphone }) =>
      words ? holds(clientName, words) || holds(cellphone, words) : true,
    )
  return page(call, rows)
}

/**
 * Tells `store` how one kind of rule is kept: where it lies, what identifies a row and what a
 * request may hold.
 */
interface RuleTable<Row> {
  table: string
  key: keyof Row & string
  /** The list that the request sends. */
  member: string
  shape: Shape<Row>
  /** Columns beside the switch. */
  columns?: (keyof Row & string)[]
  /** What else a change means, given what was stored. */
  settle?: (row: Row, stored: Partial<Row>) => Row
}

/**
 * The two fields that all three kinds of rule share.
 */
const SWITCH = { enable: 'number', optimisticLockVersion: 'number' } as const

const GOODS_RULES: RuleTable<JxDistributionGood> = {
  table: 'resellerGoods',
  key: 'goodsId',
  member: 'lstJxDistributionGood',
  shape: {
    ...SWITCH,
    goodsId: 'number',
    oneLevelInterestRates: 'number',
    twoLevelInterestRates: 'number',
    oneLevelInterestAmount: 'number',
    twoLevelInterestAmount: 'number',
  },
  columns: [
    ...(['oneLevelInterestRates', 'twoLevelInterestRates'] as const),
    ...(['oneLevelInterestAmount', 'twoLevelInterestAmount'] as const),
  ],
  // A new rate takes the place of a fixed amount.
  settle(row, stored) {
    const settled = { ...row }
    for (const level of ['oneLevel', 'twoLevel'] as const) {
      const [rate, amount] = [`${level}InterestRates`, `${level}InterestAmount`] as const
      // Compares what was sent, brought into its stored form, with what is stored; a column
      // without a value counts as null on both sides.
      const isSame = (name: typeof rate | typeof amount) =>
        valueOf(row[name]) === (stored[name] ?? null)
      // The amount has to go because a fixed amount above 0 wins over the rate when a commission
      // is worked out. With rate 5 and amount 3 stored, sending 6 and 3 clears the amount, while
      // sending 6 and 4 keeps the 4, as it was changed too.
      if (!isSame(rate) && isSame(amount)) settled[amount] = null
    }
    return settled
  },
}
const CATEGORY_RULES: RuleTable<JxDistributionMemberItem> = {
  table: 'resellerClientItems',
  key: 'clientItemId',
  member: 'lstJxDistributionMemberItem',
  shape: { ...SWITCH, clientItemId: 'number' },
}
const MEMBER_RULES: RuleTable<JxDistributionMember> = {
  table: 'resellerClients',
  key: 'clientId',
  member: 'lstJxDistributionMember',
  shape: { ...SWITCH, clientId: 'number' },
}

/**
 * A blank clears the column, and a negative number is stored as 0.
 */
const valueOf = (sent: unknown): SqlValue =>
  sent == null || sent === '' ? null : Math.max(0, Number(sent))

/** Stores the sent rows, and gives them with their new versions. */
function store<Row extends Switchable>({ db, input }: Call, rules: RuleTable<Row>): Row[] {
  // Rules without `columns` store just the switch, and those without `settle` take the row as
  // sent.
  const { table, key, member, shape, columns = [], settle = (row: Row) => row } = rules
  const sent = input.json<Record<string, Row[]>>({ [member]: [shape] } as Shape<
    Record<string, Row[]>
  >)
  // Rows are handled in turn, so a second row for the same id meets the version that the first one
  // has just written.
  return (sent[member] ?? []).map((asked) => {
    const id = Number(asked[key])
    const stored = db.get<Row>(`SELECT * FROM ${table} WHERE ${key} = ?`, id)
    const version = stored?.optimisticLockVersion ?? 0
    checkLockVersion(version, Number(asked.optimisticLockVersion ?? 0))
    const row = settle(asked, stored ?? {})
    const values = Object.fromEntries(columns.map((column) => [column, valueOf(row[column])]))
    // Anything other than 1 switches the rule off, a missing value included.
    const enable = Number(row.enable) === 1 ? 1 : 0
    // Deleting first lets one insert serve both new and existing rules; otherwise the primary key
    // would refuse the second change. The row is written whole, so each column of the rule has to
    // be among the values.
    db.run(`DELETE FROM ${table} WHERE ${key} = ?`, id)
    db.insert(table, { [key]: id, ...values, enable, optimisticLockVersion: version + 1 })
    // The stored forms come last, so they replace what was sent.
    return { ...row, ...values, enable, optimisticLockVersion: version + 1 }
  })
}

/** A switch answers its rows as a list, a batch as a page. */
const switching = <Row extends Switchable>(action: string, rules: RuleTable<Row>) =>
  endpoint(`${RESELLERS}/${action}.ac`, EDIT, (call) => ok(store(call, rules)))
const batch = <Row extends Switchable>(action: string, rules: RuleTable<Row>) =>
  endpoint(`${RESELLERS}/${action}.ac`, EDIT, (call) => ok({ rows: store(call, rules) }))

export const ruleEndpoints = [
  endpoint(`${RESELLERS}/getDistributionInfo.ac`, VIEW, ({ db }) => ok(settingsOf(db))),
  endpoint(`${RESELLERS}/updateDistributionInfo.ac`, EDIT, saveSettings),
  endpoint(`${RESELLERS}/getDistributionGoods.ac`, VIEW, listGoods),
  endpoint(`${RESELLERS}/getDistributionMember.ac`, VIEW, listMembers),
  endpoint(`${RESELLERS}/getDistributionMemberItem.ac`, VIEW, ({ db }) => ok(db.all(CATEGORIES))),
  switching('updateDistributionGoods', GOODS_RULES),
  batch('updateDistributionGoodsBatch', GOODS_RULES),
  switching('updateDistributionMemberItem', CATEGORY_RULES),
  switching('updateDistributionMember', MEMBER_RULES),
  batch('updateDistributionMemberBatch', MEMBER_RULES),
]
