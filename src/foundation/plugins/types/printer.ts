import type { QrCodeLabel, QrCodeLabelSetting } from '../labelData'
import type { ExpressSheet, PrintElement, PrintInstructions } from '../printData'
import type { Release } from './common'

export interface PrinterDevice {
  /** The Bluetooth address; on Android the MAC address. */
  id: string
  name: string
  /** On HarmonyOS only. */
  mac?: string
}

/** 1 for a BLE printer; 2 or nothing for a classic one. */
export type BleType = 1 | 2 | undefined

export interface PrinterDiscovery {
  /** The classic printers nearby that are not paired. */
  unbondDeviceslist?(devices: PrinterDevice[]): unknown
  /** The set of paired printers has changed. */
  bondDeviceslist?(): unknown
  bleDeviceslist?(devices: PrinterDevice[]): unknown
}

/** A message for the user, when the printer has one. */
type Printed = Promise<string | undefined>

/** What a shop's receipts need. It holds one connection at a time; `times` counts the copies. */
export interface BluetoothPrinter {
  /** The paired printers. */
  list(): Promise<PrinterDevice[]>
  onDiscovery(hooks: PrinterDiscovery): Release
  /** Pairs a classic printer that was discovered. */
  connect(name: string): Promise<void>
  /** On iOS it answers the printer's MAC address. */
  open(name: string, bleType?: BleType): Promise<string | undefined>
  close(): Promise<void>
  print(str: PrintElement | PrintElement[], times: string): Printed
  /** Prints on the built-in printer of a POS device. */
  innerPrint(str: PrintElement | PrintElement[], times: string): Printed
  printInstructions(printData: PrintInstructions, times: string, bleType?: BleType): Printed
  /** Answers nothing when the printer has not told within five seconds. */
  readDeviceSn(): Promise<string | undefined>
}

/** The printer's further actions, over the connection that `BluetoothPrinter` opened. */
export interface SheetPrinter {
  /** With `isPrintSentCallBack` it answers only after all data has reached the printer. */
  printExpressArray(
    expressArray: ExpressSheet[],
    times: string,
    isPrintSentCallBack: boolean,
    bleType?: BleType,
  ): Printed
  printLabelArray(setting: object, labels: object[], times: string, bleType?: BleType): Printed
  printBRDQRcodeArray(
    setting: QrCodeLabelSetting,
    codes: QrCodeLabel[],
    times: string,
    bleType?: BleType,
  ): Printed
  readDeviceMac(): Promise<string | undefined>
  sendCmd(cmd: string): Promise<void>
}
