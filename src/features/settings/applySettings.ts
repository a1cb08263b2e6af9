import { markBooksStale } from '@/domain/documents/staleMarks'
import { markGoodsStale } from '@/domain/goods/staleMarks'
import { reloadCompanyConfigs } from '@/foundation/core/commonDataInterface'
import { markStale } from '@/foundation/platform'
import { getUserCompanyConfigList } from '@/foundation/session/industry/industryConfig'

/** Makes the whole app obey what was just stored, its menus and the retail switch included. */
export async function applySettings() {
  // One after the other, so that a lost connection is told once.
  const tree = await getUserCompanyConfigList({ isStrict: true })
  await reloadCompanyConfigs()
  return tree
}

/** Rows that are already loaded carry the old currency sign, credit periods and prices. */
export function markSettingsChanged(): void {
  markBooksStale()
  markGoodsStale()
  markStale('clients')
}
