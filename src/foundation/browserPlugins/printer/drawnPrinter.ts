import { PluginError, type BluetoothPrinter, type PrinterDiscovery } from '@/foundation/plugins'
import type { PlacedLabel } from '@/foundation/plugins/labelData'
import type { PrintElement } from '@/foundation/plugins/printData'

const DESK_PRINTER = { id: '02:00:00:00:00:01', name: '模拟打印机' }
const SWITCHED_OFF = { id: '02:00:00:00:00:02', name: '模拟打印机（已关机）' }
const PORTABLE = { id: '02:00:00:00:00:03', name: '模拟便携打印机' }

const paired = new Set([DESK_PRINTER])
const listeners = new Set<PrinterDiscovery>()

async function putOut(elements: PrintElement[], copies: number): Promise<undefined> {
  const { addSheets } = await import('./tray')
  addSheets(elements, copies)
}

const print: BluetoothPrinter['print'] = (data, times) => putOut([data].flat(), Number(times) || 1)

/** The stand-in's printer commands are the elements or the labels themselves, as JSON text. */
function readCommands(commands = ''): PrintElement[] | { labels: PlacedLabel[] } {
  try {
    return JSON.parse(commands)
  } catch {
    throw new PluginError('模拟打印机不认识这些指令')
  }
}

/** A printer that draws its paper, with two more nearby to try pairing and a failed connection. */
export const drawnPrinter: BluetoothPrinter = {
  list: async () => [...paired],

  onDiscovery(hooks) {
    listeners.add(hooks)
    hooks.unbondDeviceslist?.([SWITCHED_OFF])
    hooks.bleDeviceslist?.([PORTABLE])
    return () => void listeners.delete(hooks)
  },

  async connect() {
    paired.add(SWITCHED_OFF)
    for (const hooks of listeners) hooks.bondDeviceslist?.()
  },

  async open(id) {
    if (id !== DESK_PRINTER.id && id !== PORTABLE.id) throw new PluginError()
    return id
  },

  close: async () => undefined,
  print,
  innerPrint: print,

  // The app sends commands once for each copy, so the number that comes with them is not used.
  async printInstructions({ object }) {
    const commands = readCommands(object?.cmdContent ?? undefined)
    if (Array.isArray(commands)) return putOut(commands, 1)
    const { addLabel } = await import('./labels')
    for (const label of commands.labels) addLabel(label)
    return undefined
  },

  readDeviceSn: async () => undefined,
}
