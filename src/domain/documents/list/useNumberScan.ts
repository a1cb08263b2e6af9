/*
 * Finds one document by its scanned number and opens it. The camera and the scan gun share `find`,
 * which tells the user of a miss, and `openFound`, which leaves selection mode before it opens the
 * row.
 */
import { defineWindow, toastShow, useScreen, withSpinner } from '@/foundation/platform'
import { useScanner } from '@/foundation/services'
import type { MenuItem } from '@/foundation/widgets'
import type { DocumentFilters } from './listFilters'
import type { DocumentListCtrl, ListedDocument } from './useDocumentList'

const openScannerWindow = defineWindow(() => import('./ScannerWindow.vue'))

/** Opens the document whose number is scanned, whatever the list's filters say. */
export function useNumberScan<Row extends ListedDocument, Filters extends DocumentFilters>({
  findByNumber,
  selection,
  open,
}: DocumentListCtrl<Row, Filters>) {
  const { isShown } = useScreen()

  async function find(code: string) {
    const found = await withSpinner(findByNumber(code))
    if (!found) toastShow('未找到指定单据，请重新扫码！')
    return found
  }

  async function openFound(row?: Row) {
    // The lookup takes time. If the user has left the screen meanwhile, nothing may open over the
    // one that is shown now.
    if (!row || !isShown.value) return
    selection.stop()
    await open(row)
  }

  async function scanWithGun() {
    let found: Row | undefined
    // The window learns only whether a scan was a hit, so the row itself is kept in `found` until
    // the window has closed.
    await openScannerWindow({ isFound: async (code) => !!(found = await find(code)) })
    await openFound(found)
  }

  const { scanWithCamera } = useScanner(async (code) => openFound(await find(code)))
  const scannerItem: MenuItem = { text: '扫码枪找单', icon: 'scan', run: scanWithGun }
  return { scanWithCamera, scannerItem }
}
