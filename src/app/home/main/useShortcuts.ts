import { setting } from '@/domain/company/settings'
import { computed, shallowRef, watch } from 'vue'
import { AppContext } from '@/foundation/core/appContext'
import { userConfigText } from '@/foundation/core/commonDataInterface'
import { remembered } from '@/foundation/core/remembered'
import { allFunctions, type AppFunction, findFunction, mayUse } from '@/foundation/session/menu'
import { getCertificateJSON } from '@/foundation/session/api'
import { certificateDefaults, industryDefaults, storedShortcuts } from '../rules/shortcuts'

function ownShortcuts(mobileHomeCfg: string) {
  return storedShortcuts(mobileHomeCfg, allFunctions(), {
    shiftAndTrainAccounting: setting('shiftAndTrainAccounting'),
    trainAccountingMenu: userConfigText('trainAccountingMenu') === '1',
  })
}

/** Whether home would show the function, had the user chosen it. */
export const mayBeShortcut = ({ hashValue }: AppFunction) => ownShortcuts(hashValue).length > 0

/** What the company's certificate last gave on this phone. */
const lastDefaults = remembered('defultMenus', { for: 'user', as: Array.isArray })
const storedDefaults = () => lastDefaults.value?.map(String)

/** The user's shortcuts, or nothing while the company that decides them is unknown. */
export function currentShortcuts(
  fallback?: 'editorFallback',
  fromCertificate = storedDefaults(),
): AppFunction[] | undefined {
  const { mainUserConfig, mainCompany, industryAttributeType } = AppContext
  const defaults =
    fromCertificate ??
    (mainCompany && industryDefaults(industryAttributeType, mainCompany.createTime, fallback))
  // Unlike the user's own, the defaults hold nothing that she may not open.
  const shortcuts =
    mainUserConfig?.mobileHomeCfg == null
      ? defaults?.flatMap((key) => findFunction(key) ?? []).filter(mayUse)
      : ownShortcuts(mainUserConfig.mobileHomeCfg)
  // Until the company's settings are known, nothing that she has chosen is missing.
  return mainCompany ? shortcuts?.filter(({ entranceHide }) => !entranceHide?.()) : shortcuts
}

/** The user's own that a setting hides just now. */
export function hiddenShortcuts(): AppFunction[] {
  const own = AppContext.mainUserConfig?.mobileHomeCfg ?? ''
  const everySetting = { shiftAndTrainAccounting: true, trainAccountingMenu: true }
  const shown = currentShortcuts()
  return storedShortcuts(own, allFunctions(), everySetting).filter((one) => !shown?.includes(one))
}

export function useShortcuts() {
  const fromCertificate = shallowRef(storedDefaults())

  async function askCertificate() {
    const { mainCompany, mainUserConfig } = AppContext
    if (!mainCompany || mainUserConfig?.mobileHomeCfg != null) return
    const certificate = await getCertificateJSON(mainCompany.comName).catch(() => undefined)
    if (!AppContext.isSignedIn) return
    fromCertificate.value = certificateDefaults(certificate, mainCompany.createTime)
    lastDefaults.value = fromCertificate.value
  }

  // Also when the company has chosen another trade.
  watch([() => AppContext.mainCompany, () => AppContext.industryAttributeType], askCertificate, {
    immediate: true,
  })
  return computed(() => currentShortcuts(undefined, fromCertificate.value))
}
