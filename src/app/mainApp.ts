import 'vant/lib/index.css'
import '@/foundation/platform/theme.css'
import '@/foundation/platform/base.css'
import './entry/startScreen.css'
import { createApp, watch } from 'vue'
import { AppContext } from '@/foundation/core/appContext'
import { currentState, nextPaint } from '@/foundation/platform'
import { connectAddressBar } from '@/foundation/platform/addressBar'
import { reportAllFailures } from '@/foundation/platform/failures'
import { tabBarKey } from '@/foundation/platform/stack/pageSlots'
import { registerRooms, type Room } from '@/foundation/platform/rooms'
import ScreenStack from '@/foundation/platform/stack/ScreenStack.vue'
import type { ShellEnvironment } from './shell/shell'
import { runApp } from './entry/runApp'
import { offerAutomation } from './automation'
import { joinDevices } from './devices'
import TabBar from './tabs/TabBar.vue'

const rooms = import.meta.glob<Room>('/src/*/*/room.ts', { eager: true, import: 'default' })

/** The start screen came with the page, and stays until the first screen is there. */
function dropStartScreen() {
  watch(currentState, () => document.querySelector('.start')?.remove(), { once: true })
}

export async function mountMainApp(host: Element, shell?: ShellEnvironment): Promise<void> {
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
  await running
  await nextPaint()
  connectAddressBar()
}
