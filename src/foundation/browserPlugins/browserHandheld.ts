import { device } from '@/foundation/core/device'
import { remembered } from '@/foundation/core/remembered'

const handheld = remembered('browserHandheld', { for: 'device' })

/** `?pda=on` in the address makes this browser a handheld terminal, until it is opened with `?pda=off`. */
export function joinBrowserHandheld(): void {
  const wish = new URLSearchParams(location.search).get('pda')
  if (wish) handheld.value = wish
  if (handheld.value === 'on') device.description = 'TZ-H5 Android 11'
}
