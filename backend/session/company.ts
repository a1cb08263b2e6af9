import type { Company } from '@/foundation/core/appContext'
import type { CompanyConfigDocument } from '@/foundation/core/commonDataInterface/companyConfig'
import {
  decodeConfigValue,
  encodeConfigValue,
} from '@/foundation/core/commonDataInterface/configValue'
import type { ConfigItem } from '@/foundation/core/serverConfig'
import type { MerchantCertificate } from '@/foundation/session/types'
import { endpoint, requireRight } from '../frame/area'
import type { Database } from '../frame/database'
import { ok, refuse } from '../frame/replies'
import { readSetting, writeSetting } from '../frame/settings'

export function companyOf(db: Database): Company {
  return db.get<Company>('SELECT id, comName, createTime FROM company') ?? refuse('公司不存在')
}

function companyConfigListOf(db: Database): ConfigItem[] {
  return db
    .all<{ configKey: string; json: string }>('SELECT configKey, json FROM companyConfig')
    .map(({ configKey, json }) => ({ configKey, configValue: encodeConfigValue(JSON.parse(json)) }))
}

const merchantVO: MerchantCertificate = {
  industryAttributeId: 1,
  industryAttribute: '批发',
  industryId: 12,
  industry: '日用百货',
}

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

  endpoint('/admin/system/companyConfig/getCompanyConfigByKey.ac', ({ db, input }) =>
    ok(companyConfigListOf(db).find(({ configKey }) => configKey === input.text('configKey'))),
  ),

  endpoint(
    '/admin/system/companyConfig/saveCompanyConfigList.ac',
    'systemConfigEdit',
    ({ db, input }) => {
      for (const { configKey, configValue } of input.jsonList<ConfigItem>({
        configKey: 'text',
      })) {
        if (!configKey) refuse('缺少参数 configKey')
        writeSetting(db, configKey, decodeConfigValue(encodeConfigValue(configValue ?? '')) ?? '')
      }
      return ok()
    },
  ),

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

  endpoint('/crmf/zel/merchantCertificate/getCertificateJSON.ac', () => ok({ merchantVO })),
]
