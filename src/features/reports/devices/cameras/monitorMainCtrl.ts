import { computed, ref, shallowRef, watch } from 'vue'
import { unlessFailed } from '@/foundation/core/http'
import { remembered } from '@/foundation/core/remembered'
import { sumBy, toNumber } from '@/foundation/core/numbers/exact'
import { lbCurrency } from '@/foundation/core/numbers/money'
import { dateFormat } from '@/foundation/core/time/dates'
import { go, showAlert, useLoad, useScreen, whileHere } from '@/foundation/platform'
import { pluginProxy } from '@/foundation/plugins'
import { type Chart, pickDate, showOptions } from '@/foundation/widgets'
import { getChannels, getPlayerKeys, getSalesByHour, getVisitorsByHour } from './api'
import { useDefinition } from './definition'
import { playAddress } from './rules'
import type { Channel, HourlyCount } from './types'

const HOURS = Array.from({ length: 24 }, (_, hour) => hour)
const lastDevice = remembered('monitorDevice', { for: 'user' })

interface DayCounts {
  visitors?: HourlyCount[]
  sales?: HourlyCount[]
}

const sumOf = (rows?: HourlyCount[]) => rows && toNumber(sumBy(rows, ({ value }) => value))

const chartOf = ({ visitors = [], sales = [] }: DayCounts): Chart => ({
  places: HOURS.map(String),
  placesName: '时刻',
  tipTitle: (hour) => `${hour}时`,
  series: [
    { name: '进店人数', kind: 'line', values: visitors.map(({ value }) => value) },
    {
      name: '销售额',
      kind: 'bar',
      usesSecondAxis: true,
      values: sales.map(({ value }) => value),
      text: (amount) => lbCurrency(amount),
    },
  ],
  axes: [{ name: '人数' }, { name: '销售额(￥)' }],
})

/** The shop's cameras, of which the one looked at last opens first. */
function useChosenCamera() {
  const channels = useLoad(getChannels)
  const selectedDevice = shallowRef<Channel>()
  watch(channels.data, (list = []) => {
    const last = list.find(({ deviceSerial }) => deviceSerial === lastDevice.value)
    selectedDevice.value = last ?? list[0]
  })
  useScreen().onStale('devices', channels.reload)

  const chooseDevice = (tap: Event) =>
    showOptions(
      tap,
      (channels.data.value ?? []).map((value) => ({ value, text: value.channelName })),
      selectedDevice.value,
      (channel) => {
        selectedDevice.value = channel
        if (channel) lastDevice.value = channel.deviceSerial
      },
    )

  return { channels, selectedDevice, chooseDevice }
}

/** What a camera counted on one day, beside what the shop sold. */
export function useMonitor() {
  const { selectedDevice, ...cameras } = useChosenCamera()
  const day = ref(Date.now())
  const counts = shallowRef<DayCounts>()
  const isDrawing = ref(false)

  watch([selectedDevice, day], async ([device, asked]) => {
    if (!device) return void (counts.value = undefined)
    isDrawing.value = true
    const [sales, visitors] = await Promise.all([
      unlessFailed(getSalesByHour(asked)),
      unlessFailed(getVisitorsByHour(device.deviceSerial, asked)),
    ])
    if (device !== selectedDevice.value || asked !== day.value) return
    isDrawing.value = false
    // A series that failed is empty: the last one belongs to another day or camera.
    counts.value = { visitors, sales }
  })

  async function chooseDay() {
    const date = await pickDate({ date: new Date(day.value) })
    if (date) day.value = date.getTime()
  }

  const { liveType, showSheet } = useDefinition()

  async function play(type: 'live' | 'rec') {
    const device = selectedDevice.value
    if (!device) return
    const keys = await whileHere(unlessFailed(getPlayerKeys()))
    if (!keys?.appKey || !keys.accessToken || !pluginProxy.tavrelVideo) {
      return showAlert('无法播放，请联系在线客服')
    }
    const recorded = type === 'rec' ? dateFormat(day.value, 'yyyyMMdd') : undefined
    const address = playAddress(device.deviceSerial, { definition: liveType.value, day: recorded })
    const options = { title: device.channelName, type }
    await pluginProxy.tavrelVideo.openServiceVideo(keys.appKey, keys.accessToken, address, options)
  }

  return {
    ...cameras,
    selectedDevice,
    day,
    chooseDay,
    isDrawing,
    liveType,
    showSheet,
    play,
    visitorCount: computed(() => sumOf(counts.value?.visitors)),
    soldAmount: computed(() => sumOf(counts.value?.sales)),
    chart: computed(() => counts.value && chartOf(counts.value)),
    watchHere: ({ channelName, deviceSerial }: Channel) =>
      go('eventmenu.monitorLive', { channelName, serialNo: deviceSerial }),
  }
}
