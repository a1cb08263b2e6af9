import { device } from '@/core/device'
import { type BluetoothPrinter, PluginError, pluginProxy } from '@/plugins'
import { getExistPrinterByMac } from '../api'
import { checkBlePrinter } from '../route/bleRules'
import { markConnectionOpen } from '../settings/deviceSettings'
import { getBlePrinterList } from '../settings/printConfigs'
import type { ChosenPrinter, PrinterIdentity } from '../types'

export interface Connection {
  plugin: BluetoothPrinter
  printer: ChosenPrinter
  identity: PrinterIdentity
}

/** A printer that the cloud does not know, or cannot be asked about, prints all the same. */
async function identify(printer: ChosenPrinter, answeredMac = ''): Promise<PrinterIdentity> {
  const address = printer.mac ?? (device.platform === 'android' ? printer.id : answeredMac)
  const macAddress = address.replace(/:/g, '')
  const [known, rules] = await Promise.all([
    getExistPrinterByMac(macAddress).catch(() => undefined),
    getBlePrinterList(),
  ])
  const hasOwnCommands = checkBlePrinter(rules, printer.name, 'isGetPrintCommandType')
  return {
    macAddress,
    brand: known?.brand,
    commandType: (hasOwnCommands && known?.commandType) || '',
  }
}

/** Nothing when the printer cannot be opened: it is off, out of reach or taken by another phone. */
export async function connectBluetooth(printer: ChosenPrinter): Promise<Connection | undefined> {
  const plugin = pluginProxy.bluetoothPrinter
  if (!plugin) return undefined
  try {
    const answeredMac = await plugin.open(printer.id, printer.bleType)
    markConnectionOpen()
    return { plugin, printer, identity: await identify(printer, answeredMac) }
  } catch (error) {
    if (error instanceof PluginError) return undefined
    throw error
  }
}
