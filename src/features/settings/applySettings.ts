import { hideUnusedEntrances } from '@/domain/company/entrances'
import { reloadCompanyConfigs } from '@/foundation/core/commonDataInterface'
import { getUserCompanyConfigList } from '@/foundation/session/industry/industryConfig'

/** Makes the whole app obey what was just stored, its menus and the retail switch included. */
export async function applySettings() {
  const [tree] = await Promise.all([
    getUserCompanyConfigList(),
    reloadCompanyConfigs().then(hideUnusedEntrances),
  ])
  return tree
}
