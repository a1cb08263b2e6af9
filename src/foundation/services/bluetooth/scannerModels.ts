import type { BleDevice } from '@/foundation/plugins'
import { bytesOfBase64 } from '@/foundation/plugins/base64'

/** An entry of the maker's list of supported BLE scanners. */
export interface ScannerModel {
  /** Occurs in what such a scanner advertises. */
  name: string
  showName: string
  isUseForApp?: boolean
  /** A part of the device's own name tells one scanner of the model from another. */
  isSubstrName?: boolean
  substrStartIndex?: number
  /** The length of that part. */
  substrEndIndex?: number
}

export const UNNAMED_DEVICE = '无名设备'

export function isSupported(found: BleDevice, models: readonly ScannerModel[]): boolean {
  const advertised = JSON.stringify(found)
  return models.some((model) => model.isUseForApp && advertised.includes(model.name))
}

/** iOS hides a device's address, but these scanners end their manufacturer's data with it. */
export function getIosMac(manufacturerData: string): string | undefined {
  try {
    const digits = [...bytesOfBase64(manufacturerData)].map((byte) =>
      byte.toString(16).padStart(2, '0'),
    )
    return digits.join('').slice(-12)
  } catch {
    return undefined
  }
}

function macOf({ address, advertisement }: BleDevice): string {
  const data = typeof advertisement === 'object' && advertisement.kCBAdvDataManufacturerData
  return (data && getIosMac(data)) || address.replace(/:/g, '')
}

export function getScannerDeviceName(found: BleDevice, models: readonly ScannerModel[]): string {
  const { name } = found
  const model = name ? models.find((each) => name.includes(each.name)) : undefined
  if (!name || !model) return UNNAMED_DEVICE
  if (model.isSubstrName && name !== model.name) {
    return model.showName + name.slice(model.substrStartIndex).slice(0, model.substrEndIndex)
  }
  const mac = macOf(found)
  return mac ? `${model.showName}_${mac.slice(-4).toUpperCase()}` : model.showName
}
