/*
 * Defines the tables of client crowds, fills in the built-in ones and converts stored rows for
 * callers. Rules are kept as JSON text: furnishCrowds writes it, rulesOf parses it and toCrowd
 * passes it on unparsed. seedCrowds sets birthdays relative to today, so that the birthday crowd
 * has someone to find on whatever day the shop is seeded.
 */
import type { Condition, Crowd } from '@/features/marketing/crowds/types'
import { CLIENTS } from '../../books/seed/fixed'
import type { Database } from '../../frame/database'
import { momentOf, wallClock } from '../../frame/days'
import { refuse } from '../../frame/replies'

export type StoredCrowd = Omit<Crowd, 'rules'> & { rules: string; initialRules: string | null }

export const crowdSchema = `
  CREATE TABLE clientCrowds (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    name TEXT NOT NULL UNIQUE,
    remark TEXT NOT NULL DEFAULT '',
    -- 1 to 4 for the crowds that home counts.
    type INTEGER,
    defaultCrowdRules INTEGER NOT NULL DEFAULT 0,
    rules TEXT NOT NULL,
    -- To which a reset returns. The user's own crowds have none.
    initialRules TEXT
  );
  CREATE TABLE clientCrowdReads (
    crowdRulesId INTEGER NOT NULL REFERENCES clientCrowds ON DELETE CASCADE,
    clientId INTEGER NOT NULL REFERENCES clients ON DELETE CASCADE,
    lastReadTime INTEGER NOT NULL,
    PRIMARY KEY (crowdRulesId, clientId)
  );
`

/**
 * A range needs both ends, so this closes one that is meant to be open above.
 */
const MOST = 9_999_999

interface BuiltIn {
  name: string
  remark: string
  type?: number
  defaultCrowdRules?: 1
  rules: Condition[]
}

const range = (field: string, lower: number, upper: number): Condition => ({
  field,
  values: [lower, upper],
})

/**
 * The three ranges of days adjoin without overlap: 30 days is still active, 31 dormant, 91 at
 * risk. Moving one bound means moving its neighbour.
 */
const BUILT_IN: BuiltIn[] = [
  {
    name: '高价值客户',
    remark: '累计消费满1000元',
    type: 1,
    rules: [range('ordersAmount', 1000, MOST)],
  },
  {
    name: '活跃客户',
    remark: '近30天有消费',
    type: 2,
    rules: [range('ordersBusinessDays', 0, 30)],
  },
  {
    name: '沉睡客户',
    remark: '超过30天没有消费',
    type: 3,
    rules: [range('ordersBusinessDays', 31, 90)],
  },
  {
    name: '流失预警',
    remark: '超过90天没有消费',
    type: 4,
    rules: [range('ordersBusinessDays', 91, 9999)],
  },
  {
    name: '生日客户',
    remark: '未来7天内过生日',
    defaultCrowdRules: 1,
    rules: [{ field: 'birthday', values: [7] }],
  },
]

/**
 * The same text goes into both columns, so a reset returns exactly to these rules. Names are
 * UNIQUE, so the table must not hold these crowds yet.
 */
export function furnishCrowds(db: Database): void {
  for (const { rules, ...crowd } of BUILT_IN) {
    const text = JSON.stringify(rules)
    db.insert('clientCrowds', { ...crowd, rules: text, initialRules: text })
  }
}

/** Today, in a few days, and just past. All were born in leap years, as today may be 29 February. */
const BIRTHDAYS = [
  { id: CLIENTS.member.id, inDays: 3, year: 1984 },
  { id: CLIENTS.vip.id, inDays: 0, year: 1992 },
  { id: CLIENTS.prepaid.id, inDays: -1, year: 1976 },
]

export function seedCrowds(db: Database): void {
  for (const { id, inDays, year } of BIRTHDAYS) {
    // The days are added before the year is set, so a turn of the year does no harm: on 30
    // December, three days ahead is 2 January, which then becomes 2 January 1984.
    const birthday = wallClock().startOf('day').add(inDays, 'day').year(year)
    db.update('clients', id, { birthday: momentOf(birthday) })
  }
}

/**
 * Refuses on an unknown id, so callers need not check for a missing crowd.
 */
export const readCrowd = (db: Database, id: number): StoredCrowd =>
  db.get<StoredCrowd>('SELECT * FROM clientCrowds WHERE id = ?', id) ??
  refuse('人群不存在或已被删除')

export const rulesOf = ({ rules }: StoredCrowd): Condition[] => JSON.parse(rules) as Condition[]

/**
 * Leaves out initialRules and turns the NULL type of a crowd without one into an empty string.
 */
export const toCrowd = ({ initialRules, ...crowd }: StoredCrowd) => ({
  ...crowd,
  type: crowd.type ?? '',
})
