/*
 * Assembles the main app around the screen stack and starts it. mountMainApp first fills the
 * context, then registers failure reporting, the tab bar, rooms and device services, and only then
 * starts runApp, which may rely on them. Mounting happens while runApp is still under way, and the
 * address bar is connected last.
 */
import 'vant/lib/index.css'
import '@/foundation/platform/theme.css'
import '@/foundation/platform/base.css'
import './entry/startScreen.css'
import { createApp, watch } from 'vue'
import { browserEnvPlugins } from '@/foundation/browserPlugins'
import { joinBrowserHandheld } from '@/foundation/browserPlugins/browserHandheld'
import { joinBrowserTerminal } from '@/foundation/browserPlugins/pos/browserTerminal'
import { AppContext } from '@/foundation/core/appContext'
import { device } from '@/foundation/core/device'
import { currentState, nextPaint } from '@/foundation/platform'
import { connectAddressBar } from '@/foundation/platform/addressBar'
import { reportAllFailures } from '@/foundation/platform/failures'
import { tabBarKey } from '@/foundation/platform/stack/pageSlots'
import { registerRooms, type Room } from '@/foundation/platform/rooms'
import ScreenStack from '@/foundation/platform/stack/ScreenStack.vue'
import { installPlugins } from '@/foundation/plugins'
import { autoConnect, keepBleScannerConnected } from '@/foundation/services/bluetooth/bleScanner'
import { getWatermarkStyle } from '@/foundation/services/pictures/watermark'
import { onAfterLogin } from '@/foundation/session/afterLogin'
import type { ShellEnvironment } from './shell/shell'
import { runApp } from './entry/runApp'
import { offerAutomation } from './automation'
import TabBar from './tabs/TabBar.vue'

function joinDevices(): void {
  if (!device.isPhone) {
    installPlugins(browserEnvPlugins)
    joinBrowserTerminal()
    joinBrowserHandheld()
  }
  keepBleScannerConnected()
  onAfterLogin(getWatermarkStyle)
  // The promise is discarded, so a slow scanner connection does not hold up whatever follows the
  // login.
  onAfterLogin(() => void autoConnect())
  onAfterLogin(async () => (await import('./stayInTouch')).stayInTouch())
}

/**
 * The pattern takes rooms exactly two folders below src. Being eager, it gives the rooms
 * themselves and not functions that load them.
 */
const rooms = import.meta.glob<Room>('/src/*/*/room.ts', { eager: true, import: 'default' })

/** The start screen came with the page, and stays until the first screen is there. */
function dropStartScreen() {
  // The first change of the current state removes the start screen, and the watcher then ends. It
  // has to be set up before runApp can open a screen.
  watch(currentState, () => document.querySelector('.start')?.remove(), { once: true })
}

export async function mountMainApp(host: Element, shell?: ShellEnvironment): Promise<void> {
  // Without a shell this changes nothing.
  Object.assign(AppContext, shell)
  const app = createApp(ScreenStack)
  reportAllFailures(app)
  app.provide(tabBarKey, TabBar)
  registerRooms(Object.values(rooms))
  joinDevices()
  dropStartScreen()

  const running = runApp()
  // The sign-in is sent first, and the rest done while it is on its way.
  await new Promise((goOn) => setTimeout(goOn))
  offerAutomation()
  app.mount(host)
  // A failure of runApp surfaces here and rejects the mount for the caller.
  await running
  await nextPaint()
  connectAddressBar()
}
