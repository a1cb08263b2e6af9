import type { Release } from './common'

export interface ScanResult {
  text: string
  format?: string
  cancelled?: boolean
}

export interface BarcodeScannerPlugin {
  scan(options?: { preferFrontCamera?: boolean }): Promise<ScanResult>
}

export interface SingleShotScannerPlugin {
  singleShoot(): Promise<ScanResult>
}

/** A rectangle of the page, in whole layout pixels. */
export interface CameraArea {
  left: number
  top: number
  width: number
  height: number
}

/** A live camera drawn over a part of the page. It reads codes until it is released. */
export interface InnerScannerPlugin {
  innerScan(
    area: CameraArea,
    onResult: (result: ScanResult) => void,
    onError: (message: string) => void,
  ): Release
}

/** The scan head of a handheld terminal. */
export interface HardwareScannerPlugin {
  onCode(hear: (text: string) => void): Release
}

export interface BleDevice {
  address: string
  name?: string
  advertisement?: { kCBAdvDataManufacturerData?: string } | string
}

export interface BlePlugin {
  startScan(): Promise<void>
  stopScan(): Promise<void>
  onDevice(hear: (device: BleDevice) => void): Release
  /** Answers the characteristic that notifies. Fails with the GATT status as its code. */
  connect(address: string): Promise<{ characteristic: string }>
  startNotification(address: string, characteristic: string): Promise<void>
  stopNotification(address: string, characteristic: string): Promise<void>
  onNotification(hear: (bytes: Uint8Array) => void): Release
  onConnectionLost(hear: (loss: { address: string; code?: number }) => void): Release
  onStateChange(hear: (isOn: boolean) => void): Release
  close(address: string): Promise<void>
  reset(): Promise<void>
}

export interface ClassicDevice {
  deviceAddress: string
  deviceName?: string
  isConnected?: boolean
}

export interface ClassicBluetoothPlugin {
  openBluetooth(): Promise<void>
  startScan(): Promise<void>
  stopScan(): Promise<void>
  getDevices(): Promise<ClassicDevice[]>
  onNewDevice(hear: () => void): Release
  onStateChange(hear: (isOn: boolean) => void): Release
  connect(address: string, serviceUuid?: string): Promise<void>
  disconnect(address: string): Promise<void>
  /** To the serial stream, or to one characteristic. It replaces an earlier subscription. */
  subscribe(address: string, source?: { service: string; characteristic: string }): Promise<void>
  onData(hear: (bytes: Uint8Array) => void): Release
  onDisconnect(hear: (address: string) => void): Release
}
