/*
 * Drives the list of cloud print tasks: paging, filtering, clearing, sending again and opening the
 * document behind a task. The filters are the list's query, and the loaded rows in turn supply the
 * printer names to filter by. Sending again and clearing both end by having the list load anew, so
 * that it shows the outcome.
 */
import { computed, reactive, shallowRef } from 'vue'
import { OrderType } from '@/foundation/core/constants/orderType'
import { goByName, showConfirm, toastShow, useScreen, withSpinner } from '@/foundation/platform'
import { chooseOption, type Option, usePagedList } from '@/foundation/widgets'
import { cloudPrint, printDebtDetail } from '../BluetoothPrintService'
import { packageLabelType } from '../labels/packageLabelType'
import { isPackageLabel } from '../kinds'
import { deleteCloudPrintLog, getCloudPrintLogList, type TaskFilters } from './taskApi'
import { type PrintTask, statementOf, STATUS_NAMES, targetOf, TASK_KINDS } from './taskRules'

/**
 * A task without an id is told apart by order, printer and time. The list and the set of running
 * re-sends share this key.
 */
const keyOf = ({ id, orderSn, printerName, createTime }: PrintTask) =>
  id ?? `${orderSn} ${printerName} ${createTime}`

interface TaskFilter {
  key: keyof TaskFilters
  title: string
  /** The first stands for all. */
  options: Option<string | number | undefined>[]
}

export function usePrintTask() {
  // The ref is shallow, so a change of filter has to replace the whole object, as doSearchSelect
  // does.
  const filters = shallowRef<TaskFilters>({})
  // Names accumulate over all loads, so a printer stays on offer while a filter hides its tasks.
  const printerNames = reactive(new Set<string>())
  /** Until the next load, which shows what the service still holds. */
  let isCleared = false

  const list = usePagedList({
    query: () => filters.value,
    async load(page, query) {
      if (isCleared) return { rows: [], total: 0 }
      const { rows, total } = await getCloudPrintLogList(page, query)
      // Tasks of a kind without an entry in TASK_KINDS are left out, and their printers do not
      // become options.
      const shown = rows.filter(({ orderType }) => orderType in TASK_KINDS)
      for (const { printerName } of shown) printerNames.add(printerName)
      return { rows: shown, total }
    },
    key: keyOf,
  })
  // A re-send that went by way of the printer list has added a task.
  useScreen().onReturn(list.reload)

  const choosers = computed((): TaskFilter[] => {
    // Object keys are strings, so they are turned back into numbers. Of the package label types,
    // just the one that packageLabelType names at present is offered.
    const orderTypes = Object.keys(TASK_KINDS)
      .map(Number)
      .filter((type) => !isPackageLabel(type) || type === packageLabelType())
    const all = (text: string) => ({ value: undefined, text })
    return [
      {
        key: 'orderType',
        title: '单据类型',
        options: [
          all('全部单据'),
          ...orderTypes.map((value) => ({ value, text: OrderType.typeName[value] ?? '' })),
        ],
      },
      {
        key: 'status',
        title: '单据状态',
        options: [
          all('全部状态'),
          ...Object.entries(STATUS_NAMES).map(([value, text]) => ({ value: Number(value), text })),
        ],
      },
      {
        key: 'printerName',
        title: '打印机',
        options: [all('全部打印机'), ...[...printerNames].map((value) => ({ value, text: value }))],
      },
    ]
  })

  async function doSearchSelect({ key, title, options }: TaskFilter) {
    const chosen = await chooseOption(title, options, filters.value[key])
    // The test is on the option itself and not on its value, because "all" has the value undefined
    // and must still be able to lift a filter.
    if (chosen) filters.value = { ...filters.value, [key]: chosen.value }
  }

  async function clear() {
    if (!(await showConfirm('清空列表已完成的打印任务', { buttons: ['取消', '确认'] }))) return
    await withSpinner(deleteCloudPrintLog())
    toastShow('清空云打印数据成功', { duration: 'short' })
    // Set after the deletion has succeeded, so a failed one leaves the list as it was. While it
    // holds, the refresh gets an empty page without asking the service.
    isCleared = true
    await list.refresh()
    isCleared = false
  }

  const sending = reactive(new Set<string | number>())

  /** It goes to the printers that are enabled now. A statement's printer is chosen each time. */
  async function resend(task: PrintTask) {
    // The key is added before the first await, so a second tap on the same task returns here
    // instead of printing twice. Other tasks can be sent meanwhile.
    if (sending.has(keyOf(task))) return
    sending.add(keyOf(task))
    const statement = task.orderType === OrderType.clientDebtBilling && statementOf(task)
    const job = { orderType: task.orderType, sn: task.orderSn }
    // The key is released after a failure too, so the task can be tried again. The error still
    // goes to the caller, and the reload below is then skipped.
    await (statement ? printDebtDetail(statement) : cloudPrint(job)).finally(() =>
      sending.delete(keyOf(task)),
    )
    await list.reload()
  }

  async function goToorderDetail(task: PrintTask) {
    // A task without a target does nothing when opened. canOpen asks the same function, so the
    // screen can tell beforehand.
    const target = targetOf(task)
    if (target) await goByName(target.state, target.params)
  }

  return {
    list,
    filters,
    choosers,
    doSearchSelect,
    clear,
    resend,
    goToorderDetail,
    // Reads the reactive set, so a view that calls this updates when a re-send starts or ends.
    isSendingData: (task: PrintTask) => sending.has(keyOf(task)),
    canOpen: (task: PrintTask) => !!targetOf(task),
  }
}
