import { getUserAccResource } from '@/foundation/core/appContext'
import { unlessFailed } from '@/foundation/core/http'
import { untilItSucceeds } from '@/foundation/core/http/untilItSucceeds'
import { defineWindow, go, withSpinner } from '@/foundation/platform'
import { scanCode } from '@/foundation/services'
import { targetOfScanLink } from '@/foundation/services/links/targetRules'
import { openTarget } from '@/foundation/services/links/targets'
import type { ScanEntry } from '../types'
import { getMainScanConfig, searchByCode, type GoodsPage } from './api'

/** A code that meant no single goods item, with what it found. */
export interface Scan {
  code: string
  found?: GoodsPage
}

export const openSearch = defineWindow(() => import('./HomeSearch.vue'))

export const selectGood = ({ goodId, goodsSn }: { goodId: number; goodsSn: string }) =>
  go('eventmenu.goodScanMain', { code: goodId, goodsSn })

let mainScanConfig: ScanEntry[] = []
const scanConfig = untilItSucceeds(async () => {
  mainScanConfig = await getMainScanConfig()
})

async function findScanEntry(code: string) {
  // Every entry is a link, so a barcode does not wait for the list.
  if (!/^\d+$/.test(code)) await unlessFailed(withSpinner(scanConfig.loaded()))
  return mainScanConfig.find(({ keyValue }) => keyValue === code)
}

/** Opens the link or the one goods item that a code means. Any other code is left to `show`. */
export async function handleScan(
  code: string,
  show: (scan: Scan) => void = (scan) => void openSearch({ scan }),
): Promise<unknown> {
  const entry = await findScanEntry(code)
  if (entry) return openTarget(targetOfScanLink(entry.linkType, code, entry.itemTitle))
  if (!getUserAccResource('goodsManView')) return show({ code })

  const found = await withSpinner(searchByCode(code))
  const [goods] = found.rows
  return goods && found.rows.length === 1 ? selectGood(goods) : show({ code, found })
}

export async function scanWithCamera(): Promise<void> {
  const code = await scanCode()
  if (code) await handleScan(code)
}
