import { device } from '@/foundation/core/device'
import { type BluetoothPrinter, PluginError, pluginProxy } from '@/foundation/plugins'
import { getExistPrinterByMac } from '../api'
import { checkBlePrinter } from '../route/bleRules'
import { markConnectionOpen } from '../settings/deviceSettings'
import { getBlePrinterList } from '../settings/printConfigs'
import type { ChosenPrinter, PrinterIdentity } from '../types'

export interface Connection {
  plugin: BluetoothPrinter
  printer: ChosenPrinter
  identity: PrinterIdentity
  /** The cloud could not be asked about the printer. */
  isUnidentified: boolean
}

/** A printer that the cloud does not know, or cannot be asked about, prints all the same. */
async function identify(printer: ChosenPrinter, answeredMac = '') {
  const address = printer.mac ?? (device.platform === 'android' ? printer.id : answeredMac)
  const macAddress = address.replace(/:/g, '')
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

/** Nothing when the printer cannot be opened: it is off, out of reach or taken by another phone. */
export async function connectBluetooth(printer: ChosenPrinter): Promise<Connection | undefined> {
  const plugin = pluginProxy.bluetoothPrinter
  if (!plugin) return undefined
  try {
    const answeredMac = await plugin.open(printer.id, printer.bleType)
    markConnectionOpen()
    return { plugin, printer, ...(await identify(printer, answeredMac)) }
  } catch (error) {
    if (error instanceof PluginError) return undefined
    throw error
  }
}
