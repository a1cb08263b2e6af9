/*
 * Drives the screen on which a shift takes goods over and later hands them on. A single `shift`
 * ref holds the state, and its status decides where the list and the totals come from: a stored
 * record once the shift is taken or handed, live goods while it is being taken or handed over.
 * Loading fills that ref from the server, the start and change steps alter it only locally, and
 * `confirm` sends it and then loads again. Cancelling is the same load without sending, so local
 * changes are dropped.
 */
import { computed, ref, shallowRef } from 'vue'
import { AppContext } from '@/foundation/core/appContext'
import { unlessFailed } from '@/foundation/core/http'
import {
  defineWindow,
  markStale,
  toastHint,
  toastShow,
  useLoad,
  useSave,
  useScreen,
  whileHere,
  withSpinner,
} from '@/foundation/platform'
import { usePagedList } from '@/foundation/widgets'
import { withSideFigures } from '@/foundation/widgets/list/withSideFigures'
import { setting } from '@/domain/company/settings'
import { getCompanyStorehouses } from '@/domain/company/api'
import { pickStorehouse } from '@/domain/company/pickers/stores'
import { findClient } from '@/features/clients/api'
import { pickClient } from '@/features/clients/pickers/clients'
import {
  confirmShift,
  getLiveGoods,
  getSchedule,
  getShiftRecord,
  getShiftTotals,
  type GoodsOrder,
} from '../api'
import { rememberForSales } from '../memory'
import type { Choice, Schedule, ShiftGoods, ShiftRecord } from '../types'
import { isHandOver, isLive, SHIFT_STATUS, type ShiftStatus } from './status'

const openReport = defineWindow(() => import('./ReportWindow.vue'))

interface Shift {
  status: ShiftStatus
  record?: ShiftRecord
  storehouse?: Choice
  client?: Choice
  /** The record shown; none while goods are being counted. */
  rotaRecordId?: number
  /** A finished hand-over is being adjusted. */
  isUpdataHandOver?: boolean
}

const ORDER: GoodsOrder = { sidx: 'currentNumber', sort: 'desc' }

const noClient = (): Choice => ({ val: 0, text: AppContext.noClientName })

/**
 * An id that is missing or 0 skips the lookup. That case and a client who is not found both give
 * the entry with `val` 0, which `confirm` later sends as no client at all.
 */
async function clientOf(id?: number): Promise<Choice> {
  const client = id ? await findClient(id) : undefined
  return client ? { val: client.id, text: client.clientName } : noClient()
}

async function loadShift(): Promise<Shift> {
  // Not awaited here, so it runs beside the first record request. Its failure must not fail the
  // load: the record then still shows its warehouse, with an empty name.
  const warehouses = unlessFailed(getCompanyStorehouses())
  // The order matters: a running shift wins over the one before it, and only when neither has a
  // record does the status become `none`.
  for (const which of ['current', 'last'] as const) {
    // The first page is read for the record as well as for its first row, which carries the
    // `rotaRecordId` that the totals need.
    const { record, rows } = await getShiftRecord(which, 1, ORDER)
    if (!record) continue
    const storehouse = (await warehouses)?.find(({ id }) => id === record.storehouseId)
    return {
      status: which === 'current' ? SHIFT_STATUS.taken : SHIFT_STATUS.handed,
      record,
      storehouse: record.storehouseId
        ? { val: record.storehouseId, text: storehouse?.name ?? '' }
        : undefined,
      // A client who cannot be looked up is still the record's.
      client: await unlessFailed(clientOf(record.clientId)),
      rotaRecordId: rows[0]?.rotaRecordId,
    }
  }
  return { status: SHIFT_STATUS.none }
}

export function useChangeShifts() {
  const screen = useScreen<'eventmenu.changeShifts'>()
  const shift = shallowRef<Shift>({ status: SHIFT_STATUS.none })
  const found = useLoad(async () => (shift.value = await loadShift()))
  // Puts a new object in place of the old one, because a shallow ref does not notice a change to a
  // field inside it.
  const change = (changes: Partial<Shift>) => (shift.value = { ...shift.value, ...changes })

  const isScheduled = setting('rotaEmployeeScheduleControl')
  const schedule = shallowRef<Schedule>()
  const sort = ref(ORDER.sort)

  function loadGoods(page: number) {
    const { status, record, storehouse } = shift.value
    const order = { ...ORDER, sort: sort.value }
    if (status === SHIFT_STATUS.taken) return getShiftRecord('current', page, order)
    if (status === SHIFT_STATUS.handed) return getShiftRecord('last', page, order)
    // Before anything is started, or while no warehouse is chosen yet, the list is empty without a
    // request.
    if (!isLive(status) || !storehouse) return { rows: [], total: 0 }
    const { groupId } = record ?? {}
    const query = { ...order, storehouseId: storehouse.val, groupId }
    return getLiveGoods(page, { ...query, isHandOver: isHandOver(status) })
  }

  // While goods are being counted the record id is null and `intermediateStateFlag` is set. For a
  // stored shift it is the other way round, with the id taken from `rotaRecordId`.
  async function loadTotals() {
    const { status, record, storehouse, rotaRecordId } = shift.value
    if (status === SHIFT_STATUS.none || !storehouse) return undefined
    return getShiftTotals({
      storehouseId: storehouse.val,
      groupId: record?.groupId ?? null,
      recordId: isLive(status) ? null : (rotaRecordId ?? null),
      handOverShiftFlag: isHandOver(status),
      intermediateStateFlag: isLive(status),
    })
  }

  const list = usePagedList({
    // Names what the rows depend on. The client is left out, so choosing another one does not
    // change the query.
    query: () => {
      const { status, record, storehouse } = shift.value
      return { status, record, storehouseId: storehouse?.val, sort: sort.value }
    },
    load: withSideFigures(async (page) => loadGoods(page), loadTotals),
    key: (row: ShiftGoods) => row.goodsSn,
  })
  // Stored records do not follow the stock, so only a list of live goods is loaded again.
  screen.onStale('stock', () => isLive(shift.value.status) && list.reload())

  /** With scheduling on, only who is on duty takes over, in the warehouse of the schedule. */
  async function mayTakeOver(): Promise<boolean> {
    if (!isScheduled) return true
    schedule.value = await withSpinner(getSchedule())
    if (!schedule.value.mayTakeOver) toastShow('仅餐服长可接班')
    return schedule.value.mayTakeOver
  }

  const { saving, run } = useSave()

  const startTakeOver = () =>
    run(async () => {
      // The check comes first because it also fills `schedule`, from which the warehouse is taken
      // below. Without scheduling that stays empty, and the user has to pick a warehouse.
      if (!(await mayTakeOver())) return
      sort.value = ORDER.sort
      shift.value = { status: SHIFT_STATUS.taking, storehouse: schedule.value?.storehouse }
    })

  async function openStorehouseModal() {
    // Warehouse and client can be chosen only during a take-over; a hand-over keeps those of the
    // shift.
    if (shift.value.status !== SHIFT_STATUS.taking) return
    const warehouses = await whileHere(getCompanyStorehouses())
    if (warehouses.length === 0) return toastShow('暂无仓库，请添加仓库')
    const chosen = await pickStorehouse({
      selectedId: shift.value.storehouse?.val,
      ofCompany: true,
      leadsToList: true,
    })
    if (chosen) change({ storehouse: { val: chosen.id, text: chosen.name } })
  }

  async function clientModalOpen() {
    if (shift.value.status !== SHIFT_STATUS.taking) return
    const selectedId = shift.value.client?.val
    const chosen = await pickClient({ type: 'sale', anonymous: true, selectedId })
    if (!chosen) return
    change({ client: chosen.val ? { val: chosen.val, text: chosen.text } : noClient() })
  }

  // A client who is deleted elsewhere must not stay chosen here, or `confirm` would send an id
  // that is gone.
  screen.on(
    'refreshClinentChoosed',
    (deletedId) => deletedId === shift.value.client?.val && change({ client: noClient() }),
  )

  /** The next sale of everybody who shares the shift starts with its warehouse and client. */
  async function remember(choices: { storehouse: Choice; client?: Choice }) {
    if (!isScheduled) return rememberForSales(choices)
    // Changing a finished take-over does not pass through `mayTakeOver`, so the schedule may have
    // to be read here. If that fails, nothing is remembered.
    const people = schedule.value ?? (await unlessFailed(getSchedule()))
    if (people) await rememberForSales(choices, people.userIds)
  }

  const confirm = () =>
    run(async (ticket) => {
      const { status, storehouse, client, record, isUpdataHandOver } = shift.value
      if (!storehouse) return toastHint('请选择仓库')
      const isTaking = status === SHIFT_STATUS.taking
      // A chosen client counts even with `val` 0; the record's client is used only if none could
      // be loaded. With 12 in the record and `val` 0 chosen, the result is undefined.
      const clientId = (client ? client.val : record?.clientId) || undefined
      const chosen = { storehouseId: storehouse.val, clientId }
      const step = isTaking ? 'takeOver' : 'handOver'
      // `chosen` is spread last so that it replaces the record's warehouse and client, also where
      // `clientId` is undefined.
      await confirmShift(step, { ...record, isUpdataHandOver, ...chosen }, ticket)
      toastShow(isTaking ? '接班成功' : '交班成功', { duration: 'short' })
      markStale('shifts')
      // Not awaited: the take-over is already confirmed, and the screen need not wait for the
      // choices to be stored.
      if (isTaking) void remember({ storehouse, client })
      // The state before is over, also where the new one cannot be read.
      found.data.value = undefined
      await found.reload()
    })

  async function openSubmitError(row: ShiftGoods) {
    const { status, storehouse, record } = shift.value
    const isDone = await openReport({
      row,
      storehouseId: storehouse?.val,
      groupId: record?.groupId,
      rotaRecordId: shift.value.rotaRecordId,
      isTakeOver: status === SHIFT_STATUS.taking,
    })
    if (isDone) await list.reload()
  }

  return {
    found,
    shift,
    list,
    saving,
    totals: computed(() => list.summary.value?.figures),
    sort,
    changeSort: () => (sort.value = sort.value === 'desc' ? 'asc' : 'desc'),
    startTakeOver,
    /** The goods are counted before they change hands. */
    startHandOver: () => change({ status: SHIFT_STATUS.handing, rotaRecordId: undefined }),
    // From `taken` the take-over is opened again; from any other status the hand-over is, marked
    // as an adjustment. The record stays in place, so `confirm` sends its fields along.
    changeShift: () =>
      shift.value.status === SHIFT_STATUS.taken
        ? change({ status: SHIFT_STATUS.taking })
        : change({ status: SHIFT_STATUS.handing, isUpdataHandOver: true }),
    cancel: found.reload,
    openStorehouseModal,
    clientModalOpen,
    confirm,
    openSubmitError,
  }
}
