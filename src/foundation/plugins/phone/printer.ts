/*
 * Builds two plugins over the one native service 'BluetoothPrinter': one for connections and
 * receipts, one for sheets and labels. Their printing methods go through `textAction`, so a caller
 * can show whatever text comes back. The serial number is the exception in timing: its question
 * runs against a timer.
 */
import { quietly } from '../pluginError'
import type { Plugins, PrinterDevice } from '../types'
import { listed, releaseAll, type NativeService, type WithService } from './bridge'

const SERIAL_NUMBER_WAIT_MS = 5000

/** An action that answers a text, or some acknowledgement that means nothing to the user. */
const textAction =
  ({ call }: NativeService, action: string) =>
  async (...args: unknown[]) => {
    // 'Paper low' would be passed on, while true, null and an empty text become undefined. A
    // rejected call is not caught here and reaches the caller.
    const answer = await call(action, ...args)
    return typeof answer === 'string' && answer !== '' ? answer : undefined
  }

/** Some printers never answer this question. */
function readDeviceSn(native: NativeService): Promise<string | undefined> {
  return new Promise((resolve) => {
    // Whichever comes first settles the promise, and a later `resolve` has no effect. The timer
    // passes no value, so the answer is then undefined.
    const timer = setTimeout(resolve, SERIAL_NUMBER_WAIT_MS)
    // A PluginError becomes undefined through `quietly`, so a refused question is answered at once
    // instead of after the full wait.
    void quietly(textAction(native, 'readDeviceSn')())
      .then(resolve)
      .finally(() => clearTimeout(timer))
  })
}

export const printerPlugins = (withService: WithService): Partial<Plugins> => ({
  bluetoothPrinter: withService('BluetoothPrinter', (native) => ({
    list: () => listed(native.call<PrinterDevice[] | null>('list')),
    // One release covers all three subscriptions. A hook may be left out, and a null list reaches
    // it as an empty array.
    onDiscovery: (hooks) =>
      releaseAll(
        native.on<PrinterDevice[] | null>('unbondDeviceslist', (all) =>
          hooks.unbondDeviceslist?.(all ?? []),
        ),
        native.on('bondDeviceslist', () => hooks.bondDeviceslist?.()),
        native.on<PrinterDevice[] | null>('bleDeviceslist', (all) =>
          hooks.bleDeviceslist?.(all ?? []),
        ),
      ),
    connect: native.action('connect'),
    open: textAction(native, 'open'),
    close: native.action('close'),
    print: textAction(native, 'print'),
    innerPrint: textAction(native, 'innerPrint'),
    printInstructions: textAction(native, 'printInstructions'),
    readDeviceSn: () => readDeviceSn(native),
  })),
  sheetPrinter: withService('BluetoothPrinter', (native) => ({
    printExpressArray: textAction(native, 'printExpressArray'),
    printLabelArray: textAction(native, 'printLabelArray'),
    printBRDQRcodeArray: textAction(native, 'printBRDQRcodeArray'),
    readDeviceMac: textAction(native, 'readDeviceMac'),
    sendCmd: native.action('sendCmd'),
  })),
})
