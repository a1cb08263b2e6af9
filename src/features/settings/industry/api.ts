import { AppContext } from '@/foundation/core/appContext'
import { device } from '@/foundation/core/device'
import { accepted, diraServices, type Envelope } from '@/foundation/core/http'
import { maker } from '@/foundation/core/maker'
import { ServerConfig } from '@/foundation/core/serverConfig'
import type { Setting } from '@/foundation/session/industry/configTree'
import type { IndustryChoice, IndustryLists } from '../rules/industryChoice'

const QUIET = { ignoreError: true }
const atCertificates = (action: string) =>
  `${ServerConfig.cloudServer}/crmf/zel/merchantCertificate/${action}.ac`

export async function getIndustry(): Promise<IndustryLists> {
  const reply = await diraServices.fullPathHttpPost<Envelope<Partial<IndustryLists> | undefined>>(
    atCertificates('getIndustry'),
    undefined,
    QUIET,
  )
  const { industryAttribute, industry, customizeIndustry } = accepted(reply) ?? {}
  return {
    industryAttribute: industryAttribute ?? [],
    industry: industry ?? [],
    customizeIndustry: customizeIndustry ?? undefined,
  }
}

export function saveOrUpdateIndustryInfo(choice: IndustryChoice) {
  const body = { companyName: AppContext.mainCompany?.comName ?? '', ...choice }
  return diraServices.fullPathHttpPost<Envelope<{ industryAttributeId?: number } | null>>(
    atCertificates('saveOrUpdateIndustryInfo'),
    body,
    QUIET,
  )
}

/** Where this phone gets the maker's inventory app. */
export async function getInventoryAppLink(): Promise<string | undefined> {
  if (device.platform !== 'android') {
    return maker.inventoryAppStoreId && `https://apps.apple.com/app/id${maker.inventoryAppStoreId}`
  }
  const versions = await diraServices.fullPathHttpGet<{ apkPath?: string }[] | null>(
    `${ServerConfig.cdnServer}/res/business/download/jxc/versions.json`,
    { ...QUIET, withoutSession: true, params: { random: Date.now() } },
  )
  return versions?.[0]?.apkPath
}

const CONFIG = '/admin/system/companyConfig'

/** `password` is in its final form. */
export async function checkPassword(password: string): Promise<boolean> {
  return (
    (await diraServices.post<Envelope>(`${CONFIG}/checkPassword.ac`, { password })).statusCode === 1
  )
}

/** Stores the settings, unless the back end finds that they conflict with others. */
export async function saveSettingList(settings: Setting[]): Promise<void> {
  accepted(await diraServices.post<Envelope>(`${CONFIG}/checkCompanyConfigParam.ac`, settings))
  accepted(await diraServices.post<Envelope>(`${CONFIG}/saveCompanyConfigList.ac`, settings))
}
