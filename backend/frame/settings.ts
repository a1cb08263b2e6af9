import type { Database } from './database'

export const settingsSchema = `
  CREATE TABLE companyConfig (configKey TEXT PRIMARY KEY, json TEXT NOT NULL);
`

export function readSetting<Value>(db: Database, key: string): Value | undefined {
  const json = db.value<string>('SELECT json FROM companyConfig WHERE configKey = ?', key)
  return json === undefined ? undefined : (JSON.parse(json) as Value)
}

export function writeSetting(db: Database, key: string, value: unknown): void {
  db.run('INSERT OR REPLACE INTO companyConfig VALUES (?, ?)', key, JSON.stringify(value))
}
