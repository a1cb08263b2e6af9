import Sqlite from 'libsql'
import { refuse } from './replies'

export type SqlValue = string | number | boolean | Uint8Array | null | undefined

/** Whether a table refused a row: an unknown record, a missing value, the same entry twice. */
export const isRefusedByTables = (error: Error) =>
  error instanceof Sqlite.SqliteError && /^SQLITE_(CONSTRAINT|MISMATCH)/.test(error.code)

/** Values for `?` marks, or one record for `:name` marks. */
type SqlParams = SqlValue[] | [Record<string, SqlValue>]

function bindable(value: SqlValue) {
  if (typeof value === 'boolean') return BigInt(value)
  // The driver binds every number as a float, which would turn 7 into "7.0" in a text column.
  if (typeof value === 'number' && Number.isSafeInteger(value)) return BigInt(value)
  if (value instanceof Uint8Array) return Buffer.from(value)
  // A request's JSON may hold a record or a list where a value belongs.
  if (value && typeof value === 'object') refuse('请求内容无法识别', { status: 400 })
  return value ?? null
}

/** The marks decide how values are bound: a record for a `?` makes the driver end the process. */
function bind(sql: string, params: SqlParams) {
  const [first] = params
  if (sql.includes('?') || typeof first !== 'object' || first === null) {
    return (params as SqlValue[]).map(bindable)
  }
  return Object.fromEntries(Object.entries(first).map(([name, value]) => [name, bindable(value)]))
}

/** One shop's embedded database. Columns carry the names of the records' fields. */
export class Database {
  readonly #connection: Sqlite.Database
  readonly #statements = new Map<string, Sqlite.Statement>()

  readonly file: string

  /** The tables that `insert` has added rows to since somebody last emptied it. */
  readonly grown = new Set<string>()

  #session = ''

  constructor(file: string) {
    this.file = file
    this.#connection = new Sqlite(file)
    this.exec('PRAGMA foreign_keys = ON; PRAGMA synchronous = OFF')
  }

  #prepare(sql: string): Sqlite.Statement {
    const statement = this.#statements.get(sql) ?? this.#connection.prepare(sql)
    this.#statements.set(sql, statement)
    return statement
  }

  exec(script: string): void {
    this.#connection.exec(script)
  }

  all<Row>(sql: string, ...params: SqlParams): Row[] {
    return this.#prepare(sql).all(bind(sql, params)) as Row[]
  }

  get<Row>(sql: string, ...params: SqlParams): Row | undefined {
    return this.all<Row>(sql, ...params)[0]
  }

  /** The first column of the first row. */
  value<Value>(sql: string, ...params: SqlParams): Value | undefined {
    const row = this.get<Record<string, Value>>(sql, ...params)
    return row && (Object.values(row)[0] ?? undefined)
  }

  /** Gives the number of changed rows. */
  run(sql: string, ...params: SqlParams): number {
    return this.#prepare(sql).run(bind(sql, params)).changes
  }

  /** Gives the new row's id. The row's keys become SQL: they never come from a request. */
  insert(table: string, row: Record<string, SqlValue>): number {
    this.grown.add(table)
    const columns = Object.keys(row)
    const marks = columns.map(() => '?')
    const sql = `INSERT INTO ${table} (${columns.join()}) VALUES (${marks.join()})`
    return Number(this.#prepare(sql).run(bind(sql, Object.values(row))).lastInsertRowid)
  }

  update(table: string, id: number, changes: Record<string, SqlValue>): void {
    const assignments = Object.keys(changes).map((column) => `${column} = ?`)
    this.run(
      `UPDATE ${table} SET ${assignments.join()} WHERE id = ?`,
      ...Object.values(changes),
      id,
    )
  }

  /** False, and nothing is deleted, when another record refers to one of the rows. */
  deleteUnlessUsed(table: string, column: string, value: number): boolean {
    try {
      this.exec(`DELETE FROM ${table} WHERE ${column} = ${value}`)
      return true
    } catch (error) {
      if (String(error).includes('FOREIGN KEY')) return false
      throw error
    }
  }

  /** Whose request is being answered; empty for work that is nobody's. Some settings hang on it. */
  get session(): string {
    return this.#session
  }

  inSession<Result>(session: string, work: () => Result): Result {
    this.#session = session
    try {
      return work()
    } finally {
      this.#session = ''
    }
  }

  /** All or nothing. Transactions may be nested. */
  transaction<Result>(work: () => Result): Result {
    this.exec('SAVEPOINT work')
    try {
      return work()
    } catch (error) {
      this.exec('ROLLBACK TO work')
      throw error
    } finally {
      this.exec('RELEASE work')
    }
  }

  close(): void {
    this.#connection.close()
  }
}

/** One mark for a whole list, which is bound as JSON text. */
export const IN_LIST = 'IN (SELECT value FROM json_each(?))'
