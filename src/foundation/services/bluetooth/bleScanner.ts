import { AppContext, onSessionEnd } from '@/foundation/core/appContext'
import { device } from '@/foundation/core/device'
import { remembered } from '@/foundation/core/remembered'
import { currentState, toastShow } from '@/foundation/platform'
import {
  pluginCode,
  pluginMessage,
  pluginProxy,
  quietly,
  type BleDevice,
  type BlePlugin,
  type Release,
} from '@/foundation/plugins'
import { checkPermission, hasPermission } from '../permissions'
import { deliverCodes } from '../scanning/codeReceivers'
import { isSupported } from './scannerModels'
import { loadBleDevices, ScannerMessage, scanners, type BleScanner } from './scannerState'

/** Android's Bluetooth stack refuses a scan that follows the one before too closely. */
const SCAN_PAUSE_MS = 300
const NO_AUTO_CONNECT = '0'

const MESSAGE_OF_GATT_STATUS: Record<number, string> = {
  8: ScannerMessage.tryAgain,
  19: ScannerMessage.disconnected,
  133: ScannerMessage.tryAgain,
}

const failureMessage = (status = 0) => MESSAGE_OF_GATT_STATUS[status] ?? ScannerMessage.failed

const lastAddress = remembered('bluethoothScanerAddress', { for: 'user' })

function remember(address: string): void {
  if (AppContext.mainUserInfo) lastAddress.value = address
}

let endScan: Release | undefined
let isAutoConnecting = false

export function stopScan(): void {
  endScan?.()
  endScan = undefined
  isAutoConnecting = false
}

/** Reports each supported scanner nearby once, until the scan is stopped or another one starts. */
function scan(ble: BlePlugin, onFound: (found: BleDevice) => void): void {
  endScan?.()
  const seen = new Set<string>()
  const release = ble.onDevice((found) => {
    if (seen.has(found.address) || !isSupported(found, scanners.bleDevicesList)) return
    seen.add(found.address)
    onFound(found)
  })

  const timer = setTimeout(() => ble.startScan().catch(onFailure), SCAN_PAUSE_MS)
  const end = () => {
    clearTimeout(timer)
    release()
    void quietly(ble.stopScan())
  }
  endScan = end

  function onFailure(error: unknown): void {
    if (endScan !== end) return
    if (pluginMessage(error) === 'Scan already in progress') scan(ble, onFound)
    else stopScan()
  }
}

/** Looks for scanners for as long as `isWanted` holds when the permission has been given. */
export async function startScan(onFound: (found: BleDevice) => void, isWanted: () => boolean) {
  const { ble } = pluginProxy
  stopScan()
  if (!ble || !(await checkPermission('BLE_START_SCAN'))) return
  await loadBleDevices()
  if (isWanted()) scan(ble, onFound)
}

let stopHearing: Release | undefined

/** Without closing, the phone hands over every code twice after it has slept. */
async function release(): Promise<void> {
  const { ble } = pluginProxy
  const scanner = scanners.ble
  if (!ble || !scanner) return
  scanners.ble = undefined
  stopHearing?.()
  if (device.platform === 'android') {
    await quietly(ble.stopNotification(scanner.address, scanner.characteristic))
  }
  await quietly(ble.close(scanner.address))
}

function hear(ble: BlePlugin, scanner: BleScanner): void {
  const releases = [
    ble.onNotification((bytes) => deliverCodes(new TextDecoder().decode(bytes))),
    ble.onConnectionLost(async ({ address, code }) => {
      if (address !== scanner.address) return
      if (!scanner.isAuto) toastShow(failureMessage(code))
      await release()
      await autoConnect()
    }),
  ]
  stopHearing = () => releases.forEach((each) => each())
  scanners.ble = scanner
}

/** Connects a scanner in place of the one before, and answers whether it is connected. */
export async function connect(found: BleDevice, { isAuto = false } = {}): Promise<boolean> {
  const { ble } = pluginProxy
  if (!ble) return false
  endScan?.()
  endScan = undefined
  if (scanners.ble?.address === found.address) return true
  await release()
  try {
    const { characteristic } = await ble.connect(found.address)
    await ble.startNotification(found.address, characteristic)
    hear(ble, { ...found, characteristic, isAuto })
  } catch (error) {
    await quietly(ble.close(found.address))
    if (!isAuto) toastShow(failureMessage(pluginCode(error)))
    return false
  }
  remember(found.address)
  if (!isAuto) toastShow(ScannerMessage.connected)
  return true
}

/** The user's own choice: the scanner is not connected again until she pairs it anew. */
export async function disconnect(): Promise<void> {
  remember(NO_AUTO_CONNECT)
  await release()
}

function addressToReconnect(): string | undefined {
  if (scanners.ble || isAutoConnecting || currentState() === 'eventmenu.scaner') return undefined
  const address = AppContext.mainUserInfo && lastAddress.value
  return address === NO_AUTO_CONNECT ? undefined : address
}

/** Waits for the user's scanner to come into reach and connects it, without asking her anything. */
export async function autoConnect({ isBluetoothOpen = false } = {}): Promise<void> {
  const { ble } = pluginProxy
  if (isBluetoothOpen) isAutoConnecting = false
  if (!ble || !addressToReconnect() || !(await hasPermission('BLE_START_SCAN'))) return
  await loadBleDevices()
  const address = addressToReconnect()
  if (!address) return

  isAutoConnecting = true
  scan(ble, async (found) => {
    if (found.address !== address) return
    const isConnected = await connect(found, { isAuto: true })
    isAutoConnecting = false
    if (!isConnected) await autoConnect()
  })
}

let resetting: Promise<void> | undefined

/** Frees a Bluetooth stack that no longer finds or connects anything. */
export function resetBluetooth(): Promise<void> {
  resetting ??= release()
    .then(() => quietly(pluginProxy.ble?.reset()))
    .finally(() => (resetting = undefined))
  return resetting
}

/** Reconnects whenever the app returns to the front and whenever Bluetooth is switched on. */
export function keepBleScannerConnected(): void {
  pluginProxy.app.onResume(() => autoConnect())
  pluginProxy.ble?.onStateChange((isOn) => void (isOn && autoConnect({ isBluetoothOpen: true })))
  onSessionEnd(() => {
    stopScan()
    void release()
  })
}
