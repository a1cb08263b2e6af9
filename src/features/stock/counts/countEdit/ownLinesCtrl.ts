/*
 * Drives the window that lists the goods counted in the user's own open sub-order. Rows come from
 * the tally in memory, while pages read from the cloud feed that tally, so an edit or a scan shows
 * without a new read. A keyword narrows the rows by name or number here and adds what the cloud
 * finds. Saving, leaving and deleting go through `counting`, changes to single goods through
 * `work`, and both wait for scans that are still being handled.
 */
import { computed, ref, watch } from 'vue'
import { uniqueArray } from '@/foundation/core/collections/collections'
import { useWindow, withSpinner } from '@/foundation/platform'
import { useScanner } from '@/foundation/services'
import { matchesKeyword, type PagedRows, useSelection } from '@/foundation/widgets'
import { isStillScanning } from '../../lines/isStillScanning'
import { enterQuantity } from '../../lines/quantityEntry'
import { isCounted } from '../rules/counted'
import type { EditedCount } from './editedCount'
import type { ShareWork } from './shareWork'
import type { Counting } from './useCounting'
import { useLinePages } from './useLinePages'

export interface OwnLinesProps {
  count: EditedCount
  counting: Counting
  work: ShareWork
}

const NO_LINES = { rows: [], records: 0, totals: { number: 0, unitNumber: 0 } }

export function useOwnLines(
  { count, counting, work }: OwnLinesProps,
  view: { close(saved?: boolean): void; scrollToTop(): void },
) {
  const { tally, subOrderId, isOffline } = work.share
  const keyword = ref('')

  // Once the tally is complete, a page without a keyword has nothing to add, so an empty one ends
  // the paging. Offline, a search also ends here and relies on the filter in `rows`.
  const pages = useLinePages(keyword, async (nextRowIndex, searchKey) => {
    // Only the cloud can search by barcode.
    if (tally.isComplete() && (!searchKey || isOffline())) return NO_LINES
    await tally.settled()
    const read = () => count.readLines(nextRowIndex, searchKey, subOrderId)
    if (!searchKey) return tally.learnPage(read)
    const page = await read()
    tally.learn(page.rows)
    return page
  })

  const rows = computed(() => {
    if (!keyword.value) return tally.order.value
    const byName = tally.order.value.filter((goodsSn) =>
      matchesKeyword(`${tally.goodsOf(goodsSn)?.name} ${goodsSn}`, keyword.value),
    )
    // The cloud may list goods whose count has since been taken away here, so its hits are checked
    // against the tally. Hits that the name filter has already found are dropped as duplicates.
    const found = pages.rows.value.map((goods) => goods.goodsSn)
    return uniqueArray([...byName, ...found.filter((sn) => isCounted(tally.goodsOf(sn)))])
  })
  const list: PagedRows<string> = { ...pages, rows, key: (goodsSn) => goodsSn }
  const selection = useSelection(list)
  /** Those that are not loaded yet too. */
  const found = computed(() =>
    keyword.value ? pages.summary.value?.records : tally.totals.value.goodsCount,
  )

  // While rows are being selected, the first attempt to leave only ends the selection and the
  // window stays.
  useWindow().beforeDismiss(async () => {
    if (!selection.isActive.value) {
      const maySettle = () => !isStillScanning(scanner)
      // Asked again after settling, because a code can be scanned while the user answers or the
      // save runs.
      return maySettle() && (await counting.settle()) && maySettle()
    }
    selection.stop()
    return false
  })
  // Everything here is bound to one share. When another one or none takes its place, this window
  // would show and change the wrong sub-order, so it closes.
  watch(counting.share, (share) => share !== work.share && view.close(true))

  const scanner = useScanner(async (code, readAt) => {
    // Before the rows change, when scrolling costs no layout.
    view.scrollToTop()
    if (await work.countCode(code, readAt)) keyword.value = ''
  })
  const { scanWithCamera } = scanner

  async function remove(goodsSns: readonly string[]) {
    await work.remove(goodsSns, pages.remove)
    selection.stop()
  }

  /** "All" means those that are not loaded yet too. */
  async function removeSelected() {
    // The selection can only name rows that are loaded, so the remaining pages must come first.
    if (selection.isAll.value) await withSpinner(pages.loadAll())
    if (selection.selected.value.length > 0) await remove(selection.selected.value)
  }

  async function addGoods() {
    keyword.value = ''
    await scanner.openAfterCodes(() => work.openPicker())
    view.scrollToTop()
  }

  const saveAndGoOn = async () => !isStillScanning(scanner) && counting.save()

  /** What is scanned while it saves counts too, as unsaved. */
  async function save() {
    // A code that arrived during the save must be handled before the window closes.
    if ((await saveAndGoOn()) && (await scanner.allHandled())) view.close(true)
  }

  const tapRow = (goodsSn: string) =>
    selection.isActive.value ? selection.toggle(goodsSn) : enterQuantity(work.document, goodsSn)

  const menu = [
    { text: '保存并继续', icon: 'passed', run: saveAndGoOn },
    { text: '批量移除', icon: 'todo-list-o', run: selection.start },
    {
      text: '删除子单',
      icon: 'delete-o',
      danger: true,
      run: () => counting.deleteOpen('您确认要删除此盘点子单吗?'),
    },
  ]

  return {
    keyword,
    list,
    selection,
    found,
    menu,
    scanWithCamera,
    addGoods,
    tapRow,
    remove,
    removeSelected,
    save,
  }
}
