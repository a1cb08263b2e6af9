import { AppContext, type Company } from '../appContext'
import { accepted, diraServices, HttpActionConstant, type Envelope } from '../http'
import { ServerConfig, type ConfigItem } from '../serverConfig'
import { companySettingsOf, numberFormatsOf } from './companySettings'
import { encodeConfigValue } from './configValue'

export interface CompanyConfigDocument {
  company?: Company
  companyConfigList?: ConfigItem[]
}

const { COMPANYCONFIGJSON } = HttpActionConstant

/** The company with its settings, through the reply cache. */
export async function getCompanyConfigFn(): Promise<CompanyConfigDocument> {
  return accepted(
    await diraServices.httpCacheGet.get<Envelope<CompanyConfigDocument>>(COMPANYCONFIGJSON),
  )
}

/** One setting as it is now. */
export async function getCompanyConfigByKey(configKey: string): Promise<ConfigItem | undefined> {
  const path = '/admin/system/companyConfig/getCompanyConfigByKey.ac'
  return accepted(
    await diraServices.get<Envelope<ConfigItem | undefined>>(path, { params: { configKey } }),
  )
}

/** Reads the company and its settings afresh, and puts them in force. */
export async function getCompanyConfigs(): Promise<ConfigItem[]> {
  diraServices.httpCacheGet.remove(COMPANYCONFIGJSON)
  const { company, companyConfigList = [] } = await getCompanyConfigFn()
  const settings = companySettingsOf(companyConfigList)
  if (company) AppContext.mainCompany = company
  Object.assign(ServerConfig, { companyConfigData: settings }, numberFormatsOf(settings))
  return companyConfigList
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
  await getCompanyConfigs()
}
