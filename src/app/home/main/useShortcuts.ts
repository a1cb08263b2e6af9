import { setting } from '@/domain/company/settings'
import { userKey } from '@/foundation/core/accountStore'
import { computed, shallowRef, watch } from 'vue'
import { AppContext, getUserAccResource, type Company } from '@/foundation/core/appContext'
import { userConfigText } from '@/foundation/core/commonDataInterface'
import { localStore } from '@/foundation/core/keyValueStore'
import { isMenuKey, Menu, menuKeys, type MenuKey } from '@/foundation/session/menu'
import { getCertificateJSON } from '@/foundation/session/api'
import { certificateDefaults, industryDefaults, storedShortcuts } from '../rules/shortcuts'

function ownShortcuts(mobileHomeCfg: string) {
  const menu = menuKeys.map((key) => ({ key, hashValue: Menu[key].hashValue }))
  return storedShortcuts(mobileHomeCfg, menu, {
    shiftAndTrainAccounting: setting('shiftAndTrainAccounting'),
    trainAccountingMenu: userConfigText('trainAccountingMenu') === '1',
  })
}

/** What the company's certificate last gave on this phone. It is asked for only when `isNeeded`. */
function useCertificateDefaults(isNeeded: () => boolean) {
  const storeKey = userKey('defultMenus')
  const stored = localStore.getJson<unknown[]>(storeKey, Array.isArray)
  const keys = shallowRef(stored?.map(String).filter(isMenuKey))

  async function derive({ comName, createTime }: Company) {
    const certificate = await getCertificateJSON(comName).catch(() => undefined)
    if (!AppContext.isSignedIn) return
    keys.value = certificateDefaults(certificate, createTime)
    localStore.setJson(storeKey, keys.value)
  }

  watch(
    () => isNeeded() && AppContext.mainCompany,
    (company) => company && derive(company),
    { immediate: true },
  )
  return keys
}

/** The keys of the user's shortcuts, or nothing while the company that decides them is unknown. */
export function useShortcuts() {
  const ownList = () => AppContext.mainUserConfig?.mobileHomeCfg
  const fromCertificate = useCertificateDefaults(() => ownList() == null)

  /** Unlike the user's own, they hold nothing that she may not open. */
  function defaultShortcuts(): MenuKey[] | undefined {
    const { mainCompany, industryAttributeType } = AppContext
    const keys =
      fromCertificate.value ??
      (mainCompany && industryDefaults(industryAttributeType, mainCompany.createTime))
    return keys?.filter((key) => getUserAccResource(Menu[key].authority))
  }

  return computed(() => {
    const list = ownList()
    const keys = list == null ? defaultShortcuts() : ownShortcuts(list)
    return keys?.filter((key) => !Menu[key].entranceHide)
  })
}
