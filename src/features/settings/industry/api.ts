/*
 * Makes the calls behind the industry and company settings. Industry data lives on the cloud
 * server, the list of app versions on the CDN, and passwords and settings go to the
 * `companyConfig` paths. Some functions pass the reply through `accepted`, while others hand the
 * status on or turn it into a boolean, so callers must know which kind they use.
 */
import { AppContext } from '@/foundation/core/appContext'
import { device } from '@/foundation/core/device'
import { accepted, diraServices, type Envelope, listOf } from '@/foundation/core/http'
import { maker } from '@/foundation/core/maker'
import { ServerConfig } from '@/foundation/core/serverConfig'
import type { Setting } from '@/foundation/session/industry/configTree'
import { type IndustryChoice, type IndustryLists, toIndustryLists } from '../rules/industryChoice'

const QUIET = { ignoreError: true }
const atCertificates = (action: string) =>
  `${ServerConfig.cloudServer}/crmf/zel/merchantCertificate/${action}.ac`

export async function getIndustry(): Promise<IndustryLists> {
  const reply = await diraServices.fullPathHttpPost<Envelope<IndustryLists>>(
    atCertificates('getIndustry'),
    undefined,
    QUIET,
  )
  return toIndustryLists(accepted(reply))
}

/**
 * Returns the reply without judging it; `storeIndustry` compares its status with 1. Without a main
 * company the name goes out empty.
 */
export function saveOrUpdateIndustryInfo(choice: IndustryChoice) {
  const body = { companyName: AppContext.mainCompany?.comName ?? '', ...choice }
  return diraServices.fullPathHttpPost<Envelope<{ industryAttributeId: number }>>(
    atCertificates('saveOrUpdateIndustryInfo'),
    body,
    QUIET,
  )
}

/** Where this phone gets the maker's inventory app. */
export async function getInventoryAppLink(): Promise<string | undefined> {
  if (device.platform !== 'android') {
    // Every platform but Android comes here. Without a store id that empty value is returned
    // instead of a link that leads nowhere.
    return maker.inventoryAppStoreId && `https://apps.apple.com/app/id${maker.inventoryAppStoreId}`
  }
  // The time as a parameter makes each address new, so a cached list of versions is not used.
  const versions = await diraServices.fullPathHttpGet<{ apkPath: string }[]>(
    `${ServerConfig.cdnServer}/res/business/download/jxc/versions.json`,
    { ...QUIET, withoutSession: true, params: { random: Date.now() } },
  )
  // The first entry counts, and an empty list gives undefined.
  return listOf(versions)[0]?.apkPath ?? undefined
}

const CONFIG = '/admin/system/companyConfig'

/** `password` is in its final form. */
export async function checkPassword(password: string): Promise<boolean> {
  // Any status but 1 means false, without an error for the refusal.
  return (
    (await diraServices.post<Envelope>(`${CONFIG}/checkPassword.ac`, { password })).statusCode === 1
  )
}

/** Stores the settings, unless the back end finds that they conflict with others. */
export async function saveSettingList(settings: Setting[]): Promise<void> {
  // The check must come first: when it is refused, `accepted` throws and the second call is never
  // made. Both calls get the same list.
  accepted(await diraServices.post<Envelope>(`${CONFIG}/checkCompanyConfigParam.ac`, settings))
  accepted(await diraServices.post<Envelope>(`${CONFIG}/saveCompanyConfigList.ac`, settings))
}
