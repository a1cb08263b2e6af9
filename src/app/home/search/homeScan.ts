/*
 * Takes a scanned code to its destination. A code is first compared with the configured links,
 * then looked up as goods if the user may see them, and otherwise handed to the search. The links
 * are kept in a module variable once loaded, so later scans share them.
 */
import { getUserAccResource } from '@/foundation/core/appContext'
import { unlessFailed } from '@/foundation/core/http'
import { untilItSucceeds } from '@/foundation/core/http/untilItSucceeds'
import { defineWindow, go, whileHere } from '@/foundation/platform'
import { scanCode } from '@/foundation/services'
import { targetOfScanLink } from '@/foundation/services/links/targetRules'
import { openTarget } from '@/foundation/services/links/targets'
import type { ScanEntry } from '../types'
import { getGoodsOfCode, getMainScanConfig } from './api'

export const openSearch = defineWindow(() => import('./HomeSearch.vue'))

export const selectGood = ({ goodId, goodsSn }: { goodId: number; goodsSn: string }) =>
  go('eventmenu.goodScanMain', { code: goodId, goodsSn })

let mainScanConfig: ScanEntry[] = []
/**
 * The list is replaced only after a reply has come; until then it stays empty and no code matches
 * a link.
 */
const scanConfig = untilItSucceeds(async () => {
  mainScanConfig = await getMainScanConfig()
})

async function findScanEntry(code: string) {
  // Every entry is a link, so a barcode does not wait for the list.
  if (!/^\d+$/.test(code)) await whileHere(unlessFailed(scanConfig.loaded()))
  return mainScanConfig.find(({ keyValue }) => keyValue === code)
}

/** Opens the link or the one goods item that a code means. Any other code is searched for. */
export async function handleScan(
  code: string,
  search: (scannedCode: string) => void = (scannedCode) => void openSearch({ scannedCode }),
): Promise<unknown> {
  const entry = await findScanEntry(code)
  if (entry) return openTarget(targetOfScanLink(entry.linkType, code, entry.itemTitle))
  // Without the right to see goods, no lookup is sent and the code goes straight to the search.
  if (!getUserAccResource('goodsManView')) return search(code)

  const [goods, ...others] = await whileHere(getGoodsOfCode(code))
  // No goods or several leave the choice to the user in the search; exactly one opens directly.
  return goods && others.length === 0 ? selectGood(goods) : search(code)
}

export async function scanWithCamera(): Promise<void> {
  const code = await scanCode()
  // A scan that gives no code ends here without a search.
  if (code) await handleScan(code)
}
