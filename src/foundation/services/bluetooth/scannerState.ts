import { shallowReactive } from 'vue'
import { getDmsDocument } from '@/foundation/core/commonDataInterface'
import type { BleDevice } from '@/foundation/plugins'
import type { ScannerModel } from './scannerModels'

export interface BleScanner extends BleDevice {
  characteristic: string
  /** The app connected it by itself, so the user is not told when it goes to sleep. */
  isAuto: boolean
}

export const scanners = shallowReactive<{
  /** The connected BLE scanner. */
  ble?: BleScanner
  /** The address of the classic scanner in use, connected or not. */
  classicAddress?: string
  bleDevicesList: readonly ScannerModel[]
}>({ bleDevicesList: [] })

export const ScannerMessage = {
  connected: '蓝牙扫码枪连接成功',
  failed: '蓝牙扫码枪连接失败',
  tryAgain: '蓝牙扫码枪连接失败，请重试！',
  disconnected: '蓝牙扫码枪已断开连接',
}

/** Reads the list of supported scanners, unless it is known. */
export async function loadBleDevices(): Promise<void> {
  if (scanners.bleDevicesList.length > 0) return
  try {
    const models = await getDmsDocument<ScannerModel[]>('bleScannerList')
    if (Array.isArray(models)) scanners.bleDevicesList = models
  } catch {
    console.warn('从服务器获取移动端数据出现异常！')
  }
}
