import { device } from '@/foundation/core/device'

/** Such as "APOS A8 Android 5.1.1"; empty in a browser, and until the phone is ready. */
export const getDeviceInfo = () => device.description

/** The screen in physical pixels, and its dots per inch. */
export function getDPI(): [width: number, height: number, dpi: number] {
  const physical = (layoutPixels: number) => Math.round(layoutPixels * devicePixelRatio)
  return [physical(screen.width), physical(screen.height), physical(160)]
}

const isOneOf = (descriptions: readonly string[] = []) =>
  device.description !== '' && descriptions.includes(device.description)

export const isPosDevice = isOneOf
export const isPdaDevice = isOneOf

/** On a till, screens offer no camera. */
export const isShowScannerMode = () => device.isCashRegister

function majorVersion(pattern: RegExp): number | undefined {
  const digits = pattern.exec(navigator.userAgent.toLowerCase())?.[1]
  return digits ? Number(digits) : undefined
}

export const getAndroidVerion = () => majorVersion(/android (\d+)/)
export const getIOSersion = () => majorVersion(/os (\d+)[\d._]* like mac os x/)
