import type { Database } from './database'
import { refuse } from './replies'

/** A table of named entries that other records refer to. */
export interface NameTable {
  table: string
  /** What messages call an entry. */
  noun: string
  maxLength: number
  /** Names are unique only among the entries that agree in this column. */
  within?: string
  /** Finds a row when the entry `:id` is in use. */
  usedBy: string
}

interface Naming {
  id?: number
  name: string
  /** The value of the table's `within` column. */
  parentId?: number
}

export function isNameFree(db: Database, { table, within }: NameTable, naming: Naming): boolean {
  const { id = -1, name, parentId = 0 } = naming
  const sql = `SELECT 1 FROM ${table} WHERE name = ? AND id <> ? AND ${within ?? 0} = ?`
  return !db.value(sql, name.trim(), id, parentId)
}

export function findEntry<Entry>(db: Database, { table, noun }: NameTable, id: number): Entry {
  return db.get<Entry>(`SELECT * FROM ${table} WHERE id = ?`, id) ?? refuse(`该${noun}已被删除`)
}

/** Inserts or updates an entry, with further columns if it has any, and gives it as stored. */
export function storeEntry<Entry>(
  db: Database,
  kind: NameTable,
  naming: Naming,
  columns: Record<string, string | number | null> = {},
): Entry {
  const { table, noun, maxLength, within } = kind
  const name = naming.name.trim()
  if (!name) refuse('请填写名称！')
  if (name.length > maxLength) refuse(`${noun}名称不能超过${maxLength}个字符`)
  if (!isNameFree(db, kind, naming)) refuse(`${noun}名称已存在！`)
  const row = { name, ...(within && { [within]: naming.parentId ?? 0 }), ...columns }
  if (naming.id) db.update(table, naming.id, row)
  return findEntry<Entry>(db, kind, naming.id || db.insert(table, row))
}

export function deleteEntry(db: Database, kind: NameTable, id: number): void {
  if (db.value(kind.usedBy, { id })) refuse(`删除失败，不能删除已被使用的${kind.noun}！`)
  db.run(`DELETE FROM ${kind.table} WHERE id = ?`, id)
}
