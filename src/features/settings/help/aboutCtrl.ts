/*
 * Prepares the about screen: the configured entries with what each opens, the website, the version
 * and its history. Three quick taps open a window with details of the device.
 */
import { computed } from 'vue'
import { maker } from '@/foundation/core/maker'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { defineWindow, go } from '@/foundation/platform'
import { openLink } from '@/foundation/services/links/links'
import { aboutConfig } from './aboutConfig'
import type { AboutEntry } from './types'

const TAPS_FOR_DEVICE_INFO = 3
const TAP_PAUSE_MS = 2000

const showDeviceInfo = defineWindow(() => import('./DeviceInfo.vue'))

function openerOf({ key, value }: AboutEntry) {
  // This entry leads to a screen of the app, with or without a value. Any other entry without a
  // value gets no opener.
  if (key === '微信公众号') return () => go('eventmenu.weChatPublic')
  return value ? () => openLink(value) : undefined
}

export function useAbout() {
  const hotVersion = maker.hotUpdateVersion || ServerConfig.innerAppVersion
  let taps = 0
  let lastTap = 0

  function getDeviceInfoForAbout() {
    // Each tap is measured from the one before, not from the first. Taps at 10, 11.5 and 13
    // seconds count 1, 2, 3 and open the window, while a pause of 2000 ms or more starts again at
    // 1.
    taps = Date.now() - lastTap < TAP_PAUSE_MS ? taps + 1 : 1
    lastTap = Date.now()
    if (taps < TAPS_FOR_DEVICE_INFO) return
    // Without the reset, a fourth quick tap would open the window again.
    taps = 0
    return showDeviceInfo({ hotVersion })
  }

  return {
    hotVersion,
    entries: computed(() =>
      Object.entries(aboutConfig())
        .filter(([name]) => name !== 'website')
        .map(([, entry]) => ({ title: entry.key, value: entry.name, open: openerOf(entry) })),
    ),
    website: computed(() => aboutConfig().website),
    getDeviceInfoForAbout,
    // The time in the address makes it new on each call, so no cached page is shown.
    openVersionHistory: () =>
      openLink(`${ServerConfig.cvoServer}/m/versionUpdate.html?random=${Date.now()}`, true),
  }
}
