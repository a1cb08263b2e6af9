import { device } from '@/foundation/core/device'
import { showAlert } from '@/foundation/platform'
import { type BluetoothPrinter, PluginError, pluginProxy } from '@/foundation/plugins'
import { getExistPrinterByMac, saveUserBluetoothInfo } from '../api'
import { checkBlePrinter } from '../route/bleRules'
import { getBlePrinterList } from '../settings/printConfigs'
import type { ChosenPrinter, PrinterIdentity } from '../types'
import type { Attempt } from './underWay'

export type PrintOutcome = 'printed' | 'failed' | 'unreachable'

export interface OpenPrinter {
  plugin: BluetoothPrinter
  macAddress: string
  /** Sends something to this printer, whichever the phone has turned to meanwhile. */
  send: Attempt['ask']
}

export interface Connection extends OpenPrinter {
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

/** The phone is connected to one printer at a time. */
let connectedId: string | undefined

/** Nothing when the printer cannot be opened: it is off, out of reach or taken by another phone. */
export async function openPrinter(
  { id, bleType, mac }: { id: string } & Partial<ChosenPrinter>,
  { ask }: Attempt,
): Promise<OpenPrinter | undefined> {
  const plugin = pluginProxy.bluetoothPrinter
  if (!plugin) return undefined
  const open = () => {
    connectedId = id
    return plugin.open(id, bleType)
  }
  try {
    const answeredMac = await ask(open)
    const address = mac ?? (device.platform === 'android' ? id : (answeredMac ?? ''))
    return {
      plugin,
      macAddress: address.replace(/:/g, ''),
      async send(call, isLast) {
        if (connectedId !== id) await ask(open)
        return ask(call, isLast)
      },
    }
  } catch (error) {
    if (error instanceof PluginError) return undefined
    throw error
  }
}

export async function connectBluetooth(
  printer: ChosenPrinter,
  attempt: Attempt,
): Promise<Connection | undefined> {
  const opened = await openPrinter(printer, attempt)
  return opened && { ...opened, printer, ...(await identify(printer, opened.macAddress)) }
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
