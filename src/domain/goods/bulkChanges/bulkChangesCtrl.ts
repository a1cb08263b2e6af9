/*
 * Runs the screen on which goods are ticked, either for bulk actions, to relate one goods to
 * another, or to choose goods for an album; the screen's params decide which. Filters feed the
 * paged list, the list's rows feed the selection, and the bulk actions work on what is selected. A
 * filter change normally clears the ticks, except around a scan. After a bulk action the goods are
 * marked stale, the ticks dropped and the list refreshed.
 */
import { watch } from 'vue'
import { useScanner } from '@/foundation/services'
import { toastShow, useSave, useScreen } from '@/foundation/platform'
import { usePagedList } from '@/foundation/widgets'
import { useDisplaySetup } from '../goodsList/displaySetup'
import { keyOfGoods, toShownGoods } from '../goodsList/shownGoods'
import { useGoodsFilters } from '../goodsList/useGoodsFilters'
import { getGoodsList } from '../api/list'
import type { GoodsListRow } from '../types/list'
import { markGoodsStale } from '../staleMarks'
import { useBulkActions } from './useBulkActions'
import { useGoodsSelection } from './useGoodsSelection'

const PAGE_SIZE = 18

export function useBulkChanges() {
  const { params, back } = useScreen<'eventmenu.batchOperation'>()
  const { isFromGoodRelated, isFromAblum, relatedGoodsSnList = [], sort } = params
  const filters = useGoodsFilters(params.goodsInfo)
  const { goodsInfo } = filters
  /** The row that was held in the goods list stands first, where its tick can be seen. */
  let heldGoods = params.selectGoods
  // The last scanned code; a search name equal to it is taken for a scan and not for a typed
  // search.
  let scannedCode: string | undefined

  async function load(page: number, pageSize: number) {
    const skuEnable = isFromGoodRelated ? 0 : undefined
    const reply = await getGoodsList(goodsInfo.value, { ...sort, page, pageSize, skuEnable })
    // Goods already related are removed after the page has arrived, so a page can show fewer than
    // 18 rows while `records` still counts them.
    const rows = reply.rows.filter(({ goodsSn }) => !relatedGoodsSnList.includes(goodsSn))
    return { ...reply, rows }
  }

  async function loadShown(page: number) {
    const { name } = goodsInfo.value
    const reply = await load(page, PAGE_SIZE)
    if (reply.records === 0 && name === scannedCode) toastShow(`找不到条码为${name}的商品`)
    // The held row leads page 1 only, and its own row is taken out of that page so that it does
    // not stand there twice.
    const held = page === 1 && heldGoods
    const rows = held
      ? [held, ...reply.rows.filter((row) => keyOfGoods(row) !== keyOfGoods(held))]
      : reply.rows
    return { ...reply, rows: rows.map(toShownGoods) }
  }

  const list = usePagedList({
    query: () => goodsInfo.value,
    load: loadShown,
    key: (goods) => goods.id,
  })
  const records = () => list.summary.value?.records
  const selection = useGoodsSelection({ rows: list.rows, records, load })
  if (heldGoods) selection.set([heldGoods])

  function startAfresh() {
    heldGoods = undefined
    selection.set([])
  }

  // Goods can be gathered scan by scan, and then be seen among all; any other new search drops the ticks.
  watch(
    [() => goodsInfo.value.name, () => JSON.stringify(goodsInfo.value)],
    ([name], [nameBefore]) => {
      // Scanning A and then B keeps the ticks, and so does emptying the name after B; typing
      // another name or changing another filter clears them. The held row goes in either case. The
      // watcher is synchronous, so this is settled as soon as the filters change.
      if (name === scannedCode || (!name && nameBefore === scannedCode)) heldGoods = undefined
      else startAfresh()
    },
    { flush: 'sync' },
  )
  const { scanWithCamera } = useScanner((code) => {
    // This must be set before the search, because the synchronous watcher compares the new name
    // with it.
    scannedCode = code
    filters.searchCode(code)
  })

  const actions = useBulkActions(selection.selected, () => {
    markGoodsStale()
    startAfresh()
    void list.refresh()
  })

  const findRelated = () => list.rows.value.find(({ goodsSn }) => goodsSn === params.goodsSn)
  // Also after a search has dropped the ticks: listed and unticked, it would lose its relation.
  watch(list.rows, () => {
    const related = findRelated()
    if (related && selection.selected.value.length === 0) selection.set([related])
  })

  function selectGoods(goods: GoodsListRow) {
    // When relating, a newly ticked row replaces the former one; a second tap on it removes the
    // tick.
    if (isFromGoodRelated && !selection.has(goods)) selection.set([goods])
    else selection.toggle(goods)
  }

  const relating = useSave()
  const confirmGoodSelectFromRelated = () =>
    relating.run(async () => {
      const [chosen] = selection.selected.value
      // With nothing ticked, it counts as a change only if the related goods is among the loaded
      // rows, and onRelated then receives undefined. If it is not listed, the relation is left
      // alone and the screen just closes.
      const isChanged = chosen ? chosen.goodsSn !== params.goodsSn : findRelated()
      if (isChanged) await params.onRelated?.(chosen?.id)
      await back()
    })

  const confirmForAlbum = () =>
    relating.run(async () => {
      if (!actions.hasSelection()) return
      // The screen stays open unless onChosen answers with something truthy.
      if (await params.onChosen?.(selection.selected.value)) await back()
    })

  return {
    title: isFromGoodRelated ? '关联商品' : isFromAblum ? '选择商品' : '批量操作',
    isFromAblum,
    confirmForAlbum,
    isFromGoodRelated,
    list,
    filters,
    selection,
    display: useDisplaySetup(),
    scanWithCamera,
    selectGoods,
    confirmGoodSelectFromRelated,
    ...actions,
  }
}
