/*
 * Drives the pick list screen: it picks the source by the screen's name, creates the tabs on
 * demand, and turns the ticks of the current tab into a picking task, a store-out, a print or a
 * route. The tabs share one context with the source, the line limit, the display settings and the
 * distances, while each keeps its own filters and ticks. Scanned codes either open a store
 * document or change what a tab searches for.
 */
import { effectScope, ref, shallowRef } from 'vue'
import { go, toastShow, useSave, useScreen, withSpinner } from '@/foundation/platform'
import { useScanner } from '@/foundation/services'
import { presetPeriod } from '@/foundation/widgets'
import { useBatchStore } from '../../storeDocuments/batchStore'
import { OUT } from '../../storeDocuments/doors'
import {
  findStoreOut,
  isAllStored,
  isStoreOutNumber,
  openStoreOrder,
} from '../../storeDocuments/open'
import { buildPickingTask, getPickingTaskDtSizeLimit, USUAL_LINE_LIMIT } from '../api'
import { scanText } from '../filterFields'
import type { ListFilters } from '../rules/queries'
import { takesWholeOrder, taskLinesOf, tickedLines } from '../rules/selection'
import type { PickListParams, PickOrder, PickStage } from '../types'
import { useDistances } from '../useDistances'
import { useDisplaySettings } from './displaySettings'
import { navigateToClients } from './orderActions'
import { SALES, STORE_OUTS } from './sources'
import { type PickTab, usePickTab } from './usePickTab'

/**
 * An order number wins over a client: if the screen is opened with both, only the number becomes a
 * filter.
 */
function startFilters({ orderNo, clientObj }: PickListParams): Partial<ListFilters> {
  if (orderNo) return { orderNo }
  return clientObj ? { client: { val: clientObj.id, text: clientObj.clientName } } : {}
}

export function usePickList() {
  const screen = useScreen<'eventmenu.storeOutListNew'>()
  const source = screen.name === 'eventmenu.storeOutSaleList' ? SALES : STORE_OUTS
  const display = useDisplaySettings(source)
  const maxLimit = ref(USUAL_LINE_LIMIT)
  // The tabs are given the ref and not its number, so a limit that arrives after they were made
  // still applies to them.
  void getPickingTaskDtSizeLimit().then((limit) => (maxLimit.value = limit))
  const context = { source, maxLimit, shows: display.shows, ...useDistances() }

  // A tab may be made long after setup, for instance by a scan. Running it in this scope gives its
  // watchers an owner that stops them together. Once the scope has stopped, `run` returns
  // undefined, which is the case that `tabAt` throws for.
  const scope = effectScope()
  const tabs = new Map<PickStage, PickTab>()

  /** A tab comes to be when it is first shown. */
  function tabAt(stage: PickStage, change: Partial<ListFilters> = {}): PickTab {
    const known = tabs.get(stage)
    // A known tab keeps the status that the user left it with; a new one starts with the first
    // status of its source. As `change` is spread last, it can override either.
    const status = known?.filters.values.value.status ?? source[stage].firstStatus
    known?.filters.set({ status, ...change })
    const start = { ...startFilters(screen.params), status, ...change }
    const tab = known ?? scope.run(() => usePickTab(stage, context, start))
    if (!tab) throw new Error('The pick list is gone')
    tabs.set(stage, tab)
    return tab
  }

  // Only an order number together with a status other than 0 opens the done tab first; either one
  // alone leads to the pending tab.
  const tab = shallowRef(tabAt(screen.params.orderNo && screen.params.status ? 'done' : 'pending'))
  const show = (...shown: Parameters<typeof tabAt>) => void (tab.value = tabAt(...shown))
  // Reloads every tab made so far, also the one that is not in view, as its ticks would go stale
  // too.
  screen.onStale(['documents', 'picks'], () => tabs.forEach(({ list }) => void list.reload()))

  const chosen = () => tab.value.choice.chosen.value

  const building = useSave()
  const goToPickGoods = () =>
    building.run(async () => {
      const lines = taskLinesOf(chosen(), source.hasStoreDocuments ? 'relatedDtId' : 'id')
      if (lines.length === 0) return toastShow('请选择拣货单据')
      // Taken before the request, so that the ticks cleared afterwards are those of the tab that
      // the lines came from, even if the user has switched tabs meanwhile.
      const { choice } = tab.value
      const pickingTaskId = await buildPickingTask(lines)
      choice.clear()
      // The task exists by now, but a user who has gone to another screen is not pulled away from
      // it.
      if (screen.isShown.value) await go('eventmenu.pickGoodsMain', { pickingTaskId })
    })

  const storeOut = useBatchStore(OUT)
  async function outOrders() {
    const { choice } = tab.value
    // The figure beside the button is then less than what would leave.
    const warning = chosen().every(takesWholeOrder)
      ? ''
      : '\n只勾选了部分商品或数量的单据，也会整单出库。'
    const numbers = chosen().map(({ order }) => order.sn)
    // The ticks go only when the store-out reports success; otherwise they stay for another try.
    if (await storeOut(numbers, warning)) choice.clear()
  }

  const print = () =>
    source[tab.value.stage].print?.(
      chosen().map((one) => ({
        sn: one.order.businessSn,
        lineIds: tickedLines(one).map(({ id }) => id),
      })),
    )

  const opening = useSave()
  const open = (order: PickOrder) => opening.run(() => source.open(order, tab.value.stage))

  /** A store document's number leads to the document. Any other code is searched for. */
  async function takeCode(code: string) {
    // Sale orders have no store documents to look up, so there every code becomes the search text
    // of the current tab.
    if (!source.hasStoreDocuments || !isStoreOutNumber(code)) {
      tab.value.searchKey.value = code
      return
    }
    const found = await withSpinner(findStoreOut(code))
    if (!found) return toastShow('未找到该单据')
    if (!isAllStored(found)) return openStoreOrder(OUT, found)
    // Its paper may be older than what the list usually reaches back to.
    const { begin, end } = presetPeriod('last30Days')
    // Widens the period only backwards: with a usual begin of 100, a document made at 40 gives 40
    // and one made at 150 gives 100. Without a creation time the usual begin stands.
    const period = { begin: Math.min(begin, found.createTime ?? begin), end }
    show('done', { orderNo: code, period })
  }
  useScanner(takeCode)

  return {
    source,
    tab,
    show,
    open,
    print,
    goToPickGoods,
    outOrders,
    isBuilding: building.saving,
    // The tab is read at the time of the call, so the window edits the settings of the tab then in
    // view.
    editDisplay: () => display.edit(tab.value.stage),
    navigate: () => navigateToClients(chosen().map(({ order }) => order)),
    async scan() {
      const code = await scanText()
      // A scan that yields no code changes nothing.
      if (code) await takeCode(code)
    },
  }
}
