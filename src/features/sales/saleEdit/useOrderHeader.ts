/*
 * Looks after the header of the sale: warehouse, salesperson, business date, pick-up time and the
 * choice to take goods out at once. Pickers write their result into the shared header, and the
 * displayed names are computed from it and the lists loaded at opening. A closed picker leaves the
 * header as it was. The choice to take goods out is kept in local storage instead.
 */
import { computed, ref, watch } from 'vue'
import { pickSaler } from '@/domain/company/pickers/salers'
import { getUserAccResource } from '@/foundation/core/appContext'
import { localStore } from '@/foundation/core/keyValueStore'
import { toDayjs } from '@/foundation/core/time/dates'
import { showAlert, toastShow } from '@/foundation/platform'
import { pickStorehouse } from '@/domain/company/pickers/stores'
import { halfDayText, pickDate, pickHalfDay } from '@/foundation/widgets'
import { businessTimeRange, checkBusinessTime } from '../rules/businessTime'
import { saleSettings } from '../settings'
import type { EditedOrder } from './types'

const WOUT_KEY = 'isWoutSaleOrder'
const MORNING = '1'
const [MORNING_HOUR, AFTERNOON_HOUR] = [9, 15]

/** Warehouse, salesperson, business date, and whether the goods leave the warehouse at once. */
export function useOrderHeader({ opening, header, sold, log }: EditedOrder) {
  const { allDept, allSaler } = opening.lists
  const { dating, usesStoreOut, isShowPickUpTime } = saleSettings()
  const depot = computed(() => allDept.find(({ id }) => id === header.depotId))
  // The name saved with a sold order stands in when its warehouse is not in the loaded list.
  const depotName = computed(() => depot.value?.name ?? sold?.depotName)
  const salerName = computed(
    () => allSaler.find(({ val }) => val === header.salerId)?.text ?? opening.saved?.salerName,
  )

  async function multilineOpenStorehouse() {
    // Checked before the list, so a sold order gets this message even if there are no warehouses.
    if (sold) return toastShow('改单不允许修改仓库')
    if (allDept.length === 0) return showAlert('无有效仓库，请检查所属门店是有分配仓库')
    const chosen = await pickStorehouse({ selectedId: header.depotId })
    if (chosen) header.depotId = chosen.id
  }

  async function salerModalOpen() {
    const chosen = await pickSaler({ selectedId: header.salerId })
    if (chosen) header.salerId = chosen.val
  }

  async function setBusinessTime() {
    const now = Date.now()
    const { earliest, latest } = businessTimeRange(now, dating)
    // The picker works in days, so its lower limit is widened to the start of the earliest day;
    // the exact time is checked afterwards.
    const limits = { minDate: toDayjs(earliest).startOf('day').valueOf(), maxDate: latest }
    const picked = await pickDate({ title: '业务日期', date: header.businessTime, ...limits })
    // Picking the day already set returns here, which keeps its time of day.
    if (!picked || toDayjs(picked).isSame(header.businessTime, 'day')) return
    const midnight = toDayjs(now).startOf('day').valueOf()
    // The picked day gets the present time of day: at 14:30 on the 10th, picking the 8th gives the
    // 8th at 14:30.
    const time = toDayjs(picked).startOf('day').valueOf() + (now - midnight)
    const objection = checkBusinessTime(time, now, dating)
    // Logged before the objection is acted on, so refused dates are recorded too.
    log('选择业务日期', {
      changeBusinessTime: dating.mayBackdate,
      picked: time,
      midnight,
      former: header.businessTime,
    })
    if (objection) toastShow(objection)
    else header.businessTime = time
  }

  const pickUpText = computed(() => halfDayText({ date: header.pickUpTime }))

  async function setPickUpTime() {
    const picked = await pickHalfDay({ title: '取货时间', date: header.pickUpTime })
    if (!picked) return
    const hour = picked.lastId === MORNING ? MORNING_HOUR : AFTERNOON_HOUR
    header.pickUpTime = toDayjs(picked.date).hour(hour).valueOf()
  }

  const offersWout = usesStoreOut && !sold && getUserAccResource('storeOutOrderApproval')
  // Only the stored text 'true' switches this on, and only where the choice is offered; a missing
  // entry counts as false.
  const isWout = ref(offersWout && localStore.get(WOUT_KEY) === 'true')
  watch(isWout, (chosen) => localStore.set(WOUT_KEY, String(chosen)))

  return {
    depot,
    depotName,
    salerName,
    isShowPickUpTime,
    pickUpText,
    setPickUpTime,
    offersWout,
    isWout,
    multilineOpenStorehouse,
    salerModalOpen,
    setBusinessTime,
  }
}

export type OrderHeaderPart = ReturnType<typeof useOrderHeader>
