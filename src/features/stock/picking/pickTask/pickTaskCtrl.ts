/*
 * Runs one picking task: it loads the lines, keeps the quantities that the user means to pick, and
 * saves them. `picks` maps line ids to quantities and is replaced, not altered, at each change, as
 * it is held in a shallow ref. Under the status `picked` the same boxes choose lines to print
 * instead, so `stateOf`, `toggle` and the totals switch between two separate selections. A save
 * books the picks into the local lines first and then reads the task again.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import { setting } from '@/domain/company/settings'
import { gotoPrintSetting } from '@/domain/printing/BluetoothPrintService'
import { getUserAccResource } from '@/foundation/core/appContext'
import { OrderType } from '@/foundation/core/constants/orderType'
import { isRefused } from '@/foundation/core/http'
import {
  defineWindow,
  markStale,
  showConfirm,
  toastHint,
  useLoad,
  useSave,
  useScreen,
  withSpinner,
} from '@/foundation/platform'
import { useScanner } from '@/foundation/services'
import { showActions } from '@/foundation/widgets'
import { showStoreFailures } from '../../storeDocuments/batchStore'
import { getMatchingLineIds, getTaskLines, savePickingOrder } from '../api'
import { askQuantity } from '../askQuantity'
import { printPickList } from '../printPickList'
import {
  afterPicking,
  needsSharing,
  pendingOf,
  pickOf,
  type Picks,
  picksToSave,
  spread,
  stateOf,
  steppedEach,
  stillPending,
  toggled,
} from '../rules/picks'
import {
  type PickStatus,
  shownLines,
  shownTotals,
  type TaskRow,
  taskRows,
} from '../rules/taskViews'
import { summaryOf, totalsOf } from '../rules/totals'
import type { TaskLine } from '../types'
import { useTaskSearch } from './useTaskSearch'
import { useTaskView } from './useTaskView'

const openShareWindow = defineWindow(() => import('./ShareWindow.vue'))

type Lines = readonly TaskLine[]

/** The task's lines, and which of them match. A search asks for the latter alone. */
function useTaskLines(pickingTaskId: number) {
  const matching = shallowRef<ReadonlySet<number>>(new Set())
  // Numbers the searches so that only the newest may answer: if the first reply comes in after the
  // second search was started, it is dropped.
  let latest = 0

  async function match() {
    const attempt = ++latest
    const ids = await getMatchingLineIds(pickingTaskId, search.query())
    if (attempt === latest) matching.value = ids
  }
  // `match` reads `search`, which has no value until this call returns, so `useTaskSearch` must
  // not call it while being set up.
  const search = useTaskSearch(match)
  // Lines and matches are loaded together, and the load fails if either request does. Only the
  // lines become its data; `match` stores its own result.
  const task = useLoad(async () => (await Promise.all([getTaskLines(pickingTaskId), match()]))[0])

  return { task, search, matching, lines: computed(() => task.data.value ?? []) }
}

/** Under "已拣" the boxes choose what is printed: whole orders, or whole goods items. */
function usePrintChoice(lines: () => Lines, groupOf: (line: TaskLine) => unknown) {
  const ids = shallowRef<ReadonlySet<number>>(new Set())
  const chosen = computed(() => lines().filter(({ id }) => ids.value.has(id)))
  const stateOf = (shown: Lines) => summaryOf(shown.map(({ id }) => ids.value.has(id)))

  function toggle(shown: Lines) {
    const ticks = stateOf(shown) !== true
    const groups = new Set(shown.map(groupOf))
    const isTicked = (line: TaskLine) =>
      groups.has(groupOf(line)) ? ticks : ids.value.has(line.id)
    // Lines of which nothing has been picked are skipped, so ticking a whole order never puts them
    // on paper.
    const ticked = lines().filter((line) => line.pickedQuantity > 0 && isTicked(line))
    ids.value = new Set(ticked.map(({ id }) => id))
  }

  // Gives one entry per line, so an order with two chosen lines appears twice with the same
  // number. A line without a `relatedDtId` goes in with no line ids.
  const print = () =>
    printPickList(
      chosen.value.map(({ orderSn, relatedDtId }) => ({
        sn: orderSn,
        lineIds: relatedDtId ? [relatedDtId] : [],
      })),
    )

  return {
    stateOf,
    toggle,
    clear: () => void (ids.value = new Set()),
    totals: computed(() => totalsOf(chosen.value, (line) => line.pickedQuantity)),
    offerPrint: () =>
      showActions([
        { text: '打印拣货单', run: print },
        getUserAccResource('printTemplate') && {
          text: '打印设置',
          run: () => gotoPrintSetting(OrderType.pickGoodsOrder),
        },
      ]),
  }
}

export function usePickTask() {
  const screen = useScreen<'eventmenu.pickGoodsMain'>()
  const { pickingTaskId } = screen.params
  const { task, search, matching, lines } = useTaskLines(pickingTaskId)
  const layout = useTaskView()
  const status = ref<PickStatus>('all')
  const shown = computed(() => shownLines(lines.value, matching.value, status.value))
  useScanner(search.setText)
  // However the task ends, the list behind it is old by then: colleagues pick too.
  markStale('picks')

  const picks = shallowRef<Picks>(new Map())
  const toPrint = usePrintChoice(
    () => lines.value,
    (line) => (layout.pickType.value === 'order' ? line.orderSn : line.spuId),
  )
  // New lines can make picks outdated, so these are matched against what still waits. The print
  // choice is dropped altogether.
  watch(lines, (now) => {
    picks.value = stillPending(picks.value, now)
    toPrint.clear()
  })

  /** Pulled down, the task starts afresh; only a save that was refused leaves its picks. */
  async function startAgain() {
    await task.reload()
    // After a failed reload the old lines are still on screen, and the picks made on them are
    // kept.
    if (!task.failure.value) picks.value = new Map()
  }

  async function share({ lines: shared }: TaskRow) {
    // Closing the window without a result leaves the picks as they are.
    picks.value = (await openShareWindow({ lines: shared, picks: picks.value })) ?? picks.value
  }

  async function setQuantity(row: TaskRow, quantity: number) {
    // Some quantities cannot be divided over the lines of a row by rule; for those the user does
    // the sharing. All others are spread at once.
    if (needsSharing(row.lines, quantity)) await share(row)
    else picks.value = spread(picks.value, row.lines, quantity)
  }

  async function typeQuantity(row: TaskRow) {
    const [now, pending] = [pickOf(picks.value, row.lines), pendingOf(row.lines)]
    const typed = await askQuantity(row.line.goodsName, row.line, now, pending)
    // Confirming the number already there does nothing. Otherwise a quantity that was shared out
    // by hand would be spread anew over the lines.
    if (typed !== undefined && typed !== now) await setQuantity(row, typed)
  }

  const { saving, run } = useSave()
  const save = () =>
    run(async (ticket) => {
      const pickingOrderDts = picksToSave(picks.value, lines.value, layout.pickType.value)
      if (pickingOrderDts.length === 0) return toastHint('请选择要拣的商品')
      const request = { pickingOrder: { pickingTaskId }, pickingOrderDts }
      // Worked out before the request from the picks being sent, so that it matches what was
      // saved.
      const saved = afterPicking(picks.value, lines.value)
      // What was ticked meanwhile would be taken for a part of these picks.
      const failures = await withSpinner(
        savePickingOrder(request, ticket).catch(async (error: unknown) => {
          // A colleague has changed the orders, and the same picks would be refused for ever.
          if (isRefused(error)) await task.reload()
          // Thrown on so that the steps below are skipped: the picks are not cleared and the
          // status does not change.
          throw error
        }),
      )
      // Should the reload fail, the old figures would invite her to pick the same again.
      task.data.value = saved
      picks.value = new Map()
      status.value = 'picked'
      // Not awaited, so the reload goes on while the message is open. These failures concern the
      // store-out that follows; the picks themselves are treated as saved.
      if (failures.length > 0) void showStoreFailures('批量出库失败，以下单据出库失败', failures)
      await task.reload()
    })

  // Leaves without a question when nothing is pending, which also holds for a task without lines
  // or one that has not loaded.
  screen.beforeLeave(
    () =>
      lines.value.every((line) => !line.pendingQuantity) ||
      showConfirm('返回后将取消对本次未拣商品的拣货，确定返回吗？', {
        title: '',
        buttons: ['取消', '确认'],
      }),
  )

  const isPicking = computed(() => status.value !== 'picked')
  // While picking, the totals cover all lines in `picks`, including those that the search or the
  // status hides.
  const chosenTotals = computed(() => {
    if (!isPicking.value) return toPrint.totals.value
    const now = picks.value
    return totalsOf(
      lines.value.filter(({ id }) => now.has(id)),
      ({ id }) => now.get(id) ?? 0,
    )
  })

  return {
    task,
    search,
    layout,
    status,
    shown,
    picks,
    isPicking,
    chosenTotals,
    saving,
    startAgain,
    share,
    setQuantity,
    typeQuantity,
    save,
    saveText: setting('woutOrWinStore') ? '拣货并出库' : '完成拣货',
    rows: computed(() => taskRows(shown.value, layout.view.value)),
    shownTotals: computed(() => shownTotals(shown.value, status.value)),
    offerPrint: toPrint.offerPrint,
    stateOf: (some: Lines) =>
      isPicking.value ? stateOf(picks.value, some) : toPrint.stateOf(some),
    // Under `picked` a tap must not reach `picks`, or it would change quantities for the next
    // save.
    toggle(some: Lines) {
      if (isPicking.value) picks.value = toggled(picks.value, some)
      else toPrint.toggle(some)
    },
    stepEach: (row: TaskRow, by: number) =>
      void (picks.value = steppedEach(picks.value, row.lines, by)),
  }
}

export type PickTaskCtrl = ReturnType<typeof usePickTask>
