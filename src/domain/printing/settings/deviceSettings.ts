import { remembered } from '@/foundation/core/remembered'
import type { ChosenPrinter } from '../types'

// These belong to the phone, by order type. All accounts on it share them.

export const OrderPrintType = { bluePrint: 1, cloudPrint: 2, remotePrint: 3 } as const
export type Channel = (typeof OrderPrintType)[keyof typeof OrderPrintType]

function byOrderType(prefix: string) {
  const keptFor = (orderType: number) => remembered(prefix + orderType, { for: 'device' })
  return {
    get: (orderType: number) => keptFor(orderType).value || undefined,
    set: (orderType: number, value: string | number | boolean = '') =>
      void (keptFor(orderType).value = String(value)),
  }
}

const printerId = byOrderType('bluePrinter')
const printerName = byOrderType('bluePrinterDeviceName')
const printerMac = byOrderType('bluePrinterMac')
const bleType = byOrderType('bleType')
const channel = byOrderType('orderPrintType')
const autoPrinted = byOrderType('TZAutoPrinted')

export const printTimes = byOrderType('PrintTimes')
export const printBorder = byOrderType('PrintBorder')

export function rememberedPrinter(orderType: number): ChosenPrinter | undefined {
  const id = printerId.get(orderType)
  if (!id) return undefined
  return {
    id,
    name: printerName.get(orderType) ?? '',
    mac: printerMac.get(orderType),
    bleType: bleType.get(orderType) === '1' ? 1 : 2,
  }
}

export function rememberPrinter(orderType: number, printer: ChosenPrinter): void {
  printerId.set(orderType, printer.id)
  printerName.set(orderType, printer.name)
  printerMac.set(orderType, printer.mac)
  bleType.set(orderType, printer.bleType)
}

export const rememberChannel = (orderType: number, id: Channel) => channel.set(orderType, id)

export function rememberBluetooth(orderType: number, printer: ChosenPrinter): void {
  rememberPrinter(orderType, printer)
  rememberChannel(orderType, OrderPrintType.bluePrint)
}

/** Whether the order type was last printed on a cloud printer. */
export const isCloudPrint = (orderType: number) =>
  Number(channel.get(orderType)) === OrderPrintType.cloudPrint

/** The switch "开单后立刻打印". */
export const isAutoPrint = (orderType: number) => autoPrinted.get(orderType) === 'true'
export const setAutoPrint = (orderType: number, isOn: boolean) => autoPrinted.set(orderType, isOn)

/** The connection stays open for the next print. The home screen closes it when it sees this. */
export const isBlePrinted = remembered('isBLEPrinted', { for: 'device', as: ['1', '0'] })

/** The phone does not pair BLE printers: one counts as paired once the user has chosen it. */
const pairedBle = remembered('connectBleList', { for: 'device', as: Array.isArray })
export const pairedBleIds = (): unknown[] => pairedBle.value ?? []

export function pairBle(id: string): void {
  pairedBle.value = [...new Set([...pairedBleIds(), id])]
}
