/*
 * Lists nearby BLE scanners for the pairing screen and connects or disconnects them on a tap. A
 * search seeds the list with the connected scanner, then adds what the scan reports until stop is
 * called. A failed connection makes the next search reset Bluetooth first.
 */
import { computed, shallowRef } from 'vue'
import type { BleDevice } from '@/foundation/plugins'
import { connect, disconnect, resetBluetooth, startScan, stopScan } from '../bleScanner'
import { getScannerDeviceName } from '../scannerModels'
import { scanners } from '../scannerState'
import type { ScannerList, ScannerRow } from './scannerList'

export function useBleList(): ScannerList {
  const found = shallowRef<BleDevice[]>([])
  let isSearching = false
  let hasFailed = false

  function add(scanner: BleDevice): void {
    // The connected scanner is put in by search and not by the scan, so the scan could report its
    // address a second time.
    if (found.value.some(({ address }) => address === scanner.address)) return
    found.value = [...found.value, scanner]
  }

  function rowOf(scanner: BleDevice): ScannerRow {
    // Read from reactive state inside the computed rows, so they are rebuilt when the connection
    // changes.
    const isConnected = scanners.ble?.address === scanner.address
    return {
      address: scanner.address,
      name: getScannerDeviceName(scanner, scanners.bleDevicesList),
      isConnected,
      async toggle() {
        if (isConnected) await disconnect()
        else hasFailed = !(await connect(scanner))
      },
    }
  }

  return {
    rows: computed(() => found.value.map(rowOf)),
    async search() {
      isSearching = true
      if (hasFailed) await resetBluetooth()
      hasFailed = false
      // A connected scanner no longer advertises.
      found.value = scanners.ble ? [scanners.ble] : []
      // The callback is asked after the permission and the model list are awaited, so a stop in
      // the meantime prevents the scan.
      await startScan(add, () => isSearching)
    },
    stop() {
      isSearching = false
      stopScan()
    },
  }
}
