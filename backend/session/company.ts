import type { Company } from '@/foundation/core/appContext'
import type { CompanyConfigDocument } from '@/foundation/core/commonDataInterface/companyConfig'
import {
  decodeConfigValue,
  encodeConfigValue,
  isSwitchedOn,
} from '@/foundation/core/commonDataInterface/configValue'
import type { ConfigItem } from '@/foundation/core/serverConfig'
import { endpoint, requireRight } from '../frame/area'
import type { Database } from '../frame/database'
import { ok, refuse } from '../frame/replies'
import { readSetting, writeSetting, writeSettingForNextSignIn } from '../frame/settings'

type StoredCompany = Company & { id: number }

export function companyOf(db: Database): StoredCompany {
  return db.get<StoredCompany>('SELECT * FROM company') ?? refuse('公司不存在')
}

export function companyConfigListOf(db: Database): ConfigItem[] {
  const sql = `
    SELECT * FROM companyConfig WHERE configKey NOT IN (SELECT configKey FROM waitingConfig)
    UNION ALL SELECT * FROM waitingConfig`
  return db
    .all<{ configKey: string; json: string }>(sql)
    .map(({ configKey, json }) => ({ configKey, configValue: encodeConfigValue(JSON.parse(json)) }))
}

/** Refuses a change after which two settings that exclude each other would both be on. */
export function checkSettings(db: Database, changes: ConfigItem[]): void {
  const all = [...changes, ...companyConfigListOf(db)]
  const isOn = (key: string) =>
    isSwitchedOn(all.find(({ configKey }) => configKey === key)?.configValue)
  const rivals = ['woutOrWinStore', 'goodsBatchEnable']
  if (rivals.every(isOn) && changes.some(({ configKey }) => rivals.includes(configKey ?? ''))) {
    refuse('当前版本暂不支持出入库功能和批次管理功能同时开启')
  }
}

/** An open session goes on by the places that it began with, and is charged by them. */
const SESSION_KEYS = ['pricePrecision', 'quantityPrecision']

/** All share one stock, so they take to another way of storing together: when the next one signs in. */
const WAITING_KEYS = ['woutOrWinStore']

export function storeSettings(db: Database, changes: ConfigItem[]): void {
  checkSettings(db, changes)
  for (const { configKey, configValue } of changes) {
    if (!configKey) refuse('缺少参数 configKey')
    const value = decodeConfigValue(encodeConfigValue(configValue ?? '')) ?? ''
    if (SESSION_KEYS.includes(configKey)) writeSettingForNextSignIn(db, configKey, value)
    else if (!WAITING_KEYS.includes(configKey)) writeSetting(db, configKey, value)
    else
      db.run('INSERT OR REPLACE INTO waitingConfig VALUES (?, ?)', configKey, JSON.stringify(value))
  }
}

export function putWaitingSettingsInForce(db: Database): void {
  db.run('INSERT OR REPLACE INTO companyConfig SELECT * FROM waitingConfig')
  db.run('DELETE FROM waitingConfig')
}

/** Whoever keeps the micro-shop may set these of the company's settings. */
const SHOP_KEYS = ['shareCardStyle', 'useTzIm', 'wechatShopCategoryStyle', 'workWeixinKefu']

export const companyEndpoints = [
  endpoint('/admin/system/companyConfig/getCompanyConfigJson.ac', ({ db }) =>
    ok<CompanyConfigDocument>({
      company: companyOf(db),
      companyConfigList: companyConfigListOf(db),
    }),
  ),

  endpoint('/admin/system/companyConfig/getCompanyConfigList.ac', ({ db }) =>
    ok(companyConfigListOf(db)),
  ),

  // An entry that the company has never set comes without a value.
  endpoint('/admin/system/companyConfig/getCompanyConfigByKey.ac', ({ db, input }) => {
    const wanted = input.text('configKey')
    const entry = companyConfigListOf(db).find(({ configKey }) => configKey === wanted)
    return ok<Partial<ConfigItem>>(entry ?? { configKey: wanted })
  }),

  endpoint(
    '/admin/system/companyConfig/saveCompanyConfigList.ac',
    'systemConfigEdit',
    ({ db, input }) => {
      storeSettings(db, input.jsonList<ConfigItem>({ configKey: 'text' }))
      return ok()
    },
  ),

  endpoint('/admin/system/companyConfig/setCompanyConfig.ac', 'shopConfigEdit', ({ db, input }) => {
    const configKey = input.text('configKey')
    if (!SHOP_KEYS.includes(configKey)) refuse('不能在这里修改该参数')
    writeSetting(db, configKey, input.text('configValue'))
    return ok({ configKey, configValue: input.text('configValue') })
  }),

  // Whoever may buy settles how the first scan import matches goods.
  endpoint('/admin/system/companyConfig/saveSingleCompanyConfig.ac', ({ db, input, user }) => {
    const configKey = input.text('configKey') || refuse('缺少参数 configKey')
    const isFirstRule = configKey === 'scanImportRule' && !readSetting(db, configKey)
    requireRight(user, isFirstRule ? 'purchaseOrderEdit' : 'systemConfigEdit')
    writeSetting(db, configKey, decodeConfigValue(input.text('configValue')) ?? '')
    return ok()
  }),

  endpoint('/admin/system/companyConfig/getBarpayConfig.ac', ({ db }) =>
    ok({ isAppOpen: readSetting<number>(db, 'barpayAppOpen') }),
  ),

  endpoint('/admin/system/companyConfig/qrcodeReceiptUrlGet.ac', ({ db, origin }) =>
    ok(`${origin}/site/pay?cid=${companyOf(db).id}`),
  ),

  // The stand-in keeps no statistics of use.
  endpoint('/admin/system/funlog/funLogInsert.ac', () => ok()),
]
