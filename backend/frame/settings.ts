/*
 * Keeps company settings as JSON text by key, and lets an open session go on with an older value.
 * A read prefers the row held for the session over the company's. Holding copies the present value
 * to the sessions before the company row is replaced.
 */
import type { Database } from './database'

export const settingsSchema = `
  CREATE TABLE companyConfig (configKey TEXT PRIMARY KEY, json TEXT NOT NULL);
  CREATE TABLE heldConfig (
    token TEXT NOT NULL REFERENCES session ON DELETE CASCADE,
    configKey TEXT NOT NULL,
    json TEXT NOT NULL,
    PRIMARY KEY (token, configKey)
  );
`

/**
 * Starts from companyConfig, so a key without a company row gives undefined.
 */
export function readSetting<Value>(db: Database, key: string): Value | undefined {
  const sql = `
    SELECT coalesce(heldConfig.json, companyConfig.json) FROM companyConfig
    LEFT JOIN heldConfig ON heldConfig.configKey = companyConfig.configKey AND token = ?
    WHERE companyConfig.configKey = ?`
  const json = db.value<string>(sql, db.session, key)
  return json === undefined ? undefined : (JSON.parse(json) as Value)
}

export function writeSetting(db: Database, key: string, value: unknown): void {
  db.run('INSERT OR REPLACE INTO companyConfig VALUES (?, ?)', key, JSON.stringify(value))
}

/** The same for whoever signs in from now on. A session that is open goes on by the former value. */
export function writeSettingForNextSignIn(db: Database, key: string, value: unknown): void {
  // IGNORE keeps what a session already holds, so a second change does not move it on to the value
  // in between.
  const sql = `
    INSERT OR IGNORE INTO heldConfig
    SELECT token, configKey, json FROM session JOIN companyConfig WHERE configKey = ?`
  db.run(sql, key)
  writeSetting(db, key, value)
}
