/*
 * Lists classic Bluetooth devices for the pairing screen. Discovery events only trigger a refresh,
 * which reads the whole list from the plugin, so rows show its state and not the events' contents.
 * A search sets up the listeners that keep the list current, and stop releases them along with any
 * waiting refresh.
 */
import { computed, shallowRef } from 'vue'
import { device } from '@/foundation/core/device'
import { toastShow } from '@/foundation/platform'
import { pluginProxy, quietly, type ClassicDevice, type Release } from '@/foundation/plugins'
import { checkPermission } from '../../permissions'
import { connectClassic, disconnectClassic } from '../classicScanner'
import { UNNAMED_DEVICE } from '../scannerModels'
import type { ScannerList, ScannerRow } from './scannerList'

/** Devices are found in bursts, and a list that keeps moving cannot be tapped. */
const REFRESH_GAP_MS = 4750

export function useClassicList(onPaired: () => Promise<unknown>): ScannerList {
  const bluetooth = pluginProxy.classicBluetooth
  const found = shallowRef<ClassicDevice[]>([])
  let releases: Release[] = []
  let refreshedAt = 0
  let timer: ReturnType<typeof setTimeout> | undefined

  async function refresh(): Promise<void> {
    // A failed query empties the list instead of keeping old rows.
    found.value = (await quietly(bluetooth?.getDevices())) ?? []
  }

  function onNewDevice(): void {
    clearTimeout(timer)
    // Spaces these refreshes at least 4750 ms apart. After one at 10000, a device found at 12000
    // waits 2750 ms; another at 13000 restarts the timer with 1750 ms, so both are shown at 14750.
    // The first device is shown at once, as refreshedAt is 0.
    const wait = refreshedAt + REFRESH_GAP_MS - Date.now()
    timer = setTimeout(
      () => {
        refreshedAt = Date.now()
        void refresh()
      },
      Math.max(0, wait),
    )
  }

  function onStateChange(isOn: boolean): void {
    if (isOn) return void refresh()
    found.value = []
    toastShow('蓝牙已经关闭')
  }

  const rowOf = (scanner: ClassicDevice): ScannerRow => ({
    address: scanner.deviceAddress,
    name: scanner.deviceName || UNNAMED_DEVICE,
    isConnected: Boolean(scanner.isConnected),
    async toggle() {
      if (scanner.isConnected) await disconnectClassic(scanner)
      else if ((await connectClassic(scanner)) && device.platform !== 'ios') await onPaired()
      await refresh()
    },
  })

  function stop(): void {
    clearTimeout(timer)
    for (const release of releases) release()
    releases = []
    void quietly(bluetooth?.stopScan())
  }

  async function search(): Promise<void> {
    if (!bluetooth) return
    // Releases the listeners of an earlier search, which would otherwise react twice to each
    // event.
    stop()
    releases = [
      bluetooth.onNewDevice(onNewDevice),
      bluetooth.onStateChange(onStateChange),
      bluetooth.onDisconnect(() => void refresh()),
    ]
    if (!(await checkPermission('BC_BLUETOOTH_START_SCAN_CLASSICAL'))) return
    await quietly(bluetooth.openBluetooth())
    // A stop during the awaits above has emptied releases, and starting then would leave a scan
    // that nobody ends.
    const isStillWanted = releases.length > 0
    if (isStillWanted) await quietly(bluetooth.startScan())
    await refresh()
  }

  return { rows: computed(() => found.value.map(rowOf)), search, stop }
}
