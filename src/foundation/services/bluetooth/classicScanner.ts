/*
 * Connects scanners over classic Bluetooth and passes what they send to the code receivers.
 * Pairing by hand and reconnecting both go through open, which connects where needed and then
 * subscribes. The address in use is shared through scanners, and the last one paired outside iOS
 * is also remembered on the device.
 */
import { device } from '@/foundation/core/device'
import { remembered } from '@/foundation/core/remembered'
import { toastShow } from '@/foundation/platform'
import {
  pluginProxy,
  quietly,
  type ClassicBluetoothPlugin,
  type ClassicDevice,
  type Release,
  whilePatient,
} from '@/foundation/plugins'
import { deliverCodes } from '../scanning/codeReceivers'
import { UNNAMED_DEVICE } from './scannerModels'
import { ScannerMessage, scanners } from './scannerState'

const lastAddress = remembered('blueScaner', { for: 'device' })
const SERIAL_PORT_PROFILE = '00001101-0000-1000-8000-00805F9B34FB'

/** iOS has no serial port, and reaches the same scanners over Low Energy. */
const IOS_SOURCE = { service: '18F0', characteristic: '2AF0' }

const isIos = () => device.platform === 'ios'

/**
 * Belongs to the one scanner being heard; subscribing to another first releases these.
 */
let releases: Release[] = []

function stopHearing(): void {
  for (const release of releases) release()
  releases = []
}

async function subscribe(bluetooth: ClassicBluetoothPlugin, address: string): Promise<void> {
  // Without this a second subscription would leave the old listener in place and deliver each code
  // twice.
  stopHearing()
  releases = [
    bluetooth.onData((bytes) => deliverCodes(String.fromCharCode(...bytes))),
    bluetooth.onDisconnect((lost) => {
      // Only iOS tells the user of a lost connection, and only for the address subscribed here.
      if (lost === address && isIos()) toastShow(ScannerMessage.disconnected)
    }),
  ]
  await bluetooth.subscribe(address, isIos() ? IOS_SOURCE : undefined)
}

async function open(bluetooth: ClassicBluetoothPlugin, scanner: ClassicDevice): Promise<boolean> {
  const { deviceAddress, isConnected } = scanner
  // Set before the attempt and kept when it fails, so reconnectClassic can try the same scanner
  // later.
  scanners.classicAddress = deviceAddress
  try {
    // A scanner that is already connected is only subscribed again, and the success toast below is
    // left out as well.
    if (!isConnected)
      await bluetooth.connect(deviceAddress, isIos() ? undefined : SERIAL_PORT_PROFILE)
    await subscribe(bluetooth, deviceAddress)
  } catch {
    return false
  }
  if (!isConnected) toastShow(ScannerMessage.connected)
  return true
}

export async function connectClassic(scanner: ClassicDevice): Promise<boolean> {
  const bluetooth = pluginProxy.classicBluetooth
  if (!bluetooth) return false
  await quietly(bluetooth.stopScan())
  const isConnected = await open(bluetooth, scanner)
  if (!isConnected) toastShow(ScannerMessage.failed)
  else if (!isIos()) lastAddress.value = scanner.deviceAddress
  return isConnected
}

export async function disconnectClassic(scanner: ClassicDevice): Promise<void> {
  try {
    await pluginProxy.classicBluetooth?.disconnect(scanner.deviceAddress)
  } catch {
    // When disconnecting fails, the listeners and both addresses stay as they were, and no toast
    // claims otherwise.
    return
  }
  stopHearing()
  scanners.classicAddress = undefined
  lastAddress.value = ''
  toastShow(`已断开与 ${scanner.deviceName || UNNAMED_DEVICE} 的连接`)
}

let isReconnecting = false

/** Makes sure that the classic scanner in use, if there is one, is connected and heard. */
export async function reconnectClassic(): Promise<void> {
  const bluetooth = pluginProxy.classicBluetooth
  const address = scanners.classicAddress ?? lastAddress.value
  // A connected BLE scanner takes precedence, and the flag keeps overlapping calls from opening
  // the same scanner twice.
  if (!bluetooth || !address || scanners.ble || isReconnecting) return
  async function reconnect(bluetooth: ClassicBluetoothPlugin) {
    // A scanner missing from the phone's list, or a list that could not be read, ends the attempt
    // without a message.
    const known = await quietly(bluetooth.getDevices())
    const scanner = known?.find((each) => each.deviceAddress === address)
    if (scanner) await open(bluetooth, scanner)
  }
  isReconnecting = true
  await whilePatient(reconnect(bluetooth))
  isReconnecting = false
}
