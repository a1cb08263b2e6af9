import { computed, ref, shallowRef, triggerRef, watch } from 'vue'
import { unlessFailed } from '@/foundation/core/http'
import { lbCurrency } from '@/foundation/core/numbers/money'
import { go, toastShow, useLoad, useScreen } from '@/foundation/platform'
import { type Chart, showOptions } from '@/foundation/widgets'
import {
  type Counted,
  type Flow,
  getCounters,
  getCounts,
  getFlow,
  type PassengerCounter,
} from './api'

const WEEKDAYS = ['周一', '周二', '周三', '周四', '周五', '周六', '周日']
const HOURS = Array.from({ length: 24 }, (_, hour) => (hour < 23 ? `${hour}:00` : '23:59'))

interface FlowType {
  value: string
  text: string
  field: keyof Counted
  axis: string
}

export const FLOW_TYPES: FlowType[] = [
  { value: 'today', text: '今日', field: 'passengerSumCnt', axis: '人次' },
  { value: 'week', text: '本周', field: 'passengerSumCnt', axis: '人次' },
  { value: 'unitPrice', text: '客单价', field: 'guestUnitPrice', axis: '单价' },
  { value: 'transferRate', text: '转化率', field: 'passengerTransferRate', axis: '转化率' },
]

type Counts = Awaited<ReturnType<typeof getCounts>>

function chartOf({ field, axis }: FlowType, { current, before }: Counts, isByHour: boolean): Chart {
  const series = (name: string, color: string, rows: Counted[]) => ({
    name,
    color,
    kind: 'line' as const,
    isFilled: true,
    writesValues: 'end' as const,
    values: rows.map((row) => row[field] ?? 0),
  })
  return {
    places: isByHour ? HOURS : WEEKDAYS,
    placesName: '时间',
    series: [
      series(isByHour ? '今日' : '本周', '#FF9500', current),
      series(isByHour ? '上周同比' : '上周', '#E4E4E4', before),
    ],
    axes: [{ name: axis }],
  }
}

/** Who came into a shop, as its counter saw it. */
export function usePassengerVolume() {
  const counters = useLoad(() => getCounters())
  const selectedShop = shallowRef<PassengerCounter>()
  watch(counters.data, (list) => (selectedShop.value = list?.[0]))
  useScreen().onStale('devices', counters.reload)

  const type = ref('today')
  const isByHour = computed(() => type.value === 'today')

  const totals = shallowRef<Flow>()
  const chart = shallowRef<Chart>()
  const isDrawing = ref(false)

  watch(selectedShop, async (shop) => {
    totals.value = undefined
    const flow = shop?.id === undefined ? undefined : await unlessFailed(getFlow(shop.id))
    if (shop === selectedShop.value) totals.value = flow
  })

  watch([selectedShop, type], async ([shop, asked]) => {
    const kind = FLOW_TYPES.find(({ value }) => value === asked)
    if (shop?.id === undefined || !kind) return void (chart.value = undefined)
    isDrawing.value = true
    const counts = await unlessFailed(getCounts(shop.id, isByHour.value))
    if (shop !== selectedShop.value || asked !== type.value) return
    isDrawing.value = false
    // What belongs to another counter must not pass for this one's.
    chart.value = counts && chartOf(kind, counts, isByHour.value)
  })

  const chooseShop = (tap: Event) =>
    showOptions(
      tap,
      (counters.data.value ?? []).map((value) => ({ value, text: value.shopName })),
      selectedShop.value,
      (shop) => {
        selectedShop.value = shop
        // Whoever chooses the same one again wants to know how things stand by now.
        triggerRef(selectedShop)
      },
    )

  function gotoRecord() {
    if (!selectedShop.value)
      return toastShow('请先添加设备！', { duration: 'short', position: 'center' })
    const { imei, shopName } = selectedShop.value
    return go('eventmenu.pvRecord', { imei, shopName })
  }

  return {
    counters,
    selectedShop,
    chooseShop,
    type,
    isByHour,
    chart,
    isDrawing,
    gotoRecord,
    count: (name: keyof Flow) => totals.value?.[name] ?? '...',
    price: (name: keyof Flow) => (totals.value ? lbCurrency(totals.value[name]) : '...'),
  }
}
