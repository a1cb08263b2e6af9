/*
 * Stores one company setting, then has the settings forgotten and reloaded before it answers.
 */
import { forgetCompanyConfig, reloadCompanyConfigs } from '@/foundation/core/commonDataInterface'
import { accepted, diraServices, type Envelope } from '@/foundation/core/http'
import type { ConfigItem } from '@/foundation/core/serverConfig'

/** Stores one of the company's settings, and answers its value as it is stored. */
export async function setCompanyConfig(configKey: string, configValue: string): Promise<string> {
  const path = '/admin/system/companyConfig/setCompanyConfig.ac'
  const reply = await diraServices.postEncode<Envelope<ConfigItem>>(
    `${path}?configKey=${configKey}`,
    { configValue },
  )
  const stored = accepted(reply)?.configValue
  forgetCompanyConfig()
  // The value is already stored by now, so a failed reload must not make the save look failed.
  await reloadCompanyConfigs().catch(() => undefined)
  return String(stored ?? configValue)
}
