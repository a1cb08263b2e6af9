import { computed, reactive, shallowRef } from 'vue'
import {
  forgetCompanyConfig,
  getCompanyConfigFn,
  isSwitchedOn,
  reloadCompanyConfigs,
} from '@/foundation/core/commonDataInterface'
import { accepted, diraServices, type Envelope, RequestError } from '@/foundation/core/http'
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
  /** Goes back with each save as it came. Absent until the settings are known. */
  const stored = shallowRef<{ company?: object; isSoldOutShopBottom?: unknown }>()

  async function getCompanyConfigJson() {
    forgetCompanyConfig()
    const { company, companyConfigList } = await getCompanyConfigFn()
    const valueOf = (key: string) =>
      companyConfigList.find(({ configKey }) => configKey === key)?.configValue
    for (const key of SWITCHES) systemConfig[key] = isSwitchedOn(valueOf(key))
    // From an empty list, a save would switch the others off.
    stored.value =
      companyConfigList.length > 0
        ? { company, isSoldOutShopBottom: valueOf('isSoldOutShopBottom') }
        : undefined
  }

  const { saving, run } = useSave()
  const saveSystemConfig = (key: (typeof SWITCHES)[number], isOn: boolean) =>
    run(async () => {
      // The other switches go out too, and a colleague may have turned them meanwhile.
      await getCompanyConfigJson()
      if (!stored.value) throw new RequestError('badReply')
      systemConfig[key] = isOn
      if (!systemConfig.accessControlViewShopOrAlbum) {
        systemConfig.screenshotControlViewShopOrAlbum = false
        systemConfig.visitorControlViewShopOrAlbum = false
      }
      const { company, isSoldOutShopBottom } = stored.value
      const entries = [
        ...SWITCHES.map((configKey) => ({
          configKey,
          configValue: systemConfig[configKey] ? '1' : '0',
        })),
        ...(isSoldOutShopBottom == null
          ? []
          : [{ configKey: 'isSoldOutShopBottom', configValue: isSoldOutShopBottom }]),
      ]
      const path = '/admin/system/companyConfig/saveCompanyConfig.ac'
      accepted(
        await diraServices.postEncode<Envelope>(path, {
          ...(company && { company: JSON.stringify(company) }),
          companyConfig: JSON.stringify(entries),
        }),
      )
      await reloadCompanyConfigs()
      await getCompanyConfigJson()
    })

  const isKnown = computed(() => !!stored.value)
  return { systemConfig, isKnown, getCompanyConfigJson, saveSystemConfig, savingAccess: saving }
}
