import { reactive } from 'vue'
import {
  forgetCompanyConfig,
  getCompanyConfigFn,
  isSwitchedOn,
  reloadCompanyConfigs,
} from '@/foundation/core/commonDataInterface'
import { accepted, diraServices, type Envelope } from '@/foundation/core/http'
import type { Company } from '@/foundation/core/appContext'
import { useSave } from '@/foundation/platform'

const SWITCHES = [
  'accessControlViewShopOrAlbum',
  'screenshotControlViewShopOrAlbum',
  'visitorControlViewShopOrAlbum',
] as const

/** Who may visit the shop. Each switch is saved as it is turned. */
export function useAccess() {
  const systemConfig = reactive({
    accessControlViewShopOrAlbum: false,
    screenshotControlViewShopOrAlbum: false,
    visitorControlViewShopOrAlbum: false,
  })
  let companyInfo: Company | undefined
  /** It goes back as it came. */
  let isSoldOutShopBottom: unknown

  async function getCompanyConfigJson() {
    forgetCompanyConfig()
    const { company, companyConfigList = [] } = await getCompanyConfigFn()
    const valueOf = (key: string) =>
      companyConfigList.find(({ configKey }) => configKey === key)?.configValue
    companyInfo = company
    isSoldOutShopBottom = valueOf('isSoldOutShopBottom')
    for (const key of SWITCHES) systemConfig[key] = isSwitchedOn(valueOf(key))
  }

  const { saving, run } = useSave()
  const saveSystemConfig = (key: (typeof SWITCHES)[number], isOn: boolean) =>
    run(async () => {
      systemConfig[key] = isOn
      if (!systemConfig.accessControlViewShopOrAlbum) {
        systemConfig.screenshotControlViewShopOrAlbum = false
        systemConfig.visitorControlViewShopOrAlbum = false
      }
      const entries = [
        ...SWITCHES.map((configKey) => ({
          configKey,
          configValue: systemConfig[configKey] ? '1' : '0',
        })),
        { configKey: 'isSoldOutShopBottom', configValue: isSoldOutShopBottom ?? '' },
      ]
      const path = '/admin/system/companyConfig/saveCompanyConfig.ac'
      accepted(
        await diraServices.postEncode<Envelope>(path, {
          company: JSON.stringify(companyInfo),
          companyConfig: JSON.stringify(entries),
        }),
      )
      await reloadCompanyConfigs()
      await getCompanyConfigJson()
    })

  return { systemConfig, getCompanyConfigJson, saveSystemConfig, savingAccess: saving }
}
