import { device } from '@/foundation/core/device'
import { localStore } from '@/foundation/core/keyValueStore'

const KEY = 'browserHandheld'

/** `?pda=on` in the address makes this browser a handheld terminal, until it is opened with `?pda=off`. */
export function joinBrowserHandheld(): void {
  const wish = new URLSearchParams(location.search).get('pda')
  if (wish) localStore.set(KEY, wish)
  if (localStore.get(KEY) === 'on') device.description = 'TZ-H5 Android 11'
}
