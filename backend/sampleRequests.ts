import { vi } from 'vitest'
import { areas } from './areas'
import { GOODS } from './books/catalogue/seed/fixedGoods'
import { CLIENTS } from './books/seed/fixed'
import type { Database } from './frame/database'
import { Input } from './frame/input'
import { Needed } from './frame/shapes'

/** What is sent to a path: its fields, and its JSON body if it reads one. */
export interface SampleRequest {
  path: string
  fields: Record<string, unknown>
  body?: unknown
}

export interface Reply {
  status: number
  text: string
  hasChanged: boolean
}

export type Ask = (request: SampleRequest) => Promise<Reply>

const PATHS = areas.flatMap(({ endpoints = [] }) => endpoints.map(({ path }) => path))
const MOST_ROUNDS = 8

/** The names under which requests give a document's number. */
const NUMBER = /^(orders?Sn|orderNo|storeOrderNo|sn|(business|source|purchase|receipt)Sn)$/

interface Way {
  /** The members that are filled in. The others are left empty. */
  filled: RegExp
  /** Of the document that is meant. */
  number?: string
}

/** A search finds most when it is asked for nothing, another action needs to know of what record. */
const BARE: Way = { filled: /^page/ }
const WAYS: Way[] = [
  BARE,
  // A record that is not stored yet.
  { filled: /^(?!(id|orders?Sn|orderNo|purchaseSn|businessSn|optimisticLockVersion)$)/ },
  { filled: /(^id|Ids?|Sn|^page.*)$/ },
  { filled: /./ },
]

/** A request that changes something says most about its path, and then the one that tells most. */
const worthOf = ({ text, hasChanged }: Reply) =>
  /^\{"statusCode":0/.test(text) ? 0 : text.length + (hasChanged ? 1e9 : 0)

/** Notes which fields, and which JSON of what shape, handlers read. */
function listen() {
  const fields = new Set<string>()
  const shapes = new Map<string, unknown>()
  const { list, json, jsonList } = Input.prototype
  const spies = [
    vi.spyOn(Input.prototype, 'list').mockImplementation(function (this: Input, name) {
      fields.add(name)
      return list.call(this, name)
    }),
    vi.spyOn(Input.prototype, 'json').mockImplementation(function (this: Input, shape, field) {
      shapes.set(field ?? '', shape)
      return json.call(this, shape, field)
    }),
    vi.spyOn(Input.prototype, 'jsonList').mockImplementation(function (this: Input, shape, field) {
      shapes.set(field ?? '', [shape])
      return jsonList.call(this, shape, field)
    }),
  ]
  return { fields, shapes, stop: () => spies.forEach((spy) => spy.mockRestore()) }
}

/** By the name of a column, its value in the latest row that has one. */
function storedValues(db: Database): Map<string, unknown> {
  const values = new Map<string, unknown>()
  const tables = db.all<{ name: string }>(`SELECT name FROM sqlite_schema WHERE type = 'table'`)
  for (const { name: table } of tables) {
    const sql = `SELECT * FROM ${table} ORDER BY rowid DESC LIMIT 1`
    for (const [name, value] of Object.entries(db.get<object>(sql) ?? {})) {
      if (value != null && value !== '' && !values.has(name)) values.set(name, value)
    }
  }
  return values
}

function namedValues(db: Database): Map<string, unknown> {
  const { id, goodsSn, barCode } = GOODS.water
  const clientId = CLIENTS.debtor.id
  const sql = `SELECT ordersSn FROM documents WHERE kind = 'sale' AND clientId = ?`
  return new Map<string, unknown>([
    ...storedValues(db),
    ...Object.entries({
      id,
      goodsId: id,
      goodId: id,
      spuId: id,
      goodsSn,
      barCode,
      storehouseId: 1,
      page: 1,
      clientId,
      oppositeSideId: clientId,
      ordersSn: db.value(sql, clientId),
      pageSize: 20,
    }),
  ])
}

/** Finds out for every path what it understands, by asking it and listening to what it reads. */
export async function sampleRequests(db: Database, ask: Ask): Promise<SampleRequest[]> {
  const { fields, shapes, stop } = listen()
  const values = namedValues(db)
  const sql = `
    SELECT max(ordersSn) AS ordersSn FROM documents GROUP BY kind, state
    UNION ALL SELECT max(ordersSn) FROM memberOrders GROUP BY ownState`
  const numbers = db.all<{ ordersSn: string }>(sql).map(({ ordersSn }) => ordersSn)

  function valueOf(name: string, type: string, { filled, number }: Way): unknown {
    if (number && NUMBER.test(name)) return number
    if (!filled.test(name)) return ''
    const value = values.get(name) ?? values.get(name.replace(/(s|List|Str)$/, '')) ?? 1
    if (type === 'text') return String(value)
    return type === 'number' && !Number.isFinite(Number(value)) ? 1 : value
  }
  function fill(name: string, shape: unknown, way: Way): unknown {
    if (shape instanceof Needed) return fill(name, shape.shape, way)
    if (typeof shape === 'string') return valueOf(name, shape, way)
    if (Array.isArray(shape)) {
      const item = fill(name.replace(/s$/, ''), shape[0], way)
      return item === '' || way === BARE ? [] : [item]
    }
    const members = Object.entries(shape as object)
    return Object.fromEntries(members.map(([key, inner]) => [key, fill(key, inner, way)]))
  }
  async function learn(path: string, way: Way) {
    let request: SampleRequest = { path, fields: {} }
    let reply = await ask(request)
    for (let round = 0, known = 0; round < MOST_ROUNDS; round++) {
      if (known === fields.size + shapes.size) break
      known = fields.size + shapes.size
      const sent = [...fields].map((name) => [name, valueOf(name, 'value', way)])
      const json = [...shapes].map(([name, shape]) => [name, fill(name, shape, way)])
      const { '': body, ...named } = Object.fromEntries([...sent, ...json])
      request = { path, fields: named, body }
      reply = await ask(request)
    }
    return { request, worth: worthOf(reply) }
  }

  const samples: SampleRequest[] = []
  for (const path of PATHS) {
    fields.clear()
    shapes.clear()
    let best = await learn(path, BARE)
    for (const way of WAYS.slice(1)) {
      const next = await learn(path, way)
      if (next.worth >= best.worth) best = next
    }
    const names = [...fields, ...JSON.stringify([...shapes.values()]).split('"')]
    for (const number of names.some((name) => NUMBER.test(name)) ? numbers : []) {
      if (best.worth > 0) break
      best = await learn(path, { filled: /./, number })
    }
    samples.push(best.request)
  }
  stop()
  return samples
}
