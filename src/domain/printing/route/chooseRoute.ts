import type { ChosenPrinter, PrintKindConfig } from '../types'

type Route =
  { way: 'inner' } | { way: 'bluetooth'; printer: ChosenPrinter } | { way: 'printerList' }

interface Phone {
  isPosDevice: boolean
  androidChannel: string
  /** The printer last used for the order type. */
  printer?: ChosenPrinter
}

/** The terminals of this channel offer their own printer as a Bluetooth device. */
const BLUETOOTH_TERMINAL_CHANNEL = 'shangmi-Channel'

/** Which way a print goes that is not meant for the cloud. */
export function chooseRoute({ isPosDevice, androidChannel, printer }: Phone): Route {
  if (isPosDevice && androidChannel !== BLUETOOTH_TERMINAL_CHANNEL) return { way: 'inner' }
  return printer ? { way: 'bluetooth', printer } : { way: 'printerList' }
}

/** Whether the server builds the printer commands of an order type. Otherwise the app lays it out. */
export function isServerBuilt(configs: readonly PrintKindConfig[], orderType: number): boolean {
  const config = configs.find(({ typeId }) => String(typeId) === String(orderType))
  return parseInt(String(config?.printMode)) === 1
}
