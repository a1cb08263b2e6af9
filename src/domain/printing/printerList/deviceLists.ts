import { uniqueArray } from '@/foundation/core/collections/collections'
import { stableSort } from '@/foundation/core/collections/sorting'
import type { PrinterDevice } from '@/foundation/plugins'
import { type BlePrinterRule, checkBlePrinter } from '../route/bleRules'
import type { ChosenPrinter, UserBluetoothInfo } from '../types'

export interface ListedPrinter extends ChosenPrinter {
  /** It was found by the BLE search, and so is paired by the app instead of the phone. */
  blueType?: 'ble'
  note?: UserBluetoothInfo
}

/** All that the phone, the maker and the back end have told so far. */
export interface Reports {
  bonded: PrinterDevice[]
  unbonded: PrinterDevice[]
  ble: PrinterDevice[]
  pairedBleIds: unknown[]
  rules: BlePrinterRule[]
  notes: UserBluetoothInfo[]
}

/** BLE devices are reported one by one and over again, some of them by name only the second time. */
export const withReported = (known: PrinterDevice[], reported: PrinterDevice[]) =>
  uniqueArray([...known, ...reported], ({ id, name }) => [id, name])

const lastUseOf = ({ note }: ListedPrinter) =>
  Math.max(note?.lastConnectTime ?? 0, note?.lastPairTime ?? 0)

/** The two lists, whatever the order in which the reports came. The printer used last is on top. */
export function deviceListsOf({ bonded, unbonded, ble, pairedBleIds, rules, notes }: Reports) {
  const listed = new Set<string>()
  function isNew({ id }: PrinterDevice) {
    if (!id || listed.has(id)) return false
    listed.add(id)
    return true
  }
  const entries = (devices: PrinterDevice[], blueType?: 'ble') =>
    devices.filter(isNew).map(({ id, name, mac }): ListedPrinter => ({
      id,
      name: name ?? '',
      mac,
      blueType,
      bleType: blueType || checkBlePrinter(rules, name, 'isUseBle') ? 1 : 2,
      note: notes.find(({ bluetoothId }) => String(bluetoothId) === name),
    }))
  const byLastUse = (printers: ListedPrinter[]) =>
    stableSort(printers, (one, other) => lastUseOf(other) - lastUseOf(one))

  // Headphones and watches answer the BLE search too.
  const blePrinters = ble.filter(({ name }) => checkBlePrinter(rules, name, 'isShow'))
  const pairedBle = blePrinters.filter(({ id }) => pairedBleIds.includes(id))
  const paired = byLastUse([...entries(bonded), ...entries(pairedBle, 'ble')])
  const found = byLastUse([...entries(blePrinters, 'ble'), ...entries(unbonded)])
  return { paired, found }
}
