import { device } from '@/foundation/core/device'
import { showAlert } from '@/foundation/platform'
import { type BluetoothPrinter, PluginError, pluginProxy } from '@/foundation/plugins'
import { getExistPrinterByMac, saveUserBluetoothInfo } from '../api'
import { checkBlePrinter } from '../route/bleRules'
import { isBlePrinted } from '../settings/deviceSettings'
import { getBlePrinterList } from '../settings/printConfigs'
import type { ChosenPrinter, PrinterIdentity } from '../types'

export type PrintOutcome = 'printed' | 'failed' | 'unreachable'

export interface Connection {
  plugin: BluetoothPrinter
  printer: ChosenPrinter
  identity: PrinterIdentity
  /** The cloud could not be asked about the printer. */
  isUnidentified: boolean
}

/** A printer that the cloud does not know, or cannot be asked about, prints all the same. */
async function identify(printer: ChosenPrinter, macAddress: string) {
  const [known, rules] = await Promise.all([
    getExistPrinterByMac(macAddress).catch(() => null),
    getBlePrinterList(),
  ])
  const hasOwnCommands = checkBlePrinter(rules, printer.name, 'isGetPrintCommandType')
  const identity: PrinterIdentity = {
    macAddress,
    brand: known?.brand,
    commandType: (hasOwnCommands && known?.commandType) || '',
  }
  return { identity, isUnidentified: known === null }
}

/**
 * The data for a printer that is open. Home closes the connection once it has arrived, or has failed
 * to: before that, home would take the printer away from under its print.
 */
export const untilData = <Data>(request: Promise<Data>) =>
  request.finally(() => (isBlePrinted.value = true))

/** Nothing when the printer cannot be opened: it is off, out of reach or taken by another phone. */
export async function openPrinter({ id, bleType, mac }: { id: string } & Partial<ChosenPrinter>) {
  const plugin = pluginProxy.bluetoothPrinter
  if (!plugin) return undefined
  // An earlier print may have left it to home to close the connection.
  isBlePrinted.value = false
  try {
    const answeredMac = await plugin.open(id, bleType)
    const address = mac ?? (device.platform === 'android' ? id : (answeredMac ?? ''))
    return { plugin, macAddress: address.replace(/:/g, '') }
  } catch (error) {
    isBlePrinted.value = true
    if (error instanceof PluginError) return undefined
    throw error
  }
}

export async function connectBluetooth(printer: ChosenPrinter): Promise<Connection | undefined> {
  const opened = await openPrinter(printer)
  return (
    opened && { plugin: opened.plugin, printer, ...(await identify(printer, opened.macAddress)) }
  )
}

const CONNECTION_HELP = [
  '1.打印设备可能被占用，将其他连接设备的账号退出打印页面，或断开其他连接手机与设备的蓝牙连接。',
  '2.若打印设备未占用，请重启打印设备',
]

export const alertUnreachable = () =>
  showAlert(CONNECTION_HELP.join('\n'), { title: '设备连接失败' })

/** The printer list shows the printers that were used last at its top. */
export function updatePrintTime({ name }: ChosenPrinter): void {
  if (!name) return
  saveUserBluetoothInfo({ bluetoothId: name, lastConnectTime: Date.now() }).catch(() => undefined)
}
