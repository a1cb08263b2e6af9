import { AppContext, type Company } from '../appContext'
import { accepted, diraServices, HttpActionConstant, type Envelope } from '../http'
import { filled } from '../http/sent'
import { ServerConfig, type ConfigItem } from '../serverConfig'
import { companySettingsOf, numberFormatsOf } from './companySettings'
import { encodeConfigValue } from './configValue'

export interface CompanyConfigDocument {
  company: Company
  companyConfigList: ConfigItem[]
}

const { COMPANYCONFIGJSON } = HttpActionConstant

/** The company with its settings, through the reply cache. */
export async function getCompanyConfigFn() {
  const { company, companyConfigList } =
    accepted(
      await diraServices.httpCacheGet.get<Envelope<CompanyConfigDocument>>(COMPANYCONFIGJSON),
    ) ?? {}
  return {
    company: company ? filled<Company>({ comName: '' }, company) : undefined,
    companyConfigList: companyConfigList ?? [],
  }
}

/** One setting as it is now. */
export async function getCompanyConfigByKey(configKey: string) {
  const path = '/admin/system/companyConfig/getCompanyConfigByKey.ac'
  return accepted(await diraServices.get<Envelope<ConfigItem>>(path, { params: { configKey } }))
}

export const forgetCompanyConfig = () => diraServices.httpCacheGet.remove(COMPANYCONFIGJSON)

/** Reads the company and its settings afresh, and puts them in force, but for those `held`. */
export async function getCompanyConfigs(held: Record<string, unknown> = {}): Promise<ConfigItem[]> {
  forgetCompanyConfig()
  const { company, companyConfigList } = await getCompanyConfigFn()
  const settings = { ...companySettingsOf(companyConfigList), ...held }
  if (company) AppContext.mainCompany = company
  Object.assign(ServerConfig, { companyConfigData: settings }, numberFormatsOf(settings))
  return companyConfigList
}

/** The same within a session. Open documents were begun by the old precisions and way of storing. */
export function reloadCompanyConfigs(): Promise<ConfigItem[]> {
  const { pricePrecision, quantityPrecision, companyConfigData } = ServerConfig
  const { woutOrWinStore } = companyConfigData
  return getCompanyConfigs({ pricePrecision, quantityPrecision, woutOrWinStore })
}

/** Whether a new session is charged by other precisions than those that this one holds. */
export async function hasNewPrecisions(): Promise<boolean> {
  forgetCompanyConfig()
  const { companyConfigList } = await getCompanyConfigFn()
  const { pricePrecision, quantityPrecision } = numberFormatsOf(
    companySettingsOf(companyConfigList),
  )
  return (
    pricePrecision !== ServerConfig.pricePrecision ||
    quantityPrecision !== ServerConfig.quantityPrecision
  )
}

/** Stores some of the company's settings, and puts them in force. */
export async function saveCompanyConfig(changes: Record<string, unknown>): Promise<void> {
  const items = Object.entries(changes).map(([configKey, value]) => ({
    configKey,
    configValue: encodeConfigValue(value),
  }))
  accepted(
    await diraServices.post<Envelope>(
      '/admin/system/companyConfig/saveCompanyConfigList.ac',
      items,
    ),
  )
  await reloadCompanyConfigs()
}
