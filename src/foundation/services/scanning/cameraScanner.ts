import { device } from '@/foundation/core/device'
import { logBackPress } from '@/foundation/core/log'
import { currentState, onBackButton, Priority, toastShow } from '@/foundation/platform'
import { DEVICE_PATIENCE_MS, pluginMessage, pluginProxy } from '@/foundation/plugins'
import { checkPermission } from '../permissions'

/** The press that closes the native scanner reaches the page just after the scanner's answer. */
const LATE_BACK_PRESS_MS = 500

function swallowNextBack(): () => void {
  const release = onBackButton(Priority.scanner, () => {
    release()
    return logBackPress(`${currentState()}_scanCodeCancelledBack`)
  })
  return release
}

export function reportCameraFailure(message: string, fallback: string): void {
  const isRefusal = /权限|拒绝/.test(message)
  toastShow(isRefusal ? '扫码需要相机权限，请在系统设置中开启后重试' : message || fallback)
}

interface ScanOptions {
  preferFrontCamera?: boolean
  /** What the user is told when the scanner reads nothing, or fails without a reason. */
  failure?: string
  /** For a caller who must tell a failure from a cancelled scan. */
  onFailure?: () => void
}

/** When a scanner was opened that has not answered yet. */
let scanningSince = -Infinity

/** Reads one code with the camera. When it answers nothing, the user knows why. */
export async function scanCode({
  failure = '二维码扫描失败！',
  onFailure,
  ...options
}: ScanOptions = {}): Promise<string | undefined> {
  // It covers the app, so whoever can still tap after a while has been left without its answer.
  if (Date.now() - scanningSince < DEVICE_PATIENCE_MS) return undefined
  scanningSince = Date.now()
  const releaseBack = device.isPhone ? swallowNextBack() : undefined
  try {
    return await readCode(options, failure)
  } catch (error) {
    reportCameraFailure(pluginMessage(error), failure)
    onFailure?.()
    return undefined
  } finally {
    scanningSince = -Infinity
    if (releaseBack) setTimeout(releaseBack, LATE_BACK_PRESS_MS)
  }
}

async function readCode(options: { preferFrontCamera?: boolean }, failure: string) {
  const scanner = pluginProxy.barcodeScanner
  if (!scanner) return void toastShow('当前设备不支持扫码')
  if (!(await checkPermission('IMAGE_PICKER_CAMERA'))) return undefined
  const { text, cancelled } = await scanner.scan(options)
  if (cancelled) return undefined
  return text?.trim() || void toastShow(failure)
}

/** Whether `ScanCamera` can be shown on this device. */
export const canScanContinuously = () => !device.isPhone || !!pluginProxy.tavrelQrcodeScan
