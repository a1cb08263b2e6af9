/*
 * Backs the window that shows all goods found under one code. Each loaded page of rows is offered
 * to the store, and the resulting entries are grouped by SPU for the goods options and the list of
 * SKUs. Edits go straight into the store's entries, so the lines seen at loading are kept aside
 * and discard puts them back.
 */
import { computed, ref, watch } from 'vue'
import { groupBy } from '@/core/tools/collections'
import { type ListPage, usePagedList } from '@/widgets'
import { getIsShowSpuView, setIsShowSpuView } from '../../preferences'
import { isTaken } from '../../refusals'
import { isPicked } from '../../rules/lines'
import type { LineStore } from '../../rules/lineStore'
import { spuNameOf } from '../../rules/specTree'
import type { GoodsEntry, GoodsUnitRow, OrderLine } from '../../rules/types'
import { offerGoods } from '../lineEditor/useLineRows'

/** One page of the SKUs that a code finds, each with all its units. */
export type ScanPageLoader = (page: number) => Promise<ListPage<GoodsUnitRow>>

export function useScanResults(store: LineStore, load: ScanPageLoader) {
  const linesAtOpening = new Map<GoodsEntry, readonly OrderLine[]>()

  const results = usePagedList({
    async load(page) {
      const { rows, total } = await load(page)
      const entries = offerGoods(store, rows)
      for (const entry of entries) {
        // The first sight counts: an entry that turns up again may have been edited since, and its
        // earlier lines must survive.
        if (!linesAtOpening.has(entry)) linesAtOpening.set(entry, entry.unitList)
      }
      return { rows: entries, total }
    },
    key: (entry) => entry.goodsSn,
  })

  const skusBySpu = computed(() => groupBy(results.rows.value, (entry) => entry.spuId))
  const goodsOptions = computed(() =>
    [...skusBySpu.value].flatMap(([value, [sku]]) => (sku ? { value, text: spuNameOf(sku) } : [])),
  )
  const chosenSpuId = ref<number>()
  const spuId = computed(() => chosenSpuId.value ?? results.rows.value[0]?.spuId ?? 0)

  const chosenView = ref(getIsShowSpuView())
  // Without a stored choice, the SPU view shows unless the rows belong to exactly one SPU.
  const isShowSpuView = computed(() => chosenView.value ?? skusBySpu.value.size !== 1)

  function switchView() {
    chosenView.value = !isShowSpuView.value
    setIsShowSpuView(chosenView.value)
  }

  // A goods item's specs can lie on any page.
  const needsAllPages = computed(() => !isShowSpuView.value && results.hasMore.value)
  watch(needsAllPages, (needed) => needed && results.loadAll())

  /** Goods that were added leave first, so that a full document has room for those that return. */
  function discard() {
    // Comparing arrays by identity is enough, because a write replaces unitList and does not alter
    // it.
    const changed = [...linesAtOpening].filter(([entry, lines]) => entry.unitList !== lines)
    const added = changed.filter(([, lines]) => !lines.some(isPicked))
    // The Set drops repeats but keeps first positions: with A and B changed and only B added, B is
    // emptied before A is restored.
    for (const [entry, lines] of new Set([...added, ...changed])) {
      isTaken(store.replaceLines(entry.goodsSn, lines))
    }
  }

  return {
    results,
    goodsOptions,
    chosenSpuId,
    spuId,
    shownSkus: computed(() => skusBySpu.value.get(spuId.value) ?? []),
    isShowSpuView,
    switchView,
    discard,
  }
}
