/*
 * Runs the native camera over a page element while that element exists and nothing lies over it.
 * One watcher drives it: each change of element, `isBare` or orientation first stops the camera
 * through its cleanup, then starts it anew after a delay if the conditions still hold. Codes reach
 * `hear` trimmed.
 */
import { onScopeDispose, ref, watch, type Ref } from 'vue'
import { toastShow } from '@/foundation/platform'
import { pluginProxy, type CameraArea, type Release, type ScanResult } from '@/foundation/plugins'
import { checkPermission } from '../permissions'
import { mediaPlayerInStore } from '../sounds/sounds'
import { reportCameraFailure } from './cameraScanner'
import { useIsOnTop } from './useIsOnTop'

/** The camera's place is measured once, so the page must have come to rest. */
const SETTLE_MS = { opening: 250, turning: 1000 }

const isLandscapeNow = () => innerWidth > innerHeight

function areaOf(element: HTMLElement): CameraArea {
  const { left, top, width, height } = element.getBoundingClientRect()
  const { round } = Math
  return { left: round(left), top: round(top), width: round(width), height: round(height) }
}

/** The native camera is drawn over the page, so it runs only while nothing covers its element. */
export function useInnerScan(
  element: Readonly<Ref<HTMLElement | null>>,
  hear: (code: string) => void,
) {
  const { isBare } = useIsOnTop()
  const isLandscape = ref(isLandscapeNow())
  const onResize = () => (isLandscape.value = isLandscapeNow())
  window.addEventListener('resize', onResize)
  onScopeDispose(() => window.removeEventListener('resize', onResize))

  function onResult({ text }: ScanResult): void {
    if (text?.trim()) return hear(text.trim())
    mediaPlayerInStore.play('invalidBarcode')
    toastShow('未获取条码')
  }

  // The returned function stops the start at whatever stage it has reached. Clearing the timer no
  // longer helps once the permission is being asked, so `isWanted` keeps a late answer from
  // starting a camera that nobody would stop.
  function startCamera(area: HTMLElement, delay: number): Release {
    let stop: Release | undefined
    let isWanted = true
    const timer = setTimeout(async () => {
      if (!(await checkPermission('TAVREL_QRCODE_INNER_SCAN')) || !isWanted) return
      stop = pluginProxy.tavrelQrcodeScan?.innerScan(areaOf(area), onResult, (message) =>
        reportCameraFailure(message, '内嵌扫码启动失败'),
      )
    }, delay)
    return () => {
      isWanted = false
      clearTimeout(timer)
      stop?.()
    }
  }

  watch([element, isBare, isLandscape], ([area, bare, landscape], [, , before], onCleanup) => {
    if (!area || !bare) return
    // Uncovering the element leaves `landscape` unchanged and waits 250 ms; a turn of the device
    // waits 1000 ms.
    onCleanup(startCamera(area, landscape === before ? SETTLE_MS.opening : SETTLE_MS.turning))
  })
}
