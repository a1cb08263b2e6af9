/*
 * Drives the screen on which a user pairs a scanner and tries it out. It holds one list for BLE
 * and one for classic devices, and the chosen type decides which of them searches and supplies the
 * rows. Leaving the screen stops the search and hands over to automatic reconnection.
 */
import { computed, onScopeDispose, ref, watch } from 'vue'
import { device } from '@/foundation/core/device'
import { useScreen, withSpinner } from '@/foundation/platform'
import { DEVICE_PATIENCE_MS, pluginProxy, whilePatient } from '@/foundation/plugins'
import { useScanner } from '../../scanning/useScanner'
import { autoConnect } from '../bleScanner'
import type { ScannerRow } from './scannerList'
import { useBleList } from './useBleList'
import { useClassicList } from './useClassicList'

/** "new" is Bluetooth 4.0 Low Energy, "old" the classic serial port. */
type ScannerType = 'new' | 'old'

const SHOWN_TRIAL_CODES = 5

export function useBluetoothScaner() {
  const screen = useScreen<'eventmenu.scaner'>()
  const { ble, classicBluetooth } = pluginProxy
  const lists = {
    new: useBleList(),
    old: useClassicList(async () => screen.isShown.value && screen.back()),
  }

  // Android begins with BLE when it is available; iOS does so only if classic Bluetooth is
  // missing.
  const startsWithBle = ble && (device.platform === 'android' || !classicBluetooth)
  const scannerType = ref<ScannerType>(startsWithBle ? 'new' : 'old')
  const list = computed(() => lists[scannerType.value])

  watch(
    list,
    (shown, _before, onCleanup) => {
      // Runs before the next list searches and also when the scope ends, so the two lists do not
      // search at the same time.
      onCleanup(shown.stop)
      return shown.search()
    },
    { immediate: true },
  )
  // Vue stops the watcher before it runs this callback, so the list's stop cannot cancel the scan
  // started here.
  onScopeDispose(() => void autoConnect())

  const trialCodes = ref<string[]>([])
  // Newest first: a sixth code pushes out the oldest.
  useScanner((code) => (trialCodes.value = [code, ...trialCodes.value].slice(0, SHOWN_TRIAL_CODES)))

  let isSwitching = false
  async function toggle(row: ScannerRow): Promise<void> {
    // Taps during a running switch are dropped, not queued.
    if (isSwitching) return
    isSwitching = true
    await withSpinner(whilePatient(row.toggle())).finally(() => (isSwitching = false))
  }

  return {
    hasBluetooth: Boolean(ble ?? classicBluetooth),
    hasBothTypes: Boolean(ble && classicBluetooth),
    scannerType,
    rows: computed(() => list.value.rows.value),
    trialCodes,
    search: () => withSpinner(list.value.search(), DEVICE_PATIENCE_MS),
    toggle,
  }
}
