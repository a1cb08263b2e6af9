import { onScopeDispose, readonly, ref } from 'vue'
import { pointOf, type Point } from '@/foundation/core/places/points'
import { sleep } from '@/foundation/core/time/clock'
import { pluginProxy, quietly } from '@/foundation/plugins'
import { checkPermission, hasPermission } from '../permissions'
import { geoIP } from './mapService'

const MAX_FAILURES = 20
const ATTEMPT_EVERY_MS = 1000

let systemPrompt: Promise<void> | undefined

/** A short Bluetooth scan makes the phone ask for the location. The user gets time to answer. */
async function raiseSystemPrompt(): Promise<void> {
  const bluetooth = pluginProxy.classicBluetooth
  if (!bluetooth) return
  void quietly(bluetooth.startScan())
  void sleep(300).then(() => quietly(bluetooth.stopScan()))
  await sleep(3000)
}

async function getLocationPermission(mayAsk: boolean): Promise<boolean> {
  const find = mayAsk ? checkPermission : hasPermission
  if (!(await find('BC_BLUETOOTH_START_SCAN_CLASSICAL_MAP'))) return false
  await (systemPrompt ??= raiseSystemPrompt())
  return true
}

/** The browser's own limit does not run while it asks the user, hence a second one. */
function geoH5(): Promise<Point | undefined> {
  const fix = new Promise<Point | undefined>((resolve) => {
    if (!navigator.geolocation) return resolve(undefined)
    navigator.geolocation.getCurrentPosition(
      ({ coords }) => resolve(pointOf(coords.longitude, coords.latitude)),
      () => resolve(undefined),
      { enableHighAccuracy: true, timeout: 6000 },
    )
  })
  return Promise.race([fix, sleep(8000)])
}

/** Starts an attempt every second, and takes the first that finds something. */
function pollGetPosition(found: (point?: Point) => void): () => void {
  let failures = 0
  let isOver = false
  function end(point?: Point) {
    if (isOver) return
    isOver = true
    clearInterval(timer)
    found(point)
  }
  async function attempt() {
    const point = (await geoH5()) ?? (isOver ? undefined : await geoIP())
    if (point || ++failures >= MAX_FAILURES) end(point)
  }
  const timer = setInterval(attempt, ATTEMPT_EVERY_MS)
  void attempt()
  return () => end()
}

/** Finds the phone, for as long as the calling screen or window lives. It tells the user nothing. */
export function usePositioning() {
  const isLocating = ref(false)
  let latest = 0
  let stopPolling: (() => void) | undefined

  function stop() {
    latest++
    stopPolling?.()
    isLocating.value = false
  }
  onScopeDispose(stop)

  /**
   * Nothing when the position is refused or not found, or when the search was stopped. Unless it
   * `mayAsk`, it looks only where the user has allowed that before.
   */
  async function getCurrentPosition({ mayAsk = true } = {}): Promise<Point | undefined> {
    stop()
    const run = latest
    isLocating.value = true
    const point =
      (await getLocationPermission(mayAsk)) && run === latest
        ? await new Promise<Point | undefined>((found) => (stopPolling = pollGetPosition(found)))
        : undefined
    if (run !== latest) return undefined
    isLocating.value = false
    return point
  }

  return { isLocating: readonly(isLocating), getCurrentPosition, stop }
}
