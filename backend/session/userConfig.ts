/*
 * Keeps small settings documents for each user, one row for a user and key. Reading and saving
 * both take the user from the session, never from the input, so a request reaches only the
 * caller's own documents.
 */
import type { ConfigItem } from '@/foundation/core/serverConfig'
import { endpoint, type Call } from '../frame/area'
import { ok, refuse } from '../frame/replies'

export const userConfigSchema = `
  CREATE TABLE userConfig (
    userId INTEGER NOT NULL REFERENCES staff ON DELETE CASCADE,
    configKey TEXT NOT NULL,
    configValue TEXT NOT NULL,
    PRIMARY KEY (userId, configKey)
  );
`

/** A user has one document a key, whichever `device` saved it. */
function documentsOf({ db, user }: Call): ConfigItem[] {
  return db.all('SELECT configKey, configValue FROM userConfig WHERE userId = ?', user.id)
}

/**
 * getUserConfig answers without an object when the key was never saved, which is not an error.
 */
export const userConfigEndpoints = [
  endpoint('/admin/pubuser/getUserConfigs.ac', (call) => ok(documentsOf(call))),

  endpoint('/admin/pubuser/getUserConfig.ac', (call) =>
    ok(documentsOf(call).find(({ configKey }) => configKey === call.input.text('configKey'))),
  ),

  endpoint('/admin/pubuser/saveOrUpdateUserConfigNew.ac', (call) => {
    const { db, input, user } = call
    // Only the key is required; an empty value is stored as it is.
    const configKey = input.text('configKey') || refuse('缺少参数 configKey')
    const configValue = input.text('configValue')
    // The primary key makes a second save of the same key overwrite the first. The values must
    // follow the column order of the schema.
    const sql = 'INSERT OR REPLACE INTO userConfig VALUES (?, ?, ?)'
    db.run(sql, user.id, configKey, configValue)
    return ok<ConfigItem>({ configKey, configValue }, '保存成功')
  }),
]
