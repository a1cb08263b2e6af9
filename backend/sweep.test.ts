/*
 * Replays a learned set of requests against the whole app and looks for four things: crashes,
 * company data told to outsiders, costs and phone numbers told without the right, and changes made
 * without a right. The set is learned once, after the names in the shop have been marked, and the
 * cases share it together with the two databases. Each request goes through ask, which undoes what
 * it wrote. A case that changes rights or costs wraps itself in a savepoint of its own and rolls
 * it back at the end.
 */
import { beforeAll, beforeEach, expect, it, vi } from 'vitest'
import { ALL_RIGHTS } from '@/foundation/core/constants/rights'
import { createStandIn } from './app'
import { CLIENTS } from './books/seed/fixed'
import type { SampleShop } from './frame/area'
import type { Database } from './frame/database'
import { type Reply, type SampleRequest, sampleRequests } from './sampleRequests'
import { ACCOUNTS } from './session/accounts'
import { grantOnly } from './session/rights'
import { openSession } from './session/sessions'
import { openShop } from './shops'

// Every path of every area is asked, with requests that it understands. A new one needs no line here.

const openSmallShop = (shop: SampleShop) => openShop(':memory:', { shop, orders: 30 })
const db = openSmallShop('web')
/**
 * One database stands behind the three other kinds of shop. Its names are not marked, so its
 * members serve as strangers to the first shop.
 */
const neighbour = openSmallShop('retail')
const app = createStandIn({
  web: db,
  experience: neighbour,
  retail: neighbour,
  warehouse: neighbour,
})
let samples: SampleRequest[]

/** In the names of all that the company deals in and with. */
const OWN_MARK = '甲辰'
const HIDDEN_NUMBER = '13977770000'

/**
 * A query carries just text, so objects travel as JSON; null becomes the word null.
 */
const textOf = (value: unknown) =>
  typeof value === 'object' ? JSON.stringify(value) : String(value)

/**
 * SQLite counts the rows written since the connection was opened and does not take the count back
 * on a rollback, so just the difference between two readings says anything. The neighbour's writes
 * are not counted.
 */
const changes = () => db.value<number>('SELECT total_changes()') ?? 0

/** Each request finds the shop untouched. */
async function ask(session: string, { path, fields, body }: SampleRequest): Promise<Reply> {
  const query = new URLSearchParams(
    Object.entries(fields).map(([name, value]) => [name, textOf(value)]),
  )
  const headers = { ZELSessionSID: session }
  const shops = [db, neighbour]
  // Savepoints can be nested, so this works within the one that a case has opened. Both shops get
  // one, as a request may write to either.
  for (const shop of shops) shop.exec('SAVEPOINT asked')
  const before = changes()
  const response = await app.request(`/zel${path}?${query}`, {
    method: 'POST',
    headers,
    body: body === undefined ? '' : JSON.stringify(body),
  })
  const text = await response.text()
  const hasChanged = changes() > before
  // ROLLBACK TO undoes the writes but leaves the savepoint standing; RELEASE takes it away. The
  // count of changes has to be compared with the earlier one before the next request adds to it.
  for (const shop of shops) shop.exec('ROLLBACK TO asked; RELEASE asked')
  return { status: response.status, text, hasChanged }
}

async function pathsWhere(session: string, test: (reply: Reply) => boolean): Promise<string[]> {
  const found: string[] = []
  // One request at a time: the savepoint belongs to the connection, so requests running together
  // would roll each other back. The cost check also needs the test called once for each sample, in
  // the order of the list.
  for (const sample of samples) if (test(await ask(session, sample))) found.push(sample.path)
  return found
}

beforeAll(async () => {
  // The mark is added to the names themselves, so a reply that tells one of them can be known by a
  // plain text search.
  for (const column of [
    'clients.clientName',
    'suppliers.supplierName',
    'spus.name',
    'staff.name',
  ]) {
    const [table, name] = column.split('.')
    db.run(`UPDATE ${table} SET ${name} = ${name} || ?`, OWN_MARK)
  }
  // The debtor is put under the owner, which makes his number a colleague's for the salesperson
  // and the keeper.
  db.update('clients', CLIENTS.debtor.id, { cellphone: HIDDEN_NUMBER, userId: ACCOUNTS.owner.id })
  const owner = openSession(db, ACCOUNTS.owner.id)
  const learned = await sampleRequests(db, (request) => ask(owner, request))
  // Much of what is sent comes back.
  samples = JSON.parse(
    JSON.stringify(learned).replaceAll(OWN_MARK, '').replaceAll(HIDDEN_NUMBER, ''),
  )
}, 120_000)

beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue()
})

/**
 * A symbol cannot be mistaken for a value that a request might hold, null and undefined included.
 */
const MISSING = Symbol()
/**
 * Wrong types, blanks, signs with a meaning in SQL and in paths, a very long text, a date that
 * does not exist, and numbers that are negative, broken or huge.
 */
const ODD_VALUES = [
  ...[null, {}, [null], '', ' ', 'abc', `'"%_\\;--`, '长'.repeat(3000), '2026-13-45'],
  ...[-1, 0, 1.5, 1e15, 1e30, true],
]

/** One of the odd values, always the same for the same member. */
function oddValueFor(place: string): unknown {
  // The choice hangs on the place alone, so a failure comes back in the next run. For the place
  // 'a' the sum is 7 * 31 + 97 = 314, and 314 % 15 = 14 picks the last value, true.
  const sum = [...place].reduce((total, sign) => total * 31 + sign.charCodeAt(0), 7) % 1_000_003
  return ODD_VALUES[sum % ODD_VALUES.length]
}

const isNested = (value: unknown) => typeof value === 'object' && value !== null

/**
 * The value, each time with another of its members left out or spoiled, however deep. A field that a
 * query lacks reads as an empty one, so only JSON has members left out.
 */
function* spoiled(value: unknown, place: string, isJson: boolean): Generator<unknown> {
  // For { a: 1 } in JSON this gives four variants: nothing at all, null, {} and { a: odd }. In a
  // query the first and third fall away.
  if (isJson) yield MISSING
  yield isNested(value) ? null : oddValueFor(place)
  for (const [name, member] of isNested(value) ? Object.entries(value as object) : []) {
    // A query field that holds an object is sent as JSON text, so from there on members may be
    // left out as well.
    for (const odd of spoiled(member, `${place}.${name}`, isJson || isNested(member))) {
      // A fresh copy for each variant: the samples are shared by the cases and must stay as they
      // are.
      const changed = { ...(value as object), [name]: odd }
      if (odd === MISSING) Reflect.deleteProperty(changed, name)
      // The spread has turned a list into an object with its indexes as names. Taking the values
      // makes it a list again and closes the gap, so [1, 2] without its first member is [2].
      yield Array.isArray(value) ? Object.values(changed) : changed
    }
  }
}

it('no path breaks down on a member that is missing, odd or of another type', async () => {
  const owner = openSession(db, ACCOUNTS.owner.id)
  const broken = new Set<string>()
  for (const sample of samples) {
    const { path, fields, body } = sample
    // Object turns a null in place of the whole query into an object without fields, which ask can
    // still take apart. The symbol must not get as far as the request, so a missing body becomes
    // an empty text.
    const requests = [
      ...[...spoiled(fields, path, false)].map((odd) => ({
        ...sample,
        fields: Object(odd) as object,
      })),
      ...[...spoiled(body, path, true)].map((odd) => ({
        ...sample,
        body: odd === MISSING ? '' : odd,
      })),
    ]
    for (const request of requests) {
      const { status } = await ask(owner, request as SampleRequest)
      // A refusal is a proper answer to a spoiled request; just a 500 counts as a breakdown. The
      // set names a path once, however many variants break it.
      if (status === 500) broken.add(path)
    }
  }
  expect([...broken]).toEqual([])
}, 120_000)

it('tells what is the company’s to nobody else', async () => {
  const isOwn = ({ text }: Reply) => text.includes(OWN_MARK)
  expect(await pathsWhere('', isOwn)).toEqual([])
  expect(await pathsWhere(openSession(neighbour, ACCOUNTS.retailer.id), isOwn)).toEqual([])
  // The counter-check: the owner does meet the mark on more than 100 paths, so the empty lists
  // above do not come from a search that finds nothing.
  expect((await pathsWhere(openSession(db, ACCOUNTS.owner.id), isOwn)).length).toBeGreaterThan(100)
}, 120_000)

/** Makes everything dearer to buy. Whoever may not see costs must not notice. */
function raiseCosts(shop: Database): void {
  // The columns are looked up in the schema, so a new one with such a name is covered without a
  // change here. otherCost is left as it is.
  const columns = shop.all<{ tableName: string; name: string }>(
    `SELECT tables.name AS tableName, columns.name
     FROM sqlite_schema AS tables, pragma_table_info(tables.name) AS columns
     WHERE tables.type = 'table' AND columns.name <> 'otherCost'
       AND (columns.name LIKE '%cost%' OR columns.name LIKE '%factoryPrice%')`,
  )
  for (const { tableName, name } of columns) {
    // A cost of 10 becomes 31. Zeros stay zero, so a cost that is not filled in does not turn into
    // one that is.
    shop.run(`UPDATE ${tableName} SET ${name} = ${name} * 3 + 1 WHERE ${name} > 0`)
  }
  // What was paid on purchases gives costs away too, so their lines and totals are raised with the
  // rest. Lines of other documents keep their prices.
  const purchases = `SELECT id FROM documents WHERE kind IN ('purchase', 'purchaseReturn')`
  shop.run(
    `UPDATE documentLines SET price = price * 3, truePrice = truePrice * 3, trueAmount = trueAmount * 3
     WHERE documentId IN (${purchases})`,
  )
  shop.run(`UPDATE documents SET trueTotalAmount = trueTotalAmount * 3 WHERE id IN (${purchases})`)
}

/** Tickets and codes differ each time. */
const withoutTokens = (text: string) => text.replace(/[\w=+/-]{30,}|<text x=.*/g, '')

const COSTS_AND_NUMBERS = [
  ...['goodsManPurchasePrice', 'goodsStoredPurchasePrice', 'purchaseOrderPurchasePrice'],
  'clientPhoneView',
]

/** What all purchases of a time came to has rights of its own. */
const OF_PURCHASES = /report\/.*([pP]urchase|getFinancialAndSalesData)/

it('tells neither cost, profit nor a colleague’s number to those without the right', async () => {
  // The clock stands still so that times in the replies are the same in both rounds. Just Date is
  // faked, so timers that the requests may wait for still run.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() })
  db.exec('SAVEPOINT curious')
  // The salesperson may do little. The keeper may do everything else.
  const others = ALL_RIGHTS.filter((right) => !COSTS_AND_NUMBERS.includes(right))
  // The keeper lacks just these four rights, so a path that tells him a cost or the number does
  // not check for the right it needs.
  grantOnly(db, ACCOUNTS.keeper.id, others)
  const staff = (['owner', 'salesperson', 'keeper'] as const).map((account) => {
    const session = openSession(db, ACCOUNTS[account].id)
    return { account, session, replies: [] as string[] }
  })
  const told = { numbers: new Map<string, string[]>(), costs: new Map<string, string[]>() }
  // The first round does two things at once: it looks for the hidden number and keeps each reply,
  // with its tokens cut out, for the comparison after the costs have gone up.
  for (const { account, session, replies } of staff) {
    told.numbers.set(
      account,
      await pathsWhere(session, ({ text }) => {
        replies.push(withoutTokens(text))
        return text.includes(HIDDEN_NUMBER)
      }),
    )
  }
  raiseCosts(db)
  for (const { account, session, replies } of staff) {
    // The kept replies are taken one by one, which fits because the second round asks the same
    // samples in the same order. A reply that differs has told something about costs.
    const before = replies.values()
    const hasChanged = ({ text }: Reply) => withoutTokens(text) !== before.next().value
    told.costs.set(account, await pathsWhere(session, hasChanged))
  }
  db.exec('ROLLBACK TO curious; RELEASE curious')
  vi.useRealTimers()
  for (const paths of Object.values(told)) {
    // The owner has to see both kinds, or the empty lists of the others would prove nothing. The
    // keeper is excused for reports on purchases.
    expect(paths.get('owner')).not.toEqual([])
    expect(paths.get('salesperson')).toEqual([])
    expect(paths.get('keeper')?.filter((path) => !OF_PURCHASES.test(path))).toEqual([])
  }
}, 120_000)

/** What the app offers to every member: her own things, and what no right is known for. */
const OPEN_TO_ALL = [
  /pubuser\/(saveOrUpdateUserConfig|updateMy)|userBluetoothInfo|updateJpushUser|message\/markRead/,
  /customField\/saveOrUpdateBatch|saveOrUpdateUserQrcodeShops|userCard|feedback|save\/outcome/,
  /\/(saveDeliveryCompany|deliveryCompanyDelete|deliverySender\w+|resetCainiaoAuth)\.ac/,
  /\/(picking|priceorder|searchimage|aiGoodsMatchRule|tag|ai)\/|ecommerce\/(?!order\/transTo)/,
  /generatorOneBatchSn|PrintCounts|deleteCloudPrintLog|sendJPushByAlias|sendNoBadgePush|sendCouponToClient|outInvitationToTry|AllFreeSms/,
]

/** The record that is meant decides on the right, so it is looked for first. */
const RIGHT_OF_RECORD = [
  /orderDeliverySave|combinePay|(PayResult|posRefund)Notify|updateSaleDtShowOrder|postil/,
  /purchase\/images|operatePrinter|[sS]endToPrinter|sendOrderOnlineToPrinter|logout|deviceFeed/,
]

/** By its name, a path that only asks. */
const QUESTION = /\/(get|query|check|is[A-Z]|createWxaQrcode)\w*|(Get|Imgs|Query)\.ac/

it('changes nothing for a member without a right, and tells her so before anything else', async () => {
  db.exec('SAVEPOINT powerless')
  // The keeper is left without a single right, though he still has a valid session.
  grantOnly(db, ACCOUNTS.keeper.id, [])
  const session = openSession(db, ACCOUNTS.keeper.id)
  const changing = await pathsWhere(session, ({ hasChanged }) => hasChanged)
  // Whoever hears of another fault would have got on without it.
  const refusing = await pathsWhere(session, ({ text }) =>
    /^{"statusCode":(?!1,)(?!.*权限不足)/.test(text),
  )
  // A path that answers without a session has no member whose rights it could check, so it is not
  // held to the rule.
  const needingSession = await pathsWhere('', ({ status }) => status === 401)
  db.exec('ROLLBACK TO powerless; RELEASE powerless')
  // These are the paths that refused for some reason other than the right. They count if they need
  // a session and do not look like mere questions.
  const actions = refusing.filter((path) => needingSession.includes(path) && !QUESTION.test(path))
  const known = [...OPEN_TO_ALL, ...RIGHT_OF_RECORD]
  // A path that turns up here either lacks its check or makes it too late. It passes just when one
  // of the two lists names it.
  const found = [...changing, ...actions].filter((path) => !known.some((one) => one.test(path)))
  expect(found).toEqual([])
}, 120_000)
