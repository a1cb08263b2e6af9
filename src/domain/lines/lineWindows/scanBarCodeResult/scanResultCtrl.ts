/*
 * Lists the goods that a scan found, grouped by spuId, and can undo what was done to them. The
 * rows enter the store first, and the lines as they then are get remembered for discard to put
 * back.
 */
import { computed, ref } from 'vue'
import { groupBy, uniqueArray } from '@/foundation/core/collections/collections'
import { sumBy, toNumber } from '@/foundation/core/numbers/exact'
import { isPlainScanView } from '../../preferences'
import { isTaken } from '../../refusals'
import { isPicked } from '../../rules/lines'
import type { LineStore } from '../../store/lineStore'
import { spuNameOf } from '../../rules/specTree'
import type { GoodsUnitRow } from '../../rules/types'
import { offerGoods } from '../lineEditor/useLineRows'

export function useScanResults(store: LineStore, rows: readonly GoodsUnitRow[]) {
  const resultList = offerGoods(store, rows)
  const linesAtOpening = new Map(resultList.map((entry) => [entry, entry.unitList]))

  const skusBySpu = groupBy(resultList, (entry) => entry.spuId)
  const goodsOptions = uniqueArray(resultList, 'spuId').map((sku) => ({
    value: sku.spuId,
    text: spuNameOf(sku),
  }))
  const spuId = ref(resultList[0]?.spuId ?? 0)
  const shownSkus = computed(() => skusBySpu.get(spuId.value) ?? [])

  const totalOf = (figure: 'totalQuantity' | 'totalPrice') =>
    toNumber(sumBy(resultList, (entry) => entry[figure]))

  // A view chosen before wins; otherwise several spuIds open the SPU view.
  const isShowSpuView = ref(isPlainScanView.value ?? skusBySpu.size > 1)

  function switchView() {
    isShowSpuView.value = !isShowSpuView.value
    isPlainScanView.value = isShowSpuView.value
  }

  /** Goods that were added leave first, so that a full document has room for those that return. */
  function discard() {
    // Compares arrays by identity, so it depends on the store giving an entry a new unitList when
    // its lines change.
    const changed = [...linesAtOpening].filter(([entry, lines]) => entry.unitList !== lines)
    const added = changed.filter(([, lines]) => !lines.some(isPicked))
    // The Set keeps first positions and drops repeats: changed A and B with B added gives B, then
    // A.
    for (const [entry, lines] of new Set([...added, ...changed])) {
      isTaken(store.replaceLines(entry.goodsSn, lines))
    }
  }

  return {
    resultList,
    goodsOptions,
    spuId,
    shownSkus,
    isShowSpuView,
    totalOf,
    switchView,
    discard,
  }
}
