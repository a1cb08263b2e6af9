import type { ConfigItem } from '@/foundation/core/serverConfig'
import { endpoint, type Call } from '../frame/area'
import { ok, refuse } from '../frame/replies'

export const userConfigSchema = `
  CREATE TABLE userConfig (
    userId INTEGER NOT NULL REFERENCES staff,
    device INTEGER NOT NULL,
    configKey TEXT NOT NULL,
    configValue TEXT NOT NULL,
    PRIMARY KEY (userId, device, configKey)
  );
`

const [APP, SHARED] = [2, 3]

const deviceOf = ({ input }: Call) => input.number('device') ?? APP

function documentsOf(call: Call, device = deviceOf(call)): ConfigItem[] {
  const sql = 'SELECT configKey, configValue FROM userConfig WHERE userId = ? AND device = ?'
  return call.db.all(sql, call.user.id, device)
}

export const userConfigEndpoints = [
  endpoint('/admin/pubuser/getUserConfigs.ac', (call) =>
    ok([...documentsOf(call, SHARED), ...documentsOf(call)]),
  ),

  endpoint('/admin/pubuser/getUserConfig.ac', (call) =>
    ok(documentsOf(call).find(({ configKey }) => configKey === call.input.text('configKey'))),
  ),

  endpoint('/admin/pubuser/saveOrUpdateUserConfigNew.ac', (call) => {
    const { db, input, user } = call
    const configKey = input.text('configKey') || refuse('缺少参数 configKey')
    const configValue = input.text('configValue')
    const sql = 'INSERT OR REPLACE INTO userConfig VALUES (?, ?, ?, ?)'
    db.run(sql, user.id, deviceOf(call), configKey, configValue)
    return ok<ConfigItem>({ configKey, configValue })
  }),
]
